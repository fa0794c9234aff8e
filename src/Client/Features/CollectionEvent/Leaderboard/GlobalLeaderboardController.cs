using Vantor;
using static Duzu.PacketConstants;

namespace Duzu;

/// <summary>Told when the leaderboards of live events are refreshed.</summary>
public interface IGlobalLeaderboardCallbacks
{
    void OnLeaderboardRefreshStarted();
    void OnLeaderboardRefreshEnded();
}

/// <summary>The leaderboards of live events, each among players who began at about the same time. A service of the router sends them.</summary>
public sealed class GlobalLeaderboardController : AbstractController<GlobalLeaderboardController>
{
    private const int MostRetries = 10;
    private const float RetryPause = 5;

    private readonly Dictionary<string, IGlobalLeaderboardCallbacks> _callbackRegistry = [];
    private readonly GlobalControllerConfigHandler _configHandler = new();
    private int eligibilityMetRetryCounter;
    private int? buffer_;

    public Dictionary<string, GlobalLeaderboardConfig> LeaderboardConfigs { get; } = [];
    /// <summary>Results of boards that have ended; each waits until it's collected.</summary>
    public Dictionary<string, GlobalLbResult> ResultData { get; private set; } = [];

    private static long Now => VantorController.SecondsNow;
    private static string Me => UserController.GetCurrentUser()?.Pid ?? "";

    public static bool isEligible() => ExperimentController.Variant(ExperimentNames.DUZU_GLOBAL_LEADERBOARD) > 1;

    /// <summary>The flag of a player's country; empty when the country isn't known, or isn't to be shown.</summary>
    public static string FlagOf(LeaguePlayerInfo player) =>
        ExperimentController.Variant(ExperimentNames.DUZU_GLOBAL_LEADERBOARD_COUNTRY_FLAG) > 1
            && !player.isComputer
            ? Art.Pictures.Find("flag", CountriesConfiguration.Shipped.GetCountryById(player.Flag).id) ?? "" : "";

    /// <summary>Sets who is told of refreshes for a type of board. Only the first call for a type counts.</summary>
    public void RegisterToDataRefreshCallback(string type, IGlobalLeaderboardCallbacks callback) => _callbackRegistry.TryAdd(type, callback);

    private void TriggerRefreshStartCallback()
    {
        foreach (var callback in _callbackRegistry.Values.ToArray()) Log.Guard(callback.OnLeaderboardRefreshStarted);
    }

    private void TriggerRefreshEndCallback()
    {
        foreach (var callback in _callbackRegistry.Values.ToArray()) Log.Guard(callback.OnLeaderboardRefreshEnded);
    }

    // Asking

    public void RefreshGlobalLeaderboardData()
    {
        if (!isEligible() || !UserController.Instance.UserFetchComplete || !RouterController.Instance.IsConnected()) return;
        _configHandler.LoadServiceConfig();
        TriggerRefreshStartCallback();
        SendPlayerFetchRequest(LeaderboardConfigs.Values.Where(IsCounting));
        // A board that has ended has a result by now.
        if (LeaderboardConfigs.Count == 0
            || LeaderboardConfigs.Values.Any(config =>
                GetTournamentState(config) is >= TournamentState.ELIGIBLE and <= TournamentState.PUBLISHED or TournamentState.REWARD_COLLECT))
            SendServiceConnect();
    }

    private static bool IsCounting(GlobalLeaderboardConfig config) => GetTournamentState(config) is >= TournamentState.ACTIVE and <= TournamentState.COOLDOWN;

    private static void Send<T>(string uri, T payload) => RouterController.Instance.SendPacket(new WsRouterMessage<T>
    {
        HD = ROUTER_SERVICE.GLOBAL_LEADERBOARD, UR = uri, PY = payload,
    });

    private void SendServiceConnect()
    {
        TW.StatsController.CountV2("events", 1, "global_lb", "lb_fetch", "send_sc_init");
        Send(ROUTER_URI.SERVICE_CONNECT, new GlobalLeaderboardServiceConnectPacketParams { LI = GetScaRequestParam(), NV = $"3.{DuzuCache.ClientVersion}" });
    }

    /// <summary>The version of each board's configuration that is on this device, by the board's id; null when there is none.</summary>
    private Dictionary<string, FeatureVersionInfoPayload>? GetScaRequestParam() =>
        _configHandler.Config is { LBI.Count: > 0 } known
            ? known.LBI.ToDictionary(board => board.Key, board => new FeatureVersionInfoPayload { VI = board.Value.LC["version"]["minor"].Int })
            : null;

    private void SendPlayerFetchRequest(IEnumerable<GlobalLeaderboardConfig> boards)
    {
        var asked = boards.ToDictionary(board => board.LeaderboardId,
            board => new GlobalLeaderboardConnectPlayerInfoParam { PC = _configHandler.getPlayerInfosForLbId(board.LeaderboardId)?.Count ?? 0 });
        if (asked.Count > 0) Send(ROUTER_URI.GLOBAL_LEADERBOARD.FETCH, new GlobalLeaderboardFetchInfoPacketParams { PIN = asked });
    }

    // Hearing

    public void HandleServiceConnectAck(GlobalLeaderboardServiceConnectAck told)
    {
        _configHandler.SaveServiceConfig(told);
        InitializeConfigDependentMetas(told);
        TriggerRefreshEndCallback();
    }

    private void InitializeConfigDependentMetas(GlobalLeaderboardServiceConnectAck told)
    {
        LeaderboardConfigs.Clear();
        foreach (var board in told.LBI.Values)
        {
            var config = Records.Read<GlobalLeaderboardConfig>(board.LC.IsObject ? board.LC : board.PL);
            if (config.LeaderboardId.Length == 0) continue;
            foreach (var part in new[] { board.LC, board.PL })
                if (part.IsObject) Records.Fill(config.Duration, part);
            LeaderboardConfigs[config.LeaderboardId] = config;
            TW.StatsController.CountV2("events", 1, "global_lb", "lb_fetch", "sc_ack", config.LeaderboardId);
            // The player is about to come onto the board.
            if (GetTournamentState(config) == TournamentState.ELIGIBLITY_MET && eligibilityMetRetryCounter < MostRetries)
                Schedule(SendServiceConnect, eligibilityMetRetryCounter++ == 0 ? 0 : RetryPause);
        }
        if (!LeaderboardConfigs.Values.Any(config => GetTournamentState(config) == TournamentState.ELIGIBLITY_MET)) eligibilityMetRetryCounter = 0;
        ResultData = told.ResultData;
        SendPlayerFetchRequest(LeaderboardConfigs.Values.Where(IsCounting));
    }

    public void HandlePlayerInfoPacket(GlobalLeaderboardInfoPacket told)
    {
        _configHandler.SaveLeaderboardPlayersInfo(told);
        foreach (var id in told.PL.Keys) TW.StatsController.CountV2("events", 1, "global_lb", "lb_fetch_player_info", id);
        TriggerRefreshEndCallback();
    }

    public void HandleLeagueUpdatePacket(GlobalLeaderboardUpdatePacket told)
    {
        foreach (var (id, points) in told.PointList)
        {
            if (!LeaderboardConfigs.TryGetValue(id, out var config) || _configHandler.getPlayerInfosForLbId(id) is not { } rows) continue;
            var me = GetSortedPlayerInfoList(rows).Find(row => row.Pid == Me);
            var (oldRank, oldPoints) = (me?.Rank ?? 0, me?.Points ?? 0);
            for (var i = 0; i < Math.Min(rows.Count, points.Count); i++) rows[i].Points = points[i];
            GetSortedPlayerInfoList(rows);
            if (me != null && (me.Rank != oldRank || Utils.ShouldSample(.5f)))
                TW.StatsController.CountV2("tournament_rank", (int)me.Rank, $"{config.Duration.TournamentId}_{id}", "current_score", $"{me.Points}",
                    $"{oldRank}", $"{oldPoints}");
        }
        TriggerRefreshEndCallback();
    }

    // What is known

    public GlobalLeaderboardConfig? GetLeaderboardConfig(string type) => LeaderboardConfigs.Values.FirstOrDefault(config => config.Type == type);
    public GlobalLbResult? GetLeaderboardResult(string type) => ResultData.Values.FirstOrDefault(result => result.Config.ClientMeta.LeaderboardType == type);
    public string GetLeaderboardIdForTypeFromResult(string type) =>
        ResultData.FirstOrDefault(result => result.Value.Config.ClientMeta.LeaderboardType == type).Key ?? "";
    /// <summary>The theme of the event to which the present board belongs.</summary>
    public TokkaraPassThemeData? GetLeaderboardCurrentTheme(string type) => GetLeaderboardConfig(type)?.ClientMeta.Theme;
    public TokkaraPassThemeData? GetLeaderboardResultsTheme(string type) => GetLeaderboardResult(type)?.Config.ClientMeta.Theme;
    public bool IsResultDataAvailable(string type) => GetLeaderboardResult(type) != null;

    /// <summary>The player's state on a board, by the clock.</summary>
    public static TournamentState GetTournamentState(GlobalLeaderboardConfig config)
    {
        var time = config.Duration;
        if (time.StartTime <= Now && Now < time.EndTime) return time.state;
        if (time.state != TournamentState.ACTIVE || Now < time.StartTime) return TournamentState.DELETED;
        return Now < time.CooldownDuration ? TournamentState.COOLDOWN : TournamentState.REWARD_COLLECT;
    }

    private LeaderboardConfigState GetLeaderboardConfigState(GlobalLeaderboardConfig config)
    {
        var time = config.Duration;
        if (Now < time.StartTime) return LeaderboardConfigState.FUTURE;
        // Each device adds a time of its own, so that not all of them ask the server at once.
        if (config.BufferTime is > 0 and var most) buffer_ ??= Utils.GetRandomNumber(most / 10, most);
        if (Now < (time.SeasonDuration is { } period ? time.StartTime + period + (buffer_ ?? 0) : time.EndTime)) return LeaderboardConfigState.RUNNING;
        return Now < time.CooldownDuration ? LeaderboardConfigState.COOLDOWN : LeaderboardConfigState.PAST;
    }

    public LbState GetLbState(string type)
    {
        if (IsResultDataAvailable(type)) return LbState.RESULT;
        if (GetLeaderboardConfig(type) is not { } config) return LbState.LOADING;
        return (GetLeaderboardConfigState(config), GetTournamentState(config)) switch
        {
            (LeaderboardConfigState.RUNNING, TournamentState.ELIGIBLE) => LbState.UNASSIGNED,
            (LeaderboardConfigState.RUNNING, TournamentState.ELIGIBLITY_MET) => LbState.ASSIGNED,
            (LeaderboardConfigState.RUNNING, _) => LbState.RUNNING,
            (LeaderboardConfigState.FUTURE, _) => LbState.PROMOTION,
            (_, TournamentState.REWARD_COLLECT) => LbState.RESULT_AWAITED,
            (LeaderboardConfigState.COOLDOWN, TournamentState.COOLDOWN) => LbState.COOLDOWN_ASSIGNED,
            (LeaderboardConfigState.COOLDOWN, _) => LbState.COOLDOWN_UNASSIGNED,
            _ => LbState.EXPIRED,
        };
    }

    /// <summary>The players of a board, the first one first. Of two with the same points the smaller id comes first.</summary>
    private static List<LeaguePlayerInfo> GetSortedPlayerInfoList(IEnumerable<LeaguePlayerInfo> rows) =>
        [.. LeaguePlayerInfo.Ranked(rows.OrderByDescending(row => row.Points).ThenBy(row => row.Pid, StringComparer.Ordinal))];

    public List<LeaguePlayerInfo> GetRunningLeaderboardPlayerData(string type) =>
        GetLeaderboardConfig(type) is { } config ? GetSortedPlayerInfoList(_configHandler.getPlayerInfosForLbId(config.LeaderboardId) ?? []) : [];

    /// <summary>The players of a board as it has ended or, until then, as it stands.</summary>
    public List<LeaguePlayerInfo> GetLeaderboardPlayerData(string type) =>
        GetLeaderboardResult(type) is { } result ? GetLeaderboardResultPlayerData(result) : GetRunningLeaderboardPlayerData(type);

    /// <summary>The players that a result shows: the first ones, and this player.</summary>
    public static List<LeaguePlayerInfo> GetLeaderboardResultPlayerData(GlobalLbResult result)
    {
        var rows = result.winningPlayerInfoList.Select(winner =>
        {
            winner.PI.Pid = winner.PID;
            if (winner.PO is { } points) winner.PI.Points = points;
            return winner.PI;
        }).ToList();
        if (UserController.GetCurrentUser() is { } user && !rows.Exists(row => row.Pid == user.Pid))
            rows.Add(new() { Pid = user.Pid, Name = user.Name, Avatar = user.SnAvatarId, Points = result.myPoints });
        rows = [.. LeaguePlayerInfo.Ranked(rows.OrderByDescending(row => row.Points))];
        if (rows.Find(row => row.Pid == Me) is { } me) me.Rank = result.myRank;
        return rows;
    }

    /// <summary>The rewards for a place; none for the last ones.</summary>
    public JSONNode GetLeaderboardRewardsForRank(string type, long rank) =>
        (GetLeaderboardResult(type)?.Config as GlobalLeaderboardRewards ?? GetLeaderboardConfig(type))?.GetRewardFor(rank) ?? JSONNode.None;

    /// <summary>Collects the reward for the player's place. Null when there was nothing to collect, or no connection.</summary>
    /// <param name="lbType">The board's type.</param>
    /// <param name="button">The button that was pressed.</param>
    public async Task<GlobalRewardGrantResponse?> ClaimReward(string lbType, Button button)
    {
        if (GetLeaderboardResult(lbType) is not { } result) return null;
        var (id, askedAt) = (GetLeaderboardIdForTypeFromResult(lbType), Match.Here);
        var answer = await Claim.Take<GlobalRewardGrantResponse>(button, ClaimGlobalReward.Path, new ClaimGlobalReward
        {
            client_version = $"{DuzuCache.ClientVersion}", lbDivId = id, mode = result.Config.mode, tid = result.TournamentId, rank = $"{result.myRank}",
            rewardId = result.RewardId ?? "",
        }, more: new()
        {
            Gone = () => ResultData.Remove(id),
            Confirm = answer =>
            {
                var isPaid = answer.GrantStatus || answer.data.isSuccess;
                if (!isPaid) LobbyTurn.ShowUnlessPlaying(static () => Claim.Explain(0, ""), askedAt);
                return Task.FromResult(isPaid);
            },
        });
        // What was refused can be asked for again.
        if (answer != null) ResultData.Remove(id);
        return answer;
    }
}

public static partial class ExperimentNames
{
    /// <summary>Above 1: there are boards for live events.</summary>
    public const string DUZU_GLOBAL_LEADERBOARD = "duzu_global_leaderboard";
    /// <summary>Above 1: the boards for live events show the countries of players.</summary>
    public const string DUZU_GLOBAL_LEADERBOARD_COUNTRY_FLAG = "duzu_global_leaderboard_flag";
}
