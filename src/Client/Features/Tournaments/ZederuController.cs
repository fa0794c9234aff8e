using _TWSDK;
using static Duzu.ZederuUserMatchState;

namespace Duzu;

/// <summary>How the player stands in the tournaments of an outside platform: what it says at login and while the game is open, its matches and its prizes.</summary>
public sealed class ZederuController : AbstractController<ZederuController>
{
    public const string Provider = "zederu";
    private const long ReminderAhead = 600_000;

    private ZederuDTO? data_;
    private long toldAt_;
    private bool isOfferingReward_;

    /// <summary>The next that can be entered later, by the player's server.</summary>
    public List<(string Id, string Name, long From)> Upcoming { get; private set; } = [];
    /// <summary>A tournament's game is over: its page opens in the lobby.</summary>
    public bool ShowLobbyPopupAfterGame { get; set; }
    public event Action? Changed;

    public bool CanShowLobbyButton() => data_?.jwt != null;
    public bool IsPowerUpEnabled() => data_?.powerupEnabled != false;
    public bool IsReRollEnabled() => data_?.rerollEnabled != false;
    private IEnumerable<(string EventId, string BracketId, ZederuMatch Match)> Matches => data_?.eventInfos.SelectMany(cup => cup.Value.Matches.Select(match => (cup.Key, match.Key, match.Value))) ?? [];
    /// <summary>The player has said that they are there, and another game would keep them.</summary>
    public bool IsTournamentMatchToStart() => Matches.Any(one => one.Match.UserState == MATCH_CHECKED_IN);

    protected override void Initialize() => GameController.Instance.GameEnded += OnGameEnded;

    protected override void OnDestroyed()
    {
        if (GameController.NullableInstance is { } games) games.GameEnded -= OnGameEnded;
        base.OnDestroyed();
    }

    public void OnUserGetResponse(JSONNode told)
    {
        if (!told.IsObject) return;
        (data_, toldAt_) = (Records.Read<ZederuDTO>(told), Utils.MillisecondsNow());
        if (!told.Has("jwt")) data_.jwt = "";
        TakeScheduled(data_.scheduledTournaments);
        CheckAndShowPopups();
        Log.Tell(Changed);
    }

    // What is announced

    private sealed class ScheduledEvent
    {
        public string EventId = "", EventName = "";
        public long RegistrationStartTime, RegistrationEndTime;
    }

    private sealed class Scheduled
    {
        public List<ScheduledEvent> ScheduledEvents = [];
        public int Version;
    }

    private static string ScheduledKey => "tw:t:zederuInboxScheduledEvents" + DuzuCache.Pid;
    private static Scheduled Kept => Records.Read<Scheduled>(JSONNode.ParseOrNone(DuzuCacheReaderWriter.Instance.GetStringFromCache(ScheduledKey, "")));
    /// <summary>Of the list that is on this device.</summary>
    public static int KnownVersion => Kept.Version;

    private void TakeScheduled(ScheduledTournaments? told)
    {
        var kept = Kept;
        if (told != null && (told.version != kept.Version || kept.ScheduledEvents.Count == 0))
        {
            kept = new() { Version = told.version, ScheduledEvents = [.. told.upcomingTournaments.IsArray ? told.upcomingTournaments.Select(cup => Read(cup["id"].Text, cup)) : told.upcomingTournaments.Entries.Select(cup => Read(cup.Key, cup.Value))] };
            DuzuCacheReaderWriter.Instance.SaveStringToCache(ScheduledKey, Records.Write(kept));
        }
        Upcoming = [.. kept.ScheduledEvents.Where(cup => cup.RegistrationStartTime > UserController.Instance.ServerNow).Select(cup => (cup.EventId, cup.EventName, cup.RegistrationStartTime))];
    }

    private static ScheduledEvent Read(string id, JSONNode cup) => new() { EventId = id, EventName = cup["name"].Text, RegistrationStartTime = Time(cup["date"]["from"]), RegistrationEndTime = Time(cup["date"]["to"]) };

    /// <summary>A number, also as text, or a date.</summary>
    private static long Time(JSONNode time) => long.TryParse(time.Text, out var number) ? number
        : DateTimeOffset.TryParse(time.Text, System.Globalization.CultureInfo.InvariantCulture, System.Globalization.DateTimeStyles.RoundtripKind, out var date) ? date.ToUnixTimeMilliseconds() : 0;

    // What happens while the game is open

    public void ParseZederuStatusServerUpdate(string item)
    {
        var update = TournamentUpdate.Parse(item);
        TW.StatsController.CountV2("debug", 1, "ext_tournaments", "status_update_received", $"{update.Type}", update.EventId);
        if (update.Type == ZederuUpdateType.EVENT_REGISTERED && update.EventId.Length > 0)
            NotificationHelper.Remind("zederu_registration_start_notif", "ZEDERU_TOURNAMENT_TOKKARA", "ZEDERU_TOURNAMENT_STARTING", update.PlayStartTime - UserController.Instance.ServerNow - ReminderAhead, TournamentsFeature.Entry);
        if (data_ == null || update.EventId.Length == 0) return;
        Apply(update);
        Log.Tell(Changed);
    }

    private void Apply(TournamentUpdate update)
    {
        if (!data_!.eventInfos.TryGetValue(update.EventId, out var cup)) data_.eventInfos[update.EventId] = cup = new();
        switch (update.Type)
        {
            case ZederuUpdateType.EVENT_CHECK_IN_OPENED:
                (cup.EventState, cup.UserState) = (ZederuEventState.CHECK_IN_OPEN, ZederuUserEventState.REGISTERED_FOR_EVENT);
                ShowToaster("ZEDERU_EVENT_CHECK_IN_START_MSG", "tournament_checkin_open", update.EventId);
                break;
            case ZederuUpdateType.EVENT_CHECKED_IN:
                cup.UserState = ZederuUserEventState.CHECKED_IN_FOR_EVENT;
                break;
            case ZederuUpdateType.REWARD_PENDING:
                (cup.Rank, cup.Rewards) = (update.Rank, update.Rewards);
                CheckAndShowPopups();
                break;
            case ZederuUpdateType.MATCH_FINISHED when update.BracketId != null:
                cup.Matches.Remove(update.BracketId);
                CheckAndShowPopups();
                break;
            case > ZederuUpdateType.EVENT_CHECKED_IN when update.BracketId is { Length: > 0 } bracket:
                if (!cup.Matches.TryGetValue(bracket, out var match)) cup.Matches[bracket] = match = new();
                match.MatchMetadata = update.Metadata ?? match.MatchMetadata;
                FollowMatch(update, match);
                break;
        }
    }

    private void FollowMatch(TournamentUpdate update, ZederuMatch match)
    {
        match.UserState = update.Type switch { ZederuUpdateType.MATCH_CHECK_IN_OPENED => MATCH_CHECK_IN_OPEN, ZederuUpdateType.PLAYER_CHECKED_IN_FOR_MATCH => MATCH_CHECKED_IN, _ => MATCH_LIVE };
        if (match.UserState == MATCH_CHECK_IN_OPEN) ShowToaster("ZEDERU_MATCH_CHECK_IN_START_MSG", "match_checkin_open", update.EventId);
        if (match.UserState != MATCH_LIVE) return;
        match.remainingTime = Utils.MillisecondsNow() - toldAt_ + update.RemainingTime;
        // Whoever is in the lobby is taken along at once.
        if (SceneController.Instance.IsInLobby() && !GameController.Instance.IsActive()) Join(update.EventId, update.BracketId!);
        else ShowMatch(update.EventId, update.BracketId!, match);
    }

    /// <summary>Seconds in which the player can still come.</summary>
    private long SecondsLeft(ZederuMatch match) => Math.Max(0, match.remainingTime - (Utils.MillisecondsNow() - toldAt_)) / 1000;

    // What is shown

    /// <summary>A prize, and the one thing that the player has to do first.</summary>
    public void CheckAndShowPopups()
    {
        if (data_ == null) return;
        OfferReward();
        var matches = Matches.ToArray();
        if (Array.Find(matches, one => one.Match.UserState == MATCH_IN_GAME_TOASTER_ACCEPTED) is { Match: not null } played) ShowMatch(played.EventId, played.BracketId, played.Match);
        else if (Array.Find(matches, one => one.Match.UserState == MATCH_LIVE && SecondsLeft(one.Match) > 0) is { Match: not null } live) ShowMatch(live.EventId, live.BracketId, live.Match);
        else if (Array.Find(matches, one => one.Match.UserState == MATCH_CHECK_IN_OPEN) is { Match: not null } open) ShowToaster("ZEDERU_MATCH_CHECK_IN_START_MSG", "match_checkin_open", open.EventId);
        else if (data_.eventInfos.FirstOrDefault(cup => cup.Value is { EventState: ZederuEventState.CHECK_IN_OPEN, UserState: ZederuUserEventState.REGISTERED_FOR_EVENT }).Key is { } cup) ShowToaster("ZEDERU_EVENT_CHECK_IN_START_MSG", "tournament_checkin_open", cup);
    }

    private static FriendNotificationInfo Banner(string token, string name, string acceptToken, Action accept, Action? decline, float seconds, Func<bool> canStillShow) => new()
    {
        Name = name, Pid = UserController.GetCurrentUser()!.Pid, PlayerName = UserController.GetCurrentUser()!.Name, Avatar = UserController.GetCurrentUser()!.SnAvatarId, Token = token, AcceptToken = acceptToken,
        Accept = accept, Decline = decline, Seconds = seconds, CallsPlayer = true, CanStillShow = canStillShow,
    };

    private static void ShowToaster(string token, string name, string eventId)
    {
        TW.StatsController.CountV2("popup", 1, "ext_tournaments", "show", eventId, "", name);
        SliderNotificationController.Instance.Show(Banner(token, name, "ZEDERU_GO", () => ShowPopup(), null, 10, () => !PopupController.Instance.IsActive(POPUPS.ZEDERU_LOBBY_POPUP)));
    }

    private void ShowMatch(string eventId, string bracketId, ZederuMatch match)
    {
        var isPlayed = match.UserState == MATCH_IN_GAME_TOASTER_ACCEPTED;
        SliderNotificationController.Instance.Show(Banner(isPlayed ? "ZEDERU_GAME_IN_PROGRESS" : "ZEDERU_GAME_START_MSG", isPlayed ? "match_rejoin" : "match_live", "FOOTER_PLAY", () => Join(eventId, bracketId), () => Reject(eventId, bracketId),
            SecondsLeft(match), () => Matches.Any(one => one.BracketId == bracketId)));
    }

    private void OfferReward()
    {
        if (isOfferingReward_ || data_!.eventInfos.FirstOrDefault(cup => cup.Value.Rewards.Count > 0) is not { Key: { } id, Value: var cup }) return;
        isOfferingReward_ = true;
        ActionController.Instance.RunActionOnCondition(ActionShowUncollectedRewardPopup.Create(TokkaraPassReward.DeserializeBulk(cup.Rewards), new()
        {
            titleToken = "CONGRATULATIONS_TOKEN", descriptionToken = cup.Rank > 0 ? "ZEDERU_TOURNAMENT_REWARDS_RANK" : "ZEDERU_TOURNAMENT_REWARDS_NO_RANK", descriptionArgs = new() { ["NUM"] = $"{cup.Rank}" },
        }, button => ClaimReward(button, id)), () => LobbyAction.IsLobbyFree() && !PopupController.Instance.IsActive(POPUPS.ZEDERU_LOBBY_POPUP));
    }

    public async Task ClaimReward(Button button, string eventId)
    {
        TW.StatsController.CountV2("button", 1, "ext_tournaments", "collect", eventId, "reward_show");
        var answer = await Claim.Take<GlobalRewardGrantResponse>(button, "/user/zederu/claim", new ClaimTournamentReward { eventId = eventId, tracking = "claiming,reward", client_version = $"{DuzuCache.ClientVersion}" }, confirm: answer =>
        {
            if (!answer.data.isSuccess) ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "ERROR_CLAIM_LB_MSG", primaryButtonText: "PRIVACY_OKAY").RunAction();
            return Task.FromResult(answer.data.isSuccess);
        });
        isOfferingReward_ = false;
        if (answer == null || data_ == null) return;
        if (data_.eventInfos.TryGetValue(eventId, out var cup)) cup.Rewards = JSONNode.None;
        Log.Tell(Changed);
        OfferReward();
    }

    /// <summary>Opens the platform's page.</summary>
    public static void ShowPopup()
    {
        if (Instance.CanShowLobbyButton() && !PopupController.Instance.IsActive(POPUPS.ZEDERU_LOBBY_POPUP)) ActionShowPopup.Create(POPUPS.ZEDERU_LOBBY_POPUP).RunAction();
    }

    // At the table

    public void Join(string eventId, string bracketId) => Join(eventId, bracketId, isRejected: false);

    private void Join(string eventId, string bracketId, bool isRejected)
    {
        var match = data_?.eventInfos.GetValueOrDefault(eventId)?.Matches.GetValueOrDefault(bracketId);
        var table = match?.MatchMetadata ?? new();
        PopupController.Instance.HidePopup(POPUPS.ZEDERU_LOBBY_POPUP);
        if (match != null) match.UserState = isRejected ? MATCH_IN_GAME_TOASTER_REJECTED : MATCH_IN_GAME_TOASTER_ACCEPTED;
        GameController.Instance.TryRoomJoin((RuleType)table.RuleType, (GameType)table.GameType, table.BetAmount, ConstantsDuzu.GameColorOrder[0], partnerType: TeamPartnerType.STRANGERS,
            tournamentGameMetaInfo: new() { TournamentProvider = Provider, BracketId = bracketId, GameServerMapping = table.ServerMapping, IsJoinRejected = isRejected });
    }

    /// <summary>The player doesn't want to play: the other one goes on.</summary>
    private void Reject(string eventId, string bracketId)
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        Join(eventId, bracketId, isRejected: true);
        Log.Watch(Server.Call<DummyPayload>("/user/zederu/liveMatchReject", new RejectLiveMatch { eventId = eventId, bracketId = bracketId, client_version = $"{DuzuCache.ClientVersion}" }));
    }

    private void OnGameEnded(GameEndPacket packet)
    {
        if (GameController.Instance.isTournamentRoom()) Finish();
    }

    private void Finish()
    {
        ShowLobbyPopupAfterGame = true;
        var bracket = GameController.Instance.GetTournamentGameMetaInfo().BracketId;
        foreach (var (_, _, match) in Matches.Where(one => one.BracketId == bracket)) match.UserState = MATCH_FINISHED;
    }

    /// <summary>Nobody else has come to the table.</summary>
    public void OnStandup(StandupPacket packet)
    {
        if (packet.StandupReason != StandupPacket.NotEnoughPlayers || !GameController.Instance.isTournamentRoom()) return;
        Finish();
        ActionShowGenericPopup.Create("ZEDERU_TOURNAMENT_TOKKARA", "ZEDERU_GAME_OPPONENT_DIDINT_SHOW", () => GameController.Instance.Disconnect(true), primaryButtonText: "PRIVACY_OKAY").RunAction();
    }
}
