/*
 * Drives a whole back end over HTTP, raw sockets and its own services, and looks at what is left
 * in its databases. Many tests move stored times instead of waiting, and change the store inside
 * Change. Those about restarts dispose of host_ first, then start another on the same folder and
 * put it into host_, so that later steps talk to the new one. Ends that can't be reached by a
 * running host are read from BackendHost.Run and from backend.log.
 */
using System.Net.Sockets;
using System.Text;
using Duzu.Backend.Statistics;
using Microsoft.Extensions.Logging;

namespace Duzu.Backend.Tests;

public sealed class BackendTests : RunningBackend
{
    /// <summary>
    /// Asked for at each use and not kept, because some tests replace host_ on the way and need the
    /// store of the new one.
    /// </summary>
    private StatisticsStore Statistics => Service<IEnumerable<Feature>>().OfType<StatisticsFeature>().Single().Store;

    [Fact]
    public async Task A_guest_comes_back_as_the_same_player_and_nobody_else_does()
    {
        var (pid, token) = await Guest();
        var (code, payload) = await Post($"/user/{pid}/get_v2", ("access_token", token));
        Assert.Equal((0, pid, 5000L), (code, payload["user"]["pid"].Text, payload["user"]["chips_free"].Long));
        // Code 1 answers a token that doesn't belong to the player: here a changed token, then
        // another pid in the path, then another pid in the form.
        Assert.Equal(1, (await Post($"/user/{pid}/get_v2", ("access_token", token + "0"))).Code);
        Assert.Equal(1, (await Post("/user/1/get_v2", ("access_token", token))).Code);
        Assert.Equal(1, (await Post("/receipt/get", ("pid", (await Guest()).Pid), ("access_token", token))).Code);
    }

    [Fact]
    public async Task Somebody_who_leaves_for_good_has_weeks_to_change_their_mind()
    {
        var (pid, token) = await Guest();
        Task<(int Code, JSONNode Payload)> Ask(string path) => Post(path, ("pid", pid), ("access_token", token));
        // Logs in to read both fields, so each look at the deletion is a login as well.
        async Task<(bool, int)> Deletion() =>
            (await Ask($"/user/{pid}/get_v2")).Payload["user"] is var user ? (user["deleteAccountStarted"].Bool, user["daysToDeleteAccount"].Int) : default;
        Assert.Equal((false, 25), await Deletion());
        // A wrong token must not start the deletion; the next two steps show that the right one
        // does and that it can be taken back.
        Assert.Equal(1, (await Post("/user/deleteAccount", ("pid", pid), ("access_token", "another"))).Code);
        await Ask("/user/deleteAccount");
        Assert.Equal((true, 25), await Deletion());
        await Ask("/user/revokeDeleteAccount");
        Assert.Equal((false, 25), await Deletion());

        await Ask("/user/deleteAccount");
        // Moves the planned time far into the past, so that the next login carries out the
        // deletion and says so.
        Change(() => host_.Players.PlanDeletion(pid, 1));
        var statistics = Statistics;
        // The second sender begins with the same digits. Its row must stay, so rows may not be
        // deleted by a bare beginning of the pid.
        foreach (var sender in new[] { pid, pid + "0" }) statistics.Add("counter", sender + ",gplay", ["visit,1"]);
        Assert.True((await Ask($"/user/{pid}/get_v2")).Payload["isDeleted"].Bool);
        Assert.Null(host_.Players.Find(pid));
        Assert.Equal(pid + "0,gplay", Assert.Single(statistics.All()).Sender);
    }

    [Fact]
    public async Task Who_wanted_to_be_deleted_and_never_comes_again_is_gone_all_the_same()
    {
        var (gone, stays) = ((await Guest()).Pid, (await Guest()).Pid);
        Change(() =>
        {
            host_.Players.PlanDeletion(gone, 1);
            // A time that never comes: this player shows that a plan alone deletes nobody.
            host_.Players.PlanDeletion(stays, long.MaxValue);
        });
        // Neither player logs in again, so it has to be the newly started back end that deletes
        // the first.
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
        // The deletion may come a while after the start, so this looks up to 100 times, 50 ms
        // apart, about five seconds in all.
        for (var i = 0; i < 100 && host_.Players.Find(gone) != null; i++) await Task.Delay(50);
        Assert.Equal((true, false), (host_.Players.Find(gone) == null, host_.Players.Find(stays) == null));
    }

    [Fact]
    public async Task Coins_are_neither_lost_nor_made()
    {
        var (a, token) = await Guest();
        var (b, _) = await Guest();
        var (players, bets) = (host_.Players, Service<Bets>());
        // Leaves b with 50 of 5000 coins, too few for the first bet and just enough for the
        // second.
        Change(() => Service<Purses>().Spend(b, "test", coins: 4950));
        // Take gives back those who can't pay. If there is one, nobody pays: a still has 5000
        // below.
        Assert.Equal([b], bets.Take("r1", [a, b], 100));
        Assert.Equal((5000, 50), (players.Find(a)!.Coins, players.Find(b)!.Coins));

        // Empty means that both have paid: a has 4950 left and b has 0.
        Assert.Empty(bets.Take("r2", [a, b], 50));
        GameResult[] results = [new(a, RuleType.RUSH, GameType.TYPE_1v1, 95, 10, true, 2), new(b, RuleType.RUSH, GameType.TYPE_1v1, 0, 5, false, 0)];
        bets.Settle("r2", results);
        // Settling the same game again must change nothing. The prize of 95 comes once, 4950 + 95
        // = 5045, and one win is counted.
        bets.Settle("r2", results);
        Assert.Equal((5045, 0, 1), (players.Find(a)!.Coins, players.Find(b)!.Coins, players.Find(a)!.GamesWon));
        // As clients read it: a rule that was played loses its red dot.
        var login = Records.Read<UserGetResponseData>((await Post($"/user/{a}/get_v2", ("access_token", token))).Payload["user"]);
        Assert.Equal((1, 1), (login.games_played_per_mode[RuleType.RUSH][GameType.TYPE_1v1], login.gameWinsPerMode[GameType.TYPE_1v1]));

        // A second back end leaves the games of the first alone.
        Assert.Empty(bets.Take("r3", [a], 1000));
        // The folder is in use, so this one ends with Taken. It must not pay back the open bet of
        // r3: a stays at 5045 - 1000 = 4045.
        Assert.Equal(BackendEnd.Taken, await BackendHost.Run(folder_, Ports.Take()));
        Assert.Equal(4045, players.Find(a)!.Coins);

        // The process dies in the middle of a game.
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
        // After the restart the stake of 1000 is back, 4045 + 1000 = 5045. Results that come late
        // for that game must pay nothing on top.
        Service<Bets>().Settle("r3", results);
        Assert.Equal(5045, host_.Players.Find(a)!.Coins);
    }

    /// <summary>The database has the key that signs receipts. An older version has left its folder open to everybody.</summary>
    [Fact]
    public async Task Nobody_else_on_this_machine_reads_the_database()
    {
        // Windows has no such file modes, and the calls below would throw there.
        if (OperatingSystem.IsWindows()) return;
        await host_.DisposeAsync();
        var database = Path.Combine(folder_, "backend.db");
        // Readable by everybody, which the next start has to take back.
        File.SetUnixFileMode(database, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.GroupRead | UnixFileMode.OtherRead);
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
        await Guest();
        // The pattern also takes in files that SQLite puts beside the database, which hold
        // players' data as well.
        foreach (var file in Directory.GetFiles(folder_, "backend.db*"))
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
    }

    /// <summary>
    /// A bare connection without HttpClient, for sending half a request, router messages or
    /// nothing.
    /// </summary>
    private TcpClient Connect() => new("127.0.0.1", new Uri(host_.Address).Port);

    [Fact]
    public async Task A_connection_that_says_nothing_is_closed()
    {
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take(), FirstWord: 1));
        using var silent = Connect();
        // Reading 0 bytes means that the other end has closed. If it never does, WaitAsync throws
        // after 20 seconds.
        Assert.Equal(0, await silent.GetStream().ReadAsync(new byte[1]).AsTask().WaitAsync(TimeSpan.FromSeconds(20)));
    }

    [Fact]
    public async Task When_all_windows_come_back_at_once_who_only_reads_waits_for_none_of_them()
    {
        var user = (await Post("/user/new_v2")).Payload["user"];
        // The join must come before the request for a service, as both go out in one write and
        // name the player only here.
        var join = RouterText.Of(new WsRouterMessage<JoinRouterPacketParams>(PacketConstants.ROUTER_SERVICE.ROUTER, PacketConstants.ROUTER_URI.JOIN, 0,
            user["pid"].Text, new()) { AT = user["rcpt"].Text });
        var ask = RouterText.Of(new VantorWsRouterMessage<DummyPayload>(FEATURE_URI.Vantor, PacketConstants.ROUTER_URI.SERVICE_CONNECT, new()));
        var windows = Enumerable.Range(0, 200).Select(_ => Connect()).ToArray();
        using var end = new ManualResetEventSlim();
        // Holds a change open until end is set, so whatever wants to write has to wait. It needs a
        // thread of its own, as Wait blocks it.
        var change = new Thread(() => Change(end.Wait));
        change.Start();
        try
        {
            foreach (var window in windows)
                await window.GetStream().WriteAsync(Encoding.ASCII.GetBytes(join + RouterText.EndMessageCode + ask + RouterText.EndMessageCode));
            // Gives the back end time to take up the 200 joins, so that they are already waiting
            // when the question comes.
            await Task.Delay(500);
            // This question only reads. If the waiting windows used up what answers requests, it
            // would run into the ten seconds.
            await Post("/voice/rooms", ("pid", user["pid"].Text), ("access_token", user["access_token"].Text)).WaitAsync(TimeSpan.FromSeconds(10));
        }
        finally
        {
            // Has to happen even when the test fails, or the thread would hold the change for
            // ever. Join then waits until the change is over, before the windows close.
            end.Set();
            change.Join();
            foreach (var window in windows) window.Dispose();
        }
    }

    [Fact]
    public async Task Nobody_who_never_finishes_a_question_holds_up_the_end()
    {
        using var client = Connect();
        // Promises nine bytes and sends one, so the server is left waiting for the other eight.
        await client.GetStream().WriteAsync(Encoding.ASCII.GetBytes(
            "POST /user/new_v2 HTTP/1.1\r\nHost: 127.0.0.1\r\nContent-Type: application/x-www-form-urlencoded\r\nContent-Length: 9\r\n\r\na"));
        // Lets the server begin with the request; otherwise the end might come before there is
        // anything to hold it up.
        await Task.Delay(500);
        await host_.DisposeAsync().AsTask().WaitAsync(TimeSpan.FromSeconds(15));
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
    }

    [Fact]
    public async Task Answers_are_kept_for_a_day()
    {
        var player = await Guest();
        async Task<long> Collect(string request) =>
            (await Post("/user/boosters/purchase", ("pid", player.Pid), ("access_token", player.Token), ("btype", "1"), ("id", "booster_1_10"),
                ("request_id", request))).Code;
        // The same request number twice: both are answered with 0, and one row is kept for it.
        Assert.Equal((0, 0), (await Collect("1"), await Collect("1")));
        // 90,000,000 ms are 25 hours, just over a day. The next purchase then clears the old
        // answer away, so only "2" is left.
        Change(() => host_.Database.Execute("UPDATE answers SET at = at - 90000000"));
        await Collect("2");
        Assert.Equal(["2"], host_.Database.Query("SELECT request FROM answers", row => row.GetString(0)));
    }

    [Fact]
    public async Task A_day_has_one_bonus_and_the_first_day_none()
    {
        var (pid, token) = await Guest();
        async Task<JSONNode> Ask(string path) => (await Post("/user/" + path, ("pid", pid), ("access_token", token))).Payload;
        // On the day of creation the player isn't eligible, and asking for the bonus all the same
        // grants nothing.
        Assert.False((await Ask("getUserExtendedInfo"))["pdbGrantEligible"].Bool || (await Ask("grantDailyBonus"))["pdbMeta"]["daily_bonus_granted"].Bool);

        // Makes the account one day (86,400,000 ms) older.
        Change(() => host_.Database.Execute("UPDATE players SET created = created - 86400000"));
        Assert.True((await Ask("getUserExtendedInfo"))["pdbGrantEligible"].Bool);
        // Two ways to the same bonus, asked at the same time. Just one may grant it, so the coins
        // grow by 300 once.
        var answers = await Task.WhenAll(Ask("grantDailyBonus"), Ask("claimbonus"));
        Assert.Single(answers, answer => answer["pdbMeta"]["daily_bonus_granted"].Bool || answer["daily_bonus_value"].Bool);
        Assert.Equal(5300, host_.Players.Find(pid)!.Coins);
        Assert.False((await Ask("getUserExtendedInfo"))["pdbGrantEligible"].Bool);
    }

    [Fact]
    public async Task A_clock_that_was_ahead_for_a_while_costs_nobody_what_comes_with_time()
    {
        var (pid, token) = await Guest();
        async Task<JSONNode> Ask(string path) => (await Post(path, ("pid", pid), ("access_token", token))).Payload;
        var (states, ahead) = (Service<PlayerStates>(), Calendar.Now.AddYears(1).ToUnixTimeMilliseconds());
        const long day = 86_400_000;
        // Reads a state, lets set change it and saves it. Call it within Change, as it writes to
        // the store.
        void Keep<T>(Action<T> set) where T : PlayerState, new()
        {
            var state = states.Read<T>(pid);
            set(state);
            states.Save(state);
        }
        Change(() => host_.Database.Execute("UPDATE players SET played = 50"));
        await Ask($"/user/{pid}/get_v2");
        Change(() =>
        {
            host_.Database.Execute("UPDATE players SET created = $ahead", ("$ahead", ahead));
            // The states count time in different units: ahead / day is a number of days, ahead /
            // 1000 is seconds, and ahead alone is milliseconds.
            Keep<DailyBonus.BonusState>(bonus => bonus.lastDay = ahead / day);
            Keep<Shop.GiftState>(gift => gift.taken["coins"] = ahead / day);
            Keep<Inventory.FragmentOffersState>(offers => offers.until = ahead);
            Keep<Backend.LuckySpinner.LuckySpinnerState>(wheel => wheel.freeFrom = ahead);
            Keep<Backend.Events.HubChestState>(chest => chest.nextClaimAt = ahead / 1000);
            Keep<Backend.PowerPlay.PowerPlayState>(power => (power.day, power.until) = (ahead / day, ahead / 1000));
            Keep<Backend.Quests.QuestState>(quest => quest.clipAt = quest.paidAt = ahead);
            Keep<Backend.Ads.AdsState>(clips => (clips.shown["lobby_free_1000_coins"], clips.full["lobby_free_1000_coins"]) = (99, ahead / 1000));
            // Starts in a year and opens a day after that, as a chest would that was begun while
            // the clock was ahead.
            Keep<Chests.ChestsState>(chests => chests.slots = [new() { type = "GOLD", number = 1, startsAt = ahead, opensAt = ahead + day }]);
        });
        // From here on each feature is asked once and must behave as if the times from the future
        // weren't there.
        Assert.True((await Ask("/user/grantDailyBonus"))["pdbMeta"]["daily_bonus_granted"].Bool);
        Assert.Equal(0, (await Post("/user/claimDailyStoreRewards", ("pid", pid), ("access_token", token), ("assetType", "coins"))).Code);
        Assert.True((await Ask($"/user/{pid}/get_v2"))["user"]["chestSlots"]["1"].Has("opensAfterMilliseconds"));
        // An offer may last up to seven days. The stored end was a year away, so it must have been
        // replaced.
        Change(() => Assert.InRange(Service<Inventory.FragmentOffers>().Of(pid).expiry, 1, 7 * day));
        Change(() =>
        {
            Assert.Equal(0, Service<Backend.LuckySpinner.LuckySpinners>().TurnsOf(pid).spinnerTimer);
            // The later of the two times must not lie after now, so both were brought back. It
            // must not be 0 either: the times are corrected, not forgotten.
            Assert.InRange(Service<Backend.Quests.WeeklyQuests>().Enter(pid) is var quest ? Math.Max(quest.clipAt, quest.paidAt) : 0, 1, ServerTime.Now.ToUnixTimeMilliseconds());
        });
        foreach (var path in new[] { "/user/eventHubChest", "/user/powerPlay/activate" })
            Assert.Equal(0, (await Post(path, ("pid", pid), ("access_token", token))).Code);
        // The placement was marked full until next year with 99 clips shown, and still has to pay.
        Assert.Equal(0, (await Watch(pid, token, "lobby_free_1000_coins", "1")).Code);
    }

    [Fact]
    public async Task A_published_configuration_is_named_at_login()
    {
        Assert.False((await Post("/user/new_v2")).Payload["user"]["tolvi_config_versions"].Has("emojiConfigurationVersion"));
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        // Written while the back end runs: the next login must name it without a restart.
        File.WriteAllText(Path.Combine(folder_, "content/versions.json"), """{"emojiConfigurationVersion":"6"}""");
        Assert.Equal("6", (await Post("/user/new_v2")).Payload["user"]["tolvi_config_versions"]["emojiConfigurationVersion"].Text);
    }

    [Fact]
    public async Task An_event_that_came_later_has_its_pictures_beside_its_content()
    {
        Task<string> Fetch(string bundle) => http_.GetStringAsync($"{host_.Address}/content/assets/bundles/Android/events/2/{bundle}");
        var folder = Directory.CreateDirectory(Path.Combine(folder_, "content/assets/bundles/Android/events/2"));
        File.WriteAllText(Path.Combine(folder.FullName, "quest-hunt"), "new");
        // The folder holds quest-hunt alone, yet quest-home is still answered, with the "PK" that
        // zip files begin with. A file added there must not hide the others.
        Assert.Equal(("new", "PK"), (await Fetch("quest-hunt"), (await Fetch("quest-home"))[..2]));
    }

    [Fact]
    public async Task Files_outside_the_content_folder_stay_hidden()
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content/a"));
        File.WriteAllText(Path.Combine(folder_, "content/a/b"), "here");
        Assert.Equal("here", await http_.GetStringAsync(host_.Address + "/content/a/b"));
        // The slash is written as %2F because HttpClient would resolve a plain "../" before
        // sending. The database does lie there, so NotFound isn't due to a missing file.
        Assert.Equal(System.Net.HttpStatusCode.NotFound, (await http_.GetAsync(host_.Address + "/content/..%2Fbackend.db")).StatusCode);
    }

    [Theory]
    [InlineData("Origin", "https://elsewhere.example", false)]
    [InlineData("Origin", "null", false)]
    [InlineData("Host", "elsewhere.example", false)]
    [InlineData("Host", "localhost", true)]
    public async Task Pages_from_elsewhere_make_no_accounts_and_open_no_games(string header, string value, bool isAnswered)
    {
        // Tries a request that makes an account and one that opens the game, with the same header.
        foreach (var (method, path) in new[] { (HttpMethod.Post, "/user/new_v2"), (HttpMethod.Get, "/game") })
        {
            var request = new HttpRequestMessage(method, host_.Address + path) { Headers = { { header, value } } };
            Assert.Equal(isAnswered, (await http_.SendAsync(request)).StatusCode != System.Net.HttpStatusCode.Forbidden);
        }
        // A refused request must not have made its player first. When answered, /user/new_v2 makes
        // one and /game none.
        Assert.Equal(isAnswered ? 1 : 0, host_.Database.Query("SELECT 1 FROM players", _ => true).Count);
    }

    [Fact]
    public async Task A_body_that_trickles_in_is_answered_and_counts_once_when_it_comes_again()
    {
        const string body = "p=12,gplay|button,1";
        var address = new Uri(host_.Address);
        using var slow = new System.Net.Sockets.TcpClient(address.Host, address.Port);
        var stream = slow.GetStream();
        await stream.WriteAsync(System.Text.Encoding.ASCII.GetBytes(
            $"POST /stats/s HTTP/1.1\r\nHost: {address.Authority}\r\nContent-Type: application/x-www-form-urlencoded\r\nContent-Length: {body.Length}\r\n\r\n{body[..^1]}"));
        Assert.StartsWith("HTTP/1.1 408", await new StreamReader(stream).ReadLineAsync());
        // Leaves off "p=", as the form content adds the name itself. Had the cut body been
        // counted, there would be two rows below.
        await http_.PostAsync(host_.Address + "/stats/s", new FormUrlEncodedContent([new("p", body[2..])]));
        Assert.Single(Statistics.All());
        // A slow client is no failure of the server, so nothing may be logged.
        Assert.False(File.Exists(Path.Combine(folder_, "backend.log")));
    }

    [Fact]
    public async Task Statistics_become_rows()
    {
        // In p the sender comes first and each part after a bar becomes a row:
        // "12,gplay|button,1|visit,2" makes two rows for "12,gplay".
        await http_.PostAsync(host_.Address + "/stats/s",
            new FormUrlEncodedContent([new("p", "12,gplay|button,1|visit,2"), new("o", "id,gplay|X64,open,1id,gplay|X64,lobby,1")]));
        // Separate fields are put into a row with fixed places, and those not sent stay empty:
        // "visit,3,,,,app_init,,".
        await http_.PostAsync(host_.Address + "/user/DZeroStats/LogStats",
            new FormUrlEncodedContent([new("counter", "visit"), new("count", "3"), new("family", "app_init"), new("duid", "id")]));
        var rows = Statistics.All();
        Assert.Equal(
        [
            ("counter", "12,gplay", "button,1"), ("counter", "12,gplay", "visit,2"), ("open", "id,gplay", "X64,open,1"),
            ("open", "id,gplay", "X64,lobby,1"), ("firstDay", ",id", "visit,3,,,,app_init,,"),
        ], rows);
    }

    [Fact]
    public async Task Statistics_have_an_end()
    {
        // Refused, a client would send it again for ever.
        var answer = await http_.PostAsync(host_.Address + "/stats/s",
            new FormUrlEncodedContent([new("p", "12,gplay" + string.Concat(Enumerable.Repeat("|a", 100_000)))]));
        Assert.Contains("true", await answer.Content.ReadAsStringAsync());
        // Of the 100,000 rows sent, 5000 are kept; the rest is dropped though the answer says
        // true.
        Assert.Equal(5000, Statistics.All().Count);

        // Opens the file a second time to make its rows 91 days older. This table counts in
        // seconds, while that of the answers counts in milliseconds.
        using (var file = new Database(Path.Combine(folder_, "statistics.db"))) file.Change(() => file.Execute("UPDATE statistics SET at = at - 91 * 86400"));
        Statistics.Add("counter", "12,gplay", ["new", new string('x', 10_000)]);
        // Adding has removed the old rows. "new" keeps its 3 characters, and the row of 10,000 is
        // cut to 4000.
        Assert.Equal([3, 4000], Statistics.All().Select(row => row.Row.Length));
    }

    [Fact]
    public async Task What_is_no_form_is_refused_and_no_failure_of_the_server()
    {
        // Text that is no form is refused by HTTP status, a form with 2000 fields by code 2 in a
        // normal answer.
        Assert.Equal(System.Net.HttpStatusCode.BadRequest, (await http_.PostAsync(host_.Address + "/stats/s", new StringContent("{}"))).StatusCode);
        foreach (var path in new[] { "/receipt/get", "/stats/s" })
            Assert.Equal(2, (await Post(path, [.. Enumerable.Range(0, 2000).Select(field => ($"{field}", ""))])).Code);
        Assert.False(File.Exists(Path.Combine(folder_, "backend.log")));
    }

    /// <summary>What the client asks beside login and games: path, a field of the form, what the answer must hold.</summary>
    [Theory]
    [InlineData("/user/getUserExtendedInfo", "", "", """{"pdbGrantEligible":false}""")]
    [InlineData("/user/getOldRoomInfo", "", "", "{}")]
    [InlineData("/user/getPrivateTableInfo", "code", "no code", """{"roomId":""}""")]
    [InlineData("/user/DZeroStats/LogStats", "count", "1", "{}")]
    [InlineData("/user/unity_logmismatch", "mismatchType", "1", "{}")]
    [InlineData("/user/changePlayerProfile", "snAvatarName", "  Ada\n ", """{"name":"Ada"}""")]
    [InlineData("/user/changePlayerProfile", "snAvatarName", " ", null)]
    [InlineData("/user/changePlayerProfile", "snAvatarName", "\u202eA\u200bda\u3164\u00a0L\ufeff", """{"name":"Ada L"}""")]
    [InlineData("/user/changePlayerProfile", "snAvatarName", "\u3164\u2800", null)]
    [InlineData("/user/changePlayerProfile", "snAvatarName", "B\u200dot Mia", null)]
    [InlineData("/user/changePlayerProfile", "snAvatarName", "guest123", null)]
    [InlineData("/user/changePlayerProfile", "snAvatarName", "Botond 🎲", """{"name":"Botond 🎲"}""")]
    [InlineData("/user/changePlayerProfile", "snAvatarName", "a name that is much too long", null)]
    public async Task Every_request_has_its_answer(string path, string field, string value, string? expected)
    {
        var (pid, token) = await Guest();
        var (code, payload) = await Post(path, ("pid", pid), ("access_token", token), (field, value));
        // No expected answer means that the request is refused with code 2.
        Assert.Equal(expected == null ? 2 : 0, code);
        // Compares just the expected keys, so an answer may hold more. For "{}" that would check
        // nothing, hence the whole is compared below.
        foreach (var (key, node) in JSONNode.ParseOrNone(expected).Entries) Assert.Equal(node.ToString(), payload[key].ToString());
        if (expected == "{}") Assert.Equal(expected, payload.ToString());
    }

    [Fact]
    public async Task A_login_brings_what_the_client_decides_by()
    {
        var user = (await Post("/user/new_v2")).Payload["user"];
        Assert.StartsWith("ws://127.0.0.1:", user["liveServerAddress"].Text);
        Assert.Equal(2, user["experiments"]["duzu_retryjoin_limit"].Int);
        // Every variant that clients can show has bets for two, for four and for friends.
        foreach (var rule in GameRulesConfiguration.Packed.Rules.Keys.Where(rule => rule != RuleType.PARCHEESI))
            foreach (var type in new[] { GameType.TYPE_1v1, GameType.TYPE_4p, GameType.TYPE_PRIVATE })
                Assert.True(user["duzuBets"]["newBets"][((int)rule).ToString()][((int)type).ToString()].Count > 0, $"{rule} {type}");
    }

    [Fact]
    public async Task Two_windows_of_one_player_never_hold_two_seats()
    {
        for (var players = 1; players <= 200; players++)
        {
            var user = (await Post("/user/new_v2")).Payload["user"];
            var join = new RoomJoinPacket(user["pid"].Text, "", user["rcpt"].Text, (int)RuleType.CLASSIC, (int)GameType.TYPE_PRIVATE, betAmount: 100);
            join.InitPrivateOptions(100, (int)RuleType.CLASSIC, (int)GameType.TYPE_PRIVATE);
            // Eight lines send the same join at once. Repeating this for 200 players gives a race
            // between them many chances to show.
            await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => Task.Run(() => new GameLine(host_.Games, _ => { }).Receive(join.ToText()))));
            // One table for each player so far. A second seat for somebody would make the count
            // too high, and it would never fit.
            Waiting.Until(() => host_.Games.TableCount == players);
        }
    }

    [Fact]
    public async Task A_back_end_that_cannot_run_writes_down_why()
    {
        var folder = Directory.CreateDirectory(Path.Combine(folder_, "damaged")).FullName;
        // The running host_ has this port, so the second back end can't open it.
        Assert.Equal(BackendEnd.NoPort, await BackendHost.Run(folder, new Uri(host_.Address).Port));
        Assert.Contains("in use", await File.ReadAllTextAsync(Path.Combine(folder, "backend.log")));
        // Long enough to be read as a database, but without the beginning of one.
        await File.WriteAllTextAsync(Path.Combine(folder, "backend.db"), new string('x', 5000));
        Assert.Equal(BackendEnd.Damaged, await BackendHost.Run(folder, Ports.Take()));
        Assert.Contains("not a database", await File.ReadAllTextAsync(Path.Combine(folder, "backend.log")));
        // No folder can be made there.
        Assert.Equal(BackendEnd.NoFolder, await BackendHost.Run(Path.Combine(folder, "backend.log"), Ports.Take()));
    }

    [Fact]
    public async Task A_file_that_a_newer_version_has_changed_stays_as_it_is_and_that_is_said()
    {
        // A feature that has been taken away doesn't matter.
        Change(() => host_.Database.Execute("INSERT INTO migrations (name) VALUES ('Gone/1-rows')"));
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
        // Store is a feature that this version has, but it doesn't know this step, so the file
        // must come from a newer one. The unknown feature Gone above did not stop the start.
        Change(() => host_.Database.Execute("INSERT INTO migrations (name) VALUES ('Store/99-later')"));
        await host_.DisposeAsync();
        var file = Path.Combine(folder_, "backend.db");
        // Read after the back end has ended, so that a difference can only come from the refused
        // start.
        var before = await File.ReadAllBytesAsync(file);
        Assert.Equal(BackendEnd.Newer, await BackendHost.Run(folder_, Ports.Take()));
        Assert.Equal(before, await File.ReadAllBytesAsync(file));
        Assert.Contains("by a newer version of Duzu", await File.ReadAllTextAsync(Path.Combine(folder_, "backend.log")));
    }

    [Fact]
    public async Task A_damaged_file_of_players_stays_as_it_is_and_one_of_counts_begins_anew()
    {
        // Enough rows to make both files many pages long, so that the damage below leaves their
        // first pages whole.
        Change(() => { for (var i = 0; i < 2000; i++) host_.Database.Execute("INSERT INTO migrations (name) VALUES ($name)", ("$name", $"{i}")); });
        Statistics.Add("counter", "12,gplay", Enumerable.Range(0, 2000).Select(row => $"visit,{row}"));
        await host_.DisposeAsync();
        string[] files = [Path.Combine(folder_, "backend.db"), Path.Combine(folder_, "statistics.db")];
        var whole = await File.ReadAllBytesAsync(files[0]);
        foreach (var file in files)
        {
            // As in a copy that was made while somebody played, the beginning is sound.
            var bytes = await File.ReadAllBytesAsync(file);
            // Overwrites the second half. Opening the file and reading its start still works, so
            // the damage has to be looked for.
            bytes.AsSpan(bytes.Length / 2).Fill(7);
            await File.WriteAllBytesAsync(file, bytes);
        }
        var damaged = await File.ReadAllBytesAsync(files[0]);
        Assert.Equal(BackendEnd.Damaged, await BackendHost.Run(folder_, Ports.Take()));
        // The players' file can't be replaced, so the refused start must leave each byte for a
        // rescue.
        Assert.Equal(damaged, await File.ReadAllBytesAsync(files[0]));

        // Puts the sound players' file back, so that the statistics are the only damaged ones at
        // this start.
        await File.WriteAllBytesAsync(files[0], whole);
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
        Assert.Empty(Statistics.All());
        // The counts begin anew, but the damaged file is kept beside them under another name.
        Assert.True(File.Exists(files[1] + ".damaged"));
    }

    [Fact]
    public void What_needs_no_writing_goes_on_when_the_disk_is_full()
    {
        var database = host_.Database;
        // SQLite doesn't go below the present size, so this stops the file from growing, as a full
        // disk would.
        Change(() => database.Execute("PRAGMA max_page_count = 1"));
        // The first run tries to write and fails for want of room. The function then runs again
        // with CanWrite false, so whatever is passed here must bear being run twice.
        Assert.Equal("read", database.ChangeOrRead(() =>
        {
            if (!database.CanWrite) return "read";
            database.Execute("CREATE TABLE big AS SELECT zeroblob(100000)");
            return "written";
        }));
        Change(() => database.Execute("PRAGMA max_page_count = 100000"));
        // With room again it writes. That the table can be made also shows that the failed attempt
        // left none behind.
        Assert.Equal("written", database.ChangeOrRead(() => { database.Execute("CREATE TABLE big AS SELECT zeroblob(100000)"); return "written"; }));
    }

    /// <summary>
    /// The log is given the path of a folder, which can't be written as a file. The test passes if
    /// LogError doesn't throw.
    /// </summary>
    [Fact]
    public void A_log_that_cannot_be_written_stops_nobody() => new FileLog(folder_).CreateLogger("test").LogError("The disk is full");
}
