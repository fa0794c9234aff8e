using System.Numerics;

namespace Duzu;

/// <summary>
/// What is said at an online table, and the ways to say something. In an upright window two buttons open it: what is written or
/// chosen stands below the table, the rest above the board until it's the player's turn. A broad window always has room for all
/// of it, between two seats.
/// </summary>
public sealed class Chat : Component
{
    private const int MAX_CHAT_ELEMENTS = 40;
    private const float Gap = 24, LineHeight = 112, MostOfBoard = 500, EmojiRows = 236, ManyEmojis = 176;

    [Bound] private Frame ChatButton = null!, EmojiButton = null!;
    [Bound] private ReddotNotif Unread = null!;
    /// <summary>Lies behind the whole chat in a broad window.</summary>
    [Bound] private Frame Plate = null!;
    [Bound] private Frame Main = null!;
    [Bound] private ScrollView ScrollBar = null!;
    [Bound] private SceneObject ScrolLayer = null!;
    /// <summary>The choice of gifts, which takes the place of whatever else is open.</summary>
    [Bound] private GiftPopup GiftPopup = null!;
    [Bound] private QuickSuggestionView Suggestions = null!;
    [Bound] private Frame Writing = null!;
    [Bound] private SceneObject QuickButton = null!;
    [Bound] private TextField UserInputText = null!;
    [Bound] private Row Mine = null!;
    [Bound] private ChatBoxOpp Other = null!;
    [Bound] private ChatBoxSystem Server = null!;

    private readonly Queue<SceneObject> entries_ = [];
    private QuickChatLayer quickChatLayer = null!;
    private ComponentHolder holder_ = null!;
    private TableLayout table_ = null!;
    private string room_ = "";
    /// <summary>What the player has written, until the table has passed it on.</summary>
    private string written_ = "";
    /// <summary>The text that the player has got back into the field, because the line was dead.</summary>
    private string returned_ = "";
    private bool isWide_, isWriting_;

    private static Game? Game => GameController.Instance.Game;

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        table_ = holder_.InGameHudComponent.GetComponent<TableLayout>()!;
        quickChatLayer = GetComponent<QuickChatLayer>()!;
        UserInputText.Submitted += _ => PlayerMsgSendButton();
        Arrange();
    }

    protected override void OnEnabled()
    {
        Stage.Pointers.Back += GoBack;
        ToggleChatButton();
    }

    protected override void OnDisabled() => Stage.Pointers.Back -= GoBack;

    /// <summary>Closes gifts, emojis or the line for chat for Escape, unless something lies above them.</summary>
    private bool GoBack()
    {
        if (PopupController.Instance.IsAnyPopupActive() || holder_.InGameHudComponent.BurgerMenu.IsBurgerMenuOpen) return false;
        if (GiftPopup.IsOpen || quickChatLayer.IsShown) HideQuickChatPopup();
        // A broad window always has the line.
        else if (isWriting_ && !isWide_) isWriting_ = false;
        else return false;
        return true;
    }

    protected override void OnFrame()
    {
        // What was said at one table isn't meant for the next one.
        if (Game is { } game && game.RoomId != room_)
        {
            room_ = game.RoomId;
            Reset();
            GetComponent<GiftController>()!.ClearGifts();
            isWriting_ = false;
            HideQuickChatPopup();
            UserInputText.Text = written_ = "";
            UserInputText.Limit = ChatController.Instance.MaxChatLengthLimit;
            foreach (var line in game.Said.ToArray()) ActionShowChat.Create(line).RunAction();
        }
        // The line was dead already, which nobody knew.
        if (written_.Length > 0 && GameController.Instance.IsReconnecting())
        {
            if (UserInputText.Text.Length == 0) UserInputText.Text = returned_ = written_;
            written_ = "";
        }
        quickChatLayer.RearrangeEmojiOrder();
        if (quickChatLayer.IsShown && !isWide_ && Stage.Pointers.Touches.Any(touch => touch.Phase == PointerPhase.Up && !IsForChoosing(touch.Position)))
            quickChatLayer.HideQuickChat();
        Arrange();
    }

    /// <summary>Closes the emojis, the ready-made lines and the gifts. A player who is writing goes on.</summary>
    public void HideQuickChatPopup()
    {
        quickChatLayer.HideQuickChat();
        GiftPopup.Close();
    }

    /// <summary>Whether a press is on the emojis, the ready-made lines or their buttons. A press anywhere else closes them.</summary>
    private bool IsForChoosing(Vector2 place) => new[] { Main, quickChatLayer.bgRect, EmojiButton, ChatButton }.Any(part => part.Contains(place));

    /// <param name="index">The speaker's seat.</param>
    public void addMsgToChatPopup(string msg, ChatSource source, int index)
    {
        if (msg.Length == 0) return;
        switch (source)
        {
            case ChatSource.SYSTEM: ShowSystemMsg(msg); break;
            case ChatSource.MINE: ShowMyMsg(msg); break;
            default:
                if (Game?.GetPlayerByIndex(index) is { } player) OtherPlayerMsg(player, msg);
                break;
        }
        // Once the new line has its size.
        Schedule(() => ScrollBar.NormalizedPosition = default, .05f);
    }

    private void ShowSystemMsg(string message)
    {
        var entry = Views.Copy(Server, ScrolLayer);
        entry.Init(message);
        entries_.Enqueue(entry.Object);
    }

    private void ShowMyMsg(string message)
    {
        // The line was only slow.
        if (ChatText.Typed(returned_) == message && UserInputText.Text == returned_) UserInputText.Text = "";
        written_ = returned_ = "";
        var entry = Views.Copy(Mine, ScrolLayer);
        ShowText(entry.Object.FindDeep("UserText")!.GetComponent<Label>()!, message);
        entries_.Enqueue(entry.Object);
        CheckAndClearOldMsg();
    }

    private void OtherPlayerMsg(GamePlayer player, string message)
    {
        var entry = Views.Copy(Other, ScrolLayer);
        entry.Init(player, message);
        entries_.Enqueue(entry.Object);
        CheckAndClearOldMsg();
        if (!ScrollBar.IsRunning) Unread.UpdateNum(Unread.Count + 1);
    }

    /// <summary>Shows a message; ready-made lines are read in one's own language.</summary>
    internal static void ShowText(Label label, string message)
    {
        if (ConstantsDuzu.PresetChatText.Contains(message)) label.UpdateTokenAndRefresh(message);
        else label.UpdateTextAndRefresh(message);
    }

    /// <summary>Removes the oldest lines of a long chat. Only new lines of players make room in this way, not those of the server.</summary>
    private void CheckAndClearOldMsg()
    {
        while (entries_.Count > MAX_CHAT_ELEMENTS) entries_.Dequeue().Destroy();
    }

    /// <summary>Shows anew who can be heard, after somebody has left or was muted.</summary>
    public void ReInit()
    {
        foreach (var entry in entries_) entry.GetComponent<ChatBoxOpp>()?.ReInit();
    }

    public void Reset()
    {
        foreach (var entry in entries_) entry.Destroy();
        entries_.Clear();
        Unread.UpdateNum(0);
    }

    /// <summary>Shows on the button whether the player may write, and wants to.</summary>
    public void ToggleChatButton() =>
        ChatButton.Object.GetComponent<Looks>()!.Set("off", !DuzuCache.ChatEnabled || UserController.GetCurrentUser()?.IsChatBlocked() == true);

    private void ActivePopUp()
    {
        TW.StatsController.CountV2("button", 1, "ingame_chat");
        if (!isWriting_ && !ChatController.Instance.CanWrite()) return;
        SoundManager.Instance.PlayClickSound();
        isWriting_ = !isWriting_;
        quickChatLayer.HideQuickChat();
        GiftPopup.Close();
        Arrange();
        if (!isWriting_) return;
        TW.StatsController.CountV2("debug", 1, "chat", "OnEnable");
        if (UserInputText.Limit == 0) TW.StatsController.CountV2("debug", 1, "game_chat", "cannot_send_chat");
        Stage.Pointers.Focus = UserInputText;
    }

    private void OnEmojiPressed() => ToggleEmojiQuickChatLayer("ingame_emoji");

    /// <param name="source">Where it was pressed.</param>
    public void ToggleEmojiQuickChatLayer(string source)
    {
        TW.StatsController.CountV2("button", 1, source);
        SoundManager.Instance.PlayClickSound();
        isWriting_ = false;
        GiftPopup.Close();
        if (quickChatLayer.IsShown) quickChatLayer.HideQuickChat();
        else quickChatLayer.ShowQuickChat();
        QuickSuggestionController.Instance.Hide(0);
        Arrange();
    }

    private void PlayerMsgSendButton()
    {
        TW.StatsController.CountV2("button", 1, "sendPressed");
        if (!ChatController.Instance.CanWrite() || !GameController.Instance.sendSocialMessage(ChatText.Typed(UserInputText.Text), false)) return;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        (written_, UserInputText.Text) = (UserInputText.Text, "");
    }

    private void Arrange()
    {
        var seats = holder_.PlayerController.playerComponents_;
        var (board, upper, lower) = (holder_.boardComponent.Frame.WorldBounds, seats[2].Frame.WorldBounds, seats[3].Frame.WorldBounds);
        var isOnline = Game is { IsOfflineGame: false };
        var wasWide = isWide_;
        isWide_ = lower.X >= board.Right;
        if (wasWide && !isWide_) GoOnWriting();
        var isMyTurn = Game is { IsGameOver: false } game && game.CurrentIndex == game.MyIndex;
        var gives = isOnline && GiftPopup.IsOpen && Game!.IsActive();
        var isChoosing = quickChatLayer.IsShown;
        var showsSaid = !isChoosing && (isWide_ || entries_.Count > 0);

        Show(Plate, isOnline && isWide_);
        Show(Main, isOnline && (isWide_ || (isWriting_ || isChoosing) && !gives && !isMyTurn && (isChoosing || showsSaid)));
        ScrollBar.Object.SetActive(showsSaid);
        quickChatLayer.Texts.SetActive(isChoosing);
        Show(GiftPopup.Frame, gives);
        Show(quickChatLayer.bgRect, isOnline && !gives && (isWide_ || isChoosing));
        Show(Writing, isOnline && (isWide_ || isWriting_ && !gives));
        QuickButton.SetActive(isWide_);
        foreach (var part in new[] { Main, quickChatLayer.bgRect }) part.Object.GetComponent<Looks>()!.Set("between", isWide_);
        // In a broad window all emojis are there in any case.
        Suggestions.MayShow = isOnline && !isWide_ && !isMyTurn && !gives && !isWriting_ && !isChoosing && Game!.IsActive();
        // What is offered at the player's own seat comes back after the suggestions.
        if (!isWide_ && table_.AtOwnSeat is { } offer)
            offer.Scale = new(Math.Clamp(offer.Scale.X + (Suggestions.IsShown ? -1 : 1) * Clock.Delta / QuickSuggestionView.ShowAnimDuration, 0, 1));
        Show(ChatButton, isOnline && !isWide_);
        Show(EmojiButton, isOnline && !isWide_);
        if (ScrollBar.IsRunning) Unread.UpdateNum(0);

        quickChatLayer.TextLayer.Columns = isWide_ ? 1 : 3;
        GiftPopup.Rows = isWide_ ? 2 : 1;
        quickChatLayer.EmojiLayer.Columns = isWide_ ? 4 : Math.Max(8, InventoryController.Instance.emojiDeckSlotCount);
        if (isWide_) ArrangeBetween(upper, lower, lower.Width / seats[3].Frame.Width);
        else ArrangeAround(board, table_.Advice.Position);
    }

    /// <summary>Lets the player go on writing when a broad window, which always has the line for it, has become an upright one.</summary>
    private void GoOnWriting()
    {
        if (Stage.Pointers.Focus != UserInputText && UserInputText.Text.Length == 0) return;
        isWriting_ = true;
        quickChatLayer.HideQuickChat();
    }

    private void ArrangeAround(Box board, Vector2 foot)
    {
        const float besideFoot = 548;
        Put(ChatButton, foot - new Vector2(besideFoot, 0), ChatButton.Size);
        Put(EmojiButton, foot + new Vector2(besideFoot, 0), EmojiButton.Size);
        Put(Writing, foot, table_.Advice.Size);
        // With several rows, a part of the second one shows that more follow.
        var isLong = quickChatLayer.EmojiLayer.Object.Children.Count > quickChatLayer.EmojiLayer.Columns;
        Put(quickChatLayer.bgRect, isLong ? foot + new Vector2(0, (ManyEmojis - table_.Advice.Height) / 2) : foot,
            isLong ? table_.Advice.Size with { Y = ManyEmojis } : table_.Advice.Size);
        Put(GiftPopup.Frame, foot, table_.Advice.Size);
        Put(Suggestions.Frame, foot, table_.Advice.Size);
        if (isWriting_ || quickChatLayer.IsShown) table_.TakeAdvice(isWriting_ ? Writing : quickChatLayer.bgRect);
        else if (GiftPopup.IsOpen) table_.TakeAdvice(GiftPopup.Frame);
        // As little of the board as it takes.
        var content = (quickChatLayer.IsShown ? quickChatLayer.TextLayer.Frame : ScrolLayer.Frame).Height + 3 * Gap;
        var height = Math.Min(content, MostOfBoard);
        Put(Main, new(board.Center.X, board.Y + Gap + height / 2), new(board.Width - 4 * Gap, height));
    }

    private void ArrangeBetween(Box upper, Box lower, float scale)
    {
        var (from, to) = (lower.Top + Gap, upper.Y - Gap);
        var (x, width) = (lower.Center.X, lower.Width / scale - 2 * Gap);
        Put(Plate, new(x, (from + to) / 2), new(lower.Width / scale, (to - from) / scale), scale);
        var bottom = from + Gap * scale;
        void Stack(Frame part, float height)
        {
            Put(part, new(x, bottom + height * scale / 2), new(width, height), scale);
            bottom += (height + Gap) * scale;
        }
        Stack(Writing, LineHeight);
        Put(GiftPopup.Frame, new(x, bottom + EmojiRows * scale / 2), new(width, EmojiRows), scale);
        Stack(quickChatLayer.bgRect, EmojiRows);
        Stack(Main, Math.Max(0, (to - bottom) / scale - Gap));
    }

    private static void Show(Frame part, bool shown) => part.Object.SetActive(shown);

    private static void Put(Frame part, Vector2 center, Vector2 size, float scale = 1) => (part.Scale, part.Size, part.Position) = (new(scale), size, center);
}
