using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>What a link into somebody's team says.</summary>
public sealed class CoOpInviteData
{
    public string pid = "";
    /// <summary>The id of the event, with its season.</summary>
    public string featureId = "";
}

/// <summary>
/// The team event: friends turn a wheel together, and its points let what they build grow. The controller knows the player's team and its event, and keeps
/// the mini game, the lobby and the popups in step with them.
/// </summary>
public sealed partial class CoOpController : AbstractController<CoOpController>
{
    public const string EventType = "CoOp";
    private const int LeastLevelForIntro = 4;
    private const float UntilInvited = 1, LongestNews = 6, LongestWait = 5;

    private GlobalTeam? m_team;
    private GlobalEventConfig? m_eventConfig;
    private GlobalEventData? m_eventData;
    private CoOpInviteData? m_coOpInviteData;
    private bool m_miniGameBlock, m_blockBackButton;

    /// <summary>Told when something of the event has changed.</summary>
    public News Changed { get; } = new();

    public CoOpBaseAssets Base { get; } = new();
    public CoOpThemeAssets Theme { get; } = new();

    private static GlobalEventsController Events => GlobalEventsController.Instance;
    private static GlobalTeamController Teams => GlobalTeamController.Instance;
    internal static string Me => UserController.GetCurrentUser()?.Pid ?? "";
    private static long Now => VantorController.SecondsNow;

    public GlobalTeam? GetTeam() => m_team;
    public GlobalEventConfig? Config => m_eventConfig;
    public string GetEventId() => m_eventConfig?.EventId ?? "";
    public int GetTeammatesCount() => m_team?.teamParticipantInfo.Participants.Count ?? 0;
    public int GetMaxTeamSize() => m_team?.maxTeamSize ?? 0;
    public TournamentState State => Events.GetEventFeatureState(GetEventId());

    /// <summary>The key under which the device keeps what it knows of the event.</summary>
    public string GetCurrentEventUniqueKey() => m_eventConfig == null ? "" : $"{m_eventConfig.EventId}_{m_eventConfig.PublishTime}";
    /// <summary>The key of the present season's rewards.</summary>
    public string GetFeatureIdWithSeason() => $"{GetEventId()}_{m_eventData?.Season ?? -1}";

    public bool IsEventDataAvailable() => m_eventConfig != null && m_eventData != null && m_team != null;
    /// <summary>Whether the event is there: from its announcement until it's gone.</summary>
    public bool IsThere => IsEventDataAvailable() && m_eventConfig!.PublishTime <= Now && Now < m_eventConfig.EndTime;
    public bool HasBegun => m_eventConfig is { } config && config.StartTime <= Now;
    /// <summary>Seconds until the event begins, then until nothing counts any more, and then until it disappears.</summary>
    public long SecondsLeft => m_eventConfig is not { } config ? 0
        : Math.Max(0, (Now < config.StartTime ? config.StartTime
            : Now < config.StartTime + config.Duration.SeasonDuration ? config.StartTime + config.Duration.SeasonDuration
            : config.EndTime) - Now);
    /// <summary>Whether to tell a winner that their team has a free seat.</summary>
    public bool ShouldShowCoOpEventInResultScreen() => IsThere && State <= TournamentState.TOURNAMENT_STARTED && !Teams.IsTeamCompleted(m_team!.TeamId);
    public static bool AvoidAutoIntroPopup => UserController.GetCurrentUser() is { Level: < LeastLevelForIntro };

    /// <summary>Called when the server has told the player's teams: without a team there is no event.</summary>
    internal void OnTeamsTold()
    {
        OfferLeft();
        // Who has come into another team hears in a moment how that stands.
        if (Teams.Teams.Count > 0) return;
        m_team = null;
        Changed.Tell();
    }

    /// <summary>Stores the present event, its team and its progress, as the server has told them; changes nothing while one of them is unknown.</summary>
    public void CheckAndInitCoOpEvent()
    {
        var id = Events.GetEventIdForEventType(EventType);
        if (Events.GetEventConfig(id) is not { } config || Teams.GetTeam(Teams.GetTeamIdForEvent(id)) is not { } team
            || Events.GetGlobalEventData(id) is not { } data)
            return;
        var (isNew, before) = (GetCurrentEventUniqueKey() != $"{id}_{config.PublishTime}" || m_eventData == null, m_eventData == null
            ? double.MaxValue
            : GetCurrencyNumber());
        (m_team, m_eventConfig, m_eventData) = (team, config, data);
        if (Events.GetEventResultForFeature(GetFeatureIdWithSeason())?.CRI is { } index) DuzuCache.SetCoOpEventCRI(index);
        if (isNew)
        {
            Base.Resolve(config.ClientMeta?.BaseAssetDetails, () =>
            {
                CoOpEventLobbyButton.CountShown("assets_ready");
                Changed.Tell();
            });
            Theme.Resolve(config.ClientMeta?.ThemeAssetDetails, () => Changed.Tell());
        }
        SpinWheelController.Instance.Initialize(this, config.ApiPathOf(SpinWheelRoutes.Game), team.TeamId, config.EventUniqueId);
        Remind(config);
        // What a game has brought flies to the event's card.
        if (GetCurrencyNumber() > before) ActionInitiateFlyIconToTarget.Create(new(CoOpFeature.Entry, Base.CurrencyArt)).RunAction();
        if (m_coOpInviteData != null) Schedule(ConsumeInvitation, UntilInvited);
        OfferLeft();
        Changed.Tell();
    }

    /// <summary>The name of the event in the player's language.</summary>
    public string EventTitle => Theme.Asset != null ? LanguageManager.Instance.GetText(Theme.TitleToken) : m_eventConfig?.EventName ?? "";

    private void Remind(GlobalEventConfig config)
    {
        Dictionary<string, string> words = new() { ["NAME"] = EventTitle };
        var (start, end) = (config.StartTime - Now, config.EndTime - Now - TIME_IN_SECONDS.DAY);
        _TWSDK.NotificationHelper.QueueLocalNotification("COOP_EVENT_TITLE_NOTIF", "COOP_EVENT_START_NOTIF", Math.Max(0, start) * 1000, "co_op_event_start",
            CoOpFeature.Entry, words);
        _TWSDK.NotificationHelper.QueueLocalNotification("COOP_EVENT_TITLE_NOTIF", "COOP_EVENT_ENDING_NOTIF", Math.Max(0, end) * 1000, "co_op_event_end",
            CoOpFeature.Entry, words);
    }

    // Invitations

    private static int CountNew(GlobalTeam team)
    {
        var seen = DuzuCache.GetPendingInvites(team.TeamId);
        return Teams.GetPendingInvites(team.TeamId).Count(player => !seen.Contains(player.Pid) && !DuzuCache.IsInviteDismissedForTeam(player.Pid));
    }

    /// <summary>The number of invitations that the player hasn't seen; 0 for a full team, which nobody can join or leave.</summary>
    public int GetUnSeenInvitesCount() => m_team == null || Teams.IsTeamCompleted(m_team.TeamId) ? 0 : CountNew(m_team);

    /// <summary>Tells the player of new invitations, wherever they are.</summary>
    internal void TellInvitations(GlobalTeam team, Dictionary<string, TeamPlayer> before)
    {
        if (!IsThere || team != m_team || Teams.IsTeamCompleted(team.TeamId)) return;
        var seen = DuzuCache.GetPendingInvites(team.TeamId);
        foreach (var player in Teams.GetPendingInvites(team.TeamId)
            .Where(player => !before.ContainsKey(player.Pid) && !seen.Contains(player.Pid) && !DuzuCache.IsInviteDismissedForTeam(player.Pid)))
            SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
            {
                popupName = "coop_invitation", pid = player.Pid, name = player.Name, snAvtId = player.Avatar, Token = "COOP_INVITED_YOU",
                Args = { ["EVENT"] = EventTitle }, Seconds = LongestNews,
                primaryCallback = () => Log.Watch(Accept(player.Pid)),
            });
    }

    /// <summary>Accepts an invitation: the player comes into one team with whoever has sent it.</summary>
    private async Task Accept(string pid)
    {
        if (Utils.CheckAndShowOfflinePopup() || m_team is not { TeamId: var team }
            || await Teams.SendTeamUpdate(team, [pid], GlobalTeamUpdateType.ACCEPT_INVITE) == null)
            return;
        Teams.RemoveFromPendingInvites(team, pid);
        Changed.Tell();
    }

    /// <summary>Stores an invitation from a link, and follows it as soon as the event is known.</summary>
    public void SetDeepLinkData(string strData)
    {
        if (JSONNode.ParseOrNone(strData) is not { IsObject: true } data) return;
        m_coOpInviteData = Records.Read<CoOpInviteData>(data);
        StartRoutine(WhenTold(() => Schedule(ConsumeInvitation, UntilInvited)));
    }

    private void ConsumeInvitation()
    {
        // In a game, and without a connection, the invitation waits until the event is told anew.
        if (m_coOpInviteData is not { } invitation || !SceneController.Instance.IsInLobby() || Utils.CheckAndShowOfflinePopup()) return;
        m_coOpInviteData = null;
        Log.Watch(Follow(invitation));
    }

    /// <summary>Accepts an invitation from a link. Players without the event get it this way; when there is none, the server says so.</summary>
    private async Task Follow(CoOpInviteData invitation)
    {
        void Open() => new CoOpEventPopupOpener($"invite_link_{invitation.pid}_{invitation.featureId}").LoadAndOpenPopup();

        var isNew = !IsThere;
        if (!isNew) Open();
        var code = await Teams.SendTeamUpdate(m_team?.TeamId ?? "", [invitation.pid, invitation.featureId], GlobalTeamUpdateType.ACCEPT_INVITE);
        if (code == null) m_coOpInviteData ??= invitation;
        if (code != TeamUpdateStatusCode.TeamUpdateSuccess) return;
        if (isNew) StartRoutine(WhenTold(Open));
        // Only friends come together at once.
        if (!FriendController.People.IsFriend(invitation.pid)) Toast.Show("FRIEND_REQUEST_SENT");
    }

    /// <summary>Runs an action in the lobby once the event is known, or after some seconds: a link may just have started the game.</summary>
    private IEnumerator WhenTold(Action go)
    {
        var until = Clock.Time + LongestWait;
        yield return Wait.Until(() => IsThere || Clock.Time > until);
        if (SceneController.Instance.IsInLobby()) go();
    }

    /// <summary>Leads to the event, as a teammate's reminder does.</summary>
    public void SetAutoOpen() => StartRoutine(WhenTold(() =>
    {
        TW.StatsController.CountV2("push_notif_interact", 1, "success", "CoOpEvent_nudge", "", "", GetEventId());
        new CoOpEventPopupOpener("deeplink").LoadAndOpenPopup();
    }));

    /// <summary>The text with which the player tells others of the event. Until its end, it has a link into their team.</summary>
    public string GetShareText(TournamentState tournamentState, EventAsset? asset)
    {
        var isOpen = tournamentState <= TournamentState.TOURNAMENT_STARTED;
        var link = isOpen
            ? SecureLinkController.GenerateSecureUrl(CoOpFeature.SealedAs, new CoOpInviteData { pid = Me, featureId = GetFeatureIdWithSeason() })
            : ShareButton.InviteLink;
        return LanguageManager.Instance.GetText(GetShareMsgToken(tournamentState, asset) is { Length: > 0 } own ? own : "COOP_SHARE", ("URL", link));
    }

    private static string? GetShareMsgToken(TournamentState tournamentState, EventAsset? asset) => tournamentState switch
    {
        < TournamentState.TOURNAMENT_STARTED => asset?.ShareToken_BeforeStart,
        TournamentState.TOURNAMENT_STARTED => asset?.ShareToken_AfterStart,
        _ => asset?.ShareToken_AfterEnd,
    };
}
