/*
 * Presents the country and friend leaderboards as tabs of the league screen. SeasonLayer turns the
 * season and board that LeaderboardController holds for a Type into state, timer, cards and
 * rewards, and maps each kind of season to its caption, rule and icon. The two subclasses supply
 * the Type, the titles and their own statistics; the country board also marks gaps between ranks.
 * Nothing is cached here: properties ask the controller on each read, so the values follow its
 * current state.
 */
using static Duzu.LeaderboardEventType;

namespace Duzu;

/// <summary>A board with seasons of its own, as a tab beside the league.</summary>
public abstract class SeasonLayer : LeagueLayer
{
    protected static LeaderboardController Boards => LeaderboardController.Instance;

    /// <summary>
    /// The key for each lookup in the controller; a subclass that returns another key shows another
    /// board.
    /// </summary>
    protected abstract string Type { get; }
    /// <summary>
    /// Null when the controller has no season for this board, so the members below each have a
    /// fallback for that.
    /// </summary>
    protected LeaderboardConfig? Season => Boards.ConfigOf(Type);
    protected LeaguePlayerInfo? Me => Boards.GetMyPlayerInfo(Type);

    public override LbState State => Boards.GetState(Type);
    /// <summary>
    /// Without a season the empty type falls through to the trophy in IconOf.
    /// </summary>
    public override string PointsIcon => IconOf(Season?.Type ?? "");

    /// <summary>
    /// In a cooldown this counts down to the end of the event, when the next season is due;
    /// otherwise to the start of the cooldown. Times are in milliseconds, cut to whole seconds and
    /// held at 0 once they have passed: 90500 becomes 90.
    /// </summary>
    public override string Time => Season is not { } season ? "" : State is LbState.COOLDOWN_ASSIGNED or LbState.COOLDOWN_UNASSIGNED
        ? Text("LEAGUE_NEXT_IN", "TIME", LobbyCard.TimeText(Math.Max(0, season.GetTimeLeftForEventEnd()) / 1000))
        : Text("END_TIMER_TOKEN", "NUM", LobbyCard.TimeText(Math.Max(0, season.GetTimeLeftForCooldown()) / 1000));

    public override void ShowLeagueAssignedPopup(LeagueAssignedPopup view) => view.SetLbType(Type);
    /// <summary>
    /// The popup takes the end as a point in time, so the seconds left are added to the present
    /// ones. The player's card is passed only if they were assigned to a board; otherwise it gets
    /// null.
    /// </summary>
    public override void SetCoolDownInfo(LeagueCooldownPopup view) =>
        view.SetCooldownInfo(State == LbState.COOLDOWN_ASSIGNED && Me is { } me ? Show(me, PointsIcon) : null,
            Utils.SecondsNow() + (Season?.GetTimeLeftForEventEnd() ?? 0) / 1000);

    /// <summary>
    /// Only these two states have a board to read, which is why its result is taken as not null.
    /// The cards are built anew on each read, so changes made to one don't last.
    /// </summary>
    public override IReadOnlyList<LeagueCardInfo> Cards =>
        State is not (LbState.RUNNING or LbState.COOLDOWN_ASSIGNED) ? [] : [.. Boards.BoardOf(Type)!.GetList().Select(Show)];

    /// <summary>
    /// Needs no season or board, only a player and an icon, so other classes can build the same
    /// card. The first three ranks get a look of their own.
    /// </summary>
    internal static LeagueCardInfo Show(LeaguePlayerInfo player, string icon) => new()
    {
        LeaguePlayerInfo = player, pointsIconSprite = icon, NamePlace = FakeNameInGoldType.Leaderboard,
        cardType = player.Rank switch
        {
            1 => LeagueCardType.FirstCard,
            2 => LeagueCardType.SecondCard,
            3 => LeagueCardType.ThirdCard,
            _ => LeagueCardType.PlayerCard,
        },
    };

    /// <summary>
    /// Adds what depends on the season: the reward for the rank and, on the player's own card
    /// alone, the next prize if there is one above 0.
    /// </summary>
    private LeagueCardInfo Show(LeaguePlayerInfo player)
    {
        var card = Show(player, PointsIcon);
        card.Reward = RewardFor(player.Rank);
        if (card.IsMe && Season?.GetNextReward(player.Rank) is > 0 and var next) card.Note = Text("LB_NEXT_PRIZE", "NUM", $"<sprite name=\"cash\"> {next}");
        return card;
    }

    /// <summary>
    /// Gives an empty object, not null, when there is no season or the rank wins nothing; the
    /// "cash" key is there only for amounts above 0.
    /// </summary>
    public override JSONNode RewardFor(long rank)
    {
        var reward = JSONNode.Object();
        if (Season?.GetRewardFor(rank) is > 0 and var cash) reward["cash"] = cash;
        return reward;
    }

    public override void OnInfoClicked()
    {
        TW.StatsController.CountV2("button", 0, Type == LeaderboardType.COUNTRY ? "countryLbPopup" : "friendLbPopup", "info_clicked");
        ActionShowLeaderboardRulesPopup.Create(Type).RunAction();
    }

    /// <summary>What a season counts: "Sixes rolled".</summary>
    public static string CaptionOf(string type) => type switch
    {
        ODDROLLS => "ODD_ROLLS_LBM",
        SIXROLLED => "SIX_ROLLED_LBM",
        KEYSUSED => "KEYS_USED_LBM",
        GIFTSENT => "GIFTS_SENT_LBM",
        ROLLTHREEXSIX => "ROLL_THREEX_SIX_LBM",
        COINSWON => "COINS_WON_LBM",
        ROLLTWOXSIX => "ROLL_TWOX_SIX_LBM",
        ONEROLLED => "ONE_ROLLED_LBM",
        MATCHESWON => "MATCHES_WON_LBM",
        CHESTOPENS => "CHEST_OPEN_LBM",
        FIRSTKILL => "FIRST_KILL_LBM",
        ADDFRIENDS => "ADD_FRIENDS_LBM",
        EVENROLLS => "EVEN_ROLLS_LBM",
        WINSTREAK => "WIN_STREAK_LBM",
        VICTORYCHEST => "VICTORY_CHEST_LB",
        TILESMOVED => "TILES_MOVED_LBM",
        FIVEROLLED => "FIVE_ROLLED_LBM",
        CASHUSED => "CASH_USED_LBM",
        POWERUPUSED => "POWERUP_USED_LBM",
        PAWNKILL => "PAWN_KILLS_LBM",
        KEYSSENT => "KEYS_SENT_LBM",
        _ => "LB_" + type,
    };

    /// <summary>What a season counts, as a rule: "Every six is a point".</summary>
    public static string RuleOf(string type) => type switch
    {
        ODDROLLS => "ODD_ROLL_LB",
        SIXROLLED => "ROLL_6_LB",
        KEYSUSED => "LUCKY_KEY_USED_LB",
        GIFTSENT => "GIFT_SEND_LB",
        ROLLTHREEXSIX => "ROLL_CONECUTIVE_3_LB",
        COINSWON => "GOLD_WINNING_LB",
        ROLLTWOXSIX => "ROLL_CONECUTIVE_2_LB",
        ONEROLLED => "ROLL_1_LB",
        MATCHESWON => "MATCHES_OWN_LB",
        CHESTOPENS or VICTORYCHEST => "VICTORY_CHEST_RANK_LB",
        FIRSTKILL => "FIRST_BLOOD_LB",
        ADDFRIENDS => "DUZU_FRND_LB",
        EVENROLLS => "EVEN_ROLL_LB",
        WINSTREAK => "WIN_STREAK_LB",
        FIVEROLLED => "ROLL_5_LB",
        CASHUSED => "CASH_USED_LB",
        POWERUPUSED => "POWERUP_USED_LB",
        PAWNKILL => "PAWNS_CAPTURE_LB",
        KEYSSENT => "LUCKY_KEY_SEND_LB",
        _ => $"LB_{type}_INFO",
    };

    /// <summary>
    /// The switch binds tighter than the plus, so "Art/" goes before each result: SIXROLLED gives
    /// "Art/die-6", an unlisted type "Art/trophy".
    /// </summary>
    public static string IconOf(string type) => "Art/" + type switch
    {
        SIXROLLED or ROLLTWOXSIX or ROLLTHREEXSIX => "die-6",
        FIVEROLLED => "die-5",
        ONEROLLED => "die-1",
        ODDROLLS => "die-3",
        EVENROLLS => "die-4",
        PAWNKILL or FIRSTKILL => "quest-capture",
        COINSWON or VICTORYCOIN => "coin",
        CHESTOPENS or VICTORYCHEST => "chest",
        KEYSUSED or KEYSSENT => "key",
        GIFTSENT => "gift",
        CASHUSED => "cash",
        WINSTREAK => "flame",
        TILESMOVED => "pawn-blue",
        POWERUPUSED => "powerup-lucky",
        _ => "trophy",
    };
}

/// <summary>The board of the player's country.</summary>
public sealed class CountryLBPopup : SeasonLayer
{
    protected override string Type => LeaderboardType.COUNTRY;

    protected override void CountShown() => TW.StatsController.CountV2("popup", 0, "leaderboard_popup", Boards.GetCountryLbIdForStats());

    public override Country Country => Own;
    public override string Title => Text(Country.Token);
    public override string EventType => Season == null ? "" : Text(CaptionOf(Season.Type));
    public override string ShareText => State == LbState.RUNNING ? Text("LB_SHARE_COUNTRY") : "";

    /// <summary>The country of the board; before the player's first game in a season, the player's own country.</summary>
    internal static Country Own => CountriesConfiguration.Shipped.GetCountryById(
        Boards.CountryLeaderboard is { Country.Length: > 0 } board ? board.Country : UserController.GetCurrentUser()?.Country);

    /// <summary>The lines, with dots for those who are left out.</summary>
    public override IEnumerable<LeagueCardInfo> Arrange(IEnumerable<LeagueCardInfo> players)
    {
        // The first three are on the podium above the list.
        var before = 3L;
        // Expects the players in ascending rank. With ranks 9, 10 and 48 after the podium, a dot
        // card goes before 9 and another before 48, as each is more than one above the rank before
        // it; 10 follows 9 directly and gets none.
        foreach (var card in players)
        {
            if (card.LeaguePlayerInfo!.Rank > before + 1) yield return new() { cardType = LeagueCardType.DotCard };
            before = card.LeaguePlayerInfo.Rank;
            yield return card;
        }
    }
}

/// <summary>The board of the player's friends, on which there is nothing to win but the place.</summary>
public sealed class FriendLBPopup : SeasonLayer
{
    protected override string Type => LeaderboardType.FRIEND;

    protected override void CountShown()
    {
        // Splits the cards by network: those with Snid 1 are counted as "fb_friends_populated",
        // the rest as in-game friends. Outside a running season or an assigned cooldown Cards is
        // empty, so both counts are 0.
        var fromNetworks = Cards.Count(card => card.LeaguePlayerInfo!.Snid == 1);
        TW.StatsController.CountV2("friend_list", Cards.Count - fromNetworks, "in_game_friends_populated", "friends_leaderboard");
        TW.StatsController.CountV2("friend_list", fromNetworks, "fb_friends_populated", "friends_leaderboard");
    }

    /// <summary>
    /// The tab keeps a general name while there is no season whose caption could serve as the
    /// title.
    /// </summary>
    public override string Title => Season == null ? Text("FOOTER_FRIENDS") : Text(CaptionOf(Season.Type));
    public override string ShareText => State == LbState.RUNNING ? Text("LB_SHARE_FRIENDS") : "";
}
