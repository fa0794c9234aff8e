/*
 * Turns sample server documents into answers, hands them to UserController and checks what the
 * current player then holds. Read lays several documents into one node with Lay before parsing,
 * and SignIn passes the result on as a login. The remembered player is the exception: it goes
 * through UserModel.FromJson without any answer. The constructor prepares cache and configurations
 * first, as the tests parse right away.
 */
namespace Duzu.Tests;

/// <summary>What the player's record holds after the examples of what servers say.</summary>
public sealed class PlayerDocumentTests : ClientWorld
{
    /// <summary>
    /// Looked up at each use, so that assertions see the current record even after an answer has
    /// replaced the player object.
    /// </summary>
    private static UserModel Player => UserController.GetCurrentUser()!;

    public PlayerDocumentTests()
    {
        DuzuCache.Init();
        ConfigurationController.Instance.PreloadConfigurations();
        stage.Step(0);
    }

    /// <summary>
    /// Where documents disagree, the later one wins. Deserialize must come last, as it works on the
    /// answer that Records.Read has made from the same merged node.
    /// </summary>
    private static T Read<T>(params string[] documents) where T : SharedAnswer, new()
    {
        var node = JSONNode.Object();
        foreach (var document in documents) Lay(node, Documents.Read(document));
        var answer = Records.Read<T>(node);
        answer.Deserialize(node);
        return answer;
    }

    /// <summary>Lays one record over another, member by member: each feature has members of its own.</summary>
    private static void Lay(JSONNode below, JSONNode above)
    {
        // Only two objects are merged; anything else, lists included, replaces what was there.
        // {"user": {"a": 1}} under {"user": {"b": 2}} keeps both a and b, while [1] under [2]
        // becomes [2].
        foreach (var (key, value) in above.Entries)
            if (value.IsObject && below[key].IsObject) Lay(below[key], value);
            else below[key] = value;
    }

    private static void SignIn(params string[] documents) => UserController.Instance.ParseUserGetResponse(Read<UserGetResponse>(documents));

    [Fact]
    public void A_login_tells_who_plays_what_they_own_and_where_tables_are()
    {
        SignIn("User/login.json", "Login/login.json");
        Assert.Equal((48250, 137, "Meera", SNUID.GUEST, 12, "₹"),
            (Player.Coins, Player.Cash, Player.Name, Player.Snid, Player.SnAvatarId, Player.GetLocaleCurrencySymbol()));
        Assert.Equal(("42", 3, 8, 2640), (Player.ProfileMeta.WinRate, Player.ProfileMeta.winStreak, Player.ProfileMeta.maxWinStreak, Player.Xp));
        Assert.Equal((83, 23, 7),
            (Player.GetGamesPlayedByRuleType(RuleType.CLASSIC), Player.GetGamesPlayedByRuleType(RuleType.RUSH),
                Player.GetGamesPlayedByRuleType(RuleType.PARCHEESI)));
        Assert.Equal((47, 93400, 512), (Player.GamesWon, Player.TotalEarning, Player.PawnCaptured));
        Assert.Equal(118, Player.IncrementGamesPlayed(RuleType.CLASSIC, GameType.TYPE_1v1));
        string Table(RuleType rule, long bet) => Player.GetLiveServerAddress(rule, GameType.TYPE_4p, bet, false).Split('/', '.')[2];
        // RUSH has a table of its own for 5000 but none for 500, which therefore falls back to
        // "any".
        Assert.Equal(("c500", "r5k", "any"), (Table(RuleType.CLASSIC, 500), Table(RuleType.RUSH, 5000), Table(RuleType.RUSH, 500)));
        Assert.Equal("wss://any.games.example:8441", Player.GetLiveServerAddress(RuleType.BOLT, GameType.TYPE_1v1, 500, true));
        Assert.Equal("rcpt-login-1f4b92", Player.Receipt);
        // A receipt is kept for a limited time only: it is there right after the login and empty
        // once the stage has moved on this far.
        stage.Step(480);
        stage.Advance(1);
        Assert.Equal("", Player.Receipt);

        var accounts = LoginAccountController.Instance;
        Assert.Equal((true, false, "google"), (accounts.IsProviderLinked("google"), accounts.IsProviderLinked("facebook"), DuzuCache.LastLoginProvider));
        Assert.Equal(["google", "facebook", "apple"], LoginAccountController.GetProviderOrder());
        // Who can't link them is promised nothing.
        Assert.Equal(0, accounts.GetProviderRewardAmount("facebook"));
        DuzuCache.LoginAccountExperimentVariant = 2;
        // In this variant the rewards are promised: coins for facebook, cash for apple, and 0 for
        // google, which is linked already.
        Assert.Equal((1750, false, 45, true, 0),
            (accounts.GetProviderRewardAmount("facebook"), accounts.IsProviderRewardCash("facebook"), accounts.GetProviderRewardAmount("apple"),
                accounts.IsProviderRewardCash("apple"), accounts.GetProviderRewardAmount("google")));
        // Of two groups the first is none of those that there are.
        Assert.Equal(7000, LoginAccountRewardResolver.ResolvePromoRewardData(accounts.GetConfig())!.point);
        var cadence = LoginAccountController.ResolveActiveNudgeCadence(accounts.GetConfig()!.nudges, 6)!;
        Assert.Equal((3, 36, "2.1M+"), (cadence.sessions, cadence.cooldownHours, accounts.GetConfig()!.nudges!.playerCount));

        // The account is on its way out: the rest of it stays unknown.
        UserController.Instance.ParseUserGetResponseForDeleteInitiatedUser(Read<UserGetResponse>("User/login-deletion-started.json"));
        // The name from the earlier login is still there, so this path updates the existing player
        // rather than starting from an empty one.
        Assert.Equal(("Meera", "rcpt-del-2", true, 11), (Player.Name, Player.Receipt, Player.DeleteAccountStarted, Player.DaysToDeleteAccount));
        UserController.Instance.ParseUserGetResponseForDeletedUser(Read<UserGetResponse>("User/login-deleted.json"));
        // After the deletion a player object remains, but without a pid; code that asks whether
        // somebody is there can't go by null alone.
        Assert.Equal(("", true), (Player.Pid, Player.IsDeleted));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_player_whom_the_device_remembers_is_there_again(bool isOld)
    {
        // The stored member is a text that itself holds JSON, hence the second parse.
        var stored = JSONNode.Parse(Documents.Read("User/stored.json")["tw:t:UserModelJson"].Text);
        // The older shape keeps coins and cash in a "currency" object. Both shapes must give the
        // same purse, or players would lose their coins with an update.
        if (isOld) stored["userData_"]["currency"] = JSONNode.Parse("""{ "coins": 48250, "cash": 137 }""");
        var player = UserModel.FromJson(stored.ToString())!;
        Assert.Equal(("70415523", "Meera", 48250, 137, 118), (player.Pid, player.Name, player.Coins, player.Cash, player.GamesPLayed));
        Assert.Equal(500, player.BetConfigs["1_1"].BetAmount[0]);
        // Writing the player and reading it back must keep the coins, whichever shape they came
        // from.
        Assert.Equal(48250, UserModel.FromJson(player.ToJson())!.Coins);
    }

    [Fact]
    public void A_new_player_begins_with_the_game_that_the_server_names()
    {
        SignIn("User/login-new.json");
        Assert.Equal((1500, 5, RuleType.CLASSIC, GameType.TYPE_1v1, 500),
            (Player.Coins, Player.Cash, Player.FirstGameData!.GameRule, Player.FirstGameData.GameType, Player.FirstGameData.BetAmount));
        // The key is the rule's number and the game type's number, joined by an underscore.
        Assert.Equal([500], Player.BetConfigs["1_3"].BetAmount);
    }
}
