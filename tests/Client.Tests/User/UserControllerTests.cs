/*
 * Runs the client's user controller against a back end that is started for each test, and checks
 * the player's record both in memory and in DuzuCache. The constructor starts the host and points
 * the client at it. Requests end only while the stage is stepped, so Login and FetchReceipt start
 * one and leave the stepping to Until. StartAgain throws away what is in memory, which shows what
 * had reached the disk. Tests that need an odd, late or failing answer point the client at a
 * LoopbackServer instead.
 */
using System.Diagnostics;
using Duzu.Backend;
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

/// <summary>The player's record against the real back end.</summary>
public sealed class UserControllerTests : ClientWorld
{
    /// <summary>
    /// Holds the back end's data, so it can be removed only once the host is disposed.
    /// </summary>
    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private readonly List<EconomyUpdateEventArgs> changes_ = [];
    private readonly BackendHost host_;

    /// <summary>
    /// Looked up at each use and not kept, so that a test reaches the current instance after a
    /// reset or a restart.
    /// </summary>
    private static UserController Controller => UserController.Instance;
    /// <summary>
    /// Follows SetCurrentUser and every login. A test that wants to compare with an earlier record
    /// must copy the values out first, as with pid and name.
    /// </summary>
    private static UserModel Player => Controller.User!;

    /// <summary>
    /// Waits for the host, because its address is needed before any test may send a request.
    /// </summary>
    public UserControllerTests()
    {
        // Away from the stage's thread, which isn't stepped yet.
        host_ = Task.Run(() => BackendHost.Start(new(folder_, Ports.Take()))).Result;
        DuzuCache.Init();
        SetServer(host_.Address);
    }

    /// <summary>
    /// The host ends first so that it no longer uses the folder when that is removed. The base goes
    /// last, as the stage belongs to it.
    /// </summary>
    public override void Dispose()
    {
        // On a pool thread, so that no continuation of the disposal needs the thread that waits
        // here.
        Task.Run(async () => await host_.DisposeAsync()).Wait();
        Folders.Remove(folder_);
        base.Dispose();
    }

    /// <summary>
    /// Checks the condition, then moves the stage on by a sixtieth of a second, over and over. The
    /// limit is a minute of real time, while the stage's own clock runs as fast as the rounds do. A
    /// condition that already holds steps nothing. The text of the condition is passed in by itself
    /// and names what was waited for.
    /// </summary>
    private void Until(Func<bool> done, [CallerArgumentExpression(nameof(done))] string what = "")
    {
        var watch = Stopwatch.StartNew();
        while (!done())
        {
            Assert.True(watch.Elapsed.TotalSeconds < 60, "It didn't happen within a minute: " + what);
            stage.Step(1 / 60.0);
            // Lets the threads that serve the request get on between two rounds.
            Thread.Yield();
        }
    }

    /// <summary>
    /// Returns once an answer is there, whether good or bad. Only a successful one is parsed into
    /// the record, and change can alter it, or do something else, just before that. After a failure
    /// the caller finds the record without the server's data.
    /// </summary>
    private void Login(Action<UserGetResponse>? change = null)
    {
        stage.Step(0);
        ResponsePayload<UserGetResponse>? answer = null;
        Controller.StartUserGet(a =>
        {
            // Set ahead of the check for success, so that a failed request ends the wait as well.
            answer = a;
            if (!a.Success) return Task.CompletedTask;
            change?.Invoke(a.Payload!);
            Controller.ParseUserGetResponse(a.Payload!);
            return Task.CompletedTask;
        });
        Until(() => answer != null);
    }

    /// <summary>
    /// Asks twice in a row, the second time while the first request is still under way, and expects
    /// one good end. Needs a login before it.
    /// </summary>
    private void FetchReceipt()
    {
        // Null means that no end was told yet; false is the good end.
        bool? failed = null;
        void Ended(bool f) => failed = f;
        Controller.AddReceiptFetchListener(Ended);
        Controller.FetchPlayerReceipt(true);
        Controller.FetchPlayerReceipt(true);
        // Both calls passed true, and with that the old receipt is gone at once, not only when the
        // new one comes.
        Assert.Equal("", Player.Receipt);
        Until(() => failed != null);
        // Removed before the check, so that a failure doesn't leave it behind.
        Controller.RemoveReceiptFetchListener(Ended);
        Assert.False(failed);
    }

    /// <summary>Ends the process: the next use of the controller starts with what is on the disk.</summary>
    private void StartAgain()
    {
        Controller.Reset();
        stage.Step(0);
        Restart();
    }

    /// <summary>
    /// Follows one record through a first login, a restart, an offline login, another restart and a
    /// second login.
    /// </summary>
    [Fact]
    public void A_new_player_arrives_and_is_still_there_without_the_back_end()
    {
        // What a player has before any server has answered: 1500 coins, no cash, and nothing
        // stored yet.
        Assert.Equal((1500, 0), (Player.Coins, Player.Cash));
        Assert.Equal("", DuzuCache.UserModel);

        Login();
        // The digits in a guest's name vary, so both values are remembered for the comparisons
        // after each restart.
        var (pid, name) = (Player.Pid, Player.Name);
        Assert.Matches("^Guest[0-9]{3}$", name);
        Assert.Equal((5000, 50, 1, true), (Player.Coins, Player.Cash, Player.Level, Controller.UserOnlineLoginComplete));
        Assert.Equal((pid, Player.AccessToken), (DuzuCache.Pid, DuzuCache.AccessToken));
        Assert.Contains(100, Player.BetConfigs["1_1"].BetAmount);
        Assert.NotEqual("", Player.Receipt);

        StartAgain();
        Assert.Equal((pid, name, 5000, 50), (Player.Pid, Player.Name, Player.Coins, Player.Cash));
        Assert.Contains(100, Player.BetConfigs["1_1"].BetAmount);

        // Also after an offline login, which writes the record anew.
        var chest = Records.Read<Chest>("""{ "chestId": "1_4", "chestType": "GOLD", "opensAfterMilliseconds": 60000 }""");
        (Player.userData_.questAssetUsed.dice, Player.userData_.country) = ("15", "DE");
        Player.SetPiggyWallet(700);
        Player.UpdateInboxVirals(["pid_1|a|9"]);
        Player.SetChestData(new() { ["2"] = chest });
        // Brings the changes above to the disk, as the restart that follows drops the record in
        // memory.
        Player.Flush();
        StartAgain();
        // The answer is made from the record itself, so whatever GenerateFakeUserResponse left out
        // would be missing from the record afterwards.
        Controller.ParseUserGetResponse(new() { user = Player.GenerateFakeUserResponse(), OfflineUser = true });
        Assert.Equal((false, false), (Controller.UserOnlineLoginComplete, Controller.UserFetchComplete));
        // It only stands in until the server answers.
        Assert.DoesNotContain(counted, row => row.StartsWith("user_load/") && row.Contains("/offline/"));
        // There is no Flush this time: the record has these 20 seconds to reach the disk.
        stage.Step(20);
        StartAgain();
        Assert.Equal((pid, name, 5000, 50), (Player.Pid, Player.Name, Player.Coins, Player.Cash));
        Assert.Equal(("15", "DE", 700, 1),
            (Player.GetCurrentEquippedAsset(InventoryCardType.DICE), Player.Country, Player.PiggyWallet, Player.GetInboxVirals().Count));
        // The chest takes 60,000 milliseconds and only about 20 seconds have gone by, so it is
        // still unlocking. Its opening time must be the old one and not start anew with each load.
        Assert.Equal((chest.opensAt, ChestStatus.UNLOCKING), (Player.GetChestSlotAt("2")!.opensAt, Player.GetChestSlotAt("2")!.GetChestStatus()));

        Login();
        // Two logins reached the server; the offline one between them isn't counted.
        Assert.Equal((pid, 2), (Player.Pid, Player.GetLoginCount()));
    }

    /// <summary>
    /// Changes the purse in the server's database behind the client's back. The client shows the
    /// old balance until its next fetch.
    /// </summary>
    private void Give(long coins, long xp = 0) =>
        host_.Database.Change(() => host_.Services.GetRequiredService<Purses>().Add(Player.Pid, "test", coins, xp: xp));

    [Fact]
    public void Balances_follow_the_server_and_every_change_is_told_once()
    {
        Login();
        // Added first, so that the listener after it is told only if the exception is caught in
        // between.
        Controller.AddEconomyUpdateListener(_ => throw new InvalidOperationException("a listener that fails"));
        Controller.AddEconomyUpdateListener(changes_.Add);
        Give(coins: 250, xp: 60);
        FetchReceipt();
        // 5000 and 250 make 5250 coins, and 60 xp lift the player from level 1 to 3.
        Assert.Equal((5250, 50, 3), (Player.Coins, Player.Cash, Player.Level));
        Assert.Equal(5250, UserModel.FromJson(DuzuCache.UserModel)!.Coins);
        var change = Assert.Single(changes_);
        // A fetched receipt reports both balances as updated, even though the cash is still 50.
        Assert.Equal((true, 5000, true, 50), (change.CoinsUpdated, change.PrevCoinsValue, change.CashUpdated, change.PrevCashValue));

        Controller.OnCashGrant(5);
        // A grant of cash reports the cash alone: the coins are not marked, and their previous
        // value stays 0.
        Assert.Equal((2, false, 0, 50, 55), (changes_.Count, changes_[1].CoinsUpdated, changes_[1].PrevCoinsValue, changes_[1].PrevCashValue, Player.Cash));
        // Having exactly the price is enough, so 5250 of 5250 coins will do, while 56 cash is one
        // more than the 55 there are. An unknown currency is never reported as short.
        Assert.Equal((false, true, false),
            (Controller.IsInsufficientCurrency("coins", 5250), Controller.IsInsufficientCurrency("cash", 56), Controller.IsInsufficientCurrency("gems", 10)));
    }

    [Fact]
    public void An_answer_that_comes_after_a_reload_changes_nobody_else()
    {
        Login();
        Give(coins: 250);
        // The answer to this would bring 5250 coins. The controller is reset and another player
        // set before it can arrive.
        Controller.FetchPlayerReceipt(false);
        Controller.Reset();
        var next = new UserModel();
        next.SetOfflineData("next", "Next");
        Controller.SetCurrentUser(next);
        // Login and the fetch have counted rows of their own; only one from after the change of
        // players may end the wait.
        counted.Clear();
        Until(() => counted.Contains("request_parsed/get/success///"));
        // Leaves time for whatever follows the parsing, so that a late change would be seen by the
        // check.
        stage.Advance(.1);
        Assert.Equal(1500, Player.Coins);
    }

    [Fact]
    public void A_new_name_goes_into_the_record_that_the_player_has_by_then()
    {
        Login();
        Controller.ChangePlayerProfile("Ada", 3, "DE");
        // A second login, as after a time without the server, brings another record.
        var later = UserModel.FromJson(Player.ToJson())!;
        later.SetName("Guest");
        later.SetPopupDataV2(["later"]);
        // This is a separate object made from JSON. A name written into the record that was
        // current at the request would not show up here.
        Controller.SetCurrentUser(later);
        Until(() => Player.Name == "Ada");
        Assert.Equal(["later"], Player.GetPopupDataV2());
        // The stored record must have both the new name and the data of the later login.
        Assert.Equal(("Ada", "later"), (UserModel.FromJson(DuzuCache.UserModel)!.Name, UserModel.FromJson(DuzuCache.UserModel)!.GetPopupDataV2()[0]));
    }

    /// <summary>
    /// The server refuses both long names. Without an accepted name the one from the login has to
    /// remain, otherwise "Ada", though two later requests failed.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData("Ada")]
    public void Of_several_new_names_the_last_that_the_server_takes_remains(string? taken)
    {
        Login();
        var before = Player.Name;
        if (taken != null) Controller.ChangePlayerProfile(taken, 3, "DE");
        foreach (var name in new[] { "a name that is much too long", "another that is much too long" }) Controller.ChangePlayerProfile(name, 3, "DE");
        Until(() => Player.Name == (taken ?? before));
    }

    [Fact]
    public void Who_can_still_keep_an_account_sees_it_as_it_was()
    {
        Login();
        Player.SetSnAvatarId(5);
        // The answer holds just the pid and the mark for deletion. Coins and avatar must be kept
        // and not replaced by the defaults of the missing fields.
        Controller.ParseUserGetResponseForDeleteInitiatedUser(new() { user = new() { pid = Player.Pid, deleteAccountStarted = true } });
        Assert.Equal((5000, 5, true), (Player.Coins, Player.SnAvatarId, Player.DeleteAccountStarted));
    }

    /// <summary>
    /// Hands a player's JSON to the controller as a login's answer, without a server or any
    /// waiting.
    /// </summary>
    private static void ComeIn(string player)
    {
        var answer = new UserGetResponse();
        var node = JSONNode.Parse(player);
        answer.user = Records.Read<UserGetResponseData>(node);
        answer.user.Deserialize(node);
        Controller.ParseUserGetResponse(answer);
    }

    [Fact]
    public void Nothing_of_one_player_is_left_for_the_next()
    {
        ComeIn("""{ "pid": "a", "chestSlots": { "1": { "chestId": "a_1", "chestType": "GOLD" }, "2": { "chestId": "a_2" }, "3": { "chestId": "a_3" }, "4": { "chestId": "a_4" } } }""");
        Assert.True(ChestController.Instance.AreSlotsFull);
        // The second player's answer doesn't mention chest slots at all, and the four chests of
        // the first must go nevertheless.
        ComeIn("""{ "pid": "b" }""");
        Assert.False(ChestController.Instance.AreSlotsFull);
    }

    [Fact]
    public void What_one_player_bought_is_not_taken_from_the_next()
    {
        // Holds the server's answer back until the next player is current. It is declared before
        // the server and is therefore disposed after it, while the handler can still wait on it.
        using var late = new ManualResetEventSlim();
        using var server = new LoopbackServer(context =>
        {
            late.Wait();
            // Would leave 1 cash and 5 boosters if it were applied to the wrong player, instead of
            // the 30 and 0 expected below.
            LoopbackServer.Write(context, """{ "returnCode": 0, "payload": "{\"cash\":1,\"booster\":{\"0\":{\"bought\":5}}}", "h": "1" }""", 200);
            return Task.CompletedTask;
        });
        SetServer(server.Url);
        var (buyer, next) = (new UserModel { Cash = 20 }, new UserModel { Cash = 30 });
        buyer.SetOfflineData("buyer", "");
        next.SetOfflineData("next", "");
        Controller.SetCurrentUser(buyer);
        SessionController.Instance.OnlineLoginInProgress = true;
        // Not awaited, because no answer can come until late is set further down.
        _ = BoosterController.Instance.ActivateBooster(BoosterType.XpBooster, new SceneObject("b").AddComponent<Engine.Button>());
        Controller.SetCurrentUser(next);
        counted.Clear();
        late.Set();
        Until(() => counted.Contains("request_parsed/activate/success///"));
        stage.Advance(.1);
        Assert.Equal((30, 0), (Player.Cash, BoosterController.Instance.GetCurrentBalance(BoosterType.XpBooster)));
    }

    /// <summary>
    /// Logs in at a server that gives the same user to every request. The address isn't put back
    /// afterwards, so a test that wants the back end again must set it itself.
    /// </summary>
    private void LogInWithAnswer(string user)
    {
        using var server = new LoopbackServer(context =>
        {
            LoopbackServer.Read(context);
            LoopbackServer.Write(context, Records.WriteTyped(new GenericResponse { payload = $$"""{"user":{{user}},"country":5}""", h = "1" }), 200);
            return Task.CompletedTask;
        });
        SetServer(server.Url);
        Login();
    }

    [Fact]
    public void An_answer_without_a_player_is_none()
    {
        Login();
        var pid = Player.Pid;
        // There is no pid in this user, so the answer must not touch the record.
        LogInWithAnswer("""{"gems":3}""");
        Assert.Equal((pid, 5000, 50), (Player.Pid, Player.Coins, Player.Cash));
    }

    [Fact]
    public void An_answer_without_a_token_costs_no_guest_their_account()
    {
        Login();
        var token = DuzuCache.AccessToken;
        LogInWithAnswer($$"""{"pid":"{{Player.Pid}}","access_token":null,"chips_free":7}""");
        // With an empty token the comparison below would prove nothing.
        Assert.NotEmpty(token);
        // The rest of the answer still counts: 7 coins are taken over while the token stays, in
        // the record and in the cache.
        Assert.Equal((7, token, token), (Player.Coins, Player.AccessToken, DuzuCache.AccessToken));
    }

    [Fact]
    public void A_failing_feature_stops_no_login()
    {
        var told = 0;
        void Fail(UserGetResponse answer) => throw new InvalidOperationException("broken feature");
        void Hear(UserGetResponse answer) => told++;
        // The low order puts this step ahead of Hear, so that Hear is reached only if the failure
        // is contained.
        LoginSteps.Login.Add(Fail, order: -100);
        LoginSteps.Login.Add(Hear);
        try { Login(); }
        finally
        {
            // The list of steps is static and would carry both into other tests.
            LoginSteps.Login.Remove(Fail);
            LoginSteps.Login.Remove(Hear);
        }
        Assert.Equal((1, true, Player.Pid), (told, Controller.UserFetchComplete, DuzuCache.Pid));
        // The log names the step by the method that declares it, which is this test.
        Assert.Contains(nameof(A_failing_feature_stops_no_login) + " failed", ReadLog("client.log"));
    }

    [Fact]
    public void What_arrives_for_another_player_is_dropped()
    {
        Login();
        Controller.FetchPlayerReceipt(false);
        var other = new UserModel();
        other.SetOfflineData("other", "Other");
        // Unlike after a reload, the controller stays the same here and only its player changes
        // while the request is under way.
        Controller.SetCurrentUser(other);
        Until(() => !Controller.IsReceiptFetchInProgress());
        Assert.Equal((1500, ""), (other.Coins, other.Receipt));
        Assert.Contains(counted, row => row.Contains("diffPid") && row.EndsWith("/other//receipt/get"));
    }

    [Fact]
    public void The_rest_is_fetched_once_after_a_login()
    {
        var received = 0;
        // A login may reload the game, and with it every controller.
        Login(_ => Controller.Reset());
        void Hear(UserGetExtendedResponse answer) => received++;
        LoginSteps.Extended.Add(Hear);
        try
        {
            Assert.False(Controller.ExtendedUserDataFetchComplete);
            stage.Advance(4);
            Until(() => Controller.ExtendedUserDataFetchComplete);
            // Gives a second fetch, left over from before the reset, the time to show itself.
            stage.Advance(4);
        }
        finally { LoginSteps.Extended.Remove(Hear); }
        Assert.Equal(1, received);
    }

    [Fact]
    public void How_the_player_came_to_the_game_is_told_until_a_login_succeeds()
    {
        DuzuCache.AttributionConversionData = """{ "campaign": "spring" }""";
        // The address is remembered because SetServer replaces it. The queue is a concurrent one
        // since the server's handler fills it away from the test's thread.
        var (api, forms) = (ConfigurationController.Instance.BaseConfiguration.StateServerAddress, new System.Collections.Concurrent.ConcurrentQueue<string>());
        using (var server = new LoopbackServer(context =>
        {
            forms.Enqueue(LoopbackServer.Read(context));
            LoopbackServer.Write(context, "busy", 503);
            return Task.CompletedTask;
        }))
        {
            SetServer(server.Url);
            // Returns in spite of the 503, as Login waits for any answer.
            Login();
        }
        Assert.Contains(forms, form => Uri.UnescapeDataString(form).Contains("spring"));
        // Nothing has taken the data successfully yet, so it must be there for the next login to
        // send again.
        Assert.NotEqual("", DuzuCache.AttributionConversionData);

        SetServer(api);
        Login();
        Until(() => DuzuCache.AttributionConversionData.Length == 0);
    }

    [Fact]
    public void A_damaged_record_is_set_aside()
    {
        DuzuCache.SaveUserModel("{ damaged");
        StartAgain();
        // The unreadable text is moved and not deleted, and the player goes on with a fresh
        // record.
        Assert.Equal((1500, "{ damaged", ""), (Player.Coins, DuzuCache.DamagedUserModel, DuzuCache.UserModel));

        // The device still knows who plays: the next login brings the rest.
        Login();
        var pid = Player.Pid;
        // Valid JSON, but no record, so it counts as damaged too.
        DuzuCache.SaveUserModel("[]");
        StartAgain();
        // The pid comes from the user info, which is stored apart from the record; the name is a
        // random one until the server is asked.
        Assert.Equal((pid, true, true), (Player.Pid, Controller.IsUpgradeScenario(), Utils.IsOfflineRandomName(Player.Name)));
        Login();
        Assert.Equal((pid, 5000), (Player.Pid, Player.Coins));

        // Whoever signs out doesn't stay.
        DuzuCache.SaveUserInfo("", 0, "", "");
        DuzuCache.SaveUserModel("");
        // With neither user info nor a record left, the player gets another pid.
        Controller.LoadCachedUser();
        Assert.NotEqual(pid, Player.Pid);
    }

    /// <summary>
    /// Seized coins alone lead to popup 1, a coin pack to 2, and a block to 3 even when the others
    /// are present.
    /// </summary>
    [Theory]
    [InlineData(0, false, "", false, false, 0)]
    [InlineData(300, false, "", true, true, 1)]
    [InlineData(0, false, "pack", true, true, 2)]
    [InlineData(300, true, "pack", true, true, 3)]
    public void A_player_who_broke_the_rules_is_stopped(long seized, bool blocked, string pack, bool jailed, bool gameBlocked, int popup)
    {
        Login();
        Player.JailingData = new() { coinsSeized = seized, isBlocked = blocked, coinPackId = pack };
        Assert.Equal((jailed, gameBlocked, popup), (Controller.ShouldJailUser(), Controller.IsGameBlocked(), Controller.GetJailingPopupType()));
        if (popup != 1) return;
        // Once 300 are noted as shown, the same 300 stop nobody. A rise to 400 jails the player
        // again but leaves the game open.
        DuzuCache.IsCoinSeizePopupShown = true;
        DuzuCache.CurrentSeizedCoins = 300;
        Assert.False(Controller.ShouldJailUser() || Controller.IsGameBlocked());
        Player.JailingData.coinsSeized = 400;
        Assert.Equal((true, false), (Controller.ShouldJailUser(), Controller.IsGameBlocked()));
    }

    [Theory]
    [InlineData("", "/user/new_v2")]
    [InlineData("9", "/user/9/get_v2")]
    public void The_request_names_the_player_as_they_are_known(string pid, string path)
    {
        // An empty pid makes the request one for a new player. The server needn't know player 9,
        // as only the address asked for is checked.
        DuzuCache.SaveUserInfo(pid, 0, "", pid);
        Login();
        Assert.Contains(counted, row => row.StartsWith($"debug/http_request/initiate/{host_.Address}{path}", StringComparison.Ordinal));
    }
}
