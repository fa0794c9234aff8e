namespace Duzu;

/// <summary>Beside the player's picture in the lobby: their league, their place in it, and how many places a game has moved them.</summary>
public sealed class LeagueLobbyButton : Component
{
    private const float Delay = .6f;

    [Bound] private Picture BadgeImage = null!;
    [Bound] private Label Rank = null!, RankChange = null!, LeagueMultiplierText = null!;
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
        RankChange.Object.SetActive(false);
        if (LeagueController.NullableInstance is { } league) league.Changed -= RefreshButtonUI;
    }

    private void RefreshButtonUI()
    {
        var (isThere, me) = (League.IsLeagueEnabled(), League.IsInCooldown || !League.CanAssignLeagues() ? null : League.GetMyPlayerInfo());
        BadgeImage.Object.SetActive(isThere);
        RankLayer.SetActive(isThere && me != null);
        var isBoosted = League.CheckForDoubleUp(out var factor);
        Multiplier.SetActive(isThere && isBoosted);
        if (!isThere) return;
        BadgeImage.Art = LeagueController.BadgeOf(League.GetCurrentLeagueDef());
        LeagueMultiplierText.Text = $"×{factor}";
        if (me == null) return;
        Rank.Text = $"{me.Rank}";
        if (League.PlayerPointsLoaded) CheckAndShowRankUpdateAnimation((int)me.Rank);
    }

    /// <summary>Once, when the player can see it.</summary>
    private void CheckAndShowRankUpdateAnimation(int rank)
    {
        var before = DuzuCache.GetLeaguesLastKnownRank(League.MyLeagueId);
        if (before == rank || before > 0 && !LobbyAction.IsLobbyFree()) return;
        DuzuCache.SetLeaguesLastKnownRank(League.MyLeagueId, rank);
        if (before <= 0) return;
        RankChange.Text = before > rank ? $"↑{before - rank}" : $"↓{rank - before}";
        RankChange.GetComponent<Looks>()!.Set("down", rank > before);
        RankChange.Object.SetActive(true);
        GetComponent<Animator>()!.Play("Change", Delay);
    }

    private void OnLeaguesButtonClicked()
    {
        TW.StatsController.CountV2("button", 1, "league_button");
        LobbyEntries.Find("league").Press();
    }
}
