/*
 * Checks the client's leaderboards against the documents kept under "Leaderboards". One test looks
 * for anything in them that the client's types would drop. The others let the lobby run on such
 * answers and follow the country result from its popup until it is collected, after which the
 * friends' result must be the one that is left.
 */
namespace Duzu.Tests;

public sealed class LeaderboardDocumentTests() : DocumentedLobby("Leaderboards")
{
    private static LeaderboardController Boards => LeaderboardController.Instance;

    [Fact]
    public void Nothing_that_servers_say_is_lost()
    {
        // Gathers what Documents.Lost reports for all answers of one path. The five lists are
        // joined and compared with an empty one, so a failure names what was lost.
        static IEnumerable<string> Of<T>(string path) where T : new() => Documents.Calls("Leaderboards", path).Answers.SelectMany(Documents.Lost<T>);
        // Seasons are read by the boards that they belong to.
        var season = Documents.Read("Leaderboards/login.json")["user"]["leaderboardConfig"]["config"]["FRIENDS_27"];
        Assert.Equal<string>([], [.. Of<LeaderboardGetResponse>("/user/getLbData"), .. Of<LeaderboardSyncResponse>("/user/syncLbData"),
            .. Of<LeaderboardResultResponse>("/user/claimCountryRewards"),
            .. Documents.Lost<LeaderboardNews>(Documents.Read("Leaderboards/extended.json")), .. Documents.Lost<LeaderboardConfig>(season)]);
    }

    [Fact]
    public void Both_boards_are_as_servers_tell_them()
    {
        Await(() => Boards.ResultData.Count == 2);
        Assert.Equal((LbState.RUNNING, LbState.RUNNING), (Boards.GetCountryLbState(), Boards.GetFriendLbState()));
        Boards.FetchLeaderboardData();
        Await(() => Boards.GetMyPlayerInfo(LeaderboardType.COUNTRY)!.Rank == 9);
        // The list has a gap: the first three places, then the player's place 9 with two rows on
        // either side.
        Assert.Equal([1, 2, 3, 7, 8, 9, 10, 11], Boards.CountryLeaderboard!.GetList().Select(row => row.Rank));
        Assert.Equal(["Lea", "Meera", "Aino"], Boards.FriendLeaderboard!.GetList().Select(row => row.Name));
        // Place 9 earns 20 itself; its next reward is 100, which belongs to a better place.
        Assert.Equal((500, 100, 20, 100),
            (Boards.CountryLeaderboardConfig!.GetRewardFor(1), Boards.CountryLeaderboardConfig.GetRewardFor(3), Boards.CountryLeaderboardConfig.GetRewardFor(9),
                Boards.CountryLeaderboardConfig.GetNextReward(9)));
        Assert.Equal(("CLB_PWK_IN2026-12-21", "FLB_SRS_704155232026-12-22"), (Boards.GetCountryLbIdForStats(), Boards.GetFriendLbIdForStats()));

        Await(() => PopupController.Instance.IsActive(POPUPS.LEAGUES_COUNTRY_RESULT_POPUP));
        stage.Advance(2);
        Assert.Subset(play.Texts.ToHashSet(), new HashSet<string> { "Place 3", "India", "You beat 184 players." });
        // Read before the tap, since the prize of 2500 coins and 100 cash is measured against
        // them.
        var (coins, cash) = (UserController.Instance.User!.Coins, UserController.Instance.User.Cash);
        Tap("CollectButton");
        Await(() => !PopupController.Instance.IsActive(POPUPS.LEAGUES_COUNTRY_RESULT_POPUP) && UserController.Instance.User!.Coins == coins + 2500);
        Assert.Equal(cash + 100, UserController.Instance.User!.Cash);
        Assert.Equal(LeaderboardType.FRIEND, Assert.Single(Boards.ResultData).Value.lbType);

        // One new value is enough to reorder the friends: Lea and Meera become Meera and Lea.
        Boards.OnStatusUpdate(new() { FriendStatusCache = { ["70415523"] = 93 } });
        Assert.Equal(["Meera", "Lea"], Boards.FriendLeaderboard.GetRankChangeList().Select(row => row.Name).Take(2));
        Assert.Empty(Differences);
    }

    /// <summary>
    /// The answer holds a receipt, chips and cash, but no list of results. The client therefore has
    /// to take the country result out of ResultData by itself and keep the friends' one.
    /// </summary>
    [Fact]
    public void A_collected_result_is_gone_though_the_answer_says_nothing_of_those_that_are_left()
    {
        said["/user/claimCountryRewards"] = """{ "rcpt": "r", "chips": 2500, "cash": 0 }""";
        Await(() => PopupController.Instance.IsActive(POPUPS.LEAGUES_COUNTRY_RESULT_POPUP));
        stage.Advance(2);
        Tap("CollectButton");
        Await(() => !PopupController.Instance.IsActive(POPUPS.LEAGUES_COUNTRY_RESULT_POPUP));
        Assert.Equal(LeaderboardType.FRIEND, Assert.Single(Boards.ResultData).Value.lbType);
    }
}
