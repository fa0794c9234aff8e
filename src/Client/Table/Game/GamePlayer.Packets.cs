namespace Duzu;

/// <summary>The turn and the pawns as the server reports them.</summary>
public partial class GamePlayer
{
    /// <summary>The pawns that each value of the dice can move, as the server has worked them out.</summary>
    public Dictionary<int, List<PawnIdentifier>> PawnHighlightMap { get; set; } = noHighlights_;
    public Dictionary<int, int> MoveIndexMap { get; private set; } = noMoves_;
    /// <summary>The cells to which each value would lead, in answer to a query.</summary>
    public Dictionary<int, List<CellIdentifier>> PowerupHighlightCellMap { get; private set; } = noCells_;

    private static readonly Dictionary<int, List<PawnIdentifier>> noHighlights_ = [];
    private static readonly Dictionary<int, int> noMoves_ = [];
    private static readonly Dictionary<int, List<CellIdentifier>> noCells_ = [];

    /// <summary>
    /// The player's points and rank, in games that are played for points, with the time of their last change and, in a team, the player's own part of the
    /// points.
    /// </summary>
    public PlayerScoreInfo ScoreInfo { get; private set; } = noScore_;
    private static readonly PlayerScoreInfo noScore_ = new();

    public RematchStatus RematchStatus { get; set; }
    /// <summary>Whether the pawns may enter their home lane.</summary>
    public bool CanEnterHouse { get; set; }
    /// <summary>The number of captures in the match that aren't in the player's profile yet.</summary>
    public int Captures { get; set; }
    /// <summary>The number of turns that the player has had in the match.</summary>
    public int RoundCount { get; private set; }

    public void IncrementRoundCount() => RoundCount++;

    public void InitWithPlayerInfo(PlayerInfo record)
    {
        InitPerson(record);
        Index = record.index;
        State = record.state;
        AutoPlay = record.autoplay;
        TeamId = record.TeamId;
        SelfGameCompleted = record.SelfGameCompleted;
        Captures = record.Captures;
        CanEnterHouse = record.CanEnterHouse;
        Rank = record.rank;
        Score = record.gameScore;
        PawnHighlightMap = record.PawnHighlight;
        MoveIndexMap = record.MoveIndexMap;
        PawnPos.Replace(record.pawnIndexes);
        DiceDealt = record.PendingDiceRoll != 0 ? record.PendingDiceRoll : -1;
        DoubleDiceDealt = record.PreviousDiceRoll is [var first, var second, ..] && record.AvailableValues.Count() > 1 ? [first, second] : noDice_;
        ScoreInfo = new() { Rank = record.rank, Score = record.gameScore, OwnScore = record.ownScore, LastScoreUpdatedTime = record.lastScoreUpdatedTime };
        ReadPowerups(record, "init_with_player_info");
    }

    /// <summary>Stores what the server says of the player as the game starts.</summary>
    public void UpdateBootCollect(BootCollectPacket packet)
    {
        if (packet.PlayerInfoMap?.Values.FirstOrDefault(record => record.index == Index) is { } record) UpdateBoot(record);
        State = UserGameState.ACTIVE;
    }

    private void UpdateBoot(PlayerInfo record)
    {
        Coins = record.cashInHand;
        Cash = record.gems;
        State = record.state;
        if (record.TeamId.Length > 0) TeamId = record.TeamId;
        profileMeta = record.profileMeta;
        Rank = record.rank;
        Score = record.gameScore;
        ScoreInfo = noScore_;
        PawnPos.Replace(record.pawnIndexes);
        ReadPowerups(record, "update_boot");
    }

    public void UpdateAfterJoinTable(JoinTablePacket packet)
    {
        Index = packet.Index;
        RematchStatus = (RematchStatus)packet.RematchStat;
        PawnPos.Replace(packet.PawnIndexes);
        foreach (var team in packet.TeamMap.Values)
            if (team.HasUser(Pid)) TeamId = team.TeamId;
    }

    public void UpdatePawnPostion(PawnMovementInfo movement) => PawnPos[movement.PawnId] = movement.FinalPos;

    public void OnSelfRollAck(SelfRollAckPacket packet) => (DiceDealt, PawnHighlightMap) = (packet.DiceRoll, packet.PawnHighlight);

    public void OnDiceRollAck(DiceRollAckPacket packet)
    {
        SelfGameCompleted |= packet.SelfGameCompleted;
        // Nothing is left to play when the server has moved already, or nobody could.
        var played = packet.PawnProgressArray.Count > 0 || packet.IsWasteTurn;
        DiceDealt = played ? -1 : packet.DiceRoll;
        DoubleDiceDealt = played || packet.Dice is not [_, _] ? noDice_ : packet.Dice;
        PawnHighlightMap = packet.PawnHighlight;
        MoveIndexMap = packet.MoveIndexMap;
        if (UsePowerup(packet.PowerupId, packet.diceRollType == DiceRollType.REROLL_USED, packet.PowerupCount, packet.PowerupPrice, packet.PlayerCurrency,
            packet.NextPowerupPrice))
            return;
        SyncPowerupGrant(packet.PowerupCount, packet.PowerupPrice, packet.NextPowerupPrice);
        TakeBackPaidAhead();
    }

    public void OnAutoplayUpdate(AutoplayPacket packet) => AutoPlay = packet.Autoplay;

    public void OnPawnMoveAck(PawnMoveAckPacket packet)
    {
        SelfGameCompleted |= packet.SelfGameCompleted;
        DiceDealt = -1;
        if (packet.PawnHighlight.Count == 0) DoubleDiceDealt = noDice_;
        PawnHighlightMap = packet.PawnHighlight;
        MoveIndexMap = packet.MoveIndexMap;
        SyncPowerupGrant(packet.PowerupCount, packet.PowerupPrice, packet.NextPowerupPrice);
    }

    /// <summary>Updates the player's power-ups after the last roll of the game, which may have used one.</summary>
    public void OnGameEnd(GameEndPacket packet) =>
        UsePowerup(packet.PowerupId, packet.diceRollType == DiceRollType.REROLL_USED, packet.PowerupCount, packet.PowerupPrice, null, -1);

    public void UpdatePowerupHighLightCells(MoveQueryResponsePacket packet) => PowerupHighlightCellMap = packet.MovePosMap;

    public void ScoreUpdate(PlayerScoreInfo score) => (Rank, Score, ScoreInfo) = (score.Rank, score.Score, score);

    public void UpdatePlayerWon()
    {
        State = UserGameState.INACTIVE;
        DiceDealt = -1;
    }
}
