namespace Duzu;

public sealed partial class Game
{
    /// <summary>By power-up, the value that the next roll shows with it, where the server has told it ahead.</summary>
    public Dictionary<string, int> PowerupDiceMeta { get; private set; } = [];
    public PowerupHighlightData? PowerupHighlight { get; private set; }
    public bool RerollNudge { get; private set; }

    private readonly HashSet<string> paid_ = [];
    /// <summary>The coins that the player's own finish has put into the piggy bank: the player's part, and what the game adds.</summary>
    private (long? Own, long? OfHouse) piggyCoins_;

    public void SetCountDownStart(CountdownStartPacket packet)
    {
        HandleAssetOverrides(packet.GameAssetOverrides);
        InstanceId = packet.InstanceId;
        RoomState = RoomState.COUNTDOWN;
    }

    public void ProcessGameStartPacket(BootCollectPacket packet)
    {
        SetCurrentIndex(packet.CurrentIndex);
        (HasDice, PowerupDiceMeta) = (false, packet.PowerupDiceMeta);
        RoomState = RoomState.ACTIVE;
        (IsGameOver, IsFinishShown, WinMeta) = (false, false, null);
        GameEndRewardsMeta = [];
        paid_.Clear();
        piggyCoins_ = default;
        // What is left of the game before, at the same table.
        likes_.Clear();
        BotToPreviousUserId.Clear();
        replacedNames_.Clear();
        foreach (var player in SeatedPlayers) player.UpdateBootCollect(packet);
        SetGameTimer(packet.TimerLeft);
        if (packet.RInfo != null)
        {
            RoomInfo = packet.RInfo;
            WinRewards[1] = packet.RInfo.WinAmount;
            ShareAmongFriends();
        }
        TurnTimer = packet.Timer;
        gamePlayToken = packet.gamePlayerToken;
        MatchCount = packet.MatchCount;
    }

    /// <summary>
    /// Works out the prizes among friends when the game starts: only now it's certain how many play, and for how much. All bets are paid out: what the winner
    /// doesn't get is shared by the next places.
    /// </summary>
    private void ShareAmongFriends()
    {
        var places = RoomInfo.WinXp.Count;
        if (!IsPrivate() || IsTeamGame() || places < 2) return;
        // The last friend wins nothing, and the computer has put nothing in.
        var rest = BetAmount * (places + 1) - RoomInfo.WinAmount;
        for (var rank = 2; rank <= places; rank++) WinRewards[rank] = rest / (places - 1);
    }

    public void ProcessDiceRollAck(DiceRollAckPacket packet)
    {
        if (packet.NextIndex >= 0) NextIndex = packet.NextIndex;
        if (packet.Counter > 0) CurrentRollIndex = packet.Counter;
        ProcessTurn(packet, player => player.OnDiceRollAck(packet));
        Record(packet.SelfCaptureInfoArray);
    }

    public void ProcessPawnProgress(PawnMoveAckPacket packet) => ProcessTurn(packet, player => player.OnPawnMoveAck(packet));

    /// <summary>Adds to a turn that was predicted what only the server knows.</summary>
    /// <param name="packet">The server's answer.</param>
    /// <param name="isLatest">Whether nothing else has happened since.</param>
    public void Confirm(TurnAckPacket packet, bool isLatest)
    {
        PowerupDiceMeta = packet.PowerupDiceMeta;
        if (packet is DiceRollAckPacket { Counter: > 0 }) CurrentRollIndex = packet.Counter;
        var player = GetPlayerByIndex(packet.Index);
        player?.SyncPowerupGrant(packet.PowerupCount, packet.PowerupPrice, packet.NextPowerupPrice);
        if (!isLatest) return;
        if (packet is DiceRollAckPacket { PlayerCurrency: { } cash }) player?.Cash = cash;
        ParseAndSetPlayerScoreMap(packet.PlayerScoreInfoMap);
        TurnTimer = packet.Timer;
    }

    private void ProcessTurn(TurnAckPacket packet, Action<GamePlayer> apply)
    {
        HasDice = false;
        PowerupDiceMeta = packet.PowerupDiceMeta;
        PowerupHighlight = packet.PowerupHighlight;
        RerollNudge = packet.ShowRerollNudge;
        SetCurrentIndex(packet.NextIndex);
        if (packet.HasPlayerWinInfo) UpdatePlayerWon(packet.WinMeta);
        if (GetPlayerByIndex(packet.Index) is { } player) apply(player);
        RecordMove(packet.PawnProgressArray, packet.CaptureInfoArray);
        foreach (var (seat, open) in packet.HouseUnlockStats)
            if (GetPlayerByIndex(seat) is { } owner) owner.CanEnterHouse = open;
        ParseAndSetPlayerScoreMap(packet.PlayerScoreInfoMap);
        TurnTimer = packet.Timer;
    }

    /// <summary>Stores a roll whose value the player sees, and may still replace by a re-roll.</summary>
    public void ProcessSelfRollAck(SelfRollAckPacket packet)
    {
        GetPlayerByIndex(packet.Index)?.OnSelfRollAck(packet);
        TurnTimer = packet.Timer;
    }

    public void ProcessReinitializeAck(ReinitializeAckPacket packet)
    {
        RoomState = (RoomState)packet.State;
        CurrentIndex = packet.CurrentIndex;
        PowerupDiceMeta = packet.PowerupDiceMeta;
        // The server's offer of two dice may have been lost.
        HasDice &= GetPowerupDiceOptions(Powers.MULTIROLL1.Id()) > 0;
        SetGameTimer(packet.TimerLeft);
        if (packet.Timer > 0) TurnTimer = packet.Timer;
        // The new records don't know who has gone.
        if (packet.ReplaceInfo is { PrevPid.Length: > 0, NewPid.Length: > 0 } replaced)
            (BotToPreviousUserId[replaced.NewPid], replacedNames_[replaced.PrevPid]) = (replaced.PrevPid, GetPlayerById(replaced.PrevPid)?.Name ?? "");
        InitPlayerData(packet.PlayerInfoMap);
        // Who has taken over a seat plays for its team.
        foreach (var player in SeatedPlayers)
            if (TeamMap.TryGetValue(player.TeamId, out var team) && !team.HasUser(player.Pid)) team.AddMemberToTeam(player.Pid);
    }

    public void ProcessGameEndPacket(GameEndPacket packet)
    {
        ParseAndSetPlayerScoreMap(packet.PlayerScoreInfoMap);
        GetPlayerByIndex(packet.Index)?.OnGameEnd(packet);
        RecordMove(packet.PawnProgressArray, packet.CaptureInfoArray);
        UpdatePlayerWon(packet.WinMeta);
        IsGameOver = true;
        RoomState = RoomState.WAITING_FOR_REMATCH;
        // The next game draws its board anew.
        if (GetMyPlayer() is { } me) me.AssetOverrides = null;
    }

    private void RecordMove(List<PawnProgressInfo> moves, List<CaptureMetaInfo> captures)
    {
        Record(moves);
        Record(captures);
        if (moves.Count > 0 && GetPlayerByIndex(moves[0].UserIndex) is { } capturing) capturing.Captures += captures.Count;
    }

    private void Record(IEnumerable<PawnMovementInfo> movements)
    {
        foreach (var movement in movements) GetPlayerByIndex(movement.UserIndex)?.UpdatePawnPostion(movement);
    }

    private void ParseAndSetPlayerScoreMap(Dictionary<string, PlayerScoreInfo> scores)
    {
        foreach (var (pid, score) in scores) GetPlayerById(pid)?.ScoreUpdate(score);
    }

    /// <summary>Stores the ranks and the coins that come with somebody's finish.</summary>
    private void UpdatePlayerWon(WinMeta win)
    {
        WinMeta = win;
        if (GetPlayerByIndex(win.Index) is { } winner)
        {
            winner.UpdatePlayerWon();
            Pay(winner, win.Rewards);
        }
        UpdateRanks(win.RewardsMeta);
        // Whoever came home early is told the piggy bank's coins then, and sees them in the last result, too.
        piggyCoins_ = (win.PiggyUserContribution ?? piggyCoins_.Own, win.PiggyGameContribution ?? piggyCoins_.OfHouse);
        (win.PiggyUserContribution, win.PiggyGameContribution) = piggyCoins_;
        if (GetMyPlayer() is { } me && win.RewardsMeta.Find(result => result.UserId == me.Pid) is { } own) Pay(me, own.Reward);
    }

    private void UpdateRanks(List<PlayerEndMeta> rewards)
    {
        GameEndRewardsMeta = rewards;
        foreach (var result in rewards)
            if (GetPlayerById(result.UserId) is { } player) (player.Rank, player.Score) = (result.Rank, result.GameScore);
    }

    /// <summary>Gives a player the coins of a place. Every later finish repeats the lines of the earlier ones: nobody is paid twice.</summary>
    private void Pay(GamePlayer player, long coins)
    {
        if (coins > 0 && paid_.Add(player.Pid)) player.Earn(coins);
    }
}
