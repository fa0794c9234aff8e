/*
 * Checks the rules that a player's record keeps without any server: what survives storing, how
 * long a receipt holds, which game server is picked, when a rule opens and which requests are
 * hidden. The last test covers the lookup and order of countries. Each test builds its own model,
 * and time passes only when it steps the stage.
 */
namespace Duzu.Tests;

public sealed class UserModelTests : IDisposable
{
    /// <summary>
    /// Moves the clock that the model reads, so minutes can pass without waiting. Each test has its
    /// own.
    /// </summary>
    private readonly Stage stage_ = new();

    public void Dispose() => stage_.Dispose();

    [Fact]
    public void A_stored_model_comes_back_with_what_is_stored()
    {
        var model = new UserModel { accessToken = "t", Coins = 1234, Cash = 5, Xp = 60 };
        // The name has quotes and letters beyond ASCII, which the JSON must escape and bring back
        // unchanged.
        model.SetOfflineData("7", "নাম \"x\"");
        // Set again because SetOfflineData puts in its own number of coins.
        model.Coins = 1234;
        model.BetConfigs["1_3"] = new() { BetAmount = [100], RewardMultiplier = [1.9f], StartTimer = [-1], EndTimer = [-1] };
        model.IncrementGamesPlayed(RuleType.PARCHEESI, GameType.TYPE_4p);
        model.userData_.RuleUI[RuleType.BOLT] = new();

        var back = UserModel.FromJson(model.ToJson())!;
        // The level isn't set anywhere above; it follows from the 60 xp.
        Assert.Equal(("7", "নাম \"x\"", "t", 1234, 5, 3), (back.Pid, back.Name, back.AccessToken, back.Coins, back.Cash, back.Level));
        Assert.Equal((1.9f, 1), (back.BetConfigs["1_3"].RewardMultiplier[0], back.GamesPlayedParcheesi));
        // The rules' settings and the games counted by rule are not stored, in contrast to the
        // total for Parcheesi just checked.
        Assert.False(back.IsRuleAvailable(RuleType.BOLT) || back.GetGamesPlayedByRuleType(RuleType.PARCHEESI) > 0);
        Assert.Equal(RuleUIState.LIVE, back.GenerateFakeUserResponse().ruleUI[RuleType.RUSH].state);

        // Null tells the caller that there is no usable record. The last text is well formed but
        // has an empty pid, and that is not enough.
        foreach (var damaged in new[] { "", "{", "[]", "{}", """{"userData_":{"pid":""}}""" }) Assert.Null(UserModel.FromJson(damaged));
    }

    [Fact]
    public void A_receipt_is_good_for_eight_minutes()
    {
        var model = new UserModel { Receipt = "r" };
        // Eight minutes are 480 seconds, so 479 is just within and 481 just past them.
        stage_.Step(479);
        Assert.Equal("r", model.Receipt);
        model.Receipt = "";
        model.Receipt = "s";
        stage_.Step(481);
        Assert.Equal("", model.Receipt);
    }

    [Fact]
    public void The_most_exact_game_server_is_chosen()
    {
        var model = new UserModel { GlobalAddress = "ws://g", GlobalSslAddress = "wss://g" };
        string Server(GameType mode, long bet, bool secure) => model.GetLiveServerAddress(RuleType.CLASSIC, mode, bet, secure);
        // Without a list of servers the global addresses are used.
        Assert.Equal(("ws://g", "wss://g"), (Server(GameType.TYPE_4p, 500, false), Server(GameType.TYPE_4p, 500, true)));

        // Here -1 stands for any value. The first entry fits every game, the second just one rule
        // with a bet of 500, and it has no secure host.
        model.UpdateLiveServers([new() { rule = -1, mode = -1, betAmount = -1, host = "any", sslHost = "anys" },
            new() { rule = 1, mode = -1, betAmount = 500, host = "500" }]);
        // A bet of 500 finds the closer entry and 1000 the general one. A secure connection for
        // 500 falls back to "anys", because the closer entry has nothing to offer for it.
        Assert.Equal(("500", "any", "anys"),
            (Server(GameType.TYPE_1v1, 500, false), Server(GameType.TYPE_1v1, 1000, false), Server(GameType.TYPE_1v1, 500, true)));

        model.InviteLiveServerAddress = "invited";
        // An invitation overrides the whole list. If it has no secure address the result is empty,
        // not one from the list, as the friends have to meet on the same server.
        Assert.Equal(("invited", ""), (Server(GameType.TYPE_1v1, 500, false), Server(GameType.TYPE_1v1, 500, true)));
        model.InviteSslServerAddress = "inviteds";
        Assert.Equal("inviteds", Server(GameType.TYPE_1v1, 500, true));
    }

    [Fact]
    public void A_rule_opens_by_level_and_time()
    {
        var model = new UserModel();
        // A rule that the server hasn't described has no state. Classic is open even so, Bolt is
        // not.
        Assert.Equal((false, true, RuleUIState.NONE),
            (model.IsLevelLocked(RuleType.CLASSIC), model.IsLevelLocked(RuleType.BOLT), model.RuleState(RuleType.BOLT)));
        model.userData_.RuleUI[RuleType.BOLT] = new() { lvl = 2, redDotGame = 1, timeWindow = [Clock.UtcNow.AddSeconds(-.5), Clock.UtcNow.AddSeconds(60)] };
        // The window opened half a second ago and doesn't count as started yet; a second later it
        // does.
        Assert.False(model.IsModeStarted(RuleType.BOLT));
        stage_.Step(1);
        // Enough for level 2, which the rule asks for.
        model.Xp = 20;
        Assert.Equal((true, false, false, true),
            (model.IsModeStarted(RuleType.BOLT), model.IsModeExpired(RuleType.BOLT), model.IsLevelLocked(RuleType.BOLT), model.ShowRedDot(RuleType.BOLT)));
        model.IncrementGamesPlayed(RuleType.BOLT, GameType.TYPE_1v1);
        // That makes 62 seconds for a window of 60. One game has been played as well, which is all
        // that redDotGame allows.
        stage_.Step(61);
        Assert.Equal((true, false), (model.IsModeExpired(RuleType.BOLT), model.ShowRedDot(RuleType.BOLT)));
    }

    [Fact]
    public void Requests_of_blocked_players_stay_hidden()
    {
        var model = new UserModel();
        // The sender stands first and the request's id second. The last entry has no such parts
        // and must neither fail nor vanish.
        model.UpdateInboxVirals(["pid_1|a|9", "sn2|b|9", "pid_3|c|9", "broken"]);
        model.MyFriends.AddBlockedFriend("1");
        // Blocked under a second id too, which is how this sender appears in the list.
        model.MyFriends.AddBlockedFriend("2", "sn2");
        Assert.Equal(["pid_3|c|9", "broken"], model.GetInboxVirals());
        model.RemoveInboxUsingVId("c");
        // An id that isn't there changes nothing.
        model.RemoveInboxUsingVId("none");
        Assert.Equal(["broken"], model.GetInboxVirals());
    }

    [Fact]
    public void An_unknown_country_is_the_world()
    {
        var countries = CountriesConfiguration.Shipped;
        // Unknown, empty and null ids all give the entry for the world, so callers get a country
        // in each of these cases.
        Assert.Equal(["IN", "GLO", "GLO", "GLO"], new[] { "IN", "xx", "", null }.Select(id => countries.GetCountryById(id).id));
        // As some servers say it.
        Assert.All(["IND", "India"], id => Assert.Equal("IN", countries.GetCountryById(id).id));
        // The test before may have spoken another language.
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
        countries.Sort(countries.GetCountryById("JP"));
        // The chosen country comes first and the world second; the others follow by their names in
        // the current language.
        Assert.Equal(["JP", "GLO", "AF"], countries.countries.Take(3).Select(country => country.id));
        // Ägypten, Äquatorialguinea, Äthiopien and Åland are among those with A.
        LanguageManager.Instance.ChangeLanguage(Languages.GERMAN);
        countries.Sort(countries.GetCountryById("JP"));
        // Skips those two leading entries. By plain character codes the names with Ä and Å would
        // come after Z, and Egypt would not be second.
        Assert.Equal(["AF", "EG", "AX", "AL"], countries.countries.Skip(2).Take(4).Select(country => country.id));
    }
}
