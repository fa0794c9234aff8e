using static Duzu.PacketConstants.FID;

namespace Duzu;

public partial class LocalGameplayMessenger
{
    public virtual void BroadcastBootCollect(BaseSimulationRoom room)
    {
        var mp = Start(room);
        mp[INSTANCE_ID] = room.InstanceId;
        mp[INDEX] = room.State.CurrentIndex;
        mp[GAME_TIMER] = room.GameTimeLeft;
        Broadcast(room, "BC", mp);
    }

    public virtual void BroadcastDiceRollUpdate(BaseSimulationRoom room, in TurnReport turn)
    {
        if (turn.WinnerRank > 0) OnRanked(room);
        var mp = StartTurn(room, turn);
        mp[DICE_ROLL] = GetDice(turn.DiceRoll, turn.SecondDiceRoll);
        mp[DICE_ROLL_TYPE] = (int)turn.DiceRollType;
        mp[WASTE_TURN] = turn.IsWasteTurn;
        mp[POWERUP_ID] = turn.PowerupId;
        mp[SHOULD_SHOW_HIGHLIGHT] = true;
        mp[PAWN_MOVEMENT] = GetMovements(room, turn.Turn);
        Broadcast(room, "DRA", mp);
    }

    public void BroadcastSelfRollAck(BaseSimulationRoom room, in TurnReport turn)
    {
        var mp = Start(room);
        mp[USER_ID] = turn.Player.Pid;
        mp[INDEX] = turn.Index;
        mp[DICE_ROLL] = turn.DiceRoll;
        mp[PAWN_HIGHLIGHT] = GetHighlights(room, turn);
        // The others see the throw that stands.
        Send(room, turn.Player, "SRA", mp);
    }

    public virtual void BroadcastPawnMoveAck(BaseSimulationRoom room, in TurnReport turn)
    {
        if (turn.WinnerRank > 0) OnRanked(room);
        var mp = StartTurn(room, turn);
        foreach (var (key, movements) in GetMovements(room, turn.Turn).Entries) mp[key] = movements;
        Broadcast(room, "PPA", mp);
    }

    public virtual void BroadcastGameEndPacket(BaseSimulationRoom room, GameEndMetaData end, Dictionary<string, PlayerScoreInfo> scores)
    {
        OnRanked(room);
        var mp = Start(room);
        mp[INSTANCE_ID] = room.InstanceId;
        mp[USER_ID] = end.UserId;
        mp[INDEX] = end.Index;
        mp[IS_IN_DICE_ROLL] = end.IsInDiceRoll;
        mp[DICE_ROLL] = GetDice(end.RollValue, end.SecondRollValue);
        mp[DICE_ROLL_TYPE] = (int)end.DiceRollType;
        mp[POWERUP_ID] = end.PowerupId;
        mp[PAWN_MOVEMENT] = GetMovements(room, end.LastTurnMeta);
        mp[WIN_META] = GetWinMeta(room, end.UserId, end.Index, Math.Max(0, room.GetPlayerRank(end.UserId)));
        mp[PLAYER_SELF_GAME_COMPLETED] = end.SelfGameCompleted;
        AddScores(mp, scores);
        Broadcast(room, "GE", mp);
    }

    /// <summary>Somebody has been ranked and nobody told yet. Servers fill in what the places win.</summary>
    protected virtual void OnRanked(BaseSimulationRoom room) { }

    /// <summary>What the answers to a roll and to a move have in common.</summary>
    private static JSONNode StartTurn(BaseSimulationRoom room, in TurnReport turn)
    {
        var mp = Start(room);
        mp[USER_ID] = turn.Player.Pid;
        mp[INDEX] = turn.Index;
        mp[NEXT_INDEX] = turn.NextIndex;
        mp[PAWN_HIGHLIGHT] = GetHighlights(room, turn);
        mp[PLAYER_SELF_GAME_COMPLETED] = turn.Player.SelfGameCompleted;
        mp[PAWNS_CAPTURED] = turn.Player.NumberOfPawnsKilled;
        var lanes = mp[HOME_LANE_UNLOCK_STATUS] = JSONNode.Object();
        foreach (var (seat, open) in room.GetHomeLaneUnlockStatus()) lanes[seat.ToString()] = open;
        AddScores(mp, room.GetPlayerScoreInformation());
        if (turn.WinnerRank > 0)
        {
            mp[PLAYER_WON] = true;
            mp[WIN_META] = GetWinMeta(room, turn.Player.Pid, turn.Index, turn.WinnerRank);
        }
        return mp;
    }

    private static JSONNode GetDice(int first, int second) => second == 0 ? first : new[] { first, second };

    private static JSONNode GetHighlights(BaseSimulationRoom room, in TurnReport turn) =>
        turn.AwaitsMove ? GetHighlights(room, turn.Player) : JSONNode.Object();

    /// <summary>By the value of the dice, the pawns that light up.</summary>
    protected static JSONNode GetHighlights(BaseSimulationRoom room, LocalGamePlayer player)
    {
        var all = JSONNode.Object();
        foreach (var (value, pawns) in room.GeneratePawnHighlightMeta(player))
            all[$"{value}"] = JSONNode.Array(pawns.Select(pawn =>
            {
                var node = JSONNode.Object();
                node["userIndex"] = pawn.UserIndex;
                node["pawnId"] = pawn.PawnId;
                return node;
            }));
        return all;
    }

    private static JSONNode GetMovements(BaseSimulationRoom room, TurnMetaData turn)
    {
        var movements = JSONNode.Object();
        movements[PROGRESS_META] = JSONNode.Array(room.CreatePawnProgressObjects(turn).Select(step => step.Serialize()));
        movements[CAPTURE_META] = JSONNode.Array(room.CreateCapturedPawnObjects(turn.CapturedPieces).Select(step => step.Serialize()));
        if (turn.SelfCapturedPieces.Count > 0) movements[SELF_CAPTURE_META] = JSONNode.Array(room.CreateCapturedPawnObjects(turn.SelfCapturedPieces).Select(step => step.Serialize()));
        return movements;
    }

    /// <summary>The finish, with the lines of all who have left play.</summary>
    protected static JSONNode GetWinMeta(BaseSimulationRoom room, string pid, int seat, int rank)
    {
        var meta = JSONNode.Object();
        meta[USER_ID] = pid;
        meta[INDEX] = seat;
        meta[USER_RANK] = rank;
        meta[REWARDS] = room.RankVector.Find(result => result.UserId == pid)?.Reward ?? 0;
        var results = meta[REWARDS_META] = JSONNode.Object();
        foreach (var result in room.RankVector)
        {
            var line = results[result.Index.ToString()] = JSONNode.Object();
            line["p"] = result.UserId;
            line["n"] = result.Name;
            line["r"] = result.Rank;
            line["rw"] = result.Reward;
            line["gs"] = result.GameScore;
            line["a"] = result.Avatar;
            line["sa"] = result.SnAvatarId;
        }
        return meta;
    }

    private static void AddScores(JSONNode mp, Dictionary<string, PlayerScoreInfo> scores)
    {
        var node = mp[PLAYER_SCORES] = JSONNode.Object();
        foreach (var (pid, score) in scores) node[pid] = score.Serialize();
    }
}
