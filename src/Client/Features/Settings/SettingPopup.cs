namespace Duzu;

public enum SettingsPopupTabType { PREFERENCESTAB, COMMUNITYTAB }

/// <summary>The player's control panel, reached from the lobby and from a game; where there are pages of the community, they are its other tab.</summary>
public sealed class SettingPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private PreferenceView PreferencesTab = null!;
    [Bound] private CommunityView CommunityTab = null!;
    /// <summary>Each tab has the same row of them.</summary>
    [Bound] private SceneObject[] Tabs = null!;
    [Bound] private Toggle[] PreferencesButton = null!, CommunityButton = null!;
    [Bound] private ReddotNotif[] CommunityRedDot = null!;

    /// <summary>The one that is shown, or will be.</summary>
    public SettingsPopupTabType PopupType { get; private set; }

    protected override void OnCreated()
    {
        foreach (var button in PreferencesButton) button.Changed += on => { if (on) OnPreferencesClicked(); };
        foreach (var button in CommunityButton) button.Changed += on => { if (on) OnCommunityClicked(); };
    }

    public void OnPopupEnable()
    {
        var hasCommunity = CommunityController.Instance.HasCommunityTab;
        foreach (var tabs in Tabs) tabs.SetActive(hasCommunity);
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
        var isCommunity = type == SettingsPopupTabType.COMMUNITYTAB;
        // What is pressed stays where it is, when the tabs have the whole width.
        if (isCommunity && !PopupLayer.IsBroad(Frame.Size) && PreferencesTab.Object.ActiveSelf && PreferencesTab.Frame.Height > 0) CommunityTab.Frame.Size = PreferencesTab.Frame.Size;
        PreferencesTab.Object.SetActive(!isCommunity);
        CommunityTab.Object.SetActive(isCommunity);
        foreach (var button in PreferencesButton) button.SetSilently(!isCommunity);
        foreach (var button in CommunityButton) button.SetSilently(isCommunity);
    }

    private void OnPreferencesClicked() => Open(SettingsPopupTabType.PREFERENCESTAB, "preferences_tab");
    private void OnCommunityClicked() => Open(SettingsPopupTabType.COMMUNITYTAB, "community_tab");

    private void Open(SettingsPopupTabType type, string counted)
    {
        TW.StatsController.CountV2("settings", 1, "community", counted);
        SoundManager.Instance.PlayClickSound();
        ShowTab(type);
    }

    public void CheckRateUsText() => PreferencesTab.CheckRateUsText();

    /// <summary>The player has been somewhere.</summary>
    public void PostCommunityVisit()
    {
        foreach (var dot in CommunityRedDot) dot.UpdateNum(CommunityController.Instance.NewOnes);
    }
}
