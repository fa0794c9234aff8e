namespace Duzu;

/// <summary>The free chest of the event hub has been opened.</summary>
public sealed class HubChestClaim
{
    /// <summary>Until the next one: clients' clocks may be wrong.</summary>
    public long secondsLeft;
}
