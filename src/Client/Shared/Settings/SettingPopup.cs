namespace Duzu;

public enum SettingsPopupTabType { PREFERENCESTAB = 0, COMMUNITYTAB = 1, CROSSPROMO = 2 }

/// <summary>
/// The player's control panel, reached from the lobby and from a game; where there are pages of the community or quests in other games,
/// they have tabs of their own.
/// </summary>
public sealed class SettingPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private PreferenceView PreferencesTab = null!;
    [Bound] private CommunityView CommunityTab = null!;
    [Bound] private SceneObject crossPromoTab = null!;
    /// <summary>The rows of tab buttons: each tab's page has its own.</summary>
    [Bound] private SceneObject[] Tabs = null!;
    [Bound] private Toggle[] PreferencesButton = null!, CommunityButton = null!, CrossPromoButton = null!;
    [Bound] private ReddotNotif[] CommunityRedDot = null!;

    /// <summary>The tab that is shown, or will be.</summary>
    public SettingsPopupTabType PopupType { get; private set; }

    protected override void OnCreated()
    {
        foreach (var button in PreferencesButton) button.Changed += on => { if (on) OnPreferencesClicked(); };
        foreach (var button in CommunityButton) button.Changed += on => { if (on) OnCommunityClicked(); };
        foreach (var button in CrossPromoButton) button.Changed += on => { if (on) OnCrossPromoClicked(); };
    }

    public void OnPopupEnable()
    {
        var (hasCommunity, hasQuests) = (CommunityController.Instance.HasCommunityTab, crossPromoTab.GetComponentsInChildren<ISettingsTab>(true)
            .Any(tab => tab.IsThere));
        foreach (var tabs in Tabs) tabs.SetActive(hasCommunity || hasQuests);
        foreach (var button in CommunityButton) button.Object.SetActive(hasCommunity);
        foreach (var button in CrossPromoButton) button.Object.SetActive(hasQuests);
        ShowTab(hasCommunity ? PopupType : SettingsPopupTabType.PREFERENCESTAB);
        PreferencesTab.RefreshUI();
        CommunityTab.ClearAllCommunityCards();
        CommunityTab.SpawnCommunityCards();
        PostCommunityVisit();
    }

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, "community", "hide", "manual");
        PopupType = SettingsPopupTabType.PREFERENCESTAB;
    }

    public void SetTab(SettingsPopupTabType type) => PopupType = type;

    private void ShowTab(SettingsPopupTabType type)
    {
        PopupType = type;
        var tabs = new[] { PreferencesTab.Object, CommunityTab.Object, crossPromoTab };
        // What is pressed stays where it is, when the tabs have the whole width.
        if (!PopupLayer.IsBroad(Frame.Size) && tabs[0].ActiveSelf && tabs[0].Frame.Height > 0)
            foreach (var other in tabs[1..]) other.Frame.Size = tabs[0].Frame.Size;
        foreach (var (i, tab) in tabs.Index()) tab.SetActive(i == (int)type);
        foreach (var (i, buttons) in new[] { PreferencesButton, CommunityButton, CrossPromoButton }.Index())
            foreach (var button in buttons) button.SetSilently(i == (int)type);
    }

    private void OnPreferencesClicked() => Open(SettingsPopupTabType.PREFERENCESTAB, "community", "preferences_tab");
    private void OnCommunityClicked() => Open(SettingsPopupTabType.COMMUNITYTAB, "community", "community_tab");
    private void OnCrossPromoClicked() => Open(SettingsPopupTabType.CROSSPROMO, "cross_promo", "cross_promo_tab");

    private void Open(SettingsPopupTabType type, string kingdom, string phylum)
    {
        TW.StatsController.CountV2("settings", 1, kingdom, phylum);
        SoundManager.Instance.PlayClickSound();
        ShowTab(type);
    }

    public void CheckRateUsText() => PreferencesTab.CheckRateUsText();

    internal void PostDownloadCardIcon(CommunityInfo page) => CommunityTab.SetCardIcon(page);

    /// <summary>Shows how many pages the player hasn't visited yet.</summary>
    public void PostCommunityVisit()
    {
        foreach (var dot in CommunityRedDot) dot.UpdateNum(CommunityController.Instance.NewOnes);
    }
}
