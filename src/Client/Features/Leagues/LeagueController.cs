/*
 * Keeps the player's league, the division's players and the season's times in step with what login
 * and the league service tell. OnOnlineLogin fills the state; SendServiceConnect then asks the
 * service, and the OnMessage overloads store its answers and end in Refresh, which sets the
 * reminders and tells the views through Changed. Timers carry the cycle on: Reconnect runs when
 * the season ends, BeginCooldown and retryIfUnassignedFunc stand at the two ends of the pause, and
 * retryAfterTimeOut asks again. These paths share isLeagueInitialized_ and isInCoolDown_, so a
 * change to one of them touches the others.
 */
using static Duzu.PacketConstants;

namespace Duzu;

/// <summary>The player's league and its division of this season, as the server has last told them.</summary>
public sealed partial class LeagueController : AbstractController<LeagueController>, IEventMultiplierHandler
{
    /// <summary>Seconds until the service is asked again after a season, and after a cooldown.</summary>
    private const float AfterSeason = 5, AfterCooldown = 2;
    private const long BeforeEnd = 4 * 3600;

    private LeagueConfig leagueConfig_ = new();
    private bool isLeagueInitialized_, isInCoolDown_, wasUserInactive_, canJoinLeagues_, playerPointsLoaded_;
    private int myLeague_;
    /// <summary>The end of the season, and of the cooldown after it, by the device's clock, in seconds.</summary>
    private long leagueExpiry_, coolDownExpiry_;
    /// <summary>
    /// The length of a cooldown as login told it, the stamp of the last player list, and the
    /// device's clock when the season's end was set.
    /// </summary>
    private long cooldown_, maxInfoUpdated_, setAt_;
    private double setAtRealTime_;
    private string leagueId_ = "";
    /// <summary>
    /// By player id. The ordinal order of these keys decides who gets which points in a
    /// LeagueUpdatePacket.
    /// </summary>
    private readonly Dictionary<string, LeaguePlayerInfo> leaguePlayersInfo_ = [];
    /// <summary>How the player stood when the last game began, or when they came back into it.</summary>
    private (string Division, long Points, long Rank)? beforeGame_;

    public News Changed { get; } = new();

    public int MyLeague => myLeague_;
    public string MyLeagueId => leagueId_;
    public bool IsInitialized => isLeagueInitialized_;
    public bool isLeagueInfoReceived { get; private set; }
    public bool IsInCooldown => isInCoolDown_;
    public bool PlayerPointsLoaded => playerPointsLoaded_;
    public bool AdditionalTiersExpOn { get; private set; }
    public bool IsRankingPointsLeague { get; private set; }
    public bool WasUserInactive => wasUserInactive_;
    public int LeagueEnableLevel { get; private set; }
    public LeagueHistoryStats HistoryStats { get; private set; } = new();
    public bool CanAssignLeagues() => canJoinLeagues_;
    private bool HasLevel => UserController.GetCurrentUser() is { } player && player.Level >= LeagueEnableLevel;
    public bool IsLeagueEnabled() => leagueConfig_.Defs.Count > 0 && HasLevel;
    private bool IsPlaced => myLeague_ > 0 && leagueId_.Length > 0;

    protected override void Initialize()
    {
        Follow(GameController.Instance.GameStarted, OnGameStarted);
        Follow(GameController.Instance.GameStartMissed, OnGameStarted);
        Follow(BoosterController.Instance.Activated, OnBoosterActivated);
        Follow(UserController.Instance.OnPlayerProfileUpdated, UpdateMyPlayerInfo);
    }

    /// <summary>Shows the player's new picture: the service tells it only with the next list.</summary>
    private void UpdateMyPlayerInfo()
    {
        // An unchanged picture ends here, so other profile updates don't make the views redraw.
        if (GetMyPlayerInfo() is not { } me || UserController.GetCurrentUser() is not { } player || me.Avatar == player.SnAvatarId) return;
        me.Avatar = player.SnAvatarId;
        Changed.Tell();
    }

    private static void OnBoosterActivated(BoosterType type)
    {
        if (type == BoosterType.LeagueBooster) LeagueRankingAnimation.Create().RunAction();
    }

    // Login

    public void OnOnlineLogin(LeagueLogin told)
    {
        (LeagueEnableLevel, canJoinLeagues_, AdditionalTiersExpOn, IsRankingPointsLeague) =
            (told.league_enable_level, told.canJoinLeagues, told.additionalTiersExpOn, told.isRankingPointsLeague);
        // The service tells the whole configuration.
        leagueConfig_ = new() { Defs = told.leagueDefs };
        HistoryStats = told.leagueHistoryStats;
        // Must be set before BeginCooldown is called below, which reads it.
        cooldown_ = told.league_cooldown_timer;
        SetLeagueInfo(told.leagues, told.wasUserInactive);
        // A device that has once seen fewer leagues remembers it, so the news of more stays due
        // there. Without that memory the news counts as seen.
        if (!AdditionalTiersExpOn) DuzuCache.KnowsFewerLeagues = true;
        else if (!DuzuCache.KnowsFewerLeagues) LeaguePromoFtueTracker.MarkPromoSeen();
        // On a first login neither the news nor the dot on the rules makes sense, so both count as
        // seen.
        if (UserController.GetCurrentUser() is { } player && player.GetLoginCount() <= 1)
        {
            LeaguePromoFtueTracker.MarkPromoSeen();
            LeaguePromoFtueTracker.MarkInfoHelpSeen();
        }
        isInCoolDown_ = false;
        if (told.league_in_cooldown) BeginCooldown();
        else Arm(BeginCooldown, told.league_season_timer);
        // Whoever can't join, or is in a cooldown, has no player list to wait for.
        if (!canJoinLeagues_ || isInCoolDown_) isLeagueInitialized_ = true;
        Refresh();
        EventsMultiplierController.Instance.RegisterHandlers(EventMultiplierEvents.RANKINGPOINTS, this);
    }

    public void SetLeagueInfo(UserGetLeagueObject leagues, bool wasUserInactive)
    {
        // Compares with the old id, so it must come before the assignment. The same division keeps
        // its players.
        if (leagues.id != leagueId_) ResetLeague();
        (leagueId_, myLeague_, wasUserInactive_) = (leagues.id, leagues.league, wasUserInactive);
        SetSeasonEnd(leagues.expiry);
        if (leagues.result != null) HandleResults(leagues.result);
    }

    private void BeginCooldown()
    {
        // Login can call this directly, so a start that is still scheduled is dropped.
        Cancel(nameof(BeginCooldown));
        isLeagueInitialized_ = isInCoolDown_ = true;
        coolDownExpiry_ = Utils.SecondsNow() + Math.Max(0, cooldown_);
        Arm(retryIfUnassignedFunc, cooldown_);
        Refresh();
    }

    /// <summary>
    /// Runs when the cooldown is over. Players who may join and took part ask the service 2 seconds
    /// later; for the others the cooldown simply ends.
    /// </summary>
    private void retryIfUnassignedFunc()
    {
        // The flag stays until the service has answered.
        if (canJoinLeagues_ && !wasUserInactive_) Schedule(retryAfterTimeOut, AfterCooldown);
        else isInCoolDown_ = false;
        Changed.Tell();
    }

    /// <summary>
    /// Takes the seconds left, not a point in time. With 0 or less the old timer is still cancelled
    /// and no new one is set.
    /// </summary>
    private void SetSeasonEnd(long seconds)
    {
        (setAt_, setAtRealTime_) = (Utils.SecondsNow(), Clock.RealTime);
        leagueExpiry_ = setAt_ + seconds;
        Cancel(nameof(Reconnect));
        if (seconds > 0) Schedule(Reconnect, TimeSpan.FromSeconds(seconds));
    }

    /// <summary>Schedules an action; a later one of the same kind takes its place.</summary>
    private void Arm(Action what, long seconds)
    {
        // The key is the method's name, so pass a named method: BeginCooldown armed here is what
        // Cancel(nameof(BeginCooldown)) removes.
        Cancel(what.Method.Name);
        Schedule(what, TimeSpan.FromSeconds(seconds));
    }

    /// <summary>By how many seconds the device's clock was moved since the season was told.</summary>
    public long GetClientTimeDiff() => (long)Math.Round(Utils.SecondsNow() - setAt_ - (Clock.RealTime - setAtRealTime_));

    /// <summary>Seconds until the season ends; below 0 when that has passed.</summary>
    public long SecondsLeft => SeasonEndTimer - Utils.SecondsNow();
    public long SecondsToNext => CoolDownExpiry - Utils.SecondsNow();
    /// <summary>
    /// Moves the end along with the device's clock. Told at 1000 with 600 seconds left, the end is
    /// 1600; after 100 real seconds with the clock put 50 forward, now is 1150, the shift 50, the
    /// end 1650, and 500 seconds are left.
    /// </summary>
    public long SeasonEndTimer => leagueExpiry_ + GetClientTimeDiff();
    public long CoolDownExpiry => coolDownExpiry_ + GetClientTimeDiff();

    // The service

    public void OnRouterJoin()
    {
        if (HasLevel) SendServiceConnect();
    }

    public void retryAfterTimeOut()
    {
        // Holds back the news of more leagues until a fresh player list has come.
        isLeagueInfoReceived = false;
        SendServiceConnect();
    }

    private void Reconnect()
    {
        Schedule(retryAfterTimeOut, AfterSeason);
        isLeagueInitialized_ = false;
    }

    private void SendServiceConnect()
    {
        // Which leagues there are may be known to the service alone.
        if (!HasLevel || !canJoinLeagues_)
        {
            // Nothing is sent, so no answer could end the cooldown, and a flag left set would keep
            // GetResults at null.
            isInCoolDown_ = false;
            return;
        }
        CountFetch("send_service_connect");
        // Tells the service what is already held here; the list's stamp is 0 until a
        // LeagueInfoPacket has come.
        RouterController.Instance.SendPacket(new WsRouterMessage<LeagueServiceConnectPacketParams>(ROUTER_SERVICE.LEAGUES, ROUTER_URI.SERVICE_CONNECT, 0, "",
            new() { ILU = maxInfoUpdated_, CLU = leagueConfig_.LastUpdated, LI = leagueId_, CV = DuzuCache.ClientVersion }));
    }

    private static void CountFetch(string what) => TW.StatsController.CountV2("championship", 1, "league_fetch", what);

    public void OnMessage(LeagueServiceConnectAck packet)
    {
        CountFetch(nameof(LeagueServiceConnectAck));
        CountFetch("service_connect_ack");
        // Without a configuration in the answer, the known one stays.
        if (packet.Config != null) leagueConfig_ = packet.Config;
        isLeagueInitialized_ = isLeagueInfoReceived = false;
        // The service has answered, so a retry that still waits isn't needed.
        Cancel(nameof(retryAfterTimeOut));
        CheckAndShowLeagueAutoPopup();
        Refresh();
    }

    public void OnMessage(LeagueInfoPacket packet)
    {
        CountFetch(nameof(LeagueInfoPacket));
        SetPlayers(packet.InfoMap);
        // Both flags must be set before the popup check: the news of more leagues needs the
        // received list, and a waiting result is hidden during a cooldown.
        isLeagueInitialized_ = isLeagueInfoReceived = true;
        isInCoolDown_ = false;
        maxInfoUpdated_ = packet.InfoLastUpdated;
        CheckAndShowLeagueAutoPopup();
        Refresh();
    }

    private void SetPlayers(Dictionary<string, LeaguePlayerInfo> players)
    {
        leaguePlayersInfo_.Clear();
        foreach (var (pid, player) in players)
        {
            if (player is { isComputer: true, DisplayName.Length: 0 }) player.Name = LanguageManager.Instance.GetText("LB_MR_BOT");
            leaguePlayersInfo_[pid] = player;
        }
    }

    /// <summary>
    /// The points come without ids: the first belongs to the lowest player id in ordinal order, and
    /// so on. For the ids "12", "3" and "7", the list 50, 20, 90 gives "3" 20 points. Zip stops at
    /// the shorter side, so players beyond the list keep their old points.
    /// </summary>
    public void OnMessage(LeagueUpdatePacket packet)
    {
        CountFetch(nameof(LeagueUpdatePacket));
        foreach (var (player, points) in leaguePlayersInfo_.OrderBy(player => player.Key, StringComparer.Ordinal)
            .Select(player => player.Value).Zip(packet.PointList))
            player.Points = points;
        playerPointsLoaded_ = isLeagueInitialized_ = true;
        // Fills in a standing when none was noted; one taken at a game's start is kept.
        beforeGame_ ??= Standing;
        isInCoolDown_ = false;
        Refresh();
    }

    public void OnMessage(LeagueChangePacket packet)
    {
        CountFetch(nameof(LeagueChangePacket));
        isLeagueInitialized_ = true;
        isInCoolDown_ = false;
        // With a league above 0 the player is placed anew. ResetLeague then undoes the initialized
        // flag set above, so the division waits for its players.
        if (packet.League > 0)
        {
            (leagueId_, myLeague_, canJoinLeagues_, playerPointsLoaded_) = (packet.LeagueId, packet.League, true, false);
            SetSeasonEnd(packet.LeagueExpiry);
            ResetLeague();
        }
        // Comes after the cooldown flag is cleared, or GetResults would hide the result that has
        // just arrived.
        if (packet.RS != null) OnResult(packet.RS);
        if (packet.Timeout >= 0) Schedule(retryAfterTimeOut, TimeSpan.FromSeconds(packet.Timeout));
        Refresh();
    }

    public void OnMessage(LeagueRetryPacket packet)
    {
        CountFetch(nameof(LeagueRetryPacket));
        Schedule(retryAfterTimeOut, TimeSpan.FromSeconds(packet.TM));
        isLeagueInitialized_ = false;
        Refresh();
    }

    public void OnMessage(LeagueDetailsPacket packet)
    {
        CountFetch(nameof(LeagueDetailsPacket));
        SetPlayers(packet.Details.playerInfoMap);
        myLeague_ = packet.Details.division.League;
        Refresh();
    }

    /// <summary>Begins the cooldown after a season. The players of the division stay visible.</summary>
    public void OnMessage(LeagueCooldownPacket packet)
    {
        CountFetch(nameof(LeagueCooldownPacket));
        playerPointsLoaded_ = false;
        isInCoolDown_ = isLeagueInitialized_ = true;
        // A negative time leaves the known end of the cooldown as it is and schedules no new
        // request.
        if (packet.TM >= 0)
        {
            coolDownExpiry_ = Utils.SecondsNow() + packet.TM;
            Schedule(retryAfterTimeOut, TimeSpan.FromSeconds(packet.TM));
        }
        Refresh();
    }

    /// <summary>
    /// Drops the players and what was received, but not the league's number, its id or the waiting
    /// results.
    /// </summary>
    private void ResetLeague()
    {
        isLeagueInitialized_ = isLeagueInfoReceived = false;
        leaguePlayersInfo_.Clear();
        // Tables show the league: the next one is joined with a new receipt.
        if (UserController.GetCurrentUser() is { } player) player.Receipt = "";
    }

    private void Refresh()
    {
        Remind();
        Changed.Tell();
    }

    /// <summary>Schedules reminders for when the game is in the background: before the season ends, and when the prizes are there.</summary>
    private void Remind()
    {
        // A time that has passed, or a player without a league, removes the reminder of that name
        // instead of setting it.
        void At(string name, string text, long seconds)
        {
            if (seconds <= 0 || !IsPlaced || !canJoinLeagues_) _TWSDK.TWSDKController.Instance.DeleteLocalNotification(name);
            else _TWSDK.TWSDKController.Instance.SetLocalNotification(new(name, LanguageManager.Instance.GetText(TokenOf(GetCurrentLeagueDef())),
                LanguageManager.Instance.GetText(text))
            {
                DeltaTime = seconds * 1000, CustomData = new() { ["link"] = "tokkara://open?promo=/league" },
            });
        }

        // With 5 hours left this is 18000 - 14400, a reminder in one hour; with 4 hours or less it
        // is removed.
        At("league_ends", "LEAGUE_REMIND_END", SecondsLeft - BeforeEnd);
        // Prizes come after the cooldown: during a season with 3600 seconds left and a cooldown of
        // 600, that is in 4200 seconds.
        At("league_prizes", "LEAGUE_REMIND_PRIZES", isInCoolDown_ ? SecondsToNext : SecondsLeft + cooldown_);
    }

    // Games

    internal void OnGameStarted(Game? game)
    {
        // Taken before the service is asked, so that its answer can't slip into the standing from
        // before the game.
        beforeGame_ = Standing;
        if (game == null || GameController.Instance.IsOffline()) return;
        // Must come before the request below, which SendServiceConnect doesn't send while
        // canJoinLeagues_ is false.
        if (!game.IsPrivate() && IsLeagueEnabled() && !isInCoolDown_ && !canJoinLeagues_) SetLeagueUnlockForFirstTime();
        retryAfterTimeOut();
    }

    /// <summary>Notes that a game has begun that counts: the service may place the player, who hears of it in the lobby.</summary>
    private void SetLeagueUnlockForFirstTime()
    {
        canJoinLeagues_ = true;
        if (!IsPlaced) DuzuCache.FirstTimeLeaguesUnlocked = true;
    }

    /// <summary>
    /// Points and rank are 0 while the player isn't in the list, so a rank of 0 means that the
    /// place is unknown.
    /// </summary>
    private (string Division, long Points, long Rank) Standing => (leagueId_, GetMyPlayerInfo()?.Points ?? 0, GetMyPlayerInfo()?.Rank ?? 0);

    /// <summary>The league points that the last game has brought, and how many places the player has moved up by it.</summary>
    public (long Points, long Places) AddedByGame
    {
        get
        {
            if (GetMyPlayerInfo() is not { } me || beforeGame_ is not { } before) return default;
            var isSame = before.Division == leagueId_;
            // The list came when the game had begun: nobody knows how much of it is new.
            if (isSame && before.Rank == 0) return default;
            // From 120 points at rank 8 to 150 at rank 5 gives 30 points and 3 places; a fall
            // gives negative places. In a new division all points count as new, and places can't
            // be compared.
            return (me.Points - (isSame ? before.Points : 0), isSame && before.Rank > 0 ? before.Rank - me.Rank : 0);
        }
    }

    public bool CountsPoints => IsRankingPointsLeague;
    /// <summary>
    /// In a cooldown this holds once its time has passed, even if the flag is still set. Otherwise
    /// the league must be initialized and, for players who can join, the season not over.
    /// </summary>
    public bool CheckEventIsActive(int ruleType, int gameType) => IsRankingPointsLeague && IsLeagueEnabled() && !NetworkController.Instance.IsUserOffline()
        && (isInCoolDown_ ? SecondsToNext < 0 : isLeagueInitialized_ && (!canJoinLeagues_ || SecondsLeft >= 0));

    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        var isRunning = BoosterController.Instance.IsBoosterEffectActive(BoosterType.LeagueBooster);
        // The factor is 1 without a booster, so callers can show or multiply it whatever is
        // returned.
        boosterMultiplier = isRunning ? BoosterController.Instance.GetRewardValue(BoosterType.LeagueBooster) : 1;
        return isRunning && boosterMultiplier > 1;
    }
}
