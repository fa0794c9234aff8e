/*
 * Plugs the tournaments into the game's links, packets, lobby, inbox and login. The classes hold
 * almost no state: they read ZederuController and DuzuCache, and ZederuController.Changed tells
 * the inbox when to look again. OnExtendedLogin has to run before the lobby button or either popup
 * can appear, because CanShowLobbyButton needs the data that it passes on. The two auto-show
 * classes decide in CanShow whether their popup may open, and settle in OnShowComplete when it may
 * open again.
 */
namespace Duzu;

/// <summary>Tournaments that an outside platform runs.</summary>
public sealed class TournamentsFeature : Feature
{
    internal const string Entry = "tournaments";

    private static ZederuController Cups => ZederuController.Instance;

    public override IEnumerable<object> Rows =>
    [
        // From the platform's own messages.
        new LinkRoute("source", (source, _) => { if (source == ZederuController.Provider) ZederuController.ShowPopup(); }) { NeedsLobby = true, Order = 9 },
        new Hears<StatusUpdatePacket>(packet => packet.TournamentUpdates.ForEach(update => Log.Guard(() => Cups.ParseZederuStatusServerUpdate(update)))),
        new AtTable<StandupPacket>(packet =>
        {
            // Other reasons for standing up pass by. OnGameEnd itself does nothing unless the game
            // was a tournament's match.
            if (packet.StandupReason == StandupPacket.NotEnoughPlayers) TournamentController.Instance.OnGameEnd(TournamentGameError.NOT_ENOUGH_PLAYERS);
        }),
        new LobbyEntry
        {
            Name = Entry, Place = LobbyPlace.Event, Priority = 6, Colour = "berry", FeatureSprite = "Art/trophy", TitleText = "ZEDERU_TOURNAMENTS",
            IsThere = () => Cups.CanShowLobbyButton(), CanShowRedDot = () => Cups.IsRedDotShown, OnCardClick = () =>
            {
                TW.StatsController.CountV2("button", 1, "ext_tournaments", "enter");
                ZederuController.ShowPopup();
            },
            News = () => DuzuCache.ZederuPromoShownCount > 0 ? new("tournaments_open", "ZEDERU_NEWS") : null,
        },
        new InboxFeatureEntry(InboxTabType.Announcements, () => new ZederuInboxHandler()),
        new InboxCardPrefabEntry(InboxDataType.ZederuTournament, "Widgets/ZederuTournamentInboxCard"),
    ];

    /// <summary>
    /// Without a controller the answer is yes at once; otherwise the player is asked only when a
    /// match waits for them or goes on.
    /// </summary>
    public override Task<bool> AskBeforeGame(RuleType rule, GameType type, long bet) =>
        TournamentController.NullableInstance?.AskBeforeGame() ?? Task.FromResult(true);
    /// <summary>Lets whoever has given up on a silent line go back to their match.</summary>
    public override void OnGameLeft()
    {
        // With false, the prize and the banners are offered, but the page isn't asked to open as
        // it is after a finished match.
        if (GameController.Instance.isTournamentRoom()) Cups.CheckAndShowPopups(false);
    }
    /// <summary>
    /// TakeScheduled replaces the list on this device when the answer names a version other than
    /// this one.
    /// </summary>
    public override void AddExtendedParams(Dictionary<string, string> form) => form["st_version"] = $"{ZederuController.KnownVersion}";
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => TournamentController.Instance.OnUserGetResponse(answer.dataNode["tournamentData"]);
}

/// <summary>Announces the next cup.</summary>
public sealed class ZederuInboxHandler : IInboxFeature
{
    private static ZederuController Cups => ZederuController.Instance;

    public string Heading => "ZEDERU_TOURNAMENTS";
    /// <summary>The next cup to announce. Cups with the name of the player's own cup are left out, as they could be mistaken for it.</summary>
    private static ZederuScheduledEventData? Next => Cups.UpcomingScheduledEvents.FirstOrDefault(cup => cup.EventName != Cups.OwnCup);
    public List<InboxListItem> GetInboxData() => Next is { } cup ? [new(InboxDataType.ZederuTournament, cup.EventId, cup)] : [];
    /// <summary>
    /// Counts by name, not by id, so a cup that returns under a name already read adds nothing.
    /// </summary>
    public int GetNotifCount() => Next is { } cup && !DuzuCache.ZederuInboxSeen.Contains(cup.EventName) ? 1 : 0;
    /// <summary>
    /// Marks all upcoming cups as read, not just the one on the card, so the count stays 0 when the
    /// next one moves up.
    /// </summary>
    public void OnTabView() => DuzuCache.ZederuInboxSeen = [.. DuzuCache.ZederuInboxSeen.Union(Cups.UpcomingScheduledEvents.Select(cup => cup.EventName))];
    public void RegisterUpdateCallback(Action onFeatureDataUpdate) => Cups.Changed.Add(onFeatureDataUpdate);
}

/// <summary>The inbox's card for the next cup.</summary>
public sealed class ZederuTournamentInboxCard : Component, IInboxCardView
{
    [Bound] private Label titleText = null!, Time = null!;
    /// <summary>
    /// Null before the first SetData and again once the cup has opened; ShowTime then does nothing.
    /// </summary>
    private ZederuScheduledEventData? cup_;

    protected override void OnEnabled() => Schedule(ShowTime, 1, 1);
    protected override void OnDisabled() => CancelAll();

    public void SetData(object data, Action onRemoveComplete)
    {
        if (data is not ZederuScheduledEventData cup) return;
        cup_ = cup;
        titleText.UpdateTextAndRefresh(ZederuController.NameOf(cup.EventName));
        ShowTime();
    }

    private void ShowTime()
    {
        if (cup_ is not { } cup) return;
        // Both times are in milliseconds: 90,500 left is shown as 90 seconds, and a start that has
        // passed as 0.
        var left = cup.RegistrationStartTime - UserController.Instance.ServerNow;
        Time.UpdateTokenAndRefresh("ZEDERU_OPENS_IN", ("TIME", Utils.FormatOneTime(Math.Max(0, left) / 1000)));
        if (left > 0) return;
        // The next one takes its place.
        cup_ = null;
        // By now UpcomingScheduledEvents leaves this cup out, so listeners find the next one. With
        // cup_ already null, later ticks don't tell them again.
        ZederuController.Instance.Changed.Tell();
    }

    private void OnGoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        PopupController.Instance.HideAllActivePopups();
        ZederuController.ShowPopup();
    }
}

/// <summary>Opens the tournaments' page after one of their games.</summary>
public sealed class ZederuLobbyPopupAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.ZEDERU_LOBBY_POPUP;
    public int GetPriority() => 400;
    public LobbyWeight Weight => LobbyWeight.Urgent;
    public bool CanShow() =>
        ZederuController.Instance is { ShowLobbyPopupAfterGame: true } cups && cups.CanShowLobbyButton() && !NetworkController.Instance.IsUserOffline();
    /// <summary>
    /// Clears the wish even when the popup wasn't shown, so it isn't tried again until something
    /// sets it anew.
    /// </summary>
    public void OnShowComplete(bool shown) => ZederuController.Instance.ShowLobbyPopupAfterGame = false;
}

/// <summary>Lets the tournaments introduce themselves: three times at most, once a day.</summary>
public sealed class ZederuPromoAutoShow : ILobbyAutoShow
{
    private const int MostTimes = 3;

    public int GetPopUpId() => POPUPS.ZEDERU_PROMO_POPUP;
    public int GetPriority() => 0;

    /// <summary>
    /// An empty or unreadable time counts as never shown. With a count of 2 and the last time a day
    /// ago it may show once more; at 3 it stops for good.
    /// </summary>
    public bool CanShow() => ZederuController.Instance.CanShowLobbyButton() && DuzuCache.ZederuPromoShownCount < MostTimes
        && (!long.TryParse(DuzuCache.ZederuPromoPopupLastShownTime, out var last) || Utils.SecondsNow() - last >= TIME_IN_SECONDS.DAY);

    public void OnShowComplete(bool shown)
    {
        // A popup that didn't appear uses up none of the three times and doesn't start the day's
        // wait.
        if (!shown) return;
        DuzuCache.ZederuPromoShownCount++;
        DuzuCache.ZederuPromoPopupLastShownTime = $"{Utils.SecondsNow()}";
        // The dot stays until ShowPopup clears it.
        ZederuController.Instance.UpdateRedDotVisibility(true);
        TW.StatsController.CountV2("popup", 1, "ext_tournaments_ftue", "show");
    }
}

/// <summary>Introduces the tournaments.</summary>
public sealed class ZederuPromoPopup : PopupBase, IPopupEnable
{
    public void OnPopupEnable() => PopupComponent.setTrackingData(new() { kingdom = "ext_tournaments_ftue" });

    private void OnJoinPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "ext_tournaments_ftue", "join");
        Hide();
        ZederuController.ShowPopup();
    }
}
