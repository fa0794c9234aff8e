namespace Duzu;

/// <summary>The player's group of this week, and what every place brings.</summary>
public sealed class LeaguesPopup : LeagueLayer, IPopupEnable, IPopupDisable
{
    /// <summary>Computer players win points, too.</summary>
    private const float BetweenLooks = 20;

    private static LeagueController League => LeagueController.Instance;

    public override LbState State => League.Stage switch { LeagueStage.Running => LbState.RUNNING, LeagueStage.Cooldown => LbState.COOLDOWN_ASSIGNED, _ => LbState.UNASSIGNED };
    public override string Title => Text(LeagueController.TokenOf(League.MyDef));
    public override string PointsIcon => "Art/trophy";

    public override string Time
    {
        get
        {
            var (token, left) = League.Stage == LeagueStage.Cooldown ? ("LEAGUE_NEXT_IN", League.SecondsToNext) : ("SEASON_TIME_LEFT", League.SecondsLeft);
            return Text(token, "TIME", LobbyCard.TimeText(Math.Max(0, left)));
        }
    }

    public override BoardStatus Status => League.Stage switch
    {
        LeagueStage.Locked => new("Art/mascot-point", Text("UNLOCK_TEXT_TOKEN", "NUM", League.Leagues.levelToUnlock), Text("LEAGUE_HOW")),
        LeagueStage.Cooldown => new("Art/hourglass", Time, Text("LEAGUE_HOW")),
        _ => new("Art/mascot-point", Text("PLAY_GAME_RANKING"), Text("LEAGUE_HOW")),
    };

    public override IReadOnlyList<LeagueCardInfo> Cards => League.MyDef is not { } league ? [] : [.. League.Leagues.players.Select(player => new LeagueCardInfo
    {
        LeaguePlayerInfo = player, zoneType = player.Rank <= league.Border ? LeagueZoneType.PromotedZone : league.ZoneOf(player.Rank), pointsIconSprite = PointsIcon, Reward = RewardFor(player.Rank),
        Note = LeagueController.IsMe(player) ? WayOf(player, league) : "",
    })];

    /// <summary>What is missing to the next border.</summary>
    private static string WayOf(LeaguePlayerInfo me, LeagueDef league)
    {
        var border = league.ZoneOf(me.Rank) == LeagueZoneType.DemotedZone ? league.DemotionIndex - 1 : league.Border;
        return me.Rank <= border ? Text(league.PromotionIndex > 0 ? "LEAGUE_YOU_GO_UP" : "LEAGUE_YOU_STAY")
            : LanguageManager.Instance.GetText("LEAGUE_BEHIND", new Dictionary<string, string> { ["NUM"] = Utils.GetLocaleNumber(League.Leagues.players[border - 1].Points - me.Points + 1), ["RANK"] = $"{border}" });
    }

    public override JSONNode RewardFor(long rank) => League.MyDef?.GetRewardForRank(rank) ?? JSONNode.None;

    public override IEnumerable<LeagueCardInfo> Arrange(IEnumerable<LeagueCardInfo> players)
    {
        var (league, mine) = (League.MyDef!, League.MyLeague);
        foreach (var card in players)
        {
            if (card.LeaguePlayerInfo!.Rank == league.Border + 1) yield return league.PromotionIndex > 0
                ? Border(LeagueZoneType.PromotedZone, mine + 1, "LEAGUE_FIRST_GO_UP", league.Border) : Border(LeagueZoneType.PromotedZone, mine, "LEAGUE_FIRST_STAY", league.Border);
            else if (card.LeaguePlayerInfo.Rank == league.DemotionIndex) yield return Border(LeagueZoneType.DemotedZone, mine - 1, "LEAGUE_LAST_GO_DOWN", League.Leagues.players.Length - league.DemotionIndex + 1);
            yield return card;
        }
    }

    private static LeagueCardInfo Border(LeagueZoneType zone, int beyond, string token, int count) =>
        new() { cardType = LeagueCardType.ZoneCard, zoneType = zone, pointsIconSprite = LeagueController.BadgeOf(League.GetLeagueDef(beyond)), Note = Text(token, "NUM", count) };

    public void OnPopupEnable()
    {
        League.Changed += Refresh;
        TW.StatsController.CountV2("popup", 1, "LeagueMainPopup", "show", $"{League.Stage}", LeagueController.BadgeOf(League.MyDef));
        if (GetComponent<LeagueTabManager>() == null) UpdateLeaguesPopupState(true);
        Schedule(League.Refresh, 0, BetweenLooks);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        if (LeagueController.NullableInstance is { } league) league.Changed -= Refresh;
    }

    private void Refresh()
    {
        if (IsRunning && IsShown) UpdateLeaguesPopupState(true);
    }

    public override void OnInfoClicked() => LeagueInfoPopup.Show(League.MyLeague);
}
