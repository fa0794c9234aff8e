namespace Duzu;

/// <summary>What an entry has to say once, in a bubble beside it.</summary>
/// <param name="Id">The news' name: nobody hears the same twice.</param>
/// <param name="Token">The token of a sentence.</param>
public record LobbyNews(string Id, string Token)
{
    public Dictionary<string, string>? Args { get; init; }
    /// <summary>The picture beside the news; the entry's own, when there is none.</summary>
    public string Picture { get; init; } = "";
    public Func<long>? SecondsLeft { get; init; }
    /// <summary>Seconds for which the news is shown, where a server says so.</summary>
    public float? Stays { get; init; }
    /// <summary>Called when the news has been shown, for a feature that remembers by itself what it has told.</summary>
    public Action? OnShowAction { get; init; }
    public bool IsSeen => OnShowAction == null && DuzuCache.LobbyNewsSeen.Contains(Id);
    /// <summary>What a tap does, when that isn't to open the entry.</summary>
    public Action? OnSliderButtonClick { get; init; }
}

/// <summary>News of something to do, with a button that says what.</summary>
public sealed record EventHubTaskTryMeta(string Id, string taskTitle) : LobbyNews(Id, taskTitle)
{
    public string buttonCta { get; init; } = "CLAIM_NOW_TOKEN";
}
