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

    /// <param name="id">Two dice have one for each; a throw that was taken back has none.</param>
    public static void Know(string id)
    {
        var seen = DuzuCache.PowerupsSeen;
        if (id == Powers.MULTIROLL2.Id()) id = Powers.MULTIROLL1.Id();
        seen.games[id] = Games + 1;
        if (id.Length == 0) id = "reroll";
        if (!seen.used.Contains(id)) seen.used.Add(id);
        DuzuCache.PowerupsSeen = seen;
    }
}

public sealed class PowerupsSeen
{
    public List<string> used = [];
    /// <summary>By power-up, in how many games the player has had it.</summary>
    public Dictionary<string, int> games = [];
}

public static partial class DuzuCache
{
    public static PowerupsSeen PowerupsSeen { get => powerupsSeen_.Value ?? new(); set => powerupsSeen_.Value = value; }
    private static readonly CacheValue<PowerupsSeen?> powerupsSeen_ = Record<PowerupsSeen>(PerPlayer("tw:t:powerupsSeen"));
}
