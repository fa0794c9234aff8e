namespace Duzu;

/// <summary>What can be said with one press: twelve lines, and the player's emojis.</summary>
public sealed class QuickChatLayer : Component
{
    /// <summary>Milliseconds after closing in which the layer doesn't open: the press that has closed it was one on its own button.</summary>
    private const long JustNow = 50;

    [Bound] public SceneObject Texts = null!;
    [Bound] public Grid TextLayer = null!, EmojiLayer = null!;
    [Bound] public Frame bgRect = null!;
    [Bound] private EmojiButton Emoji = null!;

    private IReadOnlyList<string>? deck_;

    private static InventoryController Things => InventoryController.Instance;

    public bool IsShown { get; private set; }
    /// <summary>When the layer was last closed, in milliseconds of <see cref="Utils.SteadyNow"/>.</summary>
    public long lastHidden { get; private set; } = -1;

    protected override void OnCreated()
    {
        foreach (var (token, button) in ConstantsDuzu.PresetChatText.Zip(TextLayer.Object.Children))
            button.GetComponent<Button>()!.Clicked += () => TextButtonSet(token);
    }

    public void ShowQuickChat()
    {
        if (Utils.SteadyNow() - lastHidden <= JustNow) return;
        IsShown = true;
        foreach (var emoji in EmojiLayer.Object.GetComponentsInChildren<EmojiButton>()) emoji.ShowLock();
        TW.StatsController.CountV2("popup", 1, "QuickChat", "show");
        TW.StatsController.CountV2("debug", EmojiLayer.Object.Children.Count, "QuickChat", "emoji_count");
    }

    public void HideQuickChat()
    {
        if (!IsShown) return;
        (IsShown, lastHidden) = (false, Utils.SteadyNow());
        TW.StatsController.CountV2("popup", 1, "QuickChat", "hide");
    }

    /// <summary>The number of a ready-made line, from 1; 0 for any other text.</summary>
    private static int getTextId(string text) => Array.IndexOf([.. ConstantsDuzu.PresetChatText], text) + 1;

    private void TextButtonSet(string msg) => Send($"{getTextId(msg)}", isEmoji: false);

    internal void Send(string id, bool isEmoji)
    {
        TW.StatsController.CountV2("chat", 1, "quickMsgClicked", (isEmoji ? ChatText.Emoji : ChatText.Preset) + id);
        SoundManager.Instance.PlayClickSound();
        if (GameController.Instance.sendSpecialMessage(id, isEmoji)) HideQuickChat();
    }

    /// <summary>Shows the player's emojis anew when they have changed.</summary>
    public void RearrangeEmojiOrder()
    {
        if (!ReferenceEquals(deck_, Things.PlayerEmojiDeck)) addEmojisToGrid();
    }

    private void addEmojisToGrid()
    {
        deck_ = Things.PlayerEmojiDeck;
        foreach (var button in EmojiLayer.Object.Children.ToArray()) button.Destroy();
        var emojis = ConfigurationController.Instance.EmojiConfiguration;
        var others = emojis.OrderList.GetValueOrDefault(Things.InventoryOrdering.GetValueOrDefault("emoji", "")) ?? emojis.OrderList["order_1"];
        // Free places show what there is besides.
        foreach (var id in Things.IsEligibleForEmojiRevamp()
            ? deck_.Concat(others).Distinct().Take(Math.Max(deck_.Count, Things.emojiDeckSlotCount))
            : others)
            Views.Copy(Emoji, EmojiLayer.Object).SetId(id, this);
    }
}

public sealed class EmojiButton : Component
{
    [Bound] private SceneObject Lock = null!;
    private QuickChatLayer quickChatLayer = null!;
    private Picture emojiImg => GetComponent<Picture>()!;
    private string emojiId_ = "";

    private static bool IsOwned(string id) => InventoryController.Instance.PlayerEmojiDeck.Contains(id)
        || InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.EMOJI, id) is { IsOwned: true }
        || RentItemController.Instance.AssetInRentPeriod("emoji", id);

    public void SetId(string id, QuickChatLayer qcl)
    {
        (emojiId_, quickChatLayer) = (id, qcl);
        ItemArt.Show(emojiImg, "emoji", id);
        ShowLock();
    }

    /// <summary>Shows whether the emoji is still locked: it may have become the player's during the game.</summary>
    internal void ShowLock()
    {
        Lock.SetActive(!IsOwned(emojiId_));
        GetComponent<Looks>()!.Set("locked", Lock.ActiveSelf);
    }

    private void OnEmojiClicked()
    {
        if (!Lock.ActiveSelf)
        {
            quickChatLayer.Send(emojiId_, isEmoji: true);
            return;
        }
        // The game goes on: the shop waits in the lobby.
        InventoryController.Instance.CanAutoPopupEmoji = true;
        TW.StatsController.CountV2("button", 1, "emoji", emojiId_, "locked");
        ActionShowGenericPopup.Create("UNLOCK_EMOJI", "UNLOCK_EMOJI_BODY", primaryButtonText: "PRIVACY_OKAY", showClose: true, secondaryActionOnClose: true)
            .RunAction();
    }
}
