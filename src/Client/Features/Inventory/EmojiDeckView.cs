namespace Duzu;

/// <summary>The emojis that the player has at hand in games. Who takes another one says in whose place.</summary>
public sealed class EmojiDeckView : Component
{
    [Bound] private Label Hint = null!;
    [Bound] private SceneObject Places = null!;
    [Bound] private EmojiPlace Place = null!;
    private readonly List<EmojiPlace> places_ = [];
    private string replaceEmojiId_ = "";

    /// <summary>Shows what is to come to hand.</summary>
    public CardToDeck Chosen { get; set; } = null!;

    public void Refresh()
    {
        if (!Object.IsActive) return;
        while (places_.Count < InventoryController.Instance.emojiDeckSlotCount)
        {
            var place = Views.Copy(Place, Places);
            place.Pressed = OnPlacePressed;
            places_.Add(place);
        }
        var deck = InventoryController.Instance.PlayerEmojiDeck;
        for (var i = 0; i < places_.Count; i++) places_[i].Show(i < deck.Count ? deck[i] : "", replaceEmojiId_.Length > 0);
        Hint.UpdateTokenAndRefresh(replaceEmojiId_.Length > 0 ? "TAP_TO_REPLACE_TOKEN" : "EMOJI_DECK_TOKEN");
    }

    public void OnEmojiReplaceMode(InventoryCardInfo emoji)
    {
        replaceEmojiId_ = emoji.AssetId;
        Chosen.Show(emoji.AssetId);
        Refresh();
    }

    /// <returns>Whether there was anything to give up.</returns>
    public bool TryCancelEmojiReplaceMode()
    {
        if (replaceEmojiId_.Length == 0) return false;
        replaceEmojiId_ = "";
        Chosen.Object.SetActive(false);
        Refresh();
        return true;
    }

    private async Task OnPlacePressed(EmojiPlace place, Button button, string emoji)
    {
        if (replaceEmojiId_.Length == 0 || Chosen.IsFlying) return;
        // It flies while the server is asked.
        var flight = Chosen.AnimateCardToDeck(place.Frame);
        await InventoryController.Instance.OnEmojiReplace(button, replaceEmojiId_, emoji);
        await flight;
        TryCancelEmojiReplaceMode();
    }
}

/// <summary>One of them, or a free place.</summary>
public sealed class EmojiPlace : Component
{
    [Bound] private Picture Emoji = null!;
    private string emoji_ = "";

    public Func<EmojiPlace, Button, string, Task>? Pressed { get; set; }

    public void Show(string emoji, bool canBeReplaced)
    {
        emoji_ = emoji;
        Emoji.Object.SetActive(emoji.Length > 0);
        if (emoji.Length > 0) ItemArt.Show(Emoji, "emoji", emoji);
        GetComponent<Animator>()!.Play(canBeReplaced ? "Wiggle" : "Rest");
    }

    private Task OnPressed(Button button) => Pressed!(this, button, emoji_);
}

/// <summary>The emoji that is to come to hand, large in front of the others, until the player has tapped a place for it. A tap beside it gives up.</summary>
public sealed class CardToDeck : Component
{
    private const float MoveTime = .5f, ScaleTime = .25f, Overshoot = 1.2f;

    [Bound] private Picture Emoji = null!;
    [Bound] private TouchCatcher Outside = null!;

    public event Action? Cancelled;
    public bool IsFlying { get; private set; }

    protected override void OnCreated() => Outside.Pressed += () => { if (!IsFlying) Cancelled?.Invoke(); };

    public void Show(string emoji)
    {
        Object.SetActive(true);
        Tweens.Kill(Emoji.Frame);
        (IsFlying, Emoji.Art, Emoji.Frame.AnchoredPosition, Emoji.Frame.Scale) = (false, ItemArt.Picture("emoji", emoji), default, new(.5f));
        Emoji.Frame.Scale(1, ScaleTime).Ease(Ease.OutBack);
    }

    public async Task AnimateCardToDeck(Frame place)
    {
        IsFlying = true;
        Tweens.Kill(Emoji.Frame);
        var size = place.Height / Emoji.Frame.Height;
        await new Sequence().Append(Emoji.Frame.Move(place.Position, MoveTime).Ease(Ease.InOutQuad)).Join(Emoji.Frame.Scale(Overshoot * size, MoveTime)).Append(Emoji.Frame.Scale(size, ScaleTime)).Target(this);
        IsFlying = false;
    }

    protected override void OnDisabled() => IsFlying = false;
}
