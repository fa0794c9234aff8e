namespace Duzu;

/// <summary>The puzzles of an event, and what the player has uncovered of them.</summary>
public sealed class PuzzleInfo
{
    public int tokens;
    /// <summary>In the order in which they are played.</summary>
    public PuzzlePage[] pages = [];
    /// <summary>For all of them together.</summary>
    public JSONNode reward = JSONNode.None;
    public bool hasCollected;

    public int CompletedPages => pages.Count(page => page.IsCompleted);
    public bool IsCompleted => pages.Length > 0 && pages.All(page => page.IsCompleted);
    /// <summary>The puzzle in play; null when all are done.</summary>
    public PuzzlePage? Current => Array.Find(pages, page => !page.IsCompleted);

    public PuzzleInfo() { }

    /// <param name="config">The event.</param>
    /// <param name="player">What the player has in it.</param>
    /// <param name="waits">A puzzle's reward, or that for all, can be collected.</param>
    public PuzzleInfo(EventConfig config, PlayerSpecificData player, Func<string, bool> waits)
    {
        var configured = config.FeatureMeta?.Collection?.Pages ?? [];
        tokens = player.GetCurrencyCount(PuzzleTokens.Currency);
        pages = [.. OrderOf(config).Where(configured.ContainsKey).Select(id => new PuzzlePage(id, configured[id], player.GetPage(id), waits(id)))];
        (reward, hasCollected) = (config.FinalReward, IsCompleted && !waits(""));
    }

    /// <summary>Groups of ids; each counts once.</summary>
    private static IEnumerable<string> OrderOf(EventConfig config) =>
        (config.FeatureMeta?.CustomMeta?.UnlockStrategy["typeToTaskMapping"]["event"]["pages"] ?? JSONNode.None).Where(group => group.IsArray).SelectMany(group => group.Texts()).Distinct();
}

/// <summary>One picture under its pieces, which are counted row by row from the upper left.</summary>
public sealed class PuzzlePage
{
    public string id = "";
    /// <summary>Its name in the bundle.</summary>
    public string assetId = "";
    public int rows, columns;
    /// <summary>Tokens for each piece.</summary>
    public int[] costs = [];
    public bool[] revealed = [];
    public JSONNode reward = JSONNode.None;
    public bool hasCollected;

    public PuzzlePage() { }

    public PuzzlePage(string id, EventConfig config, PlayerSpecificData.Page? player, bool waits)
    {
        var cards = (config.FeatureMeta?.Collection?.Cards ?? []).OrderBy(card => int.TryParse(card.Key, out var number) ? number : int.MaxValue).ThenBy(card => card.Key, StringComparer.Ordinal).ToArray();
        (this.id, assetId, rows, columns) = (id, config.ClientMeta?.AssetId ?? id, config.ClientMeta?.Row ?? 0, config.ClientMeta?.Col ?? 0);
        (costs, revealed) = ([.. cards.Select(card => card.Value.FeatureMeta.Cost?.Amount ?? 0)], [.. cards.Select(card => player?.CardCount(card.Key) > 0)]);
        (reward, hasCollected) = (config.FinalReward, IsCompleted && !waits);
    }

    public bool IsCompleted => revealed.Length > 0 && revealed.All(open => open);

    public bool HasRevealablePiece(int tokens) => costs.Where((cost, i) => !revealed[i] && cost <= tokens).Any();
}
