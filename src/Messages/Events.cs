namespace Duzu;

/// <summary>The free chest of the event hub has been opened.</summary>
public sealed class HubChestClaim
{
    /// <summary>Until the next one: clients' clocks may be wrong.</summary>
    public long secondsLeft;
}

/// <summary>Something has fallen out of what the player touched in the lobby.</summary>
public sealed class LobbyFind
{
    /// <summary>Finds that remain for the day.</summary>
    public int left;
}
