namespace Duzu;

/// <summary>Says that the player has shared how a game has ended.</summary>
public sealed class ShareResult
{
    public string duid = "";
    /// <summary>"Result" or "2v2Result".</summary>
    public string context = "";
    /// <summary>The id of the game whose result was shared: each game counts.</summary>
    [WhichOne] public string? game;
}
