namespace Duzu;

/// <summary>Shows beside the player's picture in the lobby their league, their place in it, and how many places a game has moved them.</summary>
public sealed class LeagueLobbyButton : Component
{
    private const float ChangeTime = 2.5f;
    private const byte Dimmed = 110;

    [Bound] private Picture BadgeImage = null!;
    [Bound] private Label Rank = null!, RankChangePromoteText = null!, RankChangeDemoteText = null!, LeagueMultiplierText = null!;
    [Bound] private Animator RankUpdateAnimation = null!;
    [Bound] private SceneObject RankLayer = null!, Multiplier = null!, LeagueFeedbackGlow = null!;
    /// <summary>Shown in place of the rank: without a connection, while loading, for locked leagues, and between two seasons.</summary>
    [Bound] private SceneObject NoInternetLayer = null!, LoadingAnimationLayer = null!, Tala = null!, Hourglass = null!;
    private bool rankAnimating;

    private static LeagueController League => LeagueController.Instance;

    protected override void OnEnabled()
    {
        Follow(League.Changed, RefreshButtonUI);
        Schedule(RefreshButtonUI, 0, 1);
    }

    protected override void OnDisabled()
    {
        CancelAll();
        rankAnimating = false;
        foreach (var passing in new[] { RankChangePromoteText.Object, RankChangeDemoteText.Object, LeagueFeedbackGlow }) passing.SetActive(false);
    }

    private void RefreshButtonUI()
    {
        BadgeImage.Object.SetActive(League.GetLeagueDefs().Count > 0);
        if (League.GetLeagueDefs().Count == 0 || rankAnimating) return;
        UpdateLeagueMultiplierText();
        BadgeImage.Art = LeagueController.BadgeOf(League.GetCurrentLeagueDef());
        if (NetworkController.Instance.IsUserOffline()) EnableNoInternetState();
        else if (!League.IsLeagueEnabled()) EnableLockedState(activated: false);
        else if (League.IsInCooldown) EnableLeagueNormalState(showRank: false, cooldown: true);
        else if (!League.CanAssignLeagues()) EnableLockedState(activated: true);
        else if (League.GetMyPlayerInfo() is not { } me) EnableLoadingState();
        else
        {
            EnableLeagueNormalState(showRank: true, cooldown: false);
            Rank.Text = $"{me.Rank}";
            if (League.PlayerPointsLoaded) CheckAndShowRankUpdateAnimation((int)me.Rank);
        }
    }

    private void Show(SceneObject? layer, byte badge)
    {
        foreach (var one in new[] { RankLayer, NoInternetLayer, LoadingAnimationLayer, Tala, Hourglass }) one.SetActive(one == layer);
        BadgeImage.Color = BadgeImage.Color.WithAlpha(badge);
    }

    private void EnableNoInternetState() => Show(NoInternetLayer, Dimmed);
    private void EnableLoadingState() => Show(LoadingAnimationLayer, Dimmed);
    /// <param name="activated">Whether leagues are open for the player, who is in none yet.</param>
    private void EnableLockedState(bool activated) => Show(activated ? null : Tala, Dimmed);
    /// <summary>Shows the player's place; between two seasons nobody has one.</summary>
    private void EnableLeagueNormalState(bool showRank, bool cooldown) => Show(cooldown ? Hourglass : showRank ? RankLayer : null, byte.MaxValue);

    private void UpdateLeagueMultiplierText()
    {
        Multiplier.SetActive(League.CheckForDoubleUp(out var factor));
        LeagueMultiplierText.Text = $"×{factor}";
    }

    /// <summary>Shows once, when the lobby is free, by how many places the player has moved.</summary>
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
        RankUpdateAnimation.Play(isBetter ? "PromoteAnim" : "DemoteAnim");
        RankChangeState();
    }

    /// <summary>Shows the new place after the animation of the change.</summary>
    private void RankChangeState()
    {
        rankAnimating = true;
        RankLayer.SetActive(false);
        Schedule(() =>
        {
            rankAnimating = false;
            RefreshButtonUI();
        }, ChangeTime);
    }

    /// <summary>Lets the button glow: a booster has come back to it.</summary>
    internal void ShowFeedbackGlow(float seconds)
    {
        LeagueFeedbackGlow.SetActive(true);
        Schedule(() => LeagueFeedbackGlow.SetActive(false), seconds);
    }

    private void OnLeaguesButtonClicked() => LobbyEntries.Find(League.IsLeagueEnabled() ? "league" : "league_locked").Press();
}
