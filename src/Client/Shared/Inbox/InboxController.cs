namespace Duzu;

/// <summary>All that features write to the player, in two tabs: what wants an answer, and what tells or gives something.</summary>
public sealed class InboxController : AbstractController<InboxController>
{
    private readonly InboxTabFeatureIntegrator requestTabFeatureIntegrator = new(), announcementTabFeatureIntegrator = new();
    private InboxTabType? preferredTabOnNextOpen;

    /// <summary>Told when items come or go, with how many now wait for the player.</summary>
    public News<int> UnseenMsgChange { get; } = new();

    protected override void Initialize()
    {
        foreach (var entry in FeatureList.Rows<InboxFeatureEntry>().OrderBy(entry => entry.Order)) RegisterInboxFeature(entry.Tab, entry.Feature());
    }

    public static bool IsActive() => ExperimentController.Variant(ExperimentNames.DUZU_INBOX_UI) > 1;

    public InboxTabFeatureIntegrator GetTabFeatureHandler(InboxTabType tab) =>
        tab == InboxTabType.Requests ? requestTabFeatureIntegrator : announcementTabFeatureIntegrator;

    public bool HasRewards => announcementTabFeatureIntegrator.GetTabData().Items.Any(item => item.Type == InboxDataType.GemsDrop);
    public int NotifCount => requestTabFeatureIntegrator.GetNotificationCount() + announcementTabFeatureIntegrator.GetNotificationCount();

    private void RegisterInboxFeature(InboxTabType tab, IInboxFeature feature)
    {
        GetTabFeatureHandler(tab).RegisterFeature(feature);
        feature.RegisterUpdateCallback(OnNewData);
    }

    private void OnNewData() => UnseenMsgChange.Tell(NotifCount);

    /// <summary>Chooses the tab with which the inbox opens the next time.</summary>
    public void SetPreferredTabOnNextOpen(InboxTabType tab) => preferredTabOnNextOpen = tab;

    public InboxTabType GetInitialTab()
    {
        var tab = preferredTabOnNextOpen ?? InboxTabType.Requests;
        preferredTabOnNextOpen = null;
        // Where nothing waits any more, the other may have something.
        var other = tab == InboxTabType.Requests ? InboxTabType.Announcements : InboxTabType.Requests;
        return HasSomething(tab) || !HasSomething(other) ? tab : other;
    }

    private bool HasSomething(InboxTabType tab) => GetTabFeatureHandler(tab).GetNotificationCount() > 0;

    public static void OnLobbyButtonClick()
    {
        if (!NetworkController.Instance.CheckForOnlineAndShowPopup("lobby_inbox")) return;
        TW.StatsController.CountV2("button", 1, "inbox", "", "inbox_lobby");
        ActionShowPopup.Create(POPUPS.INBOX_POPUP).RunAction();
    }
}

public sealed class InboxFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new LobbyEntry
        {
            Name = "inbox", Place = LobbyPlace.Top, KeptPlace = 1, FeatureSprite = "Art/mail", TitleText = "INBOX_TITLE", IsThere = InboxController.IsActive,
            Badge = () => InboxController.Instance.NotifCount,
            // The day's cash of a subscription waits there.
            Face = () => InboxController.Instance.HasRewards ? "Art/gift" : "Art/mail", OnCardClick = InboxController.OnLobbyButtonClick,
        },
        new InboxCardPrefabEntry(InboxDataType.Heading, "Widgets/InboxHeading"),
    ];
}

public static partial class ExperimentNames
{
    public const string DUZU_INBOX_UI = "duzu_inbox_ui";
}
