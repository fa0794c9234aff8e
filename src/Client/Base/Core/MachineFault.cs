namespace Duzu;

/// <summary>What this machine lacks, in words for players. The game goes on without what needs it.</summary>
/// <param name="Text">The token of the text that players read.</param>
/// <param name="Where">A file, a folder or a port.</param>
public sealed record MachineFault(string Text, string Where)
{
    /// <summary>What keeps the server that the game brings from running; null when it runs.</summary>
    public static MachineFault? Server { get; set; }
    /// <summary>What keeps the game from remembering anything; null when it can.</summary>
    public static MachineFault? Memory { get; } = AppFolder.ReadOnly is { } folder ? new("NOTHING_IS_REMEMBERED", folder) : null;

    public bool IsTold { get; set; }
}
