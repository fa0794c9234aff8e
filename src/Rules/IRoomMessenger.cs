namespace Duzu;

/// <summary>Whom a room tells what happens. It may ask the room anything while it is told.</summary>
public interface IRoomMessenger
{
    void SendRoomJoinAck(BaseSimulationRoom room, LocalGamePlayer player);
    void BroadcastRoomJoinUpdate(BaseSimulationRoom room, LocalGamePlayer player);
    void BroadcastJoinTableUpdateMessage(BaseSimulationRoom room, LocalGamePlayer player);
    void BroadcastUserLeaveMessage(BaseSimulationRoom room, LocalGamePlayer player, int nextIndex);
    void SendCloseConnectionAck(BaseSimulationRoom room, LocalGamePlayer player);
    void SendMoveQueryResponse(BaseSimulationRoom room, LocalGamePlayer player, Dictionary<int, List<CellIdentifier>> cells);

    void BroadcastBootCollect(BaseSimulationRoom room);
    void BroadcastDiceRollUpdate(BaseSimulationRoom room, in TurnReport turn);
    void BroadcastSelfRollAck(BaseSimulationRoom room, in TurnReport turn);
    void BroadcastPawnMoveAck(BaseSimulationRoom room, in TurnReport turn);
    void BroadcastGameEndPacket(BaseSimulationRoom room, GameEndMetaData end, Dictionary<string, PlayerScoreInfo> scores);
}

/// <summary>The result of a roll or a move.</summary>
public readonly ref struct TurnReport
{
    public required LocalGamePlayer Player { get; init; }
    /// <summary>The player's seat, which a player who has just finished no longer holds.</summary>
    public required int Index { get; init; }
    /// <summary>
    /// The seat that rolls next: after a roll that gives another, the player's own. -1 when the player now chooses a pawn, or goes on after a move.
    /// </summary>
    public int NextIndex { get; init; }
    public int DiceRoll { get; init; }
    /// <summary>The value of the second die; 0 in games with one.</summary>
    public int SecondDiceRoll { get; init; }
    public DiceRollType DiceRollType { get; init; }
    public bool IsWasteTurn { get; init; }
    /// <summary>Whether the player now chooses a pawn.</summary>
    public bool AwaitsMove { get; init; }
    /// <summary>The rank with which the player finished; 0 while it plays on.</summary>
    public int WinnerRank { get; init; }
    public string PowerupId { get; init; }
    public TurnMetaData Turn { get; init; }
}
