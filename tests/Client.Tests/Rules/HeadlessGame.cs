/*
 * Builds a simulated room, seats its players and can play the match to its end. Play takes its
 * room from Create, lets p0 start the game and then takes one step after another for whoever's
 * turn it is, throwing when the match gets stuck. A caller that wants to drive the room itself
 * uses Create alone and may pass a messenger; without one, the room's messages go to
 * NobodyListens.
 */
namespace Duzu.Tests;

/// <summary>A whole game without anybody watching.</summary>
public static class HeadlessGame
{
    /// <param name="choose">The pawn to move, given the player and the value; null plays as the computer does.</param>
    public static BaseSimulationRoom Play(RuleType rule, int players, int seed, Func<BaseSimulationRoom, LocalGamePlayer, int>? choose = null,
        Action<BaseSimulationRoom>? afterTurn = null, GameType? gameType = null)
    {
        var time = new RoomTime();
        var room = Create(rule, players, seed, time, gameType);
        room.ProcessMessage("p0", new GameStartActionPacket(false, 0));
        for (var turns = 0; room.IsActive(); turns++)
        {
            // Turns an endless match into an exception that names the seed to repeat it with. A
            // roll and a pawn move count as separate steps here.
            if (turns > 20_000) throw new InvalidOperationException($"{rule} with {players} players and seed {seed} doesn't end");
            if (room.State.GetCurrentActiveUser() is not { } player) throw new InvalidOperationException($"{rule}, seed {seed}: it is nobody's turn");
            // The callback decides pawn moves only; rolls are still left to PlayFor. A pawn that
            // the room refuses makes taken false and ends the match with an exception.
            var moves = choose != null && room.State.GameStateEnum == GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION;
            var taken = moves ? room.ProcessMessage(player.Pid, new PawnMoveActionPacket(player.Index, choose!(room, player), 0)) : room.PlayFor(player);
            if (!taken) throw new InvalidOperationException($"{rule}, seed {seed}: {player.Pid} can't go on in {room.State.GameStateEnum}");
            afterTurn?.Invoke(room);
            // Only games against the clock need time.
            time.Pass(1000);
        }
        return room;
    }

    /// <summary>
    /// Without a gameType, two players get TYPE_1v1 and any other number TYPE_4p, so three sit at a
    /// table of that kind. A row replaces the packed rules.
    /// </summary>
    public static BaseSimulationRoom Create(RuleType rule, int players, int seed, RoomTime time, GameType? gameType = null, IRoomMessenger? messenger = null,
        GameRule? row = null)
    {
        messenger ??= new NobodyListens();
        var room = BaseSimulationRoom.For(rule, messenger, time, new Random(seed));
        room.Initialize(row ?? GameRulesConfiguration.Packed.Rules[rule], gameType ?? (players == 2 ? GameType.TYPE_1v1 : GameType.TYPE_4p), "room");
        for (var i = 0; i < players; i++) room.AddUser(room.CreateNewPlayer($"p{i}", $"Player {i}"));
        return room;
    }
}

/// <summary>
/// The methods are empty and virtual, so a derived messenger overrides just those it wants to hear.
/// </summary>
public class NobodyListens : IRoomMessenger
{
    public virtual void SendRoomJoinAck(BaseSimulationRoom room, LocalGamePlayer player) { }
    public virtual void BroadcastRoomJoinUpdate(BaseSimulationRoom room, LocalGamePlayer player) { }
    public virtual void BroadcastJoinTableUpdateMessage(BaseSimulationRoom room, LocalGamePlayer player) { }
    public virtual void BroadcastUserLeaveMessage(BaseSimulationRoom room, LocalGamePlayer player, int nextIndex) { }
    public virtual void SendCloseConnectionAck(BaseSimulationRoom room, LocalGamePlayer player) { }
    public virtual void SendMoveQueryResponse(BaseSimulationRoom room, LocalGamePlayer player, Dictionary<int, List<CellIdentifier>> cells) { }
    public virtual void BroadcastBootCollect(BaseSimulationRoom room) { }
    public virtual void BroadcastDiceRollUpdate(BaseSimulationRoom room, in TurnReport turn) { }
    public virtual void BroadcastSelfRollAck(BaseSimulationRoom room, in TurnReport turn) { }
    public virtual void BroadcastPawnMoveAck(BaseSimulationRoom room, in TurnReport turn) { }
    public virtual void BroadcastGameEndPacket(BaseSimulationRoom room, GameEndMetaData end, Dictionary<string, PlayerScoreInfo> scores) { }
}
