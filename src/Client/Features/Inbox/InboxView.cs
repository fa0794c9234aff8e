/*
 * Switches between the inbox's tabs and keeps their lists and counts in step. A press on a button
 * or a call of ApplyPreferredOrDefaultTab leads to SwitchTab, which hands the chosen type to every
 * InboxTab, and a tab shows itself only if that type is its own. Items, counts and readiness come
 * from the handler that InboxController has for the type. The bound arrays run in parallel: an
 * index means the same tab in each.
 */
namespace Duzu;

/// <summary>One of the inbox's tabs, with its own list.</summary>
public sealed class InboxTab : Component
{
    [Bound] private InboxPooledScrollView scrollView = null!;

    public InboxTabType TabType { get; set; }

    private InboxTabFeatureIntegrator Features => InboxController.Instance.GetTabFeatureHandler(TabType);
    public int NotificationCount => Features.GetNotificationCount();

    public void SetShowState(InboxTabType tab)
    {
        Object.SetActive(tab == TabType);
        if (tab != TabType) scrollView.Hide();
        else if (!Features.IsInitialzed()) scrollView.ShowLoading(true);
        else
        {
            scrollView.ShowData(Features.GetTabData().Items);
            Features.OnTabView();
        }
    }

    public void ReloadData()
    {
        // A hidden tab is skipped, as SetShowState reads the items afresh when it comes to the
        // front. One that was shown while still loading gets its items here.
        if (Object.ActiveSelf && Features.IsInitialzed()) scrollView.ReloadData(Features.GetTabData().Items);
    }
}

/// <summary>The tabs of the inbox: each tells what waits behind it.</summary>
public sealed class InboxView : Component
{
    [Bound] private InboxTab[] tab = null!;
    [Bound] private Toggle[] tabButton = null!;
    [Bound] private ReddotNotif[] reddotNotif = null!;

    public InboxTabType CurrentTab { get; private set; }

    protected override void OnCreated()
    {
        for (var i = 0; i < tabButton.Length; i++)
        {
            // A copy for each turn, since the handlers would share i and find it past the end.
            // TabType must be set before this runs.
            var own = tab[i].TabType;
            tabButton[i].Changed += isOn =>
            {
                if (!isOn) return;
                SoundManager.Instance.PlayClickSound();
                SwitchTab(own);
            };
        }
    }

    public void ApplyPreferredOrDefaultTab() => SwitchTab(InboxController.Instance.GetInitialTab());

    private void SwitchTab(InboxTabType tabType)
    {
        CurrentTab = tabType;
        for (var i = 0; i < tab.Length; i++)
        {
            tabButton[i].SetSilently(tab[i].TabType == tabType);
            tab[i].SetShowState(tabType);
        }
        ShowCounts();
    }

    public void ReloadData()
    {
        foreach (var one in tab) one.ReloadData();
        ShowCounts();
    }

    /// <summary>The one in front needs no number.</summary>
    private void ShowCounts()
    {
        for (var i = 0; i < tab.Length; i++) reddotNotif[i].UpdateNum(tab[i].TabType == CurrentTab ? 0 : tab[i].NotificationCount);
    }
}
