namespace Duzu.Backend.Players;

/// <summary>What a game has come to for one player.</summary>
public sealed record GameResult(string Pid, RuleType Rule, GameType Type, long Prize, long Xp, bool Won, int Captures)
{
    public long Bet { get; init; }
    /// <summary>The coins that the player had when the bets were taken.</summary>
    public long Purse { get; init; }
    /// <summary>The kind of table under which a profile counts the game.</summary>
    public GameType Size { get; init; } = Type;
    /// <summary>The percentage of the bet that comes back when nothing was won, with at most <see cref="MostBack"/> coins.</summary>
    public int StakeBack { get; init; }
    /// <summary>The most coins that come back.</summary>
    public int MostBack { get; init; }
    /// <summary>The people who came in after the player, without the partner.</summary>
    public IReadOnlyList<string> Beaten { get; init; } = [];
    /// <summary>The number of pawns that the player has brought home.</summary>
    public int Homes { get; init; }
    public int Sixes { get; init; }
    /// <summary>How many power-ups the player has used.</summary>
    public int PowerUps { get; init; }
    /// <summary>The factor for the points that the game brings in the player's league.</summary>
    public int LeagueFactor { get; init; } = 1;
    /// <summary>The board of another player on which the game was played; empty for none.</summary>
    public string Board { get; init; } = "";
    /// <summary>Whether the player left before the game was over.</summary>
    public bool HasLeft { get; init; }
    /// <summary>Whether the game was a new player's tutorial.</summary>
    public bool IsLesson { get; init; }

    /// <summary>The player's line of the result, which all see.</summary>
    public PlayerEndMeta Line { get; init; } = new();

    /// <summary>What the player hears of the game with the result: features add what it has brought.</summary>
    public WinMeta Win { get; } = new();
}

public sealed record LevelUp(string Pid, int Level, long Xp, long Coins);

/// <summary>Keeps what players have put on their games, and pays what they win.</summary>
[Service]
public sealed class Bets(Database database, PlayerStore players, Purses purses, Features features)
{
    /// <summary>Takes the bet of everyone at a table, or of nobody. Returns the players who can't pay; empty when the game may start.</summary>
    public IReadOnlyList<string> Take(string room, IReadOnlyCollection<string> pids, long bet) => database.Change<IReadOnlyList<string>>(() =>
    {
        var poor = pids.Where(pid => players.Find(pid) is not { } player || player.Coins < bet).ToArray();
        if (poor.Length > 0) return poor;
        foreach (var pid in pids)
        {
            var purse = players.Find(pid)!.Coins;
            purses.Spend(pid, "bet " + room, bet);
            database.Execute("INSERT INTO openBets (room, pid, coins, purse) VALUES ($room, $pid, $coins, $purse)", ("$room", room), ("$pid", pid),
                ("$coins", bet), ("$purse", purse));
        }
        return [];
    });

    /// <summary>
    /// Settles with players whose game is over: each one's bet is spent, and the prize, experience and profile change with
    /// it in one step. Whoever has been settled with already gets nothing more.
    /// </summary>
    /// <param name="stillPlaying">The number of seats that play on. What has been won by then comes out of their open bets: should the game break off later,
    /// they share what is left, and no coin is made.</param>
    public IReadOnlyList<LevelUp> Settle(string room, IReadOnlyCollection<GameResult> results, int stillPlaying = 0, long levelUpCoins = 0) =>
        database.Change<IReadOnlyList<LevelUp>>(() =>
        {
            var levelUps = new List<LevelUp>();
            foreach (var result in results)
            {
                if (TakeOpenBet(room, result.Pid) is not var (bet, purse)) continue;
                // A tutorial costs nothing, and can be had again and again.
                if (result.IsLesson && (result.HasLeft || players.Find(result.Pid)!.GamesPlayed > 0)) continue;
                if (stillPlaying > 0) Reduce(room, result.Prize - bet, stillPlaying);
                var player = players.Find(result.Pid)!;
                var (before, own) = (player.Level, PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp + result.Xp));
                purses.Add(result.Pid, "game " + room, result.Prize, xp: result.Xp);
                // Levels that come with features' rewards are paid with these.
                if (own > before && levelUpCoins > 0) purses.Add(result.Pid, "level " + own, levelUpCoins * (own - before));
                database.Execute("""
                    UPDATE players SET played = played + 1, won = won + $won, earnings = earnings + $prize, captures = captures + $captures WHERE pid = $pid
                    """, ("$pid", result.Pid), ("$won", result.Won ? 1 : 0), ("$prize", result.Prize), ("$captures", result.Captures));
                player.Games.Add(result);
                players.SetGames(result.Pid, player.Games);
                features.Tell(feature =>
                {
                    if (!result.HasLeft || feature.HearsOfAllGames) feature.OnGameFinished(result with { Bet = bet, Purse = purse });
                });
                var now = players.Find(result.Pid)!.Xp;
                var level = PlayerLevelsConfig.Shipped.GetLevelForXp(now);
                if (level <= before) continue;
                levelUps.Add(new(result.Pid, level, now, levelUpCoins * (level - before)));
            }
            return levelUps;
        });

    /// <summary>Takes cash for something that works only in this game. If the game breaks off, the cash is given back with the bet.</summary>
    /// <returns>False when the player has too little; then nothing was taken.</returns>
    public bool Pay(string room, string pid, string what, long cash)
    {
        try
        {
            database.Change(() =>
            {
                purses.Spend(pid, what, cash: cash);
                database.Execute("UPDATE openBets SET cash = cash + $cash WHERE room = $room AND pid = $pid", ("$cash", cash), ("$room", room), ("$pid", pid));
            });
            return true;
        }
        catch (ApiException) { return false; }
    }

    private (long Bet, long Purse)? TakeOpenBet(string room, string pid)
    {
        var bet = database.Query("SELECT coins, purse FROM openBets WHERE room = $room AND pid = $pid", row => (row.GetInt64(0), row.GetInt64(1)),
            ("$room", room), ("$pid", pid));
        database.Execute("DELETE FROM openBets WHERE room = $room AND pid = $pid", ("$room", room), ("$pid", pid));
        return bet.Count == 0 ? null : bet[0];
    }

    /// <summary>Notes that the player has already got back some coins of a lost bet: they aren't returned again should the game break off.</summary>
    public void Forgo(string room, string pid, long coins) =>
        database.Execute("UPDATE openBets SET coins = MAX(0, coins - $coins) WHERE room = $room AND pid = $pid", ("$room", room),
            ("$pid", pid), ("$coins", coins));

    /// <summary>Takes each seat's share of the coins from the bets that are still open; computer players have none.</summary>
    private void Reduce(string room, long coins, int seats)
    {
        var pids = database.Query("SELECT pid FROM openBets WHERE room = $room ORDER BY pid", row => row.GetString(0), ("$room", room));
        for (var seat = 0; seat < pids.Count && coins > 0; seat++)
            database.Execute("UPDATE openBets SET coins = MAX(0, coins - $share) WHERE room = $room AND pid = $pid",
                ("$room", room), ("$pid", pids[seat]), ("$share", coins * (seat + 1) / seats - coins * seat / seats));
    }

    /// <summary>Gives back the bets of games that never ended: a table that broke up, or all of them after a crash.</summary>
    public void Return(string? room = null) => database.Change(() =>
    {
        // Tables close all the time: each looks at its own.
        var which = room == null ? "" : " WHERE room = $room";
        var bets = database.Query("SELECT room, pid, coins, cash FROM openBets" + which,
            row => (Room: row.GetString(0), Pid: row.GetString(1), Coins: row.GetInt64(2), Cash: row.GetInt64(3)), ("$room", room));
        foreach (var bet in bets)
        {
            purses.Add(bet.Pid, "returned " + bet.Room, bet.Coins, bet.Cash);
            features.Tell(feature => feature.OnGameBroken(bet.Pid, bet.Room, bet.Coins));
        }
        if (bets.Count > 0) database.Execute("DELETE FROM openBets" + which, ("$room", room));
    });
}
