/*
 * Plays browser and game against a running backend, to check signing in, linking accounts, finding
 * friends and taking over earlier progress. Choose signs in on the provider's page and gets a
 * code, SignIn trades the code for a token, Proof names the field that carries the token, and Ask
 * sends it to link a player. Balances and friend lists are read straight from the backend's
 * services, not from its answers. Rewards are measured against a balance read earlier in the same
 * test, so no starting amount is written down.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using System.Web;

namespace Duzu.Backend.Tests;

public sealed class AccountsTests : RunningBackend
{
    /// <summary>
    /// Where the provider sends the browser back to. Nothing has to listen there, as Choose only
    /// reads the address of the redirect. Choose and SignIn send the same value.
    /// </summary>
    private const string Game = "http://127.0.0.1:1/";

    /// <summary>
    /// Base64 in the form that fits a URL, without padding: a SHA-256 hash of 32 bytes gives 44
    /// characters ending in one "=", of which 43 stay.
    /// </summary>
    private static string Base64Url(byte[] bytes) => Convert.ToBase64String(bytes).TrimEnd('=').Replace('+', '-').Replace('/', '_');

    /// <summary>Signs in as the browser does, and returns what the game hears.</summary>
    private async Task<(string Code, string State)> Choose(string account, string verifier, string provider = "google", string nonce = "n",
        bool tellsFriends = false)
    {
        // The code stands in the Location header of the answer. A client that followed the
        // redirect would run into an address where nobody answers.
        using var browser = new HttpClient(new HttpClientHandler { AllowAutoRedirect = false });
        var page = (await Post("/user/loginAccount/page", ("provider", provider))).Payload["url"].Text;
        // Only the hash of the verifier is sent here. SignIn shows the verifier itself, which ties
        // the code to whoever began.
        var form = new Dictionary<string, string>
        {
            ["client_id"] = "duzu", ["redirect_uri"] = Game, ["state"] = "s", ["nonce"] = nonce,
            ["code_challenge"] = Base64Url(SHA256.HashData(Encoding.UTF8.GetBytes(verifier))), ["account"] = account,
        };
        // Without consent the field is left out, as browsers do with an unticked box.
        if (tellsFriends) form["friends"] = "yes";
        var answer = await browser.PostAsync(page, new FormUrlEncodedContent(form));
        Assert.Equal(HttpStatusCode.Redirect, answer.StatusCode);
        var heard = HttpUtility.ParseQueryString(answer.Headers.Location!.Query);
        // A missing code becomes an empty string, while the state has to come back in every case.
        return (heard["code"] ?? "", heard["state"]!);
    }

    /// <summary>
    /// Trades a code for a sign-in token. The defaults match those of Choose, so a test passes only
    /// what it wants to differ. The question goes out as request_id, by which a repeated request
    /// can get its answer again.
    /// </summary>
    private Task<(int Code, Engine.JSONNode Payload)> SignIn(string code, string verifier, string provider = "google", string nonce = "n",
        string question = "") =>
        Post("/user/loginAccount/signIn", ("provider", provider), ("code", code), ("code_verifier", verifier), ("redirect_uri", Game), ("nonce", nonce),
            ("request_id", question));

    /// <summary>The field that proves who somebody is at a provider.</summary>
    private async Task<(string, string)> Proof(string account, string provider = "google", bool tellsFriends = false) =>
        (provider switch { "google" => "google_id_token", "apple" => "apple_identity_token", _ => "snat" },
            (await SignIn((await Choose(account, "v", provider, tellsFriends: tellsFriends)).Code, "v", provider)).Payload["signInToken"].Text);

    /// <summary>
    /// Sends a request in the name of a player who has a token. The code is handed back unchecked,
    /// so a test that expects success has to look at it.
    /// </summary>
    private Task<(int Code, Engine.JSONNode Payload)> Ask(string what, (string Pid, string Token) player, params (string, string)[] more) =>
        Post("/user/loginAccount/" + what, [("pid", player.Pid), ("access_token", player.Token), .. more]);

    private long Coins(string pid) => Service<PlayerStore>().Find(pid)!.Coins;

    /// <summary>
    /// The first row is the good case; each of the others gets one value wrong: the verifier, the
    /// nonce or the provider.
    /// </summary>
    [Theory]
    [InlineData("v", "n", "google", true)]
    [InlineData("another", "n", "google", false)]
    [InlineData("v", "another", "google", false)]
    [InlineData("v", "n", "apple", false)]
    public async Task A_code_is_worth_something_once_to_who_began(string verifier, string nonce, string provider, bool works)
    {
        var (code, state) = await Choose("Ada", "v");
        Assert.Equal("s", state);
        Assert.Equal(works, (await SignIn(code, verifier, provider, nonce)).Payload["signInToken"].Text.Length > 0);
        // The right values come too late now: a failed attempt uses up the code just as a
        // successful one does. The request_id is empty both times, and that doesn't count as
        // asking again.
        Assert.Equal("", (await SignIn(code, "v")).Payload["signInToken"].Text);
    }

    [Fact]
    public async Task Who_waits_for_a_provider_that_never_answers_doesnt_wait_for_the_others()
    {
        // The listener lets connections come in but never reads or answers, so only the backend's
        // own time limit can end the wait. Port 0 lets the system pick a free one.
        using var silent = new TcpListener(IPAddress.Loopback, 0);
        silent.Start();
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        File.WriteAllText(Path.Combine(folder_, "content/signIn.json"), $$"""{ "dead": { "name": "Dead", "issuer": "http://{{silent.LocalEndpoint}}", "clientId": "duzu", "clientSecret": "" } }""");
        var clock = Stopwatch.StartNew();
        // Four at once, because waiting in a queue shows only when several wait.
        var answers = await Task.WhenAll(Enumerable.Range(0, 4).Select(_ => Post("/user/loginAccount/page", ("provider", "dead"))));
        Assert.All(answers, answer => Assert.Equal(1, answer.Code));
        // At least 5 seconds prove that the provider was waited for. The upper bound catches waits
        // that add up: with a limit of 10 seconds, say, four side by side take about 10, four in a
        // row 40.
        Assert.InRange(clock.Elapsed.TotalSeconds, 5, 25);
    }

    [Fact]
    public async Task Who_hasnt_heard_that_they_are_signed_in_asks_again_and_nobody_else_can()
    {
        var (code, _) = await Choose("Ada", "v");
        // The first may still be on its way.
        var answers = await Task.WhenAll(SignIn(code, "v", question: "mine"), SignIn(code, "v", question: "mine"));
        // Has to be checked as well, since two empty tokens would also be equal.
        Assert.NotEqual("", answers[0].Payload["signInToken"].Text);
        Assert.Equal(answers[0].Payload["signInToken"].Text, answers[1].Payload["signInToken"].Text);
        Assert.Equal("", (await SignIn(code, "v", question: "another")).Payload["signInToken"].Text);
        // Knowing the question isn't enough: the verifier is checked for a repeated request, too.
        Assert.Equal("", (await SignIn(code, "guessed", question: "mine")).Payload["signInToken"].Text);
    }

    [Fact]
    public async Task A_linked_player_is_found_again_and_what_is_linked_pays_once()
    {
        var player = await Guest();
        var before = Coins(player.Pid);
        await Ask("link", player, await Proof("Ada"));
        // Proof signs in anew, so this is a second link with a fresh token and not the same
        // request sent twice. It must not pay again.
        await Ask("link", player, await Proof("Ada"));
        Assert.Equal(before + 2500, Coins(player.Pid));

        // No pid and no token go along, so the account alone has to lead to the player. The small
        // letter shows that case doesn't matter in its name.
        var again = (await Post("/user/loginAccount/link", await Proof("ada"))).Payload;
        // The same player with the token of a second device; below, the two are logged out
        // separately.
        var device = (Pid: again["pid"].Text, Token: again["access_token"].Text);
        Assert.Equal((player.Pid, false), (device.Pid, again["isNewUser"].Bool));
        Assert.Equal(0, (await Post($"/user/{device.Pid}/get_v2", ("access_token", device.Token))).Code);

        // With a second provider linked, the first can go and the player still has an account.
        // That also frees the Google account for somebody else further down.
        await Ask("link", player, await Proof("Ada", "apple"));
        Assert.Equal("""["apple"]""", (await Ask("unlink", player, ("provider", "google"))).Payload["linkedProviders"].ToString());

        // One device goes, the other stays. What was linked once brings nothing more, whoever links it.
        await Ask("logout", device);
        Assert.NotEqual(0, (await Ask("link", device)).Code);
        var other = await Guest();
        await Ask("link", other, await Proof("Ada"));
        // The balance before was another guest's, so this relies on all guests beginning with the
        // same coins.
        Assert.Equal(before, Coins(other.Pid));
        // The last one, too: the player goes on as a guest, on the device that has their token.
        Assert.Equal("[]", (await Ask("unlink", player, ("provider", "apple"))).Payload["linkedProviders"].ToString());
        await Ask("logout", player);
        // Unlike the second device's token, this one outlives the logout: with no account linked,
        // nothing else would lead back to the player.
        Assert.Equal(0, (await Post($"/user/{player.Pid}/get_v2", ("access_token", player.Token))).Code);

        // Who begins with an account gets for it what others get for linking theirs.
        var newcomer = (await Post("/user/loginAccount/link", await Proof("Zoe"))).Payload;
        Assert.Equal((true, before + 2500), (newcomer["isNewUser"].Bool, Coins(newcomer["pid"].Text)));
    }

    private Task<(int Code, Engine.JSONNode Payload)> Meet((string Pid, string Token) player, string path, params (string, string)[] more) =>
        Post("/user/" + path, [("pid", player.Pid), ("access_token", player.Token), .. more]);

    /// <summary>
    /// The pids in one of the player's lists, joined by commas, and an empty string when there are
    /// none. Comparing it with a single pid therefore also proves that nobody else is listed.
    /// </summary>
    private string People((string Pid, string Token) player, string list) =>
        string.Join(',', Records.ToNode(Service<Friendships>().ListOf(player.Pid))[list].Select(person => person["pid"].Text));

    /// <summary>
    /// Links through a new sign-in each time, so the provider's consent is given or refused afresh,
    /// and returns the state of the friend sync that the link answers with.
    /// </summary>
    private async Task<FbSyncState> LinkSocial((string Pid, string Token) player, string account, bool tellsFriends = true) =>
        (FbSyncState)(await Ask("link", player, await Proof(account, "facebook", tellsFriends))).Payload["friendSync"]["state"].Int;

    private Task<(int Code, Engine.JSONNode Payload)> Sync((string Pid, string Token) player, bool isOn = true) =>
        Meet(player, "friends/sync", ("enabled", isOn ? "1" : "0"));

    [Fact]
    public async Task Who_know_each_other_there_see_that_both_play_here()
    {
        var (ada, ben) = (await Guest(), await Guest());
        await LinkSocial(ada, "Ada");
        // Ben has no linked account yet, so there is nobody to propose.
        Assert.Equal("", People(ada, "known"));
        await LinkSocial(ben, "Ben");
        // Ada did nothing more: Ben's link alone makes each appear to the other.
        Assert.Equal((ben.Pid, ada.Pid), (People(ada, "known"), People(ben, "known")));
        // Somebody who has been asked is no longer proposed.
        await Meet(ada, "friends/sendRequest", ("toPid", ben.Pid));
        Assert.Equal(("", ""), (People(ada, "known"), People(ben, "known")));
    }

    [Fact]
    public async Task Friends_there_become_friends_here_where_both_want_it_and_who_was_left_stays_away()
    {
        var (ada, ben, cleo) = (await Guest(), await Guest(), await Guest());
        // Without a linked account the sync can't be switched on.
        Assert.NotEqual(0, (await Sync(ada)).Code);
        await LinkSocial(ada, "Ada");
        await LinkSocial(ben, "Ben");
        await Sync(ada);
        // Only Ada wants it so far, and one side isn't enough.
        Assert.Equal("", People(ada, "friends"));
        await Sync(ben);
        Assert.Equal((ben.Pid, ada.Pid), (People(ada, "friends"), People(ben, "friends")));

        await Meet(ben, "remove_inapp_friends", ("friendspid", ada.Pid));
        // Linking again and switching the sync on again are the occasions on which friends are
        // made. Neither may bring back somebody who was removed; Ben only returns to those who are
        // proposed.
        await LinkSocial(ada, "Ada");
        await Sync(ben);
        Assert.Equal(("", ben.Pid), (People(ada, "friends"), People(ada, "known")));
        // Who comes later is found by those who wait for them.
        await LinkSocial(cleo, "Cleo");
        await Sync(cleo);
        // Ada's sync has stayed on since the beginning, so Cleo's switch is enough. Ben is still
        // missing from the list.
        Assert.Equal(cleo.Pid, People(ada, "friends"));
    }

    [Fact]
    public async Task Friends_are_paid_for_once_by_player_and_by_account()
    {
        long Cash((string Pid, string Token) player) => Service<PlayerStore>().Find(player.Pid)!.Cash;
        var (ada, ben) = (await Guest(), await Guest());
        await LinkSocial(ada, "Ada");
        // Read after Ada's link, so that whatever linking may bring stays out of the sum.
        var before = (Ada: Cash(ada), Ben: Cash(ben));
        // On, on again, off and on once more: three chances to be paid, of which one may count.
        foreach (var isOn in new[] { true, true, false, true }) await Sync(ada, isOn);
        Assert.Equal(before.Ada + 10, Cash(ada));
        // Naming Ben as the target moves the account from Ada's player to his.
        var told = await Ask("link", ben, await Proof("Ada", "facebook", tellsFriends: true), ("target_pid", ben.Pid));
        // Nobody is promised what they won't get.
        Assert.Equal(((int)FbSyncState.ConnectedNeedsSync, false),
            (told.Payload["friendSync"]["state"].Int, told.Payload["friendSync"]["reward"].IsObject));
        await Sync(ben);
        // Ben's player has never been paid, but the account has, and that is enough to rule it
        // out.
        Assert.Equal(before.Ben, Cash(ben));
    }

    [Fact]
    public async Task Who_does_not_allow_it_or_signs_in_as_somebody_else_is_asked_again()
    {
        var ada = await Guest();
        // Refusing consent doesn't stop the link, only the friend sync.
        Assert.Equal(FbSyncState.ReconnectRequired, await LinkSocial(ada, "Ada", tellsFriends: false));
        Assert.NotEqual(0, (await Sync(ada)).Code);
        // A player who has one account of a provider can't link another of the same provider.
        Assert.Equal(1, (await Ask("link", ada, await Proof("Ben", "facebook", tellsFriends: true))).Code);
        Assert.Equal(FbSyncState.ConnectedNeedsSync, await LinkSocial(ada, "Ada"));
        // Switched on here so that the last check can tell whether the choice was kept.
        await Sync(ada);
        // What was told long ago no longer holds.
        Change(() => Service<Database>().Execute("UPDATE identities SET toldFriendsAt = 1"));
        Assert.Equal((int)FbSyncState.ReconnectRequired,
            (await Post($"/user/{ada.Pid}/get_v2", ("access_token", ada.Token))).Payload["user"]["friendSync"]["state"].Int);
        // Hidden, and not ConnectedNeedsSync as after the earlier link: the sync was on before the
        // consent ran out, and signing in again is all it takes.
        Assert.Equal(FbSyncState.Hidden, await LinkSocial(ada, "Ada"));
    }

    [Fact]
    public async Task Looking_at_two_accounts_changes_neither_and_the_choice_moves_only_the_link()
    {
        var (first, second) = (await Guest(), await Guest());
        // One token serves all the requests below. Unlike a code, it isn't used up by the first.
        var proof = await Proof("Ada");
        await Ask("link", first, proof);
        // Without a target the backend only shows both accounts and leaves the link where it is.
        var conflict = (await Ask("link", second, proof)).Payload;
        Assert.Equal((second.Pid, first.Pid), (conflict["currentAccount"]["pid"].Text, conflict["conflicts"][0]["existingAccount"]["pid"].Text));
        var other = (await Ask("link", second, proof, ("target_pid", first.Pid))).Payload;
        Assert.Equal((first.Pid, 0),
            (other["targetAccount"]["pid"].Text, (await Post($"/user/{first.Pid}/get_v2", ("access_token", other["targetAccessToken"].Text))).Code));
        // Choosing the first player gave out a token for them, but the account still leads to the
        // same player as before.
        Assert.Equal(first.Pid, (await Post("/user/loginAccount/link", proof)).Payload["pid"].Text);

        var before = Coins(second.Pid);
        await Ask("link", second, proof, ("target_pid", second.Pid));
        Assert.Equal(second.Pid, (await Post("/user/loginAccount/link", proof)).Payload["pid"].Text);
        // The account was paid for when the first player linked it, so moving it brings the second
        // nothing.
        Assert.Equal(before, Coins(second.Pid));
        // The first player has lost the link, not the game: their own token still works.
        Assert.Equal(0, (await Post($"/user/{first.Pid}/get_v2", ("access_token", first.Token))).Code);
    }

    [Fact]
    public async Task What_somebody_had_in_the_earlier_version_comes_along_once()
    {
        async Task<int> Port((string Pid, string Token) player, string id) =>
            (await Post("/user/portSnapUser", ("pid", player.Pid), ("access_token", player.Token), ("snapId", id))).Payload["returnCode"].Int;
        var (first, second) = (await Guest(), await Guest());
        var before = Coins(first.Pid);
        Assert.Equal((int)SnapPortStatus.INVALID_SNAP_ID, await Port(first, "nobody"));
        // The spaces around the id are ignored, and further down so is its case.
        Assert.Equal((int)SnapPortStatus.SUCCESS, await Port(first, " test-1001 "));
        // Asking again does no harm: the answer is 0, and the sum below shows that the 3000 coins
        // came once.
        Assert.Equal(0, await Port(first, "test-1001"));
        Assert.Equal(before + 3000, Coins(first.Pid));
        for (var i = 0; i < 5; i++) Assert.Equal((int)SnapPortStatus.ALREADY_CLAIMED, await Port(second, "TEST-1001"));
        // An unknown id got INVALID_SNAP_ID from the first player. After five failed tries the
        // second gets 0 instead, so the id isn't judged any more.
        Assert.Equal(0, await Port(second, "nobody"));
        Assert.Equal(before, Coins(second.Pid));
    }
}
