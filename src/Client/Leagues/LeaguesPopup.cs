/*
 * Draws a ranking whose source, the league group or the friends, is chosen by the tab.
 * UpdateLeaguesPopupState does the drawing, called on opening, on a change of tab and whenever
 * LeagueController reports a change. It gives the first players to the LeagueWinner places and the
 * rest to ShowRows, which fills rows_; the list then asks LengthOf and OnFillItem about single
 * indexes of rows_. While the popup is open, timers move the clock on and let Look ask the server
 * for friends and league. OnPopupDisable has to undo both the timers and the subscription.
 */
namespace Duzu;

/// <summary>The player's group of this week: the first three on their podium, the others below, and what every place brings.</summary>
public sealed partial class LeaguesPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>Computer players win points, too.</summary>
    private const float BetweenLooks = 20;

    [Bound] private Label LeagueName = null!, SeasonTimeText = null!;
    [Bound] private LeagueTierStrip Strip = null!;
    /// <summary>
    /// Their number decides how many players ShowRows leaves out of the list below.
    /// </summary>
    [Bound] private LeagueWinner[] Winners = null!;
    [Bound] private CellList FLayer = null!;
    [Bound] private LeagueBoosterButton Booster = null!;
    [Bound] private SceneObject AssignedLayer = null!;
    [Bound] private Label PlayToAssignMessage = null!;
    [Bound] private SceneObject Tabs = null!;
    [Bound] private Toggle RankingTab = null!, FriendsTab = null!;

    /// <summary>A player, or the border below which others begin.</summary>
    private readonly record struct Row(LeaguePlayerInfo? Player, LeagueZoneType Zone = default);
    /// <summary>
    /// FLayer's callbacks and TellOfProfiles look in here by index, so the list's count must agree
    /// with it.
    /// </summary>
    private List<Row> rows_ = [];
    /// <summary>By this week's points, whatever league they are in.</summary>
    private LeaguePlayerInfo[] friends_ = [];

    private static LeagueController League => LeagueController.Instance;
    private bool IsAmongFriends => FriendsTab.IsOn;
    /// <summary>
    /// The friends' list is empty until Look has brought a first answer.
    /// </summary>
    private LeaguePlayerInfo[] Players => IsAmongFriends ? friends_ : League.Leagues.players;

    public void OnPopupEnable()
    {
        League.Changed += UpdateLeaguesPopupState;
        // Both callbacks are set before UpdateLeaguesPopupState below gives the list its rows.
        FLayer.Fill = OnFillItem;
        FLayer.LengthOf = LengthOf;
        RankingTab.IsOn = true;
        Tabs.SetActive(FriendController.People.All.Count > 0);
        TW.StatsController.CountV2("popup", 1, "LeagueMainPopup", "show", $"{League.Stage}", LeagueController.BadgeOf(League.MyDef));
        UpdateLeaguesPopupState();
        Schedule(ShowTime, 0, 1);
        Schedule(TellOfProfiles, 1);
        Schedule(() => Log.Watch(Look()), 0, BetweenLooks);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        // The controller may be gone already when the popup closes, hence the nullable instance.
        if (LeagueController.NullableInstance is { } league) league.Changed -= UpdateLeaguesPopupState;
    }

    private void ShowTime()
    {
        var (token, left) = League.Stage == LeagueStage.Cooldown ? ("LEAGUE_NEXT_IN", League.SecondsToNext) : ("SEASON_TIME_LEFT", League.SecondsLeft);
        // The time can run out before a new stage is known; the clock then stays at zero instead
        // of going negative.
        SeasonTimeText.UpdateTokenAndRefresh(token, new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Math.Max(0, left)) });
        Booster.Refresh();
    }

    private async Task Look()
    {
        // Without tabs nobody can see friends, so they aren't asked for. A failed answer leaves
        // the former list standing. Friends come before the refresh, so a redraw that it sets off
        // already has them.
        if (Tabs.ActiveSelf && await Server.Call<LeagueFriends>("/league/friends") is { Success: true } answer) friends_ = answer.Payload!.players;
        await League.Refresh();
    }

    private void OnTabChanged(bool isAmongFriends)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "LbPopup", "tab_clicked", isAmongFriends ? "FRIENDS" : "RANKING");
        UpdateLeaguesPopupState();
    }

    private void UpdateLeaguesPopupState()
    {
        // An answer can arrive after the popup has closed, and there may be no league yet. All the
        // drawing below relies on this check.
        if (!IsRunning || League.MyDef is not { } league) return;
        LeagueName.UpdateTokenAndRefresh(LeagueController.TokenOf(league));
        Strip.Show(League.MyLeague, League.Leagues.bestLeague);
        var players = Players;
        // Index 0 is rank 1. With only two players the third place gets null, which empties it but
        // still shows what rank 3 would win. Friends compete for no rewards, so they get none.
        for (var i = 0; i < Winners.Length; i++) Winners[i].Show(players.ElementAtOrDefault(i), IsAmongFriends ? null : league.GetRewardForRank(i + 1));
        AssignedLayer.SetActive(players.Length == 0);
        if (players.Length == 0) PlayToAssignMessage.UpdateTokenAndRefresh(League.Stage == LeagueStage.Locked ? "UNLOCK_TEXT_TOKEN" : "PLAY_GAME_RANKING", LobbyEntries.LeagueLevel);
        ShowRows(league, players);
    }

    /// <summary>Until the player has looked at somebody.</summary>
    private void TellOfProfiles()
    {
        // Only another human's card gets the hint. If none is visible, the default entry has a
        // null cell and nothing is shown.
        if (FLayer.Visible.FirstOrDefault(row => rows_[row.Index].Player is { isComputer: false } player && !LeagueController.IsMe(player)).Cell is { } cell) ToolTipFtueHandler.ShowTooltipOnce(LeagueCard.ProfileHint, cell, "TAP_TO_VIEW_PROFILE");
    }

    /// <summary>
    /// Puts the new rows into rows_ before it touches FLayer, because the list's callbacks read
    /// them from there.
    /// </summary>
    private void ShowRows(LeagueDef league, LeaguePlayerInfo[] players)
    {
        var rows = new List<Row>();
        foreach (var player in players.Skip(Winners.Length))
        {
            // A border row goes in just above the player who begins the next zone. With Border 10
            // the promotion border stands between ranks 10 and 11; with DemotionIndex 26 the other
            // one stands between 25 and 26. If both fall on one rank, only the promotion border is
            // added. Friends come from different leagues and get no borders.
            if (IsAmongFriends) { }
            else if (player.Rank == league.Border + 1) rows.Add(new(null, LeagueZoneType.PromotedZone));
            else if (player.Rank == league.DemotionIndex) rows.Add(new(null, LeagueZoneType.DemotedZone));
            rows.Add(new(player));
        }
        (var before, rows_) = (rows_.Count, rows);
        // This is -1 when the player stands on the podium or isn't in the ranking.
        FLayer.Docked = rows_.FindIndex(row => row.Player is { } player && LeagueController.IsMe(player));
        // The place in the list stays while others pass each other.
        if (before == rows.Count) FLayer.Refill();
        else FLayer.Count = rows.Count;
    }

    /// <summary>
    /// Borders are the lowest rows and the player's own is the highest. OnFillItem reads the same
    /// rows_, so length and content belong together.
    /// </summary>
    private float LengthOf(int index) => rows_[index].Player is not { } player ? 84 : LeagueController.IsMe(player) ? 148 : 108;

    private void OnFillItem(int index, SceneObject item)
    {
        var (card, row) = (item.GetComponent<LeagueCard>()!, rows_[index]);
        if (row.Player is { } player)
        {
            card.SetInfo(player, IsAmongFriends ? null : League.MyDef);
            return;
        }
        // Border rows come only from the ranking tab, and UpdateLeaguesPopupState has checked
        // MyDef before they are made.
        var (league, mine) = (League.MyDef!, League.MyLeague);
        // Tells how many go down, the border's rank included: 30 players with DemotionIndex 26
        // give 30 - 26 + 1 = 5. The badge is that of the league below. A promotion border shows
        // the league above, or the player's own where PromotionIndex is 0 and the first ones
        // merely stay.
        if (row.Zone == LeagueZoneType.DemotedZone) card.SetZone(row.Zone, LeagueController.BadgeOf(League.GetLeagueDef(mine - 1)), "LEAGUE_LAST_GO_DOWN", League.Leagues.players.Length - league.DemotionIndex + 1);
        else if (league.PromotionIndex > 0) card.SetZone(row.Zone, LeagueController.BadgeOf(League.GetLeagueDef(mine + 1)), "LEAGUE_FIRST_GO_UP", league.Border);
        else card.SetZone(row.Zone, LeagueController.BadgeOf(league), "LEAGUE_FIRST_STAY", league.Border);
    }

    private void OnPlayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "LeagueMainPopup", "onPlayNowPressed");
        Hide();
        // A game that is still running is not disturbed; then the popup only closes.
        if (!GameController.Instance.IsActive()) ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }

    private void OnHelpPressed()
    {
        SoundManager.Instance.PlayClickSound();
        LeagueInfoPopup.Show(League.MyLeague);
    }

    private void OnClosePressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}

/// <summary>One of the first three.</summary>
public sealed class LeagueWinner : Component
{
    [Bound] private Label Name = null!, Points = null!;
    [Bound] private Portrait Picture = null!;
    [Bound] private SceneObject PointsRow = null!, Computer = null!;
    [Bound] private Picture Prize = null!;
    /// <summary>
    /// Kept for OnPressed, which does nothing on an empty place.
    /// </summary>
    private LeaguePlayerInfo? player_;

    /// <param name="player">Null before the player has a group.</param>
    /// <param name="reward">Null among friends: then it's their league that stands there.</param>
    public void Show(LeaguePlayerInfo? player, JSONNode? reward)
    {
        player_ = player;
        var isMe = player != null && LeagueController.IsMe(player);
        Name.UpdateTextAndRefresh(player == null ? "" : isMe ? LanguageManager.Instance.GetText("LEAGUE_YOU") : player.Name);
        GetComponent<Looks>()!.Set("me", isMe);
        PointsRow.SetActive(player != null);
        Picture.Object.SetActive(player != null);
        Computer.SetActive(player?.isComputer == true);
        // Without a reward only a friend who has a league, numbered from 1, has something to show
        // here.
        Prize.Object.SetActive(reward != null || player?.league > 0);
        // True sorts before false in descending order, so a chest is preferred; without one the
        // first reward stays in front, as the sort is stable. The reward must hold at least one
        // entry.
        Prize.Art = reward == null ? LeagueController.BadgeOf(LeagueController.Instance.GetLeagueDef(player?.league ?? 0)) : RewardRendererHelper.GetRenderValues(TokkaraPassReward.DeserializeBulk(reward).OrderByDescending(one => one.type == TokkaraPassReward.RewardType.chest).First()).Art;
        if (player == null) return;
        Points.Text = Utils.GetLocaleNumber(player.Points);
        Picture.Show(player.Pid, player.Avatar);
        Picture.ShowFrame(player.frame, player.frameLevel);
    }

    private void OnPressed()
    {
        if (player_ != null) LeagueCard.ShowProfile(player_);
    }
}

/// <summary>The badges of all leagues: reached ones in colour, the player's own standing out. A press tells what a league brings.</summary>
public sealed class LeagueTierStrip : Component
{
    private const byte Reached = 255, Ahead = 107;

    [Bound] private Button Badge = null!;
    private readonly List<Button> badges_ = [];

    /// <param name="best">The highest that the player has been in.</param>
    public void Show(int league, int best)
    {
        var defs = LeagueController.Instance.LeagueDefs;
        // Copies are made only for badges still lacking, so showing the strip again reuses the old
        // ones.
        while (badges_.Count < defs.Length)
        {
            // The number is taken before the badge is added, so it counts from 1. Declared inside
            // the loop, it stays with its own badge's click handler.
            var (badge, number) = (Views.Copy(Badge, Object), badges_.Count + 1);
            badge.Clicked += () =>
            {
                SoundManager.Instance.PlayClickSound();
                LeagueInfoPopup.Show(number);
            };
            badges_.Add(badge);
        }
        for (var i = 0; i < badges_.Count; i++)
        {
            badges_[i].Icon!.Art = LeagueController.BadgeOf(defs[i]);
            // With league 3 and best 5, indexes 0 to 4 get full alpha and the others are faded.
            badges_[i].Icon!.Color = badges_[i].Icon!.Color.WithAlpha(i < Math.Max(league, best) ? Reached : Ahead);
            // Leagues count from 1 and badges from 0; league 0 therefore selects none.
            badges_[i].GetComponent<Looks>()!.Set("selected", i == league - 1);
        }
    }
}
