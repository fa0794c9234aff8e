/*
 * Checks the league client against recorded server messages. The base class signs a player in at a
 * loopback server that answers from the Leagues documents, so LeagueController already holds a
 * login when a test begins. Tests then hand it router packets through OnMessage, with the connect
 * acknowledgement ahead of the packets that fill the board, and read its state or the calls that
 * were noted. LeagueController.Instance is shared by all steps of a test, so what one packet
 * leaves there is the ground for the next.
 */
namespace Duzu.Tests;

public sealed class LeagueDocumentTests() : DocumentedLobby("Leagues")
{
    private static LeagueController League => LeagueController.Instance;

    /// <summary>What nobody reads, and the short names of what is written with the long ones.</summary>
    private static readonly string[] ignored_ = ["league_enabled", "shouldShowLeaguesUnlockedPopup", "firstLeague", "LRW2"];

    /// <summary>
    /// Picks a recorded packet by its position in the router document, so the numbers passed here
    /// depend on the order of that list.
    /// </summary>
    private static T Said<T>(int message) where T : new() => Records.Read<T>(Documents.Read("Leagues/router.json")["from server"][message]["PY"]);

    [Fact]
    public void A_season_is_as_servers_tell_it_and_its_result_is_paid()
    {
        // Both lists must come out empty. A login key is excused if it merely contains one of
        // ignored_, a reward key only if it begins with rewardsV2.
        Assert.Equal<string>([], [.. Documents.Lost<LeagueLogin>(Documents.Read("Leagues/login.json")["user"]).Where(key => !ignored_.Any(key.Contains)),
            .. Documents.Calls("Leagues", "/league/reward").Answers.SelectMany(Documents.Lost<LeagueResultResponse>)
                .Where(key => !key.StartsWith("rewardsV2", StringComparison.Ordinal))]);
        Assert.Equal((3, "lg-3-8841", 8, 25, 4),
            (League.MyLeague, League.MyLeagueId, League.GetPromotionIndex(), League.GetDemotionIndex(), League.HistoryStats.bestLeague));
        Assert.Equal((3000, 6000, 7),
            (League.GetCurrentLeagueDef()!.RewardFor(1), League.GetLeagueDef(6)!.RewardFor(1),
                League.GetCurrentLeagueDef()!.GetRewardGroupMaxLimit("PROMOTION")));
        Assert.Equal(33, League.GetLeagueDef(8)!.GetRewardsForGroup(LeagueRewardGroup.Stay)["cash"].Int);

        League.OnMessage(Said<LeagueServiceConnectAck>(0));
        League.OnMessage(Said<LeagueInfoPacket>(1));
        League.OnMessage(Said<LeagueUpdatePacket>(2));
        Assert.Equal((9, 24), (League.GetPromotionIndex(), League.GetDemotionIndex()));
        Assert.Equal([("Lea K.", 1, 1725), ("Meera", 2, 1530), ("Aino", 10, 945), ("Mr. Bot", 25, 60)],
            League.GetLeaguesLeaderBoardData().Select(player => (player.DisplayName, player.Rank, player.Points)));
        // The update has moved the borders from 8 and 25 to 9 and 24: ranks 1 and 2 go up, 10
        // stays, 25 goes down.
        Assert.Equal([LeagueZoneType.PromotedZone, LeagueZoneType.PromotedZone, LeagueZoneType.SafeZone, LeagueZoneType.DemotedZone],
            League.GetLeaguesLeaderBoardData().Select(player => League.ZoneOf(player.Rank)));

        // Other popups can stand before the result, so each step clears them; the check comes
        // first because the result itself must not be hidden.
        Await(() =>
        {
            if (!PopupController.Instance.IsActive(POPUPS.LEAGUES_RESULT_POPUP)) PopupController.Instance.HideAllActivePopups();
            return PopupController.Instance.IsActive(POPUPS.LEAGUES_RESULT_POPUP);
        });
        stage.Advance(4);
        var (coins, cash) = (UserController.Instance.User!.Coins, UserController.Instance.User.Cash);
        // The season changes while a result is on display. Collecting pays the displayed one, and
        // the one for lg-3-8841 is left waiting.
        League.OnMessage(Said<LeagueChangePacket>(3));
        Tap("CollectButton");
        Await(() => (UserController.Instance.User!.Coins, UserController.Instance.User.Cash) == (coins + 600 + 902, cash + 6));
        Assert.Equal(("lg-3-8841", 4), (League.GetResults()!.leagueId, League.MyLeague));

        League.OnMessage(Said<LeagueCooldownPacket>(5));
        Assert.Equal((true, null), (League.IsInCooldown, League.GetResults()));
        // A range, because the clock has run on while the stage was stepped.
        Assert.InRange(League.SecondsToNext, 7135, 7141);
        Assert.Empty(Differences);
    }

    /// <summary>Where servers tell a name, it's one of the game's own server.</summary>
    [Theory]
    [InlineData("aino", "/content/assets/botProfilePics/aino.png")]
    [InlineData("aino.png", "/content/assets/botProfilePics/aino.png")]
    [InlineData("SERVER/faces/aino.png", "/faces/aino.png")]
    public void A_players_own_picture_is_fetched_from_where_it_is(string told, string path)
    {
        var players = Said<LeagueInfoPacket>(1);
        // Attribute arguments must be constants, but the server's address is known only at run
        // time. Names without SERVER pass through unchanged.
        players.InfoMap["47700158"].CustomPicUrl = told.Replace("SERVER", UserApiController.Instance.getActiveApiUrl());
        League.OnMessage(Said<LeagueServiceConnectAck>(0));
        League.OnMessage(players);
        PopupController.Instance.HideAllActivePopups();
        LobbyEntries.Find("league").Press();
        Await(() => asked.Contains(path));
    }

    [Fact]
    public void Who_did_not_play_waits_for_the_next_season()
    {
        League.OnOnlineLogin(Records.Read<LeagueLogin>(Documents.Read("Leagues/login-cooldown.json")["user"]));
        Assert.Equal((true, true, 2, 5400), (League.IsInCooldown, League.WasUserInactive, League.MyLeague, League.SecondsToNext));
    }

    [Fact]
    public void The_service_is_asked_also_where_it_alone_knows_which_leagues_there_are()
    {
        var login = Records.Read<LeagueLogin>(Documents.Read("Leagues/login.json")["user"]);
        login.leagueDefs = [];
        login.leagues.result = null;
        League.OnOnlineLogin(login);
        // Forgets the calls made while signing in, so that what is found below comes from
        // OnRouterJoin.
        counted.Clear();
        League.OnRouterJoin();
        Assert.Contains(counted, what => what.Contains("league_fetch/send_service_connect", StringComparison.Ordinal));
        League.OnMessage(Said<LeagueServiceConnectAck>(0));
        Assert.True(League.IsLeagueEnabled());
    }

    [Fact]
    public void A_result_may_leave_out_its_division()
    {
        // Empties the queue of waiting results first. NotSame makes sure that each claim removes
        // one; otherwise this loop would not end.
        while (League.GetResults() is { } other)
        {
            var claimed = League.ClaimReward(null);
            Await(() => claimed.IsCompleted);
            Assert.NotSame(other, League.GetResults());
        }
        League.HandleResults(new() { rank = 4, chips = 70 });
        Assert.Equal(4, League.GetResults()?.rank);
    }
}
