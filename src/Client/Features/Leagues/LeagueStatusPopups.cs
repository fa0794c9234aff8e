namespace Duzu;

/// <summary>Stands in place of a board that the player isn't on yet: one game brings them onto it.</summary>
public sealed class LeagueAssignedPopup : Component
{
    private const string Nobody = "Art/mascot-point";

    [Bound] private Picture badge_ = null!;
    [Bound] private Label PlayToAssignMessage = null!, Words = null!;

    /// <param name="league">The player's league; 0 for players who have never been in one.</param>
    public void SetInfo(int league) =>
        Show(league > 0 ? LeagueController.BadgeOf(LeagueController.Instance.GetLeagueDef(league)) : Nobody, "PLAY_GAME_RANKING", "LEAGUE_HOW");

    /// <summary>Shows what brings the player onto a board with seasons of its own.</summary>
    public void SetLbType(string type) => Show(Nobody, "LB_PLAY_GAME_TOKEN", SeasonLayer.RuleOf(LeaderboardController.Instance.ConfigOf(type)?.Type ?? ""));

    private void Show(string art, string message, string words)
    {
        badge_.Art = art;
        PlayToAssignMessage.UpdateTokenAndRefresh(message);
        Words.UpdateTokenAndRefresh(words);
    }
}

/// <summary>Stands in place of a board between two seasons: how the last one has ended for the player, or when the next one begins.</summary>
public sealed class LeagueCooldownPopup : Component
{
    [Bound] private SceneObject AssignedLayer = null!, UnassignedLayer = null!;
    [Bound] private Picture Badge = null!;
    [Bound] private Label PreviousRankText = null!, UnassignedTimerText = null!, Words = null!;
    [Bound] private LeagueCard LastStandingZoneCard = null!, LastStandingInfoCard = null!;
    private long cooldownEndTime_;

    protected override void OnEnabled() => Schedule(ShowTime, 0, 1);
    protected override void OnDisabled() => CancelAll();

    private void ShowTime() =>
        UnassignedTimerText.UpdateTokenAndRefresh("LEAGUE_NEXT_IN", ("TIME", LobbyCard.TimeText(Math.Max(0, cooldownEndTime_ - Utils.SecondsNow()))));

    /// <param name="playerInfo">The player's line; null for players who took no part.</param>
    /// <param name="zone">The line that says whether the player goes up or down; null for neither.</param>
    public void SetCoolDownInfo(bool wasUserActive, LeagueCardInfo? playerInfo, LeagueCardInfo? zone, int prevLeague, long cooldownEndTimer) =>
        Show(wasUserActive ? playerInfo : null, zone, LeagueController.BadgeOf(LeagueController.Instance.GetLeagueDef(Math.Max(1, prevLeague))),
            "LEAGUE_HOW", cooldownEndTimer);

    /// <summary>Shows the pause of a board with seasons of its own.</summary>
    public void SetCooldownInfo(LeagueCardInfo? playerInfo, long cooldownEndTimer) =>
        Show(playerInfo, null, playerInfo?.LeaguePlayerInfo is { Rank: <= 3 and var rank } ? $"Art/medal-{rank}" : "Art/podium",
            "LB_PLAY_GAME_TOKEN", cooldownEndTimer);

    private void Show(LeagueCardInfo? me, LeagueCardInfo? zone, string badge, string words, long end)
    {
        cooldownEndTime_ = end;
        AssignedLayer.SetActive(me != null);
        UnassignedLayer.SetActive(me == null);
        Words.UpdateTokenAndRefresh(words);
        ShowTime();
        if (me == null) return;
        Badge.Art = badge;
        PreviousRankText.UpdateTokenAndRefresh("LEAGUE_PLACE", ("RANK", $"{me.LeaguePlayerInfo!.Rank}"));
        LastStandingZoneCard.Object.SetActive(zone != null);
        if (zone != null) LastStandingZoneCard.SetInfo(zone);
        LastStandingInfoCard.SetInfo(me);
    }
}
