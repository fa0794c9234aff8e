namespace Duzu;

/// <summary>What came with a level is new until the player has tried it, or has left it aside for some games.</summary>
internal static class NewPowerups
{
    private const int Games = 4;

    private static IEnumerable<string> Of(GamePlayer me) =>
        from power in me.PowerUps ?? [] where int.TryParse(power.Value, out var level) && level > 1 && me.Level >= level select power.Key;

    public static bool IsNew(GamePlayer me, string id) => Of(me).Contains(id) && DuzuCache.PowerupsSeen.games.GetValueOrDefault(id) <= Games;

    /// <summary>One more in which the player could have tried them.</summary>
    public static void CountGame(GamePlayer? me)
    {
        var seen = DuzuCache.PowerupsSeen;
        foreach (var id in me != null ? Of(me) : []) seen.games[id] = seen.games.GetValueOrDefault(id) + 1;
        DuzuCache.PowerupsSeen = seen;
    }

    /// <param name="id">Two dice have one for each.</param>
    public static void Know(string id)
    {
        var seen = DuzuCache.PowerupsSeen;
        seen.games[id == Powers.MULTIROLL2.Id() ? Powers.MULTIROLL1.Id() : id] = Games + 1;
        DuzuCache.PowerupsSeen = seen;
    }
}

/// <summary>By power-up, in how many games the player has had it.</summary>
public sealed class PowerupsSeen
{
    public Dictionary<string, int> games = [];
}

public static partial class DuzuCache
{
    public static PowerupsSeen PowerupsSeen { get => powerupsSeen_.Value ?? new(); set => powerupsSeen_.Value = value; }
    private static readonly CacheValue<PowerupsSeen?> powerupsSeen_ = Record<PowerupsSeen>(PerPlayer("tw:t:powerupsSeen"));
}
