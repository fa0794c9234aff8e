namespace Duzu;

/// <summary>The player has shared how a game has ended.</summary>
public sealed class ShareResult
{
    public string duid = "";
    /// <summary>"Result" or "2v2Result".</summary>
    public string context = "";
    /// <summary>Each game counts.</summary>
    [WhichOne] public string? game;
}
