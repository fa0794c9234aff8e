namespace Duzu;

/// <summary>What an entry has to say once, in a bubble beside it.</summary>
/// <param name="Id">Nobody hears the same twice.</param>
/// <param name="Token">A sentence.</param>
public record LobbyNews(string Id, string Token)
{
    public Dictionary<string, string>? Args { get; init; }
    /// <summary>The entry's own, when there is none.</summary>
    public string Picture { get; init; } = "";
    public Func<long>? SecondsLeft { get; init; }
    /// <summary>For how many seconds it's to be seen, where a server says so.</summary>
    public float? Stays { get; init; }
    /// <summary>Called when it has been said: who remembers that by themselves says it only once, too.</summary>
    public Action? OnShowAction { get; init; }
    public bool IsSeen => OnShowAction == null && DuzuCache.LobbyNewsSeen.Contains(Id);
    /// <summary>What a tap opens, when that isn't what the entry opens.</summary>
    public Action? OnSliderButtonClick { get; init; }
}

/// <summary>Something to do there, with a button that says what.</summary>
public sealed record EventHubTaskTryMeta(string Id, string taskTitle) : LobbyNews(Id, taskTitle)
{
    public string buttonCta { get; init; } = "CLAIM_NOW_TOKEN";
}
