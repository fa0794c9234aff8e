namespace Duzu;

/// <summary>The album of the season, and what the player has of it.</summary>
public sealed class AlbumInfo
{
    public AlbumPage[] pages = [];
    /// <summary>For all pages together.</summary>
    public JSONNode reward = JSONNode.None;
    public bool hasCollected;

    public int OwnedCards => pages.Sum(page => page.OwnedCards);
    public int TotalCards => pages.Sum(page => page.CardIds.Length);
    public int CompletedPages => pages.Count(page => page.IsCompleted);
    public bool IsCompleted => pages.Length > 0 && pages.All(page => page.IsCompleted);

    public AlbumInfo() { }

    /// <param name="config">The album.</param>
    /// <param name="player">What the player has of it.</param>
    /// <param name="waits">A page's reward, or that for all, can be collected.</param>
    public AlbumInfo(EventConfig config, PlayerSpecificData player, Func<string, bool> waits)
    {
        pages = [.. (config.FeatureMeta?.Collection?.Pages ?? []).OrderBy(page => page.Key, StringComparer.Ordinal).Select(page => new AlbumPage(page.Key, page.Value, player.GetPage(page.Key), waits(page.Key)))];
        (reward, hasCollected) = (config.FinalReward, IsCompleted && !waits(""));
    }
}

/// <summary>Stickers that belong together.</summary>
public sealed class AlbumPage
{
    public string id = "";
    /// <summary>By the page and their own key: "kitchen-1".</summary>
    public string[] CardIds = [];
    /// <summary>Of each sticker: one to five stars, and how many of it the player has.</summary>
    public int[] rarity = [], count = [];
    public JSONNode reward = JSONNode.None;
    public bool hasCollected;

    public AlbumPage() { }

    public AlbumPage(string id, EventConfig config, PlayerSpecificData.Page? player, bool waits)
    {
        var cards = (config.FeatureMeta?.Collection?.Cards ?? []).OrderBy(card => int.TryParse(card.Key, out var number) ? number : int.MaxValue).ThenBy(card => card.Key, StringComparer.Ordinal).ToArray();
        (this.id, CardIds) = (id, [.. cards.Select(card => $"{id}-{card.Key}")]);
        (rarity, count) = ([.. cards.Select(card => card.Value.FeatureMeta.Rarity ?? 1)], [.. cards.Select(card => player?.CardCount(card.Key) ?? 0)]);
        (reward, hasCollected) = (config.FinalReward, IsCompleted && !waits);
    }

    public int OwnedCards => count.Count(owned => owned > 0);
    public bool IsCompleted => count.Length > 0 && OwnedCards == count.Length;
}
