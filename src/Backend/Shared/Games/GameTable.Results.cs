namespace Duzu.Backend.Games;

// Ranks become prizes. The purse, the profile and the experience of a player change in one step, once.
public sealed partial class GameTable
{
    private Prizes prizes_;
    /// <summary>The coins that people have put into this game.</summary>
    private long pot_;
    private readonly HashSet<string> settled_ = [];
    /// <summary>The results of people whose seats the computer has taken over.</summary>
    private readonly List<GameResult> forfeits_ = [];
    /// <summary>The players who have been liked, and by whom.</summary>
    private readonly Dictionary<string, HashSet<string>> likes_ = [];

    internal Prizes Prizes => prizes_;

    /// <summary>
    /// The coins that the player wins by coming in first. In a private team game that is all that was put in, shared by the people in the team: beside the
    /// computer a player has all of it.
    /// </summary>
    internal long FirstPrizeOf(LocalGamePlayer player) => State == RoomState.ACTIVE && Kind is { IsPrivate: true, Mode: GameType.TYPE_2v2 }
        ? pot_ / Math.Max(1, players_.Count(other => !other.IsABot && other.TeamId == player.TeamId))
        : prizes_.First;

    /// <summary>Pays whoever has a rank by now, before anybody is told, and at the end settles with everybody.</summary>
    /// <returns>The results with which it has settled.</returns>
    internal IReadOnlyList<GameResult> SettleRanks()
    {
        var hasEnded = !room_.IsActive();
        // Friends win from each other: the computer has put nothing in.
        var players = players_.Where(player => !Kind.IsPrivate || !player.IsABot).Select(player => player.Pid).ToHashSet();
        var records = room_.RankVector.Where(record => players.Contains(record.UserId)).ToArray();
        foreach (var level in records.Where(record => record.Rank > 0).GroupBy(record => record.Rank))
        {
            // A team takes its two places also when the computer has one of them.
            var before = Kind.Mode == GameType.TYPE_2v2 ? Partners * (level.Key - 1) : records.Count(record => record.Rank > 0 && record.Rank < level.Key);
            foreach (var record in level.Where(record => !settled_.Contains(record.UserId))) record.Reward = prizes_.Share(before, level.Count());
        }
        if (hasEnded && Kind.IsPrivate) ShareRest(records);
        foreach (var player in players_)
        {
            if (room_.RankVector.Find(record => record.UserId == player.Pid) is not { } record) continue;
            var person = PersonOf(player);
            record.Avatar = record.SnAvatarId = person.Avatar;
            record.PicUrlID = person.Picture;
            record.FrameId = person.Looks?.Used.GetValueOrDefault("frame") ?? "";
        }
        var results = players_.Where(player => !player.IsABot && !settled_.Contains(player.Pid) && (hasEnded || room_.GetPlayerRank(player.Pid) > 0))
            .Select(Result)
            .Concat(hasEnded ? forfeits_ : []).ToArray();
        var stillPlaying = hasEnded ? 0 : players.Count - records.Count(record => record.Rank > 0);
        foreach (var levelUp in server_.Bets.Settle(Instance, results, stillPlaying, Settings.LevelUpCoins)) messenger_.SendLevelUp(levelUp);
        foreach (var result in results)
        {
            settled_.Add(result.Pid);
            if (!guests_.TryGetValue(result.Pid, out var guest)) continue;
            guest.Player = server_.Players.Find(result.Pid) ?? guest.Player;
            guest.Place.IsDecided = true;
        }
        if (hasEnded) Finish();
        return results;
    }

    /// <summary>
    /// Adds what is left of friends' bets to their prizes, as no coin is lost among friends. It goes to the first of those who haven't been paid yet
    /// or, when none of them has a rank, to whoever was the last to go.
    /// </summary>
    private void ShareRest(PlayerEndMeta[] friends)
    {
        var unpaid = friends.Where(record => !settled_.Contains(record.UserId)).ToArray();
        PlayerEndMeta[] first = [.. unpaid.Where(record => record.Rank > 0).GroupBy(record => record.Rank).MinBy(level => level.Key) ?? unpaid.TakeLast(1)];
        var rest = pot_ - friends.Sum(record => record.Reward);
        for (var i = 0; i < first.Length; i++) first[i].Reward += rest * (i + 1) / first.Length - rest * i / first.Length;
    }

    private GameResult Result(LocalGamePlayer player)
    {
        var rank = room_.GetPlayerRank(player.Pid);
        var line = room_.RankVector.Find(record => record.UserId == player.Pid) ?? new();
        var xp = PawnXpOf(player.Pid) * PerksOf(player.Pid).BoosterXpFactor
            * (player.NumberOfPawnsKilled + player.NumberOfCompletedPawns + (rank > 0 ? 1 : 0));
        return new(player.Pid, Kind.Rule, Kind.Type, line.Reward, xp, rank == 1, player.NumberOfPawnsKilled)
        {
            Line = line, Size = Kind.Mode.ForPlayers(players_.Length), StakeBack = PerksOf(player.Pid).StakeBack,
            MostBack = PerksOf(player.Pid).MostBack, LeagueFactor = PerksOf(player.Pid).LeagueFactor,
            Homes = player.NumberOfCompletedPawns, Sixes = player.AllSixes,
            PowerUps = PerksOf(player.Pid).Used, Board = BoardOfOthers(player.Pid), HasLeft = !guests_.ContainsKey(player.Pid),
            IsLesson = Kind.IsTutorial,
            // Whoever has no rank yet comes in later, or has left.
            Beaten = [.. RivalsOf(player).Where(other => rank > 0 && room_.GetPlayerRank(other) is var place && (place < 1 || place > rank))],
        };
    }

    /// <summary>Lets features hear that a player has lost their stake, by the game's result or by leaving. A player who left before was told then.</summary>
    /// <param name="told">What the player hears of the end; features may add to it.</param>
    internal void TellOfLoss(string pid, GameExitData told)
    {
        var line = room_.RankVector.Find(record => record.UserId == pid);
        var lost = Kind.Bet - (line?.RecoverCoin ?? 0);
        if (lost == 0 || Kind.IsPrivate || line?.Reward > 0 || !guests_.ContainsKey(pid)) return;
        server_.Features.Tell(feature => feature.OnStakeLost(pid, Id, Instance, lost, told));
    }

    /// <summary>The people in the game who play against this one.</summary>
    private IEnumerable<string> RivalsOf(LocalGamePlayer player) =>
        players_.Where(other => other != player && !other.IsABot && !(Kind.Mode == GameType.TYPE_2v2 && other.TeamId == player.TeamId))
            .Select(other => other.Pid);

    /// <summary>Ends the game: its players may begin another one, here or elsewhere.</summary>
    private void Finish()
    {
        turnTimer_?.Dispose();
        foreach (var guest in guests_.Values) server_.Release(guest.Place);
        State = RoomState.WAITING_FOR_REMATCH;
        // Only the host can ask friends to play again, and their link may be cut: there is time for it as long as the table stands.
        WaitForRematch(Kind.IsPrivate ? Settings.KeepAfterEnd : Settings.RematchTime);
        Plan(Settings.KeepAfterEnd, Close);
    }
}
