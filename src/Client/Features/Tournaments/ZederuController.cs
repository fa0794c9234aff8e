using System.Collections;
using _TWSDK;
using static Duzu.ZederuUserMatchState;

namespace Duzu;

/// <summary>
/// Follows how the player stands in the tournaments of an outside platform: what it says at login and while the game is open, its matches and its prizes.
/// </summary>
public sealed partial class ZederuController : AbstractController<ZederuController>, ITournamentProvider
{
    public const string Provider = "zederu";
    private const string ZEDERU_LIVE_MATCH_REJECT = "/user/zederu/liveMatchReject", ZEDERU_CLAIM_REWARD_URL = "/user/zederu/claim";
    private const long ReminderAhead = 600_000;
    private const float LobbySettles = .5f;

    private ZederuDTO? m_data;
    private LobbyTurn? prize_;
    /// <summary>The calls whose banners wait for the lobby, each by its name, cup and match.</summary>
    private readonly HashSet<string> waiting_ = [];
    /// <summary>The calls that the desktop has told, by the same names.</summary>
    private readonly HashSet<string> called_ = [];

    /// <summary>Whether a tournament's game is over, and its page is to open in the lobby.</summary>
    public bool ShowLobbyPopupAfterGame { get; set; }
    public News Changed { get; } = new();
    /// <summary>Whether the player has been told of the tournaments, and hasn't looked at them yet.</summary>
    public bool IsRedDotShown { get; private set; }

    /// <summary>The name of the cup that the player is in; empty for none.</summary>
    public string OwnCup => m_data?.ownCup ?? "";

    internal void TakeOwnCup(string name)
    {
        if (m_data == null || m_data.ownCup == name) return;
        m_data.ownCup = name;
        Changed.Tell();
    }

    public void UpdateRedDotVisibility(bool isShown)
    {
        IsRedDotShown = isShown;
        Changed.Tell();
    }

    public bool CanShowLobbyButton() => m_data?.jwt != null;
    public bool IsPowerUpEnabled() => m_data?.powerupEnabled != false;
    public bool IsReRollEnabled() => m_data?.rerollEnabled != false;
    /// <summary>Whether the player has checked in for a match, from which another game would keep them.</summary>
    public bool IsTournamentMatchToStart() => m_data?.IsCheckedInForMatch() == true;

    public string? MatchNews => m_data?.GetMatchInfo(MATCH_IN_GAME_TOASTER_ACCEPTED) != null ? "ZEDERU_GAME_IN_PROGRESS"
        : LiveMatch != null ? "ZEDERU_GAME_START_MSG"
        : null;

    public void OnUserGetResponse(JSONNode told)
    {
        if (!told.IsObject) return;
        m_data = Records.Read<ZederuDTO>(told);
        if (!told.Has("jwt")) m_data.jwt = "";
        foreach (var (id, cup) in m_data.eventInfos)
            foreach (var (bracket, match) in cup.Matches)
                (match.EventId, match.BracketId, match.RemainingTimeEpoch) = (id, bracket, Utils.MillisecondsNow() + match.remainingTime);
        TakeScheduled(m_data.scheduledTournaments);
        if (CanShowLobbyButton()) TW.StatsController.CountV2("button_state", 1, "ext_tournaments", "show");
        Changed.Tell();
    }

    // What happens while the game is open

    public void ParseZederuStatusServerUpdate(string item)
    {
        var update = ZederuUpdatePacket.Parse(item);
        TW.StatsController.CountV2("debug", 1, "ext_tournaments", "status_update_received", $"{update.m_updateType}", update.EventId);
        if (update.m_updateType == ZederuUpdateType.EVENT_REGISTERED && update.EventId.Length > 0)
            NotificationHelper.QueueLocalNotification("ZEDERU_TOURNAMENT_TOKKARA", "ZEDERU_TOURNAMENT_STARTING",
                update.PlayStartTime - UserController.Instance.ServerNow - ReminderAhead, "zederu_registration_start_notif", TournamentsFeature.Entry);
        if (m_data == null || update.EventId.Length == 0) return;
        Apply(update);
        Changed.Tell();
    }

    private void Apply(ZederuUpdatePacket update)
    {
        switch (update.m_updateType)
        {
            case ZederuUpdateType.EVENT_CHECK_IN_OPENED:
                var cup = m_data!.GetEvent(update.EventId);
                (cup.EventState, cup.UserState) = (ZederuEventState.CHECK_IN_OPEN, ZederuUserEventState.REGISTERED_FOR_EVENT);
                CheckAndShowEventCheckInOpenToaster();
                break;
            case ZederuUpdateType.EVENT_CHECKED_IN:
                m_data!.GetEvent(update.EventId).UserState = ZederuUserEventState.CHECKED_IN_FOR_EVENT;
                break;
            case ZederuUpdateType.REWARD_PENDING:
                if (update.Rewards.Exists) m_data!.SetRewardsForEvent(update.EventId, update.Rank, update.Rewards);
                CheckAndShowPopups(false);
                break;
            case ZederuUpdateType.MATCH_FINISHED when update.BracketId != null:
                m_data!.CheckAndRemoveMatchInfo(update.EventId, update.BracketId);
                CheckAndShowPopups(false);
                break;
            case > ZederuUpdateType.EVENT_CHECKED_IN when update.BracketId is { Length: > 0 } bracket:
                FollowMatch(update, m_data!.CheckAndAddMatchInfo(update.EventId, bracket, update.Metadata));
                break;
        }
    }

    private void FollowMatch(ZederuUpdatePacket update, ZederuMatch match)
    {
        // Said once more over a new line: a banner asks the player already, or they are on their way.
        var (isAsked, games) = (match.UserState == MATCH_LIVE, GameController.Instance);
        if (games.IsJoiningRoom() && games.GetTournamentGameMetaInfo().BracketId == match.BracketId) return;
        match.UserState = update.m_updateType switch
        {
            ZederuUpdateType.MATCH_CHECK_IN_OPENED => MATCH_CHECK_IN_OPEN,
            ZederuUpdateType.PLAYER_CHECKED_IN_FOR_MATCH => MATCH_CHECKED_IN,
            _ => MATCH_LIVE,
        };
        if (match.UserState == MATCH_CHECK_IN_OPEN) CheckAndShowMatchCheckInOpenToaster();
        if (match.UserState != MATCH_LIVE) return;
        match.RemainingTimeEpoch = Utils.MillisecondsNow() + update.RemainingTime;
        if (!SceneController.Instance.IsInLobby() || games.IsActive() || isAsked)
        {
            ShowMatch(match);
            return;
        }
        // Whoever is in the lobby is taken along at once.
        if (!Stage.IsInUse) TellDesktop("ZEDERU_GAME_START_MSG");
        Join(match);
    }

    private static void TellDesktop(string token)
    {
        if (DuzuCache.NotificationEnabled)
            TW.TWSDK.LNInstance.Service.Show("Duzu", LanguageManager.Instance.GetText(token),
                () => TW.TWSDK.Instance.EnqueueOnMainThread(Application.ComeForward));
    }

    /// <summary>Seconds in which the player can still come to a match.</summary>
    private static long GetRemainingTime(ZederuMatch match) => Math.Max(0, Utils.GetTimeRemaining(match.RemainingTimeEpoch)) / 1000;

    // What is shown

    /// <summary>Offers a prize that waits, and calls the player to the match or cup that needs them first.</summary>
    public void CheckAndShowPopups(bool comingFromGame)
    {
        if (m_data == null) return;
        if (comingFromGame) ShowLobbyPopupAfterGame = true;
        Prize.Offer();
        _ = CheckAndShowAcceptedMatchToaster() || CheckAndShowLiveMatchToaster() || CheckAndShowMatchCheckInOpenToaster()
            || CheckAndShowEventCheckInOpenToaster();
    }

    private bool CheckAndShowAcceptedMatchToaster() => m_data!.GetMatchInfo(MATCH_IN_GAME_TOASTER_ACCEPTED) is { } match && ShowMatch(match);
    /// <summary>The match to which the player can still come; null when there is none.</summary>
    private ZederuMatch? LiveMatch => m_data?.eventInfos.Values.SelectMany(cup => cup.Matches.Values)
        .FirstOrDefault(match => match.UserState == MATCH_LIVE && GetRemainingTime(match) > 0);
    private bool CheckAndShowLiveMatchToaster() => LiveMatch is { } match && ShowMatch(match);
    private bool CheckAndShowMatchCheckInOpenToaster() =>
        m_data!.GetMatchInfo(MATCH_CHECK_IN_OPEN) is { } match
            && ShowToaster("ZEDERU_MATCH_CHECK_IN_START_MSG", "match_checkin_open", match.EventId, match.BracketId);
    private bool CheckAndShowEventCheckInOpenToaster() =>
        m_data!.GetEventIdForEventCheckInOpen() is { } cup && ShowToaster("ZEDERU_EVENT_CHECK_IN_START_MSG", "tournament_checkin_open", cup, "");

    private bool ShowToaster(string token, string name, string eventId, string bracketId)
    {
        // The player may have checked in before its turn came.
        bool IsAwaited() => bracketId.Length > 0 ? Find(eventId, bracketId)?.UserState == MATCH_CHECK_IN_OPEN
            : m_data?.GetEvent(eventId).UserState == ZederuUserEventState.REGISTERED_FOR_EVENT;
        return Call(name, eventId, bracketId, () => new(ZederuToasterType.GotoWebView, 0, token, name, eventId, bracketId)
        {
            primaryCallback = ShowPopup, IsAwaited = IsAwaited, CanStillShow = () => SceneController.Instance.IsInLobby() && !IsPageOpen && IsAwaited(),
        });
    }

    private static bool IsPageOpen => PopupController.Instance.IsActive(POPUPS.ZEDERU_LOBBY_POPUP);

    /// <summary>Calls the player by a banner. Nobody is called away from a game: it comes when the player is back, and once.</summary>
    private bool Call(string name, string eventId, string bracketId, Func<ZederuMatchNotifInfo> banner)
    {
        var call = $"{name} {eventId} {bracketId}";
        if (waiting_.Add(call)) StartRoutine(CallInLobby(call, bracketId.Length == 0 ? eventId : "", banner));
        return true;
    }

    /// <param name="call">The name by which the call is known.</param>
    /// <param name="checkIn">The cup that the player is to check in for; empty for a match.</param>
    /// <param name="banner">Makes the banner.</param>
    private IEnumerator CallInLobby(string call, string checkIn, Func<ZederuMatchNotifInfo> banner)
    {
        // No banner comes to a table, over its result or over the cups' page.
        yield return Wait.Until(() => SceneController.Instance.IsInLobby() || !Stage.IsInUse);
        if (!Stage.IsInUse && (!SceneController.Instance.IsInLobby() || IsPageOpen))
        {
            yield return Renew(checkIn);
            if (banner() is var news && news.IsAwaited() && called_.Add(call)) TellDesktop(news.Token);
        }
        // A popup that is open is no game: whoever is called has little time.
        yield return Wait.Until(() => SceneController.Instance.IsLobbyLoaded() && PopupController.Instance.AutoPopupsInitialized);
        yield return Wait.Seconds(LobbySettles);
        yield return Renew(checkIn);
        waiting_.Remove(call);
        SliderNotificationController.Instance.Enqueue(banner());
    }

    /// <summary>Asks whether the player can still check in: when a cup has begun without them, nobody says so.</summary>
    /// <param name="cup">The cup; empty for none.</param>
    private IEnumerator Renew(string cup)
    {
        if (cup.Length == 0) yield break;
        var page = Server.Call<TournamentPage>("/zederu/page");
        yield return Wait.Until(() => page.IsCompleted);
        if (page.Result is { Success: true, Payload: { } told }
            && !told.cups.Append(told.mine?.cup).Any(one => one is { isEntered: true, startsIn: > 0 } && one.id == cup))
            m_data!.GetEvent(cup).UserState = ZederuUserEventState.NONE;
    }

    private bool ShowMatch(ZederuMatch match)
    {
        var (state, isTimed) = (match.UserState, GetRemainingTime(match) > 0);
        var isPlayed = state == MATCH_IN_GAME_TOASTER_ACCEPTED;
        var name = isPlayed ? "match_rejoin" : "match_live";
        bool IsOpen() => Find(match.EventId, match.BracketId)?.UserState == state && (isPlayed || !isTimed || GetRemainingTime(match) > 0);
        return Call(name, match.EventId, match.BracketId, () => new(ZederuToasterType.GameStart, GetRemainingTime(match),
            isPlayed ? "ZEDERU_GAME_IN_PROGRESS" : "ZEDERU_GAME_START_MSG", name, match.EventId, match.BracketId)
        {
            primaryCallback = () => Join(match), secondaryCallback = () => AskToReject(match),
            IsAwaited = () => !isPlayed && IsOpen(), CanStillShow = () => SceneController.Instance.IsInLobby() && IsOpen(),
        });
    }

    private LobbyTurn Prize => prize_ ??= new(() => m_data?.GetClaimableRewards() != null, ShowReward);

    private void ShowReward()
    {
        var (id, cup) = m_data!.GetClaimableRewards()!.Value;
        ActionShowUncollectedRewardPopup.Create(TokkaraPassReward.DeserializeBulk(cup.Rewards), new()
        {
            titleToken = "CONGRATULATIONS_TOKEN", descriptionToken = cup.Rank > 0 ? "ZEDERU_TOURNAMENT_REWARDS_RANK" : "ZEDERU_TOURNAMENT_REWARDS_NO_RANK",
            descriptionArgs = new() { ["NUM"] = $"{cup.Rank}" },
            popupTrackingData = new("popup", 1, "ext_tournaments", id, "", "reward_show", ""),
        }, button => ClaimReward(button, id)).RunAction();
    }

    /// <param name="button">The button of the popup that offers it.</param>
    /// <param name="eventId">The cup that has brought it.</param>
    /// <param name="closes">Whether the popup closes: not the page, which has more to show.</param>
    /// <returns>Whether it's the player's now.</returns>
    public async Task<bool> ClaimReward(Button button, string eventId, bool closes = true)
    {
        TW.StatsController.CountV2("button", 1, "ext_tournaments", "collect", eventId, "reward_show");
        var askedAt = Match.Here;
        var answer = await Claim.Take<GlobalRewardGrantResponse>(button, ZEDERU_CLAIM_REWARD_URL, new ClaimTournamentReward
        {
            eventId = eventId, tracking = "claiming,reward", client_version = $"{DuzuCache.ClientVersion}",
        }, closes: closes, more: new()
        {
            Gone = () => m_data?.RemoveRewards(eventId),
            Confirm = answer =>
            {
                if (answer.data.isSuccess) return Task.FromResult(true);
                // What still waits the next login tells.
                m_data?.RemoveRewards(eventId);
                LobbyTurn.ShowUnlessPlaying(static () => Claim.Explain(0, "ERROR_CLAIM_LB_MSG"), askedAt);
                return Task.FromResult(false);
            },
        });
        if (answer == null || m_data == null) return false;
        m_data.RemoveRewards(eventId);
        Changed.Tell();
        Prize.GoOn();
        return true;
    }

    /// <summary>The name of a cup: the text of that token, or the name itself when there is no such token.</summary>
    internal static string NameOf(string name) => TWLanguageManager.Instance.ContainsToken(name) ? LanguageManager.Instance.GetText(name) : name;

    /// <summary>Opens the platform's page.</summary>
    public static void ShowPopup()
    {
        if (!Instance.CanShowLobbyButton() || IsPageOpen) return;
        Instance.UpdateRedDotVisibility(false);
        ActionShowPopup.Create(POPUPS.ZEDERU_LOBBY_POPUP).RunAction();
    }

    // At the table

    private ZederuMatch? Find(string eventId, string bracketId) => m_data?.eventInfos.GetValueOrDefault(eventId)?.Matches.GetValueOrDefault(bracketId);

    public void Join(string eventId, string bracketId) => Join(Find(eventId, bracketId) ?? new() { EventId = eventId, BracketId = bracketId });

    private void Join(ZederuMatch match, bool isRejected = false)
    {
        var table = match.MatchMetadata ?? new();
        PopupController.Instance.HidePopup(POPUPS.ZEDERU_LOBBY_POPUP);
        match.UserState = isRejected ? MATCH_IN_GAME_TOASTER_REJECTED : MATCH_IN_GAME_TOASTER_ACCEPTED;
        GameController.Instance.TryRoomJoin((RuleType)table.RuleType, (GameType)table.GameType, table.BetAmount, ConstantsDuzu.GameColorOrder[0],
            partnerType: TeamPartnerType.STRANGERS, tournamentGameMetaInfo: new()
            {
                TournamentProvider = Provider, BracketId = match.BracketId, GameServerMapping = table.ServerMapping, IsJoinRejected = isRejected,
                HasPowerUps = IsPowerUpEnabled(), HasReRolls = IsReRollEnabled(),
            });
    }

    /// <summary>Asks whoever presses the X whether they mean it: they have paid for the match.</summary>
    private void AskToReject(ZederuMatch match)
    {
        if (MatchNews is { } news)
            ActionShowGenericPopup.Create(news, "LEAVE_CUP_LOST", () => RejectLiveMatch(match), () => CheckAndShowPopups(false), "LEAVE_GAME_TOKEN",
                twoButtons: true, showClose: true, secondaryActionOnClose: true, primaryButtonColor: PopupButtonColor.Red).RunAction();
    }

    /// <summary>Gives up a match that the player doesn't want to play: the other one goes on.</summary>
    private void RejectLiveMatch(ZederuMatch match)
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        Join(match, isRejected: true);
        Log.Watch(Server.Insist<DummyPayload>(ZEDERU_LIVE_MATCH_REJECT, new RejectLiveMatch
        {
            eventId = match.EventId, bracketId = match.BracketId, client_version = $"{DuzuCache.ClientVersion}",
        }));
    }

    public void OnGameEnd(string bracketId, TournamentGameError error)
    {
        if (m_data == null) return;
        if (m_data.GetEventIdFromBracketId(bracketId) is { } cup) m_data.OnUserMatchStateUpdate(cup, bracketId, MATCH_FINISHED);
        if (error == TournamentGameError.NONE) ShowLobbyPopupAfterGame = true;
        else
            ActionShowGenericPopup.Create("ERROR_POPUP_TITLE",
                error == TournamentGameError.NOT_ENOUGH_PLAYERS ? "ZEDERU_GAME_OPPONENT_DIDINT_SHOW" : "ZEDERU_GAME_START_ERROR", LeaveTable,
                primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    /// <summary>Leaves the table: there is no match to wait for.</summary>
    private void LeaveTable()
    {
        // Whoever never got to the table is still in the lobby.
        if (SceneController.Instance.IsInLobby())
        {
            ShowPopup();
            return;
        }
        ShowLobbyPopupAfterGame = true;
        GameController.Instance.Disconnect(true);
    }
}
