namespace Duzu;

public static partial class DuzuCache
{
    private const string MutedPlayersKey = "tw:t:mutedPlayers_";

    /// <summary>Whom the player doesn't want to hear.</summary>
    public static List<string> MutedPlayers
    {
        get => Store.GetStringListFromCache(MutedPlayersKey + Pid) ?? [];
        set => Store.SaveStringListToCache(MutedPlayersKey + Pid, value);
    }
}
