/*
 * Connects the inbox's tabs to their buttons, red dots and features. SwitchTab fills the list of
 * the chosen tab and empties the others, then updates the counts and tells OnTabSwitched. Later
 * news goes through ReloadData, which touches only the tab in front.
 */
namespace Duzu;

/// <summary>One of the inbox's tabs, with its own list.</summary>
public sealed class InboxTab : Component
{
    [Bound] private InboxPooledScrollView scrollView = null!;
    private bool isLoading_;

    public InboxTabType TabType { get; set; }

    private InboxTabFeatureIntegrator Features => InboxController.Instance.GetTabFeatureHandler(TabType);
    public int NotificationCount => Features.GetNotificationCount();

    public void SetShowState(InboxTabType tab)
    {
        Object.SetActive(tab == TabType);
        if (tab != TabType) scrollView.Hide();
        else Show();
    }

    private void Show()
    {
        // One feature that isn't ready keeps the whole tab loading; ReloadData tries again with
        // each piece of news.
        isLoading_ = !Features.IsInitialzed();
        if (isLoading_) scrollView.ShowLoading(true);
        else
        {
            // The cards are filled before the features hear that their items are seen, so they
            // show the state from before that.
            scrollView.ShowData(Features.GetTabData().Items);
            Features.OnTabView();
        }
    }

    public void ReloadData()
    {
        // A hidden tab has given up its rows and gets fresh ones when it's shown.
        if (!Object.ActiveSelf) return;
        if (isLoading_) Show();
        else scrollView.ReloadData(Features.GetTabData().Items);
    }
}

/// <summary>The tabs of the inbox: each tells what waits behind it.</summary>
public sealed class InboxView : Component
{
    [Bound] private InboxTab[] tab = null!;
    [Bound] private Toggle[] tabButton = null!;
    [Bound] private ReddotNotif[] reddotNotif = null!;

    private readonly TabViewHandler<InboxTabType> tabviewHandler = new("inbox");

    public InboxTabType CurrentTab => tabviewHandler.CurrentActiveTab;
    public event Action? OnTabSwitched;

    /// <summary>
    /// Tabs, buttons and dots belong together by their place in the arrays, and each TabType must
    /// be set before this runs.
    /// </summary>
    protected override void OnCreated() =>
        tabviewHandler.Initialize([.. tab.Select((one, i) => new TabView<InboxTabType>(one.TabType, tabButton[i], reddotNotif[i]))],
            key => SwitchTab(key, false));

    public void ApplyPreferredOrDefaultTab() => SwitchTab(InboxController.Instance.GetInitialTab(), true);

    private void SwitchTab(InboxTabType tabType, bool init)
    {
        // The handler switches first, because ShowCounts and the listeners of OnTabSwitched read
        // CurrentTab from it.
        tabviewHandler.SwitchToTab(tabType, init);
        foreach (var one in tab) one.SetShowState(tabType);
        ShowCounts();
        Log.Tell(OnTabSwitched);
    }

    public void ReloadData()
    {
        foreach (var one in tab) one.ReloadData();
        ShowCounts();
    }

    /// <summary>Shows how many wait behind each tab; the one in front needs no number.</summary>
    private void ShowCounts()
    {
        foreach (var one in tab) tabviewHandler.UpdateRedDot(one.TabType, one.TabType == CurrentTab ? 0 : one.NotificationCount);
    }
}
