/*
 * Supplies the league board with its data: state, title, clock, cards, rewards and the lines
 * between zones. Nearly everything is read afresh from LeagueController, and State decides which
 * of it applies. LeaguesLeaderBoardPopup asks for Cards, puts the first on the podium and sends
 * the rest through Arrange, which adds the border lines. OnPopupEnable starts following the
 * controller's changes, and each change redraws the board while it is the one shown.
 */
namespace Duzu;

/// <summary>The player's division of this season, and what every place brings.</summary>
public sealed class LeaguesPopup : LeagueLayer, IPopupEnable
{
    private static LeagueController League => LeagueController.Instance;

    /// <summary>
    /// The order matters: a cooldown wins over everything else, and a player without a league is
    /// told so before the list is looked at. An empty list counts as loading, so RUNNING promises
    /// at least one player.
    /// </summary>
    public override LbState State => League.IsInCooldown ? LbState.COOLDOWN_ASSIGNED : !League.IsInitialized ? LbState.LOADING : !League.CanAssignLeagues()
        ? LbState.UNASSIGNED
        : League.isLeagueInfoReceived && League.GetLeaguesLeaderBoardData().Count > 0 ? LbState.RUNNING : LbState.LOADING;

    private static LeagueDef? Current => League.GetCurrentLeagueDef();
    public override string Title => Text(LeagueController.TokenOf(Current));
    public override string PointsIcon => League.IsRankingPointsLeague ? "Art/trophy" : "Art/coin";

    public override string Time =>
        League.IsInCooldown
            ? Text("LEAGUE_NEXT_IN", "TIME", LobbyCard.TimeText(Math.Max(0, League.SecondsToNext)))
            : Text("SEASON_ENDS_TOKEN", "NUM", LobbyCard.TimeText(Math.Max(0, League.SecondsLeft)));

    public override string popupName => State switch
    {
        LbState.COOLDOWN_ASSIGNED => "LeagueCooldownPopup",
        LbState.UNASSIGNED => "LeagueAssignedPopup",
        _ => base.popupName,
    };

    public override void ShowLeagueAssignedPopup(LeagueAssignedPopup view) => view.SetInfo(League.MyLeague);

    public override void SetCoolDownInfo(LeagueCooldownPopup view)
    {
        // Show makes a new card, so the note set below doesn't reach the cards that Cards returns.
        // Without a row for the player, me stays null and the view gets neither card nor zone
        // line.
        var me = League.GetMyPlayerInfo() is { } row ? Show(row) : null;
        // The league has ended: players no longer read how many points they lack.
        if (me != null) me.Note = me.zoneType switch
        {
            LeagueZoneType.PromotedZone => WayOf(me.LeaguePlayerInfo!),
            LeagueZoneType.SafeZone => Text("LEAGUE_YOU_STAY"),
            _ => "",
        };
        view.SetCoolDownInfo(!League.WasUserInactive, me, me == null ? null : ZoneHeader(me.zoneType), League.MyLeague, League.CoolDownExpiry);
    }

    public override IReadOnlyList<LeagueCardInfo> Cards =>
        State is not (LbState.RUNNING or LbState.COOLDOWN_ASSIGNED) ? [] : [.. League.GetLeaguesLeaderBoardData().Select(Show)];

    /// <summary>
    /// Turns a player's row into a card; only the player's own card gets a note about the way to a
    /// better zone.
    /// </summary>
    private LeagueCardInfo Show(LeaguePlayerInfo player) => new()
    {
        LeaguePlayerInfo = player, zoneType = League.ZoneOf(player.Rank), pointsIconSprite = PointsIcon, Reward = RewardFor(player.Rank), CanAsk = true,
        Note = LeagueController.IsMe(player) ? WayOf(player) : "",
    };

    /// <summary>The last rank that goes up or, in the highest league, stays.</summary>
    private static int Border => League.GetPromotionIndex() is > 0 and var up ? up : League.GetDemotionIndex() - 1;

    /// <summary>The text that says how many points the player lacks for a better zone, or that they are in the best one.</summary>
    private static string WayOf(LeaguePlayerInfo me)
    {
        // Who is about to go down aims for the last rank that stays, everyone else for Border.
        // With promotion up to 5 and demotion from 21, rank 23 looks to rank 20 and rank 12 to
        // rank 5.
        var border = League.ZoneOf(me.Rank) == LeagueZoneType.DemotedZone ? League.GetDemotionIndex() - 1 : Border;
        if (me.Rank <= border) return Text(League.GetPromotionIndex() > 0 ? "LEAGUE_YOU_GO_UP" : "LEAGUE_YOU_STAY");
        // Ranks start at 1 and the list at 0, hence border - 1. The extra point is for passing,
        // not just drawing level: 900 against 850 gives 51. A border outside the list gives an
        // empty text.
        return League.GetLeaguesLeaderBoardData().ElementAtOrDefault(border - 1) is not { } last ? ""
            : LanguageManager.Instance.GetText("LEAGUE_BEHIND", ("NUM", Utils.GetLocaleNumber(last.Points - me.Points + 1)), ("RANK", $"{border}"));
    }

    /// <summary>
    /// Without a league or without coins for the rank the object stays empty, which the board takes
    /// as no prize.
    /// </summary>
    public override JSONNode RewardFor(long rank)
    {
        var reward = JSONNode.Object();
        if (Current?.RewardFor(rank) is > 0 and var coins) reward["coins"] = coins;
        return reward;
    }

    public override IEnumerable<LeagueCardInfo> Arrange(IEnumerable<LeagueCardInfo> players)
    {
        var (down, border) = (League.GetDemotionIndex(), Border);
        foreach (var card in players)
        {
            // Each line goes in before the first player beyond the border: with promotion up to 5
            // and demotion from 21, before ranks 6 and 21. In the highest league border + 1 equals
            // down, so only the line for those who stay appears. A rank that isn't among the
            // players, such as one on the podium, brings no line.
            if (card.LeaguePlayerInfo!.Rank == border + 1) yield return ZoneHeader(LeagueZoneType.PromotedZone)!;
            else if (card.LeaguePlayerInfo.Rank == down) yield return ZoneHeader(LeagueZoneType.DemotedZone)!;
            yield return card;
        }
    }

    /// <summary>
    /// The border line below the players who go up (in the highest league, who stay), or above those who go down; null for the zone between them.
    /// </summary>
    private static LeagueCardInfo? ZoneHeader(LeagueZoneType zone)
    {
        // No promotion index means the highest league, where the upper line speaks of staying and
        // shows the current league's badge instead of the next one's.
        var canGoUp = League.GetPromotionIndex() > 0;
        (LeagueDef? Beyond, string Token, int Count)? said = zone switch
        {
            LeagueZoneType.PromotedZone => canGoUp ? (League.GetNextLeagueDef(), "LEAGUE_FIRST_GO_UP", Border) : (Current, "LEAGUE_FIRST_STAY", Border),
            LeagueZoneType.DemotedZone =>
                (League.GetLeagueDef(League.MyLeague - 1), "LEAGUE_LAST_GO_DOWN", League.GetLeaguesLeaderBoardData().Count - League.GetDemotionIndex() + 1),
            _ => null,
        };
        // A null doesn't match the pattern, so the zone in the middle gets no line. For those who
        // go down the count includes both ends: 30 players with demotion from 21 make 10.
        return said is var (beyond, token, count)
            ? new()
            {
                cardType = LeagueCardType.ZoneCard, zoneType = zone, pointsIconSprite = LeagueController.BadgeOf(beyond),
                Note = Text(token, "NUM", count),
            }
            : null;
    }

    public void OnPopupEnable()
    {
        Follow(League.Changed, Refresh);
        TW.StatsController.CountV2("popup", 1, State == LbState.LOADING ? "Loading Layer" : popupName, "show",
            State == LbState.RUNNING ? "normal" : League.MyLeagueId, State == LbState.RUNNING ? League.GetLeagueName() : "");
        // A popup tells only the first of its classes that it opens.
        if (GetComponent<LeagueTabManager>() is { } tabs) Follow(LeaderboardController.Instance.Changed, tabs.ReInitializeUI);
        else UpdateLeaguesPopupState(true);
    }

    private void Refresh()
    {
        // Another board may be the chosen one, and then a change in the league must not draw over
        // it. As IsShown is already true, this doesn't count as a new showing.
        if (IsRunning && IsShown) UpdateLeaguesPopupState(true);
    }

    public override void OnInfoClicked()
    {
        var (name, button) = State switch
        {
            LbState.UNASSIGNED => ("LeagueRankingAssignPopup", "OnHelpPressed"),
            LbState.COOLDOWN_ASSIGNED => ("LeagueCooldownPopup", "onInfoPressed"),
            _ => ("LeaguesLeaderBoardPopup", "OnHelpPressed"),
        };
        TW.StatsController.CountV2("button", 1, name, button);
        LeaguePromoFtueTracker.MarkInfoHelpSeen();
        // Comes after MarkInfoHelpSeen, because drawing the board again reads anew whether the red
        // dot is due.
        Refresh();
        ActionShowLeagueRulesPopup.Create(true, League.MyLeague).RunAction();
    }
}
