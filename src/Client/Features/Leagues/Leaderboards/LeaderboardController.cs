using _TWSDK;
using static Duzu.LeaderboardType;

namespace Duzu;

/// <summary>The seasons among the players of a country and among friends, as the server has last told them.</summary>
public sealed partial class LeaderboardController : AbstractController<LeaderboardController>
{
    private const string Document = "LeaderboardConfiguration";
    /// <summary>The least seconds between two questions for boards that aren't there yet.</summary>
    private const long LeastWait = 30;
    /// <summary>Seconds from an opened chest until the boards are fetched: the server counts the chest meanwhile.</summary>
    private const float AfterChest = 1;

    private int serverBuffer_ = -1;
    private long nextState_ = long.MaxValue;

    public CountryLeaderboard? CountryLeaderboard { get; private set; }
    public FriendLeaderboard? FriendLeaderboard { get; private set; }
    public LeaderboardConfig? CountryLeaderboardConfig { get; private set; }
    public LeaderboardConfig? FriendLeaderboardConfig { get; private set; }
    private LobbyTurn? results_;
    /// <summary>Results of seasons that are over; each waits until it's taken.</summary>
    public IReadOnlyDictionary<string, LbResult> ResultData { get; private set; } = new Dictionary<string, LbResult>();
    public bool IsEligibleForCountry { get; private set; }
    public bool IsEligibleForFriend { get; private set; }
    public News Changed { get; } = new();

    protected override void Initialize()
    {
        Follow(GameController.Instance.GameStarted, OnGameStarted);
        Follow(UserController.Instance.OnPlayerProfileUpdated, ShowMyPicture);
        _ = new Renewal(this, () => Utils.HasTimeElasped(nextState_), SyncLeaderboard);
    }

    // Seasons

    public void SetLeaderboardEligibility(IReadOnlyCollection<string> boards)
    {
        (IsEligibleForCountry, IsEligibleForFriend) = (boards.Contains(COUNTRY), boards.Contains(FRIEND));
        TW.StatsController.CountV2("debug", 0, "Leaderboard", "SetEligibility", $"{IsEligibleForCountry}", $"{IsEligibleForFriend}");
    }

    /// <param name="seasons">The seasons, by ids that contain the board's name. A board without a season here keeps the one it has.</param>
    public void SetLeaderboardConfig(JSONNode seasons)
    {
        LeaderboardConfig? Find(string board, string name)
        {
            var (id, season) = seasons.Entries.FirstOrDefault(entry => entry.Key.Contains(board, StringComparison.Ordinal));
            if (season is not { IsObject: true }) return null;
            TW.StatsController.CountV2("debug", 0, "Leaderboard", "SetConfig", name, id);
            var config = Records.Read<LeaderboardConfig>(season);
            config.SeasonDuration += config.BufferTime = GetBufferTime(config.BufferTime);
            return config;
        }

        FriendLeaderboardConfig = Find(FRIEND, "Friend") ?? FriendLeaderboardConfig;
        CountryLeaderboardConfig = Find(COUNTRY, "Country") ?? CountryLeaderboardConfig;
    }

    /// <summary>Milliseconds that this device waits before it asks for the next season: drawn at random, so that not all devices ask at once.</summary>
    public int GetBufferTime(int buffer)
    {
        if (buffer >= 0 && serverBuffer_ < 0) serverBuffer_ = buffer == 0 ? 0 : Utils.GetRandomNumber(buffer / 10, buffer);
        return serverBuffer_;
    }

    private bool IsUsable(string board) =>
        board == COUNTRY ? IsEligibleForCountry && CountryLeaderboardConfig != null : IsEligibleForFriend && FriendLeaderboardConfig != null;
    public bool IsEligibleToShowLeaderboardUI() => IsUsable(COUNTRY) || IsUsable(FRIEND);
    public bool IsLevelLocked() => FriendLeaderboardConfig?.IsLevelLocked() == true || CountryLeaderboardConfig?.IsLevelLocked() == true;
    private bool IsOpen => IsEligibleToShowLeaderboardUI() && !IsLevelLocked();

    public LeaderboardConfig? ConfigOf(string board) => board == COUNTRY ? CountryLeaderboardConfig : FriendLeaderboardConfig;
    public SeasonBoard? BoardOf(string board) => board switch { COUNTRY => CountryLeaderboard, FRIEND => FriendLeaderboard, _ => null };
    public LeaguePlayerInfo? GetMyPlayerInfo(string type) => BoardOf(type)?.GetMyInfo();
    public LbState GetCountryLbState() => GetState(COUNTRY);
    public LbState GetFriendLbState() => GetState(FRIEND);

    public LbState GetState(string type)
    {
        if (BoardOf(type) is not { DataLoaded: true } board || board.DataAvailable && board.GetList().Count == 0) return LbState.LOADING;
        return ConfigOf(type)?.GetLeaderboardConfigState() switch
        {
            LeaderboardConfigState.RUNNING => board.DataAvailable ? LbState.RUNNING : LbState.UNASSIGNED,
            LeaderboardConfigState.COOLDOWN => board.DataAvailable ? LbState.COOLDOWN_ASSIGNED : LbState.COOLDOWN_UNASSIGNED,
            _ => LbState.LOADING,
        };
    }

    /// <summary>The popup of the leagues, with tabs for the other boards if there are any.</summary>
    public SceneObject? GetLeaguesPopup(string selectedTab)
    {
        if (!IsOpen) return PopupController.Instance.CreateAndGetPopup(POPUPS.LEAGUES_POPUP);
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.LEAGUES_NEW_POPUP);
        popup?.GetComponent<LeagueTabManager>()!.Initialize(selectedTab, !IsUsable(FRIEND) ? COUNTRY : IsUsable(COUNTRY) ? "" : FRIEND);
        return popup;
    }

    // Boards

    public void FetchLeaderboardData()
    {
        if (IsOpen) Log.Watch(Fetch());
    }

    private async Task Fetch()
    {
        if (await Server.Learn<LeaderboardGetResponse>("/user/getLbData") is { Success: true, Payload: { } answer }) Take(answer);
    }

    private void Take(LeaderboardGetResponse answer)
    {
        CountryLeaderboard = answer.countryLBData == null ? null : new(answer.countryLBData);
        FriendLeaderboard = answer.friendLBData == null ? null : new(answer.friendLBData);
        OnLbDataChanged();
    }

    public void SetLeaderboardData(LeaderboardNews news)
    {
        ResultData = news.lbResult ?? [];
        TW.StatsController.CountV2("debug", 0, "Leaderboard", "SetLeaderboardData", $"{news.countryLBData == null}", $"{news.friendLBData == null}");
        Take(news);
        checkAndScheduleForNewState();
        Results.Offer();
    }

    public Task SyncLeaderboard() => Sync(null);

    /// <summary>Asks the server to put the player on the boards, as a game begins that counts.</summary>
    public void SetLeagueUnlockForFirstTime() => Log.Watch(Sync("true"));

    private async Task Sync(string? unlockLb)
    {
        if (await Server.Insist<LeaderboardSyncResponse>("/user/syncLbData", new SyncLeaderboards
        {
            leaderboardConfigVersion = DuzuCache.LeaderboardConfigVersion.Value, unlockLb = unlockLb,
        }) is not { Success: true, Payload: { } answer })
            return;
        if (answer.leaderboardConfig is { version.Length: > 0, config.IsObject: true } seasons)
            ConfigurationController.Instance.TakeConfiguration(Document, seasons.config, seasons.version, DuzuCache.LeaderboardConfigVersion,
                SetLeaderboardConfig);
        SetLeaderboardData(answer);
    }

    private void OnGameStarted(Game? game)
    {
        if (game == null || GameController.Instance.IsOffline() || game.IsPrivate() || IsLevelLocked()) return;
        if (IsEligibleForCountry && GetCountryLbState() == LbState.UNASSIGNED || IsEligibleForFriend && GetFriendLbState() == LbState.UNASSIGNED)
            SetLeagueUnlockForFirstTime();
    }

    public void CheckAndFetchForChests()
    {
        if (CountryLeaderboard?.EventType is LeaderboardEventType.VICTORYCHEST or LeaderboardEventType.CHESTOPENS
            || FriendLeaderboard?.EventType is LeaderboardEventType.VICTORYCHEST or LeaderboardEventType.CHESTOPENS)
            Arm(FetchLeaderboardData, AfterChest);
    }

    /// <summary>Shows the player's new picture: the server tells it only with the next boards.</summary>
    private void ShowMyPicture()
    {
        foreach (var board in new SeasonBoard?[] { CountryLeaderboard, FriendLeaderboard }.OfType<SeasonBoard>())
            foreach (var line in board.GetList().Append(board.GetMyInfo()).OfType<LeaguePlayerInfo>().Where(LeagueController.IsMe))
                line.Avatar = UserController.GetCurrentUser()!.SnAvatarId;
        Changed.Tell();
    }

    private void OnLbDataChanged()
    {
        CheckAndScheduleFriendZeroNotif();
        if (GetRankChange() is not 0 and var change) Moved = (change, GetMyPlayerInfo(ShownBoard)!.Rank);
        Changed.Tell();
        CheckAndShowRankChangePopup();
    }

    /// <summary>Asks again when a season begins, ends or gives way to the next.</summary>
    private void checkAndScheduleForNewState()
    {
        // Whoever isn't on a board comes onto it by a game.
        long NextOf(string board, bool isEligible) => !isEligible ? long.MaxValue
            : BoardOf(board) is { DataLoaded: true } told && (!told.DataAvailable || told.GetList().Count > 0) ? ConfigOf(board)?.GetNextStateTime() ?? -1
            : 0;
        var (friends, country) = (NextOf(FRIEND, IsEligibleForFriend), NextOf(COUNTRY, IsEligibleForCountry));
        if (CountryLeaderboard?.GetList().Count > 0 && country is > 0 and < long.MaxValue) NotificationHelper.QueueLeaderboardEndNotification(country);
        nextState_ = Math.Min(friends, country) is < long.MaxValue and var next ? Utils.MillisecondsNow() + Math.Max(next, LeastWait * 1000) : long.MaxValue;
    }

    /// <summary>Schedules an action; a later one of the same kind takes its place.</summary>
    private void Arm(Action what, float seconds)
    {
        Cancel(what.Method.Name);
        Schedule(what, seconds);
    }

    // Results

    public LbResult? GetResult(string type) => ResultData.Values.FirstOrDefault(result => result.lbType == type);

    /// <summary>Shows the results in the lobby, one after the other.</summary>
    private LobbyTurn Results => results_ ??= new(() => GetResult(COUNTRY) != null || GetResult(FRIEND) != null,
        () => ActionShowLbResultPopup.Create(GetResult(COUNTRY) != null ? COUNTRY : FRIEND).RunAction());

    /// <param name="button">The button that was pressed; the reward flies from it.</param>
    public Task<bool> ClaimCountryReward(Button button) => Take(button, "/user/claimCountryRewards", COUNTRY);
    public Task<bool> ResetFriendResult(Button button) => Take(button, "/user/resetFriendRewards", FRIEND);

    /// <returns>False when nobody has answered: the result still waits.</returns>
    private async Task<bool> Take(Button button, string path, string board)
    {
        var answer = await Claim.Take<LeaderboardResultResponse>(button, path, more: new()
        {
            Confirm = answer =>
            {
                UserController.Instance.Purse.Gain(new(answer.chips, answer.cash, 0));
                return Task.FromResult(true);
            },
        });
        if (answer == null) return false;
        // Not every server says what is left.
        ResultData = answer.lbResult ?? ResultData.Where(result => result.Value.lbType != board).ToDictionary();
        Results.GoOn();
        return true;
    }
}
