namespace Duzu.Tests;

/// <summary>A game with pawns where a test wants them and dice that fall as it says. It remembers what the players were told.</summary>
public sealed class Table : NobodyListens
{
    public RoomTime Time { get; } = new();
    public BaseSimulationRoom Room { get; }
    public List<string> Told { get; } = [];

    public Table(RuleType variant, int[] seats, GameType gameType = GameType.TYPE_4p, GameRule? rule = null, bool helps = false)
    {
        Time.ComputerGames = helps ? new RoomTime.Record { BotGamesPlayed = 10 } : null;
        Room = HeadlessGame.Create(variant, 0, seed: 1, Time, gameType, this, rule);
        Room.TakesOrderedDice = true;
        foreach (var seat in seats)
        {
            var player = Room.CreateNewPlayer($"p{seat}", $"Player {seat}");
            player.SetIndex(seat);
            Room.AddUser(player);
        }
        Room.ProcessMessage($"p{seats[0]}", new GameStartActionPacket(false, 0));
        Told.Clear();
    }

    public LocalGamePlayer this[int seat] => Room.GetPlayerById($"p{seat}")!;
    public int[] Pawns(int seat) => [.. this[seat].PawnPos.Select(pawn => pawn.Value)];

    public Table Place(int seat, params int[] cells)
    {
        this[seat].InitPawnPositions([.. cells]);
        Room.UpdatePlayerProgressionState(this[seat]);
        return this;
    }

    /// <summary>The player whose turn it is rolls this value.</summary>
    public Table Roll(int value, int second = 0)
    {
        var player = Room.State.GetCurrentActiveUser()!;
        Room.ProcessMessage(player.Pid, new DebugDicePacket(value, false, second));
        Assert.True(Room.ProcessMessage(player.Pid, new DiceRollActionPacket(player.Index, "0")));
        return this;
    }

    /// <param name="pawn">The number of the pawn.</param>
    /// <param name="seat">In team games the partner's.</param>
    /// <param name="move">The number of the move among those that can be played now.</param>
    public Table Move(int pawn, int? seat = null, int move = 0)
    {
        var player = Room.State.GetCurrentActiveUser()!;
        Assert.True(Room.ProcessMessage(player.Pid, new PawnMoveActionPacket(seat ?? player.Index, pawn, move)));
        return this;
    }

    public override void BroadcastDiceRollUpdate(BaseSimulationRoom room, in TurnReport turn) =>
        Told.Add($"{turn.Index} rolled {turn.DiceRoll}, next {turn.NextIndex}{(turn.IsWasteTurn ? ", wasted" : "")}{(turn.WinnerRank > 0 ? $", rank {turn.WinnerRank}" : "")}");
    public override void BroadcastPawnMoveAck(BaseSimulationRoom room, in TurnReport turn) =>
        Told.Add($"{turn.Index} moved, next {turn.NextIndex}{(turn.WinnerRank > 0 ? $", rank {turn.WinnerRank}" : "")}");
    public override void BroadcastUserLeaveMessage(BaseSimulationRoom room, LocalGamePlayer player, int nextIndex) =>
        Told.Add($"{player.Pid} left, next {nextIndex}");
    public override void BroadcastGameEndPacket(BaseSimulationRoom room, GameEndMetaData end, Dictionary<string, PlayerScoreInfo> scores) =>
        Told.Add("end: " + string.Join(", ", room.RankVector.Select(record => $"{record.UserId} {record.Rank}")));
}
