/*
 * Shows the player's emoji deck and lets a chosen emoji take over a place in it. Choose remembers
 * that emoji, and as long as replaceEmojiId_ isn't empty the places ask for a tap. The tapped
 * EmojiPlace passes its own emoji to OnPlacePressed, which has the inventory make the exchange and
 * leaves the mode through Cancel.
 */
namespace Duzu;

/// <summary>The emojis that the player has at hand in games. Who takes another one says in whose place.</summary>
public sealed class EmojiDeckView : Component
{
    [Bound] private Label Hint = null!;
    [Bound] private SceneObject Places = null!;
    [Bound] private EmojiPlace Place = null!;
    private readonly List<EmojiPlace> places_ = [];
    private string replaceEmojiId_ = "";

    public void Refresh()
    {
        if (!Object.IsActive) return;
        // Places are reused; just the missing ones are made.
        while (places_.Count < InventoryController.EmojiDeckPlaces)
        {
            var place = Views.Copy(Place, Places);
            place.Pressed = OnPlacePressed;
            places_.Add(place);
        }
        var deck = InventoryController.Instance.PlayerEmojiDeck;
        // Places beyond the deck get an empty id: with 3 emojis and 5 places, the last two are
        // free.
        for (var i = 0; i < places_.Count; i++) places_[i].Show(i < deck.Count ? deck[i] : "", replaceEmojiId_.Length > 0);
        Hint.UpdateTokenAndRefresh(replaceEmojiId_.Length > 0 ? "TAP_TO_REPLACE_TOKEN" : "EMOJI_DECK_TOKEN");
    }

    public void Choose(InventoryCardInfo emoji)
    {
        replaceEmojiId_ = emoji.AssetId;
        Refresh();
    }

    /// <returns>Whether there was anything to give up.</returns>
    public bool Cancel()
    {
        if (replaceEmojiId_.Length == 0) return false;
        replaceEmojiId_ = "";
        Refresh();
        return true;
    }

    private async Task OnPlacePressed(Button button, string emoji)
    {
        if (replaceEmojiId_.Length == 0) return;
        await InventoryController.Instance.ChooseEmoji(button, replaceEmojiId_, emoji);
        // Comes after the await, so that its Refresh reads the deck after the exchange. If the
        // exchange throws, the mode stays on.
        Cancel();
    }
}

/// <summary>One of them, or a free place.</summary>
public sealed class EmojiPlace : Component
{
    [Bound] private Picture Emoji = null!;
    private string emoji_ = "";

    public Func<Button, string, Task>? Pressed { get; set; }

    public void Show(string emoji, bool canBeReplaced)
    {
        emoji_ = emoji;
        Emoji.Object.SetActive(emoji.Length > 0);
        if (emoji.Length > 0) Emoji.Art = Art.Pictures.Find("emoji", emoji)!;
        GetComponent<Animator>()!.Play(canBeReplaced ? "Wiggle" : "Rest");
    }

    /// <summary>
    /// Pressed must be set before a tap; Refresh does that right after copying the place.
    /// </summary>
    private Task OnPressed(Button button) => Pressed!(button, emoji_);
}
