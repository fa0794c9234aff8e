namespace Duzu;

/// <summary>
/// The match in progress as the client knows it: the room, whose turn it is, the clocks, the players. It has no rules;
/// it records what the server says. Features keep what they need of a match in their own files.
/// </summary>
public sealed partial class Game : Match
{
    private readonly string myPid_;
    private long gameEndTime_;
    private long turnTimer_;

    /// <summary>The key that brings the player back into the match after the link was lost.</summary>
    public string SessionKey { get; }
    public RuleType RuleType { get; }
    public int PrivateGameType { get; }
    public RoomState RoomState { get; private set; }
    public RoomInfo RoomInfo { get; private set; }
    /// <summary>Whether the bet is offered only for a while.</summary>
    public bool TimedBucket { get; }
    /// <summary>The coins that places win, by rank.</summary>
    public Dictionary<int, long> WinRewards { get; }
    public string PrivateRoomKey { get; }
    public string HostPid { get; private set; }
    public List<int> SafeLocations { get; }
    public Dictionary<string, Team> TeamMap { get; private set; }
    public List<GiftPriceInfo> GiftPriceList { get; }
    public RerollConfig RerollConf { get; }
    public int MatchCount { get; private set; }
    /// <summary>The players whom computer players have replaced, by the computer player's id.</summary>
    public Dictionary<string, string> BotToPreviousUserId { get; } = [];

    // How much silence the server allows.
    public float heartBeatInterval { get; }
    public int opponentMissedHeartBeat { get; }
    public int selfMissedHeartBeat { get; }

    /// <summary>The seat whose turn it is; -1 when it is nobody's.</summary>
    public int CurrentIndex { get; private set; }
    /// <summary>The next seat as the last roll named it.</summary>
    public int NextIndex { get; private set; }
    /// <summary>The server's count of rolls.</summary>
    public int CurrentRollIndex { get; private set; } = 1;
    /// <summary>The ranks and prizes that came with the latest player's finish, or with the end of the game.</summary>
    public WinMeta? WinMeta { get; private set; }
    /// <summary>Whether the player has seen the page that tells of their own finish, while others play on.</summary>
    public bool IsFinishShown { get; set; }
    public List<PlayerEndMeta> GameEndRewardsMeta { get; private set; } = [];

    /// <summary>Milliseconds that the turn has; setting it starts the turn's clock.</summary>
    public long TurnTimer
    {
        get => turnTimer_;
        private set
        {
            turnTimer_ = value;
            TurnEndTimetamp = Utils.SteadyNow() + value;
        }
    }
    public long TurnEndTimetamp { get; private set; }
    public long GameTimerLeft { get; private set; }

    public Game(RoomJoinAckPacket answer, bool offline, string myPid)
    {
        myPid_ = myPid;
        IsOfflineGame = offline;
        RoomId = answer.RoomId;
        InstanceId = answer.InstanceId;
        SessionKey = answer.SessionKey;
        RoomState = (RoomState)answer.State;
        RuleType = (RuleType)answer.GameRuleType;
        GameType = (GameType)answer.GameType;
        PrivateGameType = answer.PrivateGameType;
        TeamPartnerType = (TeamPartnerType)answer.TeamPartnerType;
        RoomInfo = answer.RoomInfo ?? new();
        BetAmount = answer.BetAmount;
        TimedBucket = !offline && UserController.GetCurrentUser()?.BetConfigs.GetValueOrDefault($"{(int)RuleType}_{(int)GameType}")?.IsTimed(BetAmount) == true;
        WinRewards = answer.Rewards;
        PrivateRoomKey = answer.PrivateKey;
        HostPid = answer.hostPid;
        SafeLocations = answer.SafeLocations;
        TeamMap = answer.TeamMap;
        GiftPriceList = answer.GiftPriceList;
        RerollConf = answer.RerollConf;
        PowerupDiceMeta = answer.PowerupDiceMeta;
        HasDice = answer.StoredPowerup?.ToPower() is Powers.MULTIROLL1 or Powers.MULTIROLL2 && GetPowerupDiceOptions(Powers.MULTIROLL1.Id()) > 0;
        gamePlayToken = answer.gamePlayerToken;
        MatchCount = answer.matchCount;
        heartBeatInterval = answer.heartBeatInterval;
        opponentMissedHeartBeat = answer.opponentMissedHeartBeat;
        selfMissedHeartBeat = answer.selfMissedHeartBeat;
        CurrentIndex = answer.CurrentIndex;
        TurnTimer = answer.Timer;
        SetGameTimer(answer.TimerLeft);
        InitPlayerData(answer.PlayerInfoMap);
        ParseAndSetPlayerScoreMap(answer.PlayerScoreInfoMap);
        if (!answer.HasPlayerWinInfo) return;
        paid_.UnionWith(answer.WinMeta.RewardsMeta.Where(result => result.Reward > 0).Select(result => result.UserId));
        UpdatePlayerWon(answer.WinMeta);
        IsGameOver = IsInactive() || IsWaitingForRematch() || IsInRematch();
    }

    public bool IsActive() => RoomState == RoomState.ACTIVE;
    public bool IsInactive() => RoomState == RoomState.INACTIVE;
    public bool IsWaitingForPlayers() => RoomState == RoomState.WAITING_FOR_PLAYERS;
    public bool IsInCountDown() => RoomState == RoomState.COUNTDOWN;
    public bool IsWaitingForRematch() => RoomState == RoomState.WAITING_FOR_REMATCH;
    public bool IsInRematch() => RoomState == RoomState.REMATCH;
    public bool IsInitialized() => RoomState != RoomState.UNINITIALIZED;
    /// <summary>Whether there are teams: friends play in them, too, when the host of their table chose so.</summary>
    public bool IsTeamGame() => GameType == GameType.TYPE_2v2 || IsPrivate() && PrivateGameType == (int)GameType.TYPE_2v2;
    /// <summary>The letter of a team: rooms may leave it to the client to tell the teams apart.</summary>
    public string LetterOf(Team team) => team.TeamName.Length > 0 ? team.TeamName : $"{(char)('A' + TeamMap.Keys.Order().ToList().IndexOf(team.TeamId))}";
    public bool IsHost(string pid) => pid.Length > 0 && pid == HostPid;
    public bool AmIHost() => IsHost(myPid_);

    /// <summary>Whole seconds until the end of the game; 0 or less once the time has run out.</summary>
    public int GetSecondsRemaining() => (int)((gameEndTime_ - Utils.SteadyNow()) / 1000);

    /// <summary>Changes the bet, and all prizes in proportion.</summary>
    public void ChangeBet(long bet)
    {
        long PrizeFor(long before) => BetAmount > 0 ? before * bet / BetAmount : 0;
        RoomInfo.WinAmount = PrizeFor(RoomInfo.WinAmount);
        foreach (var (rank, coins) in WinRewards.ToArray()) WinRewards[rank] = PrizeFor(coins);
        BetAmount = bet;
    }

    private void SetGameTimer(long left)
    {
        GameTimerLeft = left;
        gameEndTime_ = Utils.SteadyNow() + left;
    }

    /// <summary>Passes the turn to a seat, whose dice are cleared. -1, and the seat that has the turn already, change nothing.</summary>
    private void SetCurrentIndex(int seat)
    {
        if (seat < 0 || seat == CurrentIndex) return;
        GetPlayerByIndex(seat)?.ResetCurrentTurnDetails();
        CurrentIndex = seat;
    }
}
