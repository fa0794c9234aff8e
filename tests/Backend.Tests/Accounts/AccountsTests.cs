using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Web;
using Duzu.Backend.Players;

namespace Duzu.Backend.Tests;

public sealed class AccountsTests : RunningBackend
{
    private const string Game = "http://127.0.0.1:1/";

    private static string Base64Url(byte[] bytes) => Convert.ToBase64String(bytes).TrimEnd('=').Replace('+', '-').Replace('/', '_');

    /// <summary>Signs in as the browser does, and gives what the game hears.</summary>
    private async Task<(string Code, string State)> Choose(string account, string verifier, string provider = "google", string nonce = "n")
    {
        using var browser = new HttpClient(new HttpClientHandler { AllowAutoRedirect = false });
        var page = (await Post("/user/loginAccount/page", ("provider", provider))).Payload["url"].Text;
        var form = new Dictionary<string, string>
        {
            ["client_id"] = "duzu", ["redirect_uri"] = Game, ["state"] = "s", ["nonce"] = nonce, ["code_challenge"] = Base64Url(SHA256.HashData(Encoding.UTF8.GetBytes(verifier))), ["account"] = account,
        };
        var answer = await browser.PostAsync(page, new FormUrlEncodedContent(form));
        Assert.Equal(HttpStatusCode.Redirect, answer.StatusCode);
        var heard = HttpUtility.ParseQueryString(answer.Headers.Location!.Query);
        return (heard["code"] ?? "", heard["state"]!);
    }

    private Task<(int Code, Engine.JSONNode Payload)> SignIn(string code, string verifier, string provider = "google", string nonce = "n") =>
        Post("/user/loginAccount/signIn", ("provider", provider), ("code", code), ("code_verifier", verifier), ("redirect_uri", Game), ("nonce", nonce));

    private async Task<string> Ticket(string account, string provider = "google") =>
        (await SignIn((await Choose(account, "v", provider)).Code, "v", provider)).Payload["signInToken"].Text;

    private Task<(int Code, Engine.JSONNode Payload)> Ask(string what, (string Pid, string Token) player, params (string, string)[] more) =>
        Post("/user/loginAccount/" + what, [("pid", player.Pid), ("access_token", player.Token), .. more]);

    private long Coins(string pid) => Service<PlayerStore>().Find(pid)!.Coins;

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
        Assert.Equal("", (await SignIn(code, "v")).Payload["signInToken"].Text);
    }

    [Fact]
    public async Task A_linked_player_is_found_again_and_the_last_way_in_stays()
    {
        var player = await Guest();
        var before = Coins(player.Pid);
        await Ask("link", player, ("signInToken", await Ticket("Ada")));
        await Ask("link", player, ("signInToken", await Ticket("Ada")));
        Assert.Equal(before + 2500, Coins(player.Pid));

        var again = (await Post("/user/loginAccount/login", ("signInToken", await Ticket("ada")))).Payload;
        var device = (Pid: again["pid"].Text, Token: again["access_token"].Text);
        Assert.Equal((player.Pid, false), (device.Pid, again["isNewUser"].Bool));
        Assert.Equal(0, (await Post($"/user/{device.Pid}/get_v2", ("access_token", device.Token))).Code);

        Assert.NotEqual(0, (await Ask("unlink", player, ("provider", "google"))).Code);
        await Ask("link", player, ("signInToken", await Ticket("Ada", "apple")));
        Assert.Equal("""["apple"]""", (await Ask("unlink", player, ("provider", "google"))).Payload["linkedProviders"].ToString());

        // One device goes, the other stays. What was linked once brings nothing more, whoever links it.
        await Ask("logout", device);
        Assert.NotEqual(0, (await Ask("link", device)).Code);
        var other = await Guest();
        await Ask("link", other, ("signInToken", await Ticket("Ada")));
        Assert.Equal(before, Coins(other.Pid));
        Assert.Equal(0, (await Ask("unlink", player, ("provider", "google"))).Code);
    }

    [Fact]
    public async Task Who_know_each_other_there_see_that_both_play_here()
    {
        var (ada, ben) = (await Guest(), await Guest());
        async Task<string> Known((string Pid, string Token) player) =>
            string.Join(',', (await Post("/user/getFriendList", ("pid", player.Pid), ("access_token", player.Token))).Payload["known"].Select(person => person["pid"].Text));
        await Ask("link", ada, ("signInToken", await Ticket("Ada")));
        Assert.Equal("", await Known(ada));
        await Ask("link", ben, ("signInToken", await Ticket("Ben")));
        Assert.Equal((ben.Pid, ada.Pid), (await Known(ada), await Known(ben)));
        // Somebody who has been asked is no longer proposed.
        await Post("/user/friends/sendRequest", ("pid", ada.Pid), ("access_token", ada.Token), ("toPid", ben.Pid));
        Assert.Equal(("", ""), (await Known(ada), await Known(ben)));
    }

    [Fact]
    public async Task Looking_at_two_accounts_changes_neither_and_the_choice_moves_only_the_link()
    {
        var (first, second) = (await Guest(), await Guest());
        var ticket = await Ticket("Ada");
        await Ask("link", first, ("signInToken", ticket));
        var conflict = (await Ask("link", second, ("signInToken", ticket))).Payload;
        Assert.Equal((second.Pid, first.Pid), (conflict["currentAccount"]["pid"].Text, conflict["existingAccount"]["pid"].Text));
        Assert.Equal(first.Pid, (await Post("/user/loginAccount/login", ("signInToken", ticket))).Payload["pid"].Text);

        var before = Coins(second.Pid);
        await Ask("link", second, ("signInToken", ticket), ("takesOver", "true"));
        Assert.Equal(second.Pid, (await Post("/user/loginAccount/login", ("signInToken", ticket))).Payload["pid"].Text);
        Assert.Equal(before, Coins(second.Pid));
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
        Assert.Equal((int)SnapPortStatus.SUCCESS, await Port(first, " test-1001 "));
        Assert.Equal(0, await Port(first, "test-1001"));
        Assert.Equal(before + 3000, Coins(first.Pid));
        for (var i = 0; i < 5; i++) Assert.Equal((int)SnapPortStatus.ALREADY_CLAIMED, await Port(second, "TEST-1001"));
        Assert.Equal(0, await Port(second, "nobody"));
        Assert.Equal(before, Coins(second.Pid));
    }
}
