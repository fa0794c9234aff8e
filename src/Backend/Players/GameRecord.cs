namespace Duzu.Backend.Players;

/// <summary>How a player has fared: games by rule and type, wins by type, and wins in a row.</summary>
public sealed class GameRecord
{
    /// <summary>Accounts cost nothing: what one brings others waits until it has played against so many different strangers.</summary>
    public const int Known = 3;
    /// <summary>After as many games its coins are worth the time that they took, and it may give them away by leaving.</summary>
    private const int Regular = 20;
    /// <summary>Coins that others can win from an account in one game, for each that it has played among strangers.</summary>
    private const int AtStakeForGame = 100;

    public Dictionary<int, Dictionary<int, int>> rules = [];
    public Dictionary<int, int> won = [];
    public int streak, bestStreak;
    /// <summary>By type, those that were played and not given up; null as long as nobody has counted them apart.</summary>
    public Dictionary<int, int>? played;
    /// <summary>Different strangers among them, of whom the computer is one; null as long as nobody has counted them.</summary>
    public int? opponents;
    public bool hasMetComputer;
    /// <summary>Whoever pays is no account that cost nothing, and may lose what was bought.</summary>
    public bool hasPaid;

    private int PlayedOf(int type) => (played ?? CountAll()).GetValueOrDefault(type);
    private Dictionary<int, int> CountAll() =>
        rules.Values.SelectMany(types => types).GroupBy(type => type.Key, type => type.Value).ToDictionary(type => type.Key, games => games.Sum());

    public int WithFriends => PlayedOf((int)GameType.TYPE_PRIVATE);
    public bool IsKnown => hasPaid || IsRegular || (opponents ?? AmongStrangers) >= Known;
    public bool IsRegular => AmongStrangers >= Regular;
    /// <summary>Higher stakes could be what somebody's second account began with.</summary>
    public long MostToLose => hasPaid ? long.MaxValue : Math.Max(1, AmongStrangers) * AtStakeForGame;
    public int AmongStrangers => PlayedOf((int)GameType.TYPE_1v1) + PlayedOf((int)GameType.TYPE_2v2) + PlayedOf((int)GameType.TYPE_4p);

    public void Add(GameResult result)
    {
        var (rule, type) = ((int)result.Rule, (int)result.Type);
        played ??= CountAll();
        if (result is { Pays: true, IsLesson: false })
        {
            opponents = (opponents ?? AmongStrangers) + (result.HasNewOpponent ? 1 : 0);
            hasMetComputer |= result.HasComputer;
        }
        if (result is { Pays: true, IsLesson: false } or { Type: GameType.TYPE_PRIVATE, WasPlayed: true }) played[type] = played.GetValueOrDefault(type) + 1;
        if (!rules.TryGetValue(rule, out var all)) rules[rule] = all = [];
        all[type] = all.GetValueOrDefault(type) + 1;
        if (result.WasGivenUp && result.Won) return;
        if (result.Won) won[type] = won.GetValueOrDefault(type) + 1;
        streak = result.Won ? streak + 1 : 0;
        bestStreak = Math.Max(bestStreak, streak);
    }
}
