namespace Duzu;

/// <summary>A tab: what it stands for, its button, and the number of what waits behind it.</summary>
public sealed record TabView<T>(T tabType, Toggle tabButton, ReddotNotif reddotNotif) where T : struct, Enum
{
    public void SetEnabledState(bool isEnabled) => tabButton.SetSilently(isEnabled);
}

/// <summary>A row of tabs, of which one is open. Counts how they are used.</summary>
/// <param name="kingdom">What the statistics call the place.</param>
public sealed class TabViewHandler<T>(string kingdom) where T : struct, Enum
{
    private IReadOnlyList<TabView<T>> tabs = [];

    public T CurrentActiveTab { get; private set; }

    /// <summary>Sets up the tabs, and opens none yet.</summary>
    public void Initialize(IReadOnlyList<TabView<T>> views, Action<T> onPressed)
    {
        tabs = views;
        foreach (var tab in tabs)
            tab.tabButton.Changed += isOn =>
            {
                if (!isOn) return;
                SoundManager.Instance.PlayClickSound();
                onPressed(tab.tabType);
            };
    }

    /// <param name="initialize">Whether no other tab was open before.</param>
    public void SwitchToTab(T key, bool initialize)
    {
        foreach (var tab in tabs) tab.SetEnabledState(tab.tabType.Equals(key));
        if (!initialize) Count("close");
        CurrentActiveTab = key;
        Count("open");
    }

    private void Count(string what) => TW.StatsController.CountV2("popup", 1, kingdom, what, $"tab_{CurrentActiveTab}");

    public void UpdateRedDot(T key, int count) => tabs.FirstOrDefault(tab => tab.tabType.Equals(key))?.reddotNotif.UpdateNum(count);
}
