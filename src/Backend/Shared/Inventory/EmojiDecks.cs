namespace Duzu.Backend.Inventory;

public sealed class EmojiDeckState : PlayerState
{
    /// <summary>The emojis that the player has chosen; null until then.</summary>
    public List<string>? emojis;
}

/// <summary>The emojis that players have at hand in games.</summary>
[Service]
public sealed class EmojiDecks(Items items, PlayerStates states)
{
    public const int Places = 8;

    /// <summary>
    /// The emojis that the player has at hand. As long as nothing was chosen, they are what the player has had longest: those that everybody has.
    /// </summary>
    public List<string> Of(string pid) => Of(pid, states.Read<EmojiDeckState>(pid));

    // Borrowed ones go back with their pack.
    private List<string> Of(string pid, EmojiDeckState state) => state.emojis != null ? [.. state.emojis.Where(items.Emojis(pid).Contains)]
        : [.. Catalogue.Shipped.All.Where(item => item is { Kind: "emoji", IsFree: true }).Select(item => item.Id).Take(Places)];

    /// <summary>Puts the emojis of a new pack into the player's deck, as long as it has free places.</summary>
    public void Fill(string pid, Item pack)
    {
        var state = states.Read<EmojiDeckState>(pid);
        var deck = Of(pid, state);
        if (deck.Count >= Places || pack.Emojis.Length == 0) return;
        state.emojis = [.. deck.Union(pack.Emojis).Take(Places)];
        states.Save(state);
    }

    /// <summary>Puts the emojis of a granted pack into the player's deck, and tells the client the deck.</summary>
    /// <param name="grant">The grant that has brought them.</param>
    /// <param name="key">The part of the grant that tells of them: "assets" or "rentAssets".</param>
    /// <param name="pack">A pack of emojis; anything else has none.</param>
    internal void Fill(Grant grant, string key, Item pack)
    {
        if (pack.Emojis.Length == 0) return;
        Fill(grant.Pid, pack);
        grant.Set($"{key}.{pack.Kind}.emojiDeck", Records.ToNode(Of(grant.Pid)));
    }

    public void Choose(string pid, UpdateEmojiDeck choice)
    {
        var state = states.Read<EmojiDeckState>(pid);
        var deck = Of(pid, state);
        if (!items.Emojis(pid).Contains(choice.assetId)) throw new ApiException(ReturnCode.Error, "ITEM_NOT_YOURS");
        var place = choice.assetToReplace.Length == 0 ? deck.Count : deck.IndexOf(choice.assetToReplace);
        // Another window has changed them in the meantime, or there is no free place.
        if (place < 0 || place >= Places || deck.Contains(choice.assetId)) throw new ApiException(ReturnCode.Error, "EMOJI_DECK_CHANGED");
        if (place == deck.Count) deck.Add(choice.assetId);
        else deck[place] = choice.assetId;
        state.emojis = deck;
        states.Save(state);
    }
}
