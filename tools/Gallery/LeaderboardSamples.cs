/*
 * Sample data for the country and friends leaderboards and for the popups that show them.
 * TakeBoards builds on the league sample's Take, which signs the player in, and then fills the
 * shared LeaderboardController. Most samples call it before they open their popup, while the
 * friends result needs only the values it passes.
 */
namespace Gallery;

/// <summary>The sixes of a country, with the player in forty-second place.</summary>
internal class LeaderboardSample : LeagueSample
{
    /// <summary>
    /// In milliseconds, unlike the Hour of the base class, which is in seconds.
    /// </summary>
    private const long Day = 86_400_000;
    private static readonly string[] names_ = ["Hazel", "Pebble", "Thistle", "Crumb", "Maple", "Puddle", "Biscuit", "Mochi", "Juniper", "Pickle",
        "Sorrel", "Fennel"];

    public override string View => "Popups/Lobby/Leagues/LeaguesNewMainPopup";

    /// <summary>
    /// Everything follows from the index: 17 gives the id BOT-17, the name Fennel's neighbour by 17
    /// % 12 = 5, Puddle, and avatar 2. Only index 0 wears a frame.
    /// </summary>
    private static LeaderboardRow Row(int i, long points) => new()
    {
        pid = i % 4 == 1 ? $"BOT-{i}" : $"{i}", name = names_[i % names_.Length], avatar = i % 16 + 1, points = points,
        frame = i == 0 ? "6" : null, frameLevel = 1,
    };

    /// <summary>
    /// Each prize is first rank, last rank and amount, so [4, 10, 80] gives ranks 4 to 10 a Cash of
    /// 80 and a Coin of 8,000. The season began three days ago and has four left.
    /// </summary>
    private static LeaderboardConfig Season(string type, params long[][] prizes) => new()
    {
        Type = type, StartTime = Utils.MillisecondsNow() - 3 * Day, SeasonDuration = 7 * Day, CooldownDuration = Day / 2, EligiblePlayerLevel = 1,
        Rewards = [.. prizes.Select(prize => new LeaderboardReward { Cash = prize[2], Coin = 100 * prize[2], Ranks = prize[..2] })],
    };

    protected static void TakeBoards()
    {
        Take();
        // Reads the current user, so it has to come after Take has signed one in.
        var (boards, me, seasons) = (LeaderboardController.Instance, UserController.GetCurrentUser()!.Pid, JSONNode.Object());
        boards.SetLeaderboardEligibility([LeaderboardType.COUNTRY, LeaderboardType.FRIEND]);
        seasons["COUNTRY_1"] = Records.ToNode(Season(LeaderboardEventType.SIXROLLED, [1, 1, 600], [2, 2, 300], [3, 3, 150], [4, 10, 80],
            [11, 30, 40], [31, 50, 20]));
        seasons["FRIENDS_1"] = Records.ToNode(Season(LeaderboardEventType.PAWNKILL));
        boards.SetLeaderboardConfig(seasons);
        // The player's 28,087 lies between highX, which ends at 28,088, and lowX, which starts at
        // 28,086. Among the friends the points fall from 131 to 47 in steps of 12, which leaves
        // the player last with 33. Multiplying the index by 4 keeps bot ids out of that list.
        boards.SetLeaderboardData(new()
        {
            countryLBData = new()
            {
                country = "DE", eventType = LeaderboardEventType.SIXROLLED, pid = me, position = 41, points = 28_087,
                topX = [.. Enumerable.Range(0, 6).Select(i => Row(i, 88_304 - 11 * i))], highX = [Row(6, 28_090), Row(7, 28_088)],
                lowX = [Row(8, 28_086), Row(9, 28_081)],
            },
            friendLBData = new()
            {
                eventType = LeaderboardEventType.PAWNKILL,
                friendLeaderboard = [.. Enumerable.Range(0, 8).Select(i => Row(4 * i, 131 - 12 * i)), new() { pid = me, avatar = 1, points = 33 }],
            },
        });
    }

    public override void Fill(SceneObject view)
    {
        TakeBoards();
        view.GetComponent<LeaguesPopup>()!.OnPopupEnable();
        // TAB in the environment picks the board to open; without it the country board is shown.
        view.GetComponent<LeagueTabManager>()!.Initialize(Environment.GetEnvironmentVariable("TAB") ?? LeaderboardType.COUNTRY, "");
    }
}

internal sealed class CountryResultSample : LeaderboardSample
{
    public override string View => "Popups/Lobby/Leagues/LeaguesCountryPopup";

    public override void Fill(SceneObject view)
    {
        TakeBoards();
        view.GetComponent<CountryLbResultPopup>()!.SetResults(new()
        {
            lbType = LeaderboardType.COUNTRY, pastRank = 3, playersBeaten = 184, countryName = "DE",
            rewards = new() { ["gems"] = 150, ["chips"] = 15000 },
        });
    }
}

internal sealed class FriendsResultSample : LeaderboardSample
{
    public override string View => "Popups/Lobby/Leagues/LeaguesFriendsPopup";
    /// <summary>
    /// Leaves rewards unset, so this result comes without any.
    /// </summary>
    public override void Fill(SceneObject view) => view.GetComponent<FriendLbResultPopup>()!.SetResults(new()
    {
        lbType = LeaderboardType.FRIEND, pastRank = 2, playersBeaten = 6,
    });
}

internal sealed class LeaderboardRulesSample : LeaderboardSample
{
    public override string View => "Popups/Lobby/Leagues/Leaderboardinfopopup";

    public override void Fill(SceneObject view)
    {
        TakeBoards();
        view.GetComponent<LeaderboardInfoPopup>()!.ShowCountryInfoReward();
    }
}

internal sealed class RankChangeSample : LeaderboardSample
{
    public override string View => "Popups/Lobby/Leagues/LeaderboardRankChange";

    public override void Fill(SceneObject view)
    {
        TakeBoards();
        // The braces without new add to the dictionary that the packet already holds. The id is
        // that of the user signed in by TakeBoards.
        LeaderboardController.Instance.OnStatusUpdate(new() { FriendStatusCache = { [UserController.GetCurrentUser()!.Pid] = 100 } });
        view.GetComponent<LeaderboardRankChangePopup>()!.OnPopupEnable();
    }
}
