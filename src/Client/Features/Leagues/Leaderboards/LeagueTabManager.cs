using static Duzu.LeaderboardType;

namespace Duzu;

/// <summary>The boards beside the league: each has its tab.</summary>
public sealed class LeagueTabManager : PopupBase
{
    [Bound] private Toggle RankingTab = null!, CountryTab = null!, FriendsTab = null!;
    private string selectedTab_ = RANKING;
    private LeaguesPopup leaguesPopup_ = null!;
    private FriendLBPopup friendLBPopup_ = null!;
    private CountryLBPopup countryLBPopup_ = null!;

    protected override void OnCreated()
    {
        (leaguesPopup_, friendLBPopup_, countryLBPopup_) = (GetComponent<LeaguesPopup>()!, GetComponent<FriendLBPopup>()!, GetComponent<CountryLBPopup>()!);
        foreach (var (tab, type) in new[] { (RankingTab, RANKING), (CountryTab, COUNTRY), (FriendsTab, FRIEND) })
            tab.Changed += isOn => { if (isOn && type != selectedTab_) OnTabClicked(type); };
    }

    /// <param name="type">The only board beside the league; empty for both.</param>
    public void Initialize(string selectedTab, string type)
    {
        selectedTab_ = selectedTab;
        // Who is too new for leagues may be on the other boards.
        RankingTab.Object.SetActive(LeagueController.Instance.IsLeagueEnabled());
        CountryTab.Object.SetActive(type != FRIEND);
        FriendsTab.Object.SetActive(type != COUNTRY);
        SetState();
    }

    private void OnTabClicked(string type)
    {
        selectedTab_ = type;
        TW.StatsController.CountV2("button", 0, "LbPopup", "tab_clicked", type);
        SoundManager.Instance.PlayClickSound();
        SetState();
    }

    private void SetState()
    {
        (selectedTab_ switch { COUNTRY => CountryTab, FRIEND => FriendsTab, _ => RankingTab }).IsOn = true;
        ReInitializeUI();
    }

    /// <summary>Shows the board anew: it has changed.</summary>
    public void ReInitializeUI()
    {
        leaguesPopup_.UpdateLeaguesPopupState(selectedTab_ == RANKING);
        friendLBPopup_.UpdateLeaguesPopupState(selectedTab_ == FRIEND);
        countryLBPopup_.UpdateLeaguesPopupState(selectedTab_ == COUNTRY);
    }
}
