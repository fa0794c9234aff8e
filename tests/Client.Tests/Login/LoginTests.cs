/*
 * Drives the client's login from the loading scene to the lobby, the first game or the start
 * screen, against a local HTTP server. Each test sets answer_ to decide what the login requests
 * get, lets simulated time pass, and then looks at the scene, the cached player and the requests
 * in asked_. The server answers on real threads while the game's clock moves only when a test
 * advances it, so Await has to bring the two together. Tests that hold an answer back with an
 * event step the clock themselves until they release it.
 */
namespace Duzu.Tests;

/// <summary>The real loading scene signs in at a back end that answers as the test wants.</summary>
public sealed class LoginTests : ClientWorld
{
    private const string Guest = """{"user":{"pid":"g1","access_token":"t","snid":0,"loginCount":1}}""";

    private readonly LoopbackServer backend_;
    /// <summary>
    /// Holds the paths of login requests and the codes of private tables, in the order of arrival.
    /// The server's threads add to it, hence the lock there.
    /// </summary>
    private readonly List<string> asked_ = [];
    /// <summary>
    /// Tests replace this while the server runs, and the next login request gets the new answer. It
    /// is called outside the lock on asked_, so an answer that blocks doesn't keep other requests
    /// from being noted.
    /// </summary>
    private Func<string, (int Status, string Body)> answer_ = _ => Payload(Guest);

    public LoginTests()
    {
        backend_ = new(context =>
        {
            var path = context.Request.Url!.AbsolutePath;
            // Whatever isn't a login request gets an empty success, so that other features asking
            // the back end don't disturb the test.
            var (status, body) = Payload("{}");
            if (path.EndsWith("getPrivateTableInfo")) lock (asked_) asked_.Add(System.Web.HttpUtility.ParseQueryString(LoopbackServer.Read(context))["code"]!);
            if (path.EndsWith("_v2"))
            {
                // The path is noted before the answer is made, so a request counts even while its
                // answer is held back.
                lock (asked_) asked_.Add(path);
                (status, body) = answer_(path);
            }
            LoopbackServer.Write(context, body, status);
            return Task.CompletedTask;
        });
        SignInAt($"http://{backend_.Address}");
    }

    public override void Dispose()
    {
        base.Dispose();
        backend_.Dispose();
        // These are static and would reach into the next test if they weren't reset.
        Network.Pretended = null;
        MachineFault.Server = null;
        UserApiController.Forget();
    }

    /// <summary>The answer to a player who is to choose their first game.</summary>
    private static (int Status, string Body) Newcomer => Payload(Guest.Replace("\"snid\":0", """
        "firstGameData":{"gameRule":1,"gameType":1,"betAmount":100},"experiments":{"duzu_ftue_v3_start_screen":2}
        """));

    /// <summary>
    /// The return code travels inside the envelope and the HTTP status stays 200: Payload("{}", 99)
    /// is a delivered answer that reports a failure. Failures of HTTP itself are written as a tuple
    /// by the tests.
    /// </summary>
    private static (int Status, string Body) Payload(string payload, int code = 0)
    {
        var envelope = JSONNode.Object();
        envelope["returnCode"] = code;
        envelope["payload"] = payload;
        envelope["h"] = "1";
        return (200, envelope.ToString());
    }

    /// <summary>
    /// Leaves the network reachable at the end. Two seconds in each state give the client time to
    /// notice both changes and to react to them.
    /// </summary>
    private void LoseAndFindNetwork()
    {
        foreach (var network in new[] { Reachability.NotReachable, Reachability.ReachableViaLocalAreaNetwork })
        {
            Network.Pretended = network;
            stage.Advance(2);
        }
    }

    private static bool InLobby => SceneController.Instance.IsInLobby();

    /// <summary>Lets time go on until something happens, and waits for the network whenever a login is on its way.</summary>
    private void Await(Func<bool> happened, double most = 60, [CallerArgumentExpression(nameof(happened))] string what = "")
    {
        // The limit counts simulated seconds, not real ones. The condition is tried before the
        // first step, so something that has already happened costs no time.
        for (var seconds = 0.0; !happened(); seconds += .1)
        {
            Assert.True(seconds < most, $"It didn't happen within {most} s: {what}\n{SumUpLog()}");
            stage.Advance(.1);
            // Without this pause the simulated clock would run through the client's timeouts
            // before a real answer could arrive. It ends early if the awaited thing happens while
            // the request is still open.
            LoopbackServer.Await(stage, () => !UserController.Instance.userFetchInProgress_ || happened());
        }
    }

    [Fact]
    public void The_first_start_makes_a_guest_who_is_the_same_player_ever_after()
    {
        Await(() => InLobby, 2);
        Assert.Equal("g1", UserController.GetCurrentUser()!.Pid);
        Restart(flush: false);
        Assert.Equal("g1", DuzuCache.Pid);
        LoginController.Instance.ReloadGame();
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        // The second start asks for g1 by id instead of making another guest, which shows that the
        // id outlived the restart.
        Assert.Equal(["/user/new_v2", "/user/g1/get_v2"], asked_);
    }

    [Theory]
    [InlineData(true, "tw:t:user_access_token", "g1")]
    [InlineData(false, "tw:t:user_access_token", "g1")]
    [InlineData(false, "tw:t:waitingPlayers", "")]
    public void Whose_key_is_lost_is_asked_and_nothing_is_written_over(bool keyComesBack, string place, string pid)
    {
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        // Somebody else has signed out, and the only one left waits for another server.
        if (pid == "")
        {
            // With no current player in the cache, the id of the waiting one is all that could be
            // lost, so it has to be enough to bring up the question.
            DuzuCache.WaitingPlayers = new() { ["t"] = "g1" };
            DuzuCache.SaveUserInfo("", SNUID.GUEST, "", "");
        }
        // The value is read while the key is still there, to be compared at the end with what is
        // found in the cache.
        var (key, token) = (AppFolder.Inside("device.key"), DuzuCacheReaderWriter.Instance.GetStringFromCache(place));
        File.Move(key, key + ".backup");
        // The copy has to go as well, or the key could be restored from it and no question would
        // come up.
        File.Delete(key + ".copy");
        asked_.Clear();
        Restart();
        LoginController.Instance.ReloadGame();
        Await(() => Question != null);
        stage.Advance(2);
        // As long as the question is open, no login may be sent: a new guest at this point would
        // take the place of the player who can't be read.
        Assert.Empty(asked_);
        if (keyComesBack) File.Move(key + ".backup", key, true);
        if (keyComesBack) Question!.PrimaryButtonFun();
        else Question!.SecondaryButtonFun();
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        Assert.Equal(keyComesBack ? "/user/g1/get_v2" : "/user/new_v2", Assert.Single(asked_));
        // If the key is back, the value is found where it was. If the player goes on without it,
        // the old value is set aside under a longer name, such as
        // "tw:t:user_access_token.locked.g1", and the new guest gets the usual place.
        Assert.Equal(token, DuzuCacheReaderWriter.Instance.GetStringFromCache(place + (keyComesBack ? "" : ".locked." + pid)));
    }

    [Theory]
    [InlineData(Languages.ARABIC, true)]
    [InlineData(Languages.URDU, false)]
    public void The_login_waits_until_a_new_player_has_chosen_a_language(Languages language, bool runsLeft)
    {
        DuzuCache.Language = Languages.NONE;
        stage.Advance(5);
        // A returning network is a reason to try the login again, but it must not get past the
        // choice of a language.
        LoseAndFindNetwork();
        Assert.Equal((0, false), (asked_.Count, InLobby));
        stage.Scenes.FindComponents<LanguageSelectCard>(false).Single(card => card.Language == language).GetComponent<Button>()!.Click();
        Await(() => InLobby);
        Assert.Equal((language, runsLeft), (DuzuCache.Language, Texts.RightToLeft));
    }

    [Theory]
    [InlineData(Languages.ENGLISH, Languages.FRENCH)]
    [InlineData(Languages.GERMAN, Languages.GERMAN)]
    public void The_account_brings_its_language_unless_the_player_chose_one_meanwhile(Languages chosen, Languages inTheEnd)
    {
        answer_ = _ =>
        {
            // This runs when the request has reached the server, so the language changes while the
            // login is under way. The account's French replaces English but leaves German alone.
            DuzuCache.Language = chosen;
            return Payload(Guest.Replace("\"snid\"", $"\"locale\":{(int)Languages.FRENCH},\"snid\""));
        };
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        Assert.Equal(inTheEnd, DuzuCache.Language);
    }

    [Fact]
    public void A_first_game_that_never_comes_is_given_up_for_the_lobby()
    {
        using var table = new ScriptedGameServer();
        answer_ = _ => Payload(Guest.Replace("\"snid\":0", $"\"rcpt\":\"r\",\"liveServerAddress\":\"{table.Address}\"," + """
            "firstGameData":{"gameRule":1,"gameType":1,"betAmount":100}
            """));
        Await(() => GameController.Instance.IsJoiningRoom());
        // The table has to have heard the request to join before time goes on; otherwise giving up
        // would be tested without a join that was really sent.
        LoopbackServer.Await(stage, () => table.Heard.Any(m => m.Contains("\"FID\":3")));
        Assert.True(SceneController.Instance.IsInLoading());
        Await(() => InLobby, 21);
        // The table speaks up after the client has given up. The player must stay in the lobby and
        // no game may be created.
        table.Say("""{"MI":"RA","MP":{"RI":"late"}}""");
        stage.Advance(1);
        Assert.True(InLobby && GameController.Instance.Game == null);
    }

    [Fact]
    public void A_known_player_is_in_the_lobby_before_the_server_answers_and_stays_where_they_went()
    {
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        // Together with the login before, this makes the player one who can be let into the lobby
        // without waiting for the server.
        DuzuCache.FirstGameLoadDone = true;
        stage.Advance(1);
        using var late = new ManualResetEventSlim();
        answer_ = _ => { late.Wait(); return Payload(Guest); };
        LoginController.Instance.ReloadGame();
        // Await would wait for the request that is held back here, so the clock is moved by hand,
        // for two seconds at most.
        for (var i = 0; i < 20 && !InLobby; i++) stage.Advance(.1);
        Assert.Equal((true, false, "g1"), (InLobby, LoginController.Instance.IsLoggedIn, UserController.GetCurrentUser()!.Pid));
        // The player moves on while the login is still open. When the answer is let go, it must
        // sign them in without changing the scene.
        SceneController.Instance.loadGameScene();
        late.Set();
        Await(() => LoginController.Instance.IsLoggedIn);
        stage.Advance(1);
        Assert.True(SceneController.Instance.IsInGame());
    }

    [Fact]
    public void A_newcomer_without_a_connection_is_offered_the_first_game_once_there_is_one()
    {
        answer_ = _ => Newcomer;
        Network.Pretended = Reachability.NotReachable;
        Await(() => InLobby);
        stage.Advance(1);
        // The lobby was only a way round the missing connection. The first answer that gets
        // through still brings the newcomer to the start screen.
        Network.Pretended = Reachability.ReachableViaLocalAreaNetwork;
        Await(() => StartScreen.IsShown);
        Assert.False(InLobby);
    }

    [Fact]
    public void Whoever_is_at_the_first_choice_stays_there_while_the_network_is_gone()
    {
        answer_ = _ => Newcomer;
        Await(() => StartScreen.IsShown && LoginController.Instance.IsLoggedIn);
        stage.Advance(1);
        LoseAndFindNetwork();
        stage.Advance(2);
        // The count of one shows that the returning network didn't cause a second login, which
        // could have replaced the screen.
        Assert.Equal((true, false, 1), (StartScreen.IsShown, InLobby, asked_.Count));
    }

    [Theory]
    [InlineData(200)]
    [InlineData(503)]
    public void Who_changes_the_language_at_the_first_choice_stays_where_they_are(int status)
    {
        answer_ = _ => Newcomer;
        Await(() => StartScreen.IsShown && LoginController.Instance.IsLoggedIn);
        ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
        stage.Advance(1);
        // The login that follows the change of language gets this answer, once as a success and
        // once as a failure with the same body. Neither may close the settings or leave the start
        // screen.
        answer_ = _ => (status, Newcomer.Body);
        LanguageManager.Instance.ChangeLanguage(Languages.GERMAN);
        LoginController.Instance.OnToldAnew();
        stage.Advance(1);
        Await(() => !UserController.Instance.userFetchInProgress_);
        // Long enough for retries and timeouts to run out after the failed answer as well.
        stage.Advance(40);
        Assert.Equal((true, POPUPS.SETTING_POPUP), (StartScreen.IsShown, PopupController.Instance.Foremost!.GetComponent<PopupComponent>()!.PopUpHashId));
    }

    [Fact]
    public void Who_was_at_the_first_choice_and_starts_without_a_connection_finds_it_again_once_there_is_one()
    {
        answer_ = _ => Newcomer;
        Await(() => StartScreen.IsShown && LoginController.Instance.IsLoggedIn);
        Restart();
        Network.Pretended = Reachability.NotReachable;
        LoginController.Instance.ReloadGame();
        Await(() => InLobby);
        stage.Advance(1);
        Network.Pretended = Reachability.ReachableViaLocalAreaNetwork;
        Await(() => StartScreen.IsShown);
        Assert.False(InLobby);
    }

    [Fact]
    public void Who_was_at_the_first_choice_and_is_answered_too_late_stays_in_the_lobby()
    {
        answer_ = _ => Newcomer;
        Await(() => StartScreen.IsShown && LoginController.Instance.IsLoggedIn);
        Restart();
        using var late = new ManualResetEventSlim();
        answer_ = _ => { late.Wait(); return Newcomer; };
        LoginController.Instance.ReloadGame();
        // Seventeen seconds without an answer bring the player into the lobby. The answer then
        // signs them in, but comes too late to take them back to the start screen.
        for (var i = 0; i < 170; i++) stage.Advance(.1);
        Assert.True(InLobby);
        late.Set();
        Await(() => LoginController.Instance.IsLoggedIn);
        stage.Advance(2);
        Assert.True(InLobby);
    }

    [Fact]
    public void A_friends_link_that_starts_the_game_leads_to_their_table()
    {
        InvitationLink.Open("K7MPA2Q");
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        stage.Advance(1);
        // The code is noted when the client asks the back end for the private table, so finding it
        // there proves that the link was followed after the login.
        LoopbackServer.Await(stage, () => { lock (asked_) return asked_.Contains("K7MPA2Q"); });
    }

    [Fact]
    public void After_a_logout_the_player_chooses()
    {
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        stage.Advance(1);
        LoginController.Instance.OnLogout();
        stage.Advance(3);
        LoseAndFindNetwork();
        // The single request is the one from before the logout: neither the time that passed nor
        // the returning network may sign the player in again.
        Assert.Equal((1, false), (asked_.Count, InLobby));
        stage.Scenes.FindComponents<Button>(false).Single(b => b.Object.Name == "guestLoginButton").Click();
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        // Nothing but this device leads back to a guest.
        Assert.Equal("/user/g1/get_v2", asked_[^1]);
    }

    [Fact]
    public void Where_accounts_cant_be_linked_the_choice_after_a_logout_is_asked_for_once()
    {
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        stage.Advance(1);
        LoginController.Instance.OnLogout();
        stage.Advance(3);
        Assert.False(InLobby);
        // The first start after the logout stops for a choice. Starting again without one has to
        // lead into the lobby, or a player with nothing to choose from would be stuck.
        LoginController.Instance.ReloadGame();
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
    }

    [Fact]
    public void An_answer_that_comes_after_the_logout_signs_nobody_in()
    {
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        stage.Advance(1);
        using var late = new ManualResetEventSlim();
        answer_ = _ => { late.Wait(); return Payload(Guest); };
        LoginController.Instance.ReloadGame();
        for (var i = 0; i < 20 && !InLobby; i++) stage.Advance(.1);
        LoginController.Instance.OnLogout();
        stage.Advance(1);
        // Earlier logins have left the same entry, so the list is emptied to make sure that the
        // entry awaited below comes from the late answer.
        counted.Clear();
        late.Set();
        // Not being logged in means something only after the client has read the answer, so the
        // test waits for that first.
        LoopbackServer.Await(stage, () => counted.Contains("request_parsed/get_v2/success///"));
        stage.Advance(3);
        Assert.Equal((false, true), (LoginController.Instance.IsLoggedIn, SceneController.Instance.IsInLoading()));
    }

    [Fact]
    public void A_feature_that_fails_costs_nobody_the_login()
    {
        void Fail(UserGetResponse answer) => throw new InvalidOperationException("gifts");
        LoginSteps.Settled.Add(Fail);
        // The list of steps is static, so the failing one has to be taken out even if the wait
        // fails. Remove finds it because two delegates made from the same method are equal.
        try { Await(() => InLobby); }
        finally { LoginSteps.Settled.Remove(Fail); }
    }

    /// <summary>
    /// Of these answers, only return code 1 makes the client give up the known player and ask for a
    /// new one. After the others it keeps g1, so that a passing fault costs nobody their account.
    /// </summary>
    public static TheoryData<string, int, string, string> Failures => new()
    {
        // What the server does to a player whom the device knows: status, answer, and who is asked for in the end.
        { "a gateway that fails", 502, "<html>", "/user/g1/get_v2" },
        { "a server that fails", 500, "oops", "/user/g1/get_v2" },
        { "an answer that is none", 200, "{", "/user/g1/get_v2" },
        { "an answer without a player", 200, Payload("{}").Body, "/user/g1/get_v2" },
        { "maintenance", 200, Payload("{}", 99).Body, "/user/g1/get_v2" },
        { "the server has forgotten the player", 200, Payload("{}", 1).Body, "/user/new_v2" },
    };

    [Theory, MemberData(nameof(Failures))]
    public void No_answer_leaves_anyone_on_the_loading_screen(string what, int status, string body, string last)
    {
        DuzuCache.SaveUserInfo("g1", SNUID.GUEST, "", "t");
        // The new guest is called g2, so the cached id shows whether the old player was kept or
        // replaced.
        answer_ = path => path.Contains("g1") ? (status, body) : Payload(Guest.Replace("g1", "g2"));
        Await(() => InLobby || Question != null);
        // The question leads to the lobby as well.
        Question?.ContinueButtonFun();
        Await(() => InLobby, 5);
        Assert.True(last == asked_[^1], what);
        Assert.Equal(last == "/user/new_v2" ? "g2" : "g1", DuzuCache.Pid);
        // At least two requests mean that the client tried again, or asked for a new guest after
        // being told that g1 is unknown. The upper limit catches a client that keeps on asking.
        Assert.InRange(asked_.Count, 2, 4);
    }

    [Theory]
    [InlineData("")]
    [InlineData("g1")]
    public void Who_came_in_without_the_server_is_online_as_soon_as_it_answers(string known)
    {
        DuzuCache.SaveUserInfo(known, SNUID.GUEST, "", known == "" ? "" : "t");
        answer_ = _ => (503, "");
        Await(() => InLobby || Question != null);
        // Who is known isn't asked.
        Assert.Equal(known == "", Question != null);
        Question?.ContinueButtonFun();
        Await(() => InLobby, 5);
        Assert.True(NetworkController.Instance.IsUserOffline());
        answer_ = _ => Payload(Guest);
        // Nobody presses anything here: the client has to try again by itself while the player is
        // in the lobby.
        Await(() => !NetworkController.Instance.IsUserOffline(), 30);
        Assert.Equal((true, "g1"), (InLobby, UserController.GetCurrentUser()!.Pid));
    }

    [Fact]
    public void Who_is_known_and_has_never_played_comes_in_without_the_server_and_isnt_asked()
    {
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        // With the server gone, connections fail outright instead of being answered with an error.
        backend_.Dispose();
        Restart();
        LoginController.Instance.ReloadGame();
        // After ReloadGame the old lobby may still be there. Without waiting for it to go, the
        // next line could be satisfied before the start has begun.
        Await(() => !InLobby);
        Await(() => InLobby || Question != null);
        Assert.Null(Question);
        Assert.Equal((true, "g1"), (NetworkController.Instance.IsUserOffline(), UserController.GetCurrentUser()!.Pid));
    }

    [Theory]
    [InlineData("")]
    [InlineData("g1")]
    public void Why_this_machines_own_server_cannot_run_is_said_once(string known)
    {
        DuzuCache.SaveUserInfo(known, SNUID.GUEST, "", known == "" ? "" : "t");
        answer_ = _ => (503, "");
        MachineFault.Server = new("SERVER_HAS_NO_PORT", "5190");
        Await(() => Question != null, 5);
        Assert.Contains("port 5190", Question!.BodyTxt.Text);
        Question!.ContinueButtonFun();
        Await(() => InLobby && !Question!.PopupComponent.IsActive);
        // The server goes on failing during these 20 seconds, so later attempts would have the
        // chance to bring the message up a second time.
        stage.Advance(20);
        Assert.False(Question!.PopupComponent.IsActive);
    }

    [Fact]
    public void A_silent_server_is_not_waited_for_but_heard_when_it_speaks()
    {
        using var late = new ManualResetEventSlim();
        answer_ = _ => { late.Wait(); return Payload(Guest); };
        for (var i = 0; i < 160 && Question == null; i++) stage.Advance(.1);
        Question!.ContinueButtonFun();
        stage.Advance(20);
        Assert.True(InLobby && NetworkController.Instance.IsUserOffline());
        late.Set();
        Await(() => LoginController.Instance.IsLoggedIn);
        // One request in all: the player is signed in by the late answer to the first one, not by
        // another attempt.
        Assert.Equal((true, "g1", 1), (InLobby, UserController.GetCurrentUser()!.Pid, asked_.Count));
    }

    [Fact]
    public void Nobody_who_is_in_reads_on_that_they_couldnt_be_signed_in()
    {
        using var late = new ManualResetEventSlim();
        answer_ = _ => { late.Wait(); return Payload(Guest); };
        for (var i = 0; i < 160 && Question == null; i++) stage.Advance(.1);
        // The popup is kept in a variable because this very one has to close when the login
        // succeeds, without anyone pressing its button.
        var told = Question!.PopupComponent;
        Assert.True(told.IsActive);
        late.Set();
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        Assert.False(told.IsActive);
    }

    /// <summary>
    /// Null as long as no question has been found in the scenes. A closed one can still be found,
    /// so whether it is being shown is told by PopupComponent.IsActive.
    /// </summary>
    private PopUp? Question => stage.Scenes.FindComponent<PopUp>();
}
