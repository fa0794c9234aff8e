namespace Duzu;

/// <summary>Beside the player's picture in the lobby: their league, their place in it, and how many places a game has moved them.</summary>
public sealed class LeagueLobbyButton : Component
{
    private const float Delay = .6f;

    [Bound] private Picture BadgeImage = null!;
    [Bound] private Label Rank = null!, RankChangePromoteText = null!, RankChangeDemoteText = null!, LeagueMultiplierText = null!;
    [Bound] private Animator RankUpdateAnimation = null!;
    [Bound] private SceneObject RankLayer = null!, Multiplier = null!;

    private static LeagueController League => LeagueController.Instance;

    protected override void OnEnabled()
    {
        League.Changed += RefreshButtonUI;
        Schedule(RefreshButtonUI, 0, 1);
    }

    protected override void OnDisabled()
    {
        CancelAll();
        RankChangePromoteText.Object.SetActive(false);
        RankChangeDemoteText.Object.SetActive(false);
        if (LeagueController.NullableInstance is { } league) league.Changed -= RefreshButtonUI;
    }

    private void RefreshButtonUI()
    {
        BadgeImage.Object.SetActive(League.IsLeagueEnabled());
        if (!League.IsLeagueEnabled()) return;
        UpdateLeagueMultiplierText();
        BadgeImage.Art = LeagueController.BadgeOf(League.GetCurrentLeagueDef());
        // Between two seasons nobody has a place.
        var me = League.IsInCooldown || !League.CanAssignLeagues() ? null : League.GetMyPlayerInfo();
        RankLayer.SetActive(me != null);
        if (me == null) return;
        Rank.Text = $"{me.Rank}";
        if (League.PlayerPointsLoaded) CheckAndShowRankUpdateAnimation((int)me.Rank);
    }

    private void UpdateLeagueMultiplierText()
    {
        Multiplier.SetActive(League.CheckForDoubleUp(out var factor));
        LeagueMultiplierText.Text = $"×{factor}";
    }

    /// <summary>Once, when the player can see it.</summary>
    private void CheckAndShowRankUpdateAnimation(int rank)
    {
        var before = DuzuCache.GetLeaguesLastKnownRank(League.MyLeagueId);
        if (before == rank || before > 0 && !LobbyAction.IsLobbyFree()) return;
        DuzuCache.SetLeaguesLastKnownRank(League.MyLeagueId, rank);
        if (before <= 0) return;
        var isBetter = before > rank;
        var text = isBetter ? RankChangePromoteText : RankChangeDemoteText;
        text.Text = $"{(isBetter ? "↑" : "↓")}{Math.Abs(before - rank)}";
        text.Object.SetActive(true);
        RankUpdateAnimation.Play(isBetter ? "PromoteAnim" : "DemoteAnim", Delay);
    }

    private void OnLeaguesButtonClicked()
    {
        TW.StatsController.CountV2("button", 1, "league_button");
        LobbyEntries.Find("league").Press();
    }
}
