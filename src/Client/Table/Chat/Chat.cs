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
    private const float Gap = 24, LineHeight = 112, MostOfBoard = 500, EmojiRows = 236;

    [Bound] private Frame ChatButton = null!, EmojiButton = null!;
    [Bound] private ReddotNotif Unread = null!;
    /// <summary>Behind all of it in a broad window.</summary>
    [Bound] private Frame Plate = null!;
    [Bound] private Frame Above = null!;
    [Bound] private ScrollView Said = null!;
    [Bound] private SceneObject ScrolLayer = null!;
    [Bound] private SceneObject Quick = null!;
    [Bound] private Grid QuickTexts = null!;
    [Bound] private Frame EmojiLayer = null!;
    [Bound] private Grid Emojis = null!;
    [Bound] private Button Emoji = null!;
    /// <summary>Takes the place of whatever else is open.</summary>
    [Bound] private GiftPopup GiftPopup = null!;
    [Bound] private QuickSuggestionView Suggestions = null!;
    [Bound] private Frame Writing = null!;
    [Bound] private SceneObject QuickButton = null!;
    [Bound] private TextField UserInputText = null!;
    [Bound] private ChatEntry Mine = null!, Other = null!, Server = null!;

    private readonly Dictionary<PlayerComponent, ChatBubble> bubbles_ = [];
    private readonly Queue<ChatEntry> entries_ = [];
    private ComponentHolder holder_ = null!;
    private TableLayout table_ = null!;
    private IReadOnlyList<string> deck_ = [];
    private string room_ = "";
    private bool isWide_, isWriting_, isChoosing_;

    private static Game? Game => GameController.Instance.Game;

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        table_ = holder_.InGameHudComponent.GetComponent<TableLayout>()!;
        UserInputText.Submitted += _ => PlayerMsgSendButton();
        for (var i = 0; i < QuickTexts.Object.Children.Count; i++)
        {
            var number = i + 1;
            QuickTexts.Object.Children[i].GetComponent<Button>()!.Clicked += () => TextButtonSet(number);
        }
        Suggestions.MoreAsked += () => ToggleEmojiQuickChatLayer("quickChatMoreOption");
        Arrange();
    }

    protected override void OnEnabled() => GameController.Instance.ChatReceived += Hear;

    protected override void OnDisabled()
    {
        if (GameController.NullableInstance is { } games) games.ChatReceived -= Hear;
    }

    protected override void OnFrame()
    {
        // What was said at one table isn't meant for the next one.
        if (Game is { } game && game.RoomId != room_)
        {
            room_ = game.RoomId;
            foreach (var entry in entries_) entry.Object.Destroy();
            entries_.Clear();
            isWriting_ = false;
            Unread.UpdateNum(0);
            HideQuickChat();
            GiftPopup.Close();
            UserInputText.Text = "";
            UserInputText.Limit = ChatController.Instance.MaxChatLengthLimit;
            foreach (var line in game.Said.ToArray()) Hear(line);
        }
        if (!ReferenceEquals(deck_, InventoryController.Instance.PlayerEmojiDeck)) addEmojisToGrid();
        if (isChoosing_ && !isWide_ && Stage.Pointers.Touches.Any(touch => touch.Phase == PointerPhase.Up && !IsForChoosing(touch.Position))) HideQuickChat();
        Arrange();
    }

    /// <summary>A press anywhere else closes what can be chosen.</summary>
    private bool IsForChoosing(Vector2 place) => new[] { Above, EmojiLayer, EmojiButton, ChatButton }.Any(part => part.Contains(place));

    private void addEmojisToGrid()
    {
        deck_ = InventoryController.Instance.PlayerEmojiDeck;
        foreach (var button in Emojis.Object.Children.ToArray()) button.Destroy();
        // Free places show what there is besides.
        var others = ConfigurationController.Instance.EmojiConfiguration.OrderList["order_1"].Where(id => InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.EMOJI, id) is { IsOwned: false });
        foreach (var id in deck_.Concat(others).Take(InventoryController.Instance.emojiDeckSlotCount))
        {
            var (button, isOwned) = (Views.Copy(Emoji, Emojis.Object), deck_.Contains(id));
            ItemArt.Show(button.GetComponent<Picture>()!, "emoji", id);
            button.GetComponent<Looks>()!.Set("locked", !isOwned);
            button.Clicked += () => OnEmojiClicked(id, isOwned);
        }
    }

    private void OnEmojiClicked(string emoji, bool isOwned)
    {
        if (isOwned)
        {
            Choose(ChatController.Instance.SendEmoji(emoji));
            return;
        }
        // The game goes on: the shop waits in the lobby.
        InventoryController.Instance.CanAutoPopupEmoji = true;
        TW.StatsController.CountV2("button", 1, "emoji", emoji, "locked");
        ActionShowGenericPopup.Create("UNLOCK_EMOJI", "UNLOCK_EMOJI_BODY", primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    private void Hear(ChatLine line)
    {
        if (Game is not { } game) return;
        if (line.IsSystem)
        {
            addMsgToChatPopup(Server, line, null);
            return;
        }
        if (game.GetPlayerByIndex(line.Seat) is not { } player || AbuseController.Instance.IsMuted(player.Pid)) return;
        if (!DuzuCache.ChatEnabled && line is { IsEmoji: false, IsQuickText: false }) return;
        if (holder_.PlayerController.GetPlayerComponent(line.Seat) is { Object.IsActive: true } seat)
        {
            if (!bubbles_.TryGetValue(seat, out var bubble)) bubbles_[seat] = bubble = Views.Create<ChatBubble>("Board/ChatBubble", seat.Object);
            bubble.showMsg(line);
        }
        if (!line.IsEmoji) addMsgToChatPopup(line.Seat == game.MyIndex ? Mine : Other, line, player);
    }

    private void addMsgToChatPopup(ChatEntry template, ChatLine line, GamePlayer? player)
    {
        var entry = Views.Copy(template, ScrolLayer);
        entry.Show(line, player);
        entries_.Enqueue(entry);
        CheckAndClearOldMsg();
        if (template == Other && !Said.IsRunning) Unread.UpdateNum(Unread.Count + 1);
        // Once it has its size.
        Schedule(() => Said.NormalizedPosition = default, .05f);
    }

    private void CheckAndClearOldMsg()
    {
        if (entries_.Count > MAX_CHAT_ELEMENTS) entries_.Dequeue().Object.Destroy();
    }

    private void OnChatPressed()
    {
        TW.StatsController.CountV2("button", 1, "ingame_chat");
        if (isWriting_ || ChatController.Instance.CanWrite()) Open(writing: !isWriting_, choosing: false);
    }

    private void OnEmojiPressed() => ToggleEmojiQuickChatLayer("ingame_emoji");

    /// <param name="source">Where it was pressed.</param>
    private void ToggleEmojiQuickChatLayer(string source)
    {
        TW.StatsController.CountV2("button", 1, source);
        Open(writing: false, choosing: !isChoosing_);
    }

    private void ShowQuickChat()
    {
        isChoosing_ = true;
        TW.StatsController.CountV2("popup", 1, "QuickChat", "show");
        TW.StatsController.CountV2("debug", Emojis.Object.Children.Count, "QuickChat", "emoji_count");
    }

    private void HideQuickChat()
    {
        if (!isChoosing_) return;
        isChoosing_ = false;
        TW.StatsController.CountV2("popup", 1, "QuickChat", "hide");
    }

    private void TextButtonSet(int number) => Choose(ChatController.Instance.SendPreset(number));

    private void Open(bool writing, bool choosing)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        isWriting_ = writing;
        if (choosing) ShowQuickChat();
        else HideQuickChat();
        GiftPopup.Close();
        Arrange();
        if (!isWriting_) return;
        TW.StatsController.CountV2("debug", 1, "chat", "OnEnable");
        Stage.Pointers.Focus = UserInputText;
    }

    private void Choose(bool sent)
    {
        if (sent) Open(writing: false, choosing: false);
    }

    private void PlayerMsgSendButton()
    {
        TW.StatsController.CountV2("button", 1, "sendPressed");
        if (!ChatController.Instance.SendTyped(UserInputText.Text)) return;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        UserInputText.Text = "";
    }

    private void Arrange()
    {
        var seats = holder_.PlayerController.playerComponents_;
        var (board, upper, lower) = (holder_.boardComponent.Frame.WorldBounds, seats[2].Frame.WorldBounds, seats[3].Frame.WorldBounds);
        var isOnline = Game is { IsOfflineGame: false };
        isWide_ = lower.X >= board.Right;
        var isMyTurn = Game is { IsGameOver: false } game && game.CurrentIndex == game.MyIndex;
        var gives = isOnline && GiftPopup.IsOpen && Game!.IsActive();
        var showsSaid = !isChoosing_ && (isWide_ || entries_.Count > 0);

        Show(Plate, isOnline && isWide_);
        Show(Above, isOnline && (isWide_ || (isWriting_ || isChoosing_) && !gives && !isMyTurn && (isChoosing_ || showsSaid)));
        Said.Object.SetActive(showsSaid);
        Quick.SetActive(isChoosing_);
        Show(GiftPopup.Frame, gives);
        Show(EmojiLayer, isOnline && !gives && (isWide_ || isChoosing_));
        Show(Writing, isOnline && (isWide_ || isWriting_ && !gives));
        QuickButton.SetActive(isWide_);
        foreach (var part in new[] { Above, EmojiLayer }) part.Object.GetComponent<Looks>()!.Set("between", isWide_);
        // In a broad window all emojis are there in any case.
        Suggestions.MayShow = isOnline && !isWide_ && !isMyTurn && !gives && !isWriting_ && !isChoosing_ && Game!.IsActive();
        // What is offered there comes back after them.
        if (!isWide_ && table_.AtOwnSeat is { } offer) offer.Scale = new(Math.Clamp(offer.Scale.X + (Suggestions.IsShown ? -1 : 1) * Clock.Delta / QuickSuggestionView.ShowAnimDuration, 0, 1));
        Show(ChatButton, isOnline && !isWide_);
        Show(EmojiButton, isOnline && !isWide_);
        if (Said.IsRunning) Unread.UpdateNum(0);

        QuickTexts.Columns = isWide_ ? 1 : 3;
        GiftPopup.Columns = isWide_ ? 4 : 8;
        Emojis.Columns = isWide_ ? 4 : InventoryController.Instance.emojiDeckSlotCount;
        if (isWide_) ArrangeBetween(upper, lower, lower.Width / seats[3].Frame.Width);
        else ArrangeAround(board, table_.Advice.Position);
    }

    private void ArrangeAround(Box board, Vector2 foot)
    {
        const float besideFoot = 548;
        Put(ChatButton, foot - new Vector2(besideFoot, 0), ChatButton.Size);
        Put(EmojiButton, foot + new Vector2(besideFoot, 0), EmojiButton.Size);
        Put(Writing, foot, table_.Advice.Size);
        Put(EmojiLayer, foot, table_.Advice.Size);
        Put(GiftPopup.Frame, foot, table_.Advice.Size);
        Put(Suggestions.Frame, foot, table_.Advice.Size);
        // As little of the board as it takes.
        var content = (isChoosing_ ? QuickTexts.Frame : ScrolLayer.Frame).Height + 3 * Gap;
        var height = Math.Min(content, MostOfBoard);
        Put(Above, new(board.Center.X, board.Y + Gap + height / 2), new(board.Width - 4 * Gap, height));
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
        Stack(EmojiLayer, EmojiRows);
        Stack(Above, Math.Max(0, (to - bottom) / scale - Gap));
    }

    private static void Show(Frame part, bool shown) => part.Object.SetActive(shown);

    private static void Put(Frame part, Vector2 center, Vector2 size, float scale = 1) => (part.Scale, part.Size, part.Position) = (new(scale), size, center);
}

/// <summary>One line of what was said.</summary>
public sealed class ChatEntry : Component
{
    [Bound] private Label Words = null!;
    [Bound(Optional = true)] private Portrait? Speaker = null;
    private int seat_ = -1;

    public void Show(ChatLine line, GamePlayer? player)
    {
        if (line.IsQuickText) Words.UpdateTokenAndRefresh(line.Text);
        else Words.UpdateTextAndRefresh(line.Text);
        if (player == null) return;
        seat_ = player.Index;
        Speaker?.Show(player.Pid, player.Avatar);
    }

    private void OnSpeakerPressed()
    {
        TW.StatsController.CountV2("button", 1, "ChatMsg", "onProfileClicked");
        GameController.Instance.SendViewProfilePacket(seat_);
    }
}
