namespace Duzu;

/// <summary>Players who broke the rules.</summary>
public sealed partial class UserController
{
    /// <summary>How the lobby speaks to a player who broke the rules: 0 not at all, 1 coins were seized, 2 they can buy themselves free, 3 blocked.</summary>
    public int GetJailingPopupType() => user_?.JailingData switch
    {
        null => 0,
        { isBlocked: true } => 3,
        { coinPackId.Length: > 0 } => 2,
        { coinsSeized: > 0 } => 1,
        _ => 0,
    };

    public bool ShouldJailUser() => isUserFetchComplete_ && GetJailingPopupType() switch
    {
        0 => false,
        1 => !DuzuCache.IsCoinSeizePopupShown || (float)user_!.JailingData.coinsSeized != DuzuCache.CurrentSeizedCoins,
        _ => true,
    };

    /// <summary>Whether the player is kept from joining games.</summary>
    public bool IsGameBlocked() => GetJailingPopupType() switch
    {
        0 => false,
        1 => !DuzuCache.IsCoinSeizePopupShown,
        _ => true,
    };
}
