namespace Duzu;

/// <summary>Who the player knows, and whom they don't want to hear from.</summary>
public sealed partial class Friends
{
    public HashSet<string> blockedFriendPids = [];
    /// <summary>The social-network ids of blocked players, by player id, where they are known.</summary>
    public Dictionary<string, string> blockedPidToSnuid = [];

    public bool IsBlocked(string pid) => pid.Length > 0 && blockedFriendPids.Contains(pid);

    /// <summary>The blocked player behind a social-network id; empty when there is none.</summary>
    public string GetBlockedPidForSnuid(string snuid) =>
        snuid.Length == 0 ? "" : blockedPidToSnuid.FirstOrDefault(entry => entry.Value == snuid).Key ?? "";
}
