/*
 * Plays the referral rules against a live back end: entering a friend's code, collecting what the
 * friend brings, the ladder of milestones, reminders, the limit for newcomers and the invitation
 * page. Guests are made over HTTP, their rows and states are bent directly in the database, and
 * the answers and coins are then compared. Ages are set before a code is entered, because accounts
 * of one test are created moments apart and their order decides who may bring whom.
 */
using Duzu.Backend.Referral;

namespace Duzu.Backend.Tests;

public sealed class ReferralTests : RunningBackend
{
    /// <summary>
    /// True when the answer grants exactly 1000 coins. A refused code lacks that grant and gives
    /// false, whatever the return code was.
    /// </summary>
    private async Task<bool> Enter((string Pid, string Token) who, string host)
    {
        var code = host_.Database.Change(() => Service<PlayerCodes>().Of(host));
        return (await Post("/earn/chips", ("pid", who.Pid), ("access_token", who.Token), ("type", "3"), ("code", code))).Payload["rewardsGrant"]["coins"].Int == 1000;
    }

    private async Task<JSONNode> Collect((string Pid, string Token) who) =>
        (await Post($"/user/{who.Pid}/referrals/unCollectedRewards", ("access_token", who.Token))).Payload;
    private long CoinsOf((string Pid, string Token) who) => Service<PlayerStore>().Find(who.Pid)!.Coins;
    /// <summary>
    /// Moves the creation time back by this many milliseconds, so the larger number makes the older
    /// account.
    /// </summary>
    private void Age((string Pid, string Token) who, long by) =>
        Change(() => host_.Database.Execute("UPDATE players SET created = created - $by WHERE pid = $pid", ("$by", by), ("$pid", who.Pid)));

    /// <summary>
    /// Settles games without prize or experience, so each costs the stake of 100: read the coins to
    /// compare before calling this. A game that isn't played is settled with HasLeft set.
    /// </summary>
    private void Play(string pid, int games, bool isPlayed = true, GameType type = GameType.TYPE_1v1)
    {
        for (var i = 0; i < games; i++)
        {
            var room = $"{Guid.NewGuid()}";
            Service<Bets>().Take(room, [pid], 100);
            Service<Bets>().Settle(room, [new(pid, RuleType.CLASSIC, type, 0, 0, false, 0) { HasLeft = !isPlayed }]);
        }
    }

    /// <summary>The newcomer at once, and the friend when the newcomer has played: accounts that nobody plays with bring nothing.</summary>
    [Fact]
    public async Task A_code_rewards_both_once_whatever_they_are_to_each_other()
    {
        var (host, other, newcomer, second) = (await Guest(), await Guest(), await Guest(), await Guest());
        Age(host, 2000);
        Age(other, 1000);
        Change(() => Service<Friendships>().Befriend(host.Pid, newcomer.Pid));
        var (ofHost, ofNewcomer) = (CoinsOf(host), CoinsOf(newcomer));
        Assert.True(await Enter(newcomer, host.Pid));
        Assert.Equal(ofNewcomer + 1000, CoinsOf(newcomer));
        // Five games that were left bring nothing, while the single played one after them is
        // enough.
        Play(newcomer.Pid, 5, isPlayed: false);
        Assert.False((await Collect(host))["rewardsGrant"].Exists);
        // With whom doesn't matter.
        Play(newcomer.Pid, 1, type: GameType.TYPE_PRIVATE);
        Assert.True((await Post("/user/getUserExtendedInfo", ("pid", host.Pid), ("access_token", host.Token))).Payload["pendingUncollectedRewards"]["referralRewards"].Bool);
        // Once in a lifetime, and nobody is brought by somebody younger.
        Assert.False(await Enter(newcomer, other.Pid));
        // Refused by age: the host was made 2000 ms older, and the newcomer kept its own time.
        Assert.False(await Enter(host, newcomer.Pid));
        Assert.True(await Enter(second, host.Pid));
        // Somebody who has come when it took three games, and has played two of them.
        Change(() =>
        {
            var state = Service<PlayerStates>().Read<ReferralState>(second.Pid);
            state.games = 2;
            Service<PlayerStates>().Save(state);
        });
        // The stored count already stands past the one game that is enough by now. The friend must
        // still pay, and once for all three games.
        Play(second.Pid, 3);

        var gifts = await Collect(host);
        Assert.Equal(("2", Service<PlayerStore>().Find(second.Pid)!.Name, 2000),
            (gifts["rewardFriends"].Text, gifts["rewardsUser"].Text, gifts["rewardsGrant"]["coins"].Int));
        Assert.False((await Collect(host))["rewardsGrant"].Exists);
        Assert.Equal((ofHost + 2000, 0), (CoinsOf(host), (await Collect(other))["rewardsGrant"].Count));
    }

    /// <summary>Each friend brings the next step, until each step of a changed ladder takes one friend more.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public async Task Each_step_of_the_ladder_pays_once_whatever_it_takes_by_now(bool isOld)
    {
        // Lays four steps with rewards 1, 10, 100 and 1000, so the digits of the sum show which
        // were paid, and a step paid twice shows as a 2. The back end is already running and has
        // to pick the file up without a restart.
        void Lay(int first) => File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "referralProgramme.json"), $$"""
            { "begins": "2026-01-01T00:00:00Z", "most": 20, "tasks": {}, "grandma": {}, "store": {}, "milestones": [{ "target": {{first}}, "reward": { "coins": 1 } },
              { "target": {{first + 1}}, "reward": { "coins": 10 } }, { "target": {{first + 2}}, "reward": { "coins": 100 } }, { "target": {{first + 3}}, "reward": { "coins": 1000 } }] }
            """);
        var (pid, token) = await Guest();
        void Keep(Action<ReferralProgrammeState> change) => Change(() =>
        {
            var state = Service<PlayerStates>().Read<ReferralProgrammeState>(pid);
            change(state);
            Service<PlayerStates>().Save(state);
            Service<ReferralProgramme>().PayloadFor(pid, Backend.Vantor.LiveOps.NoVersions);
        });
        async Task<long> Bring(int friends)
        {
            Keep(state => state.friends = [.. Enumerable.Range(0, friends).Select(friend => $"{friend}")]);
            for (var press = 0; press < 2; press++)
                await Post(FeatureApiRoutes.CollectReward, ("pid", pid), ("access_token", token), ("fid", "friends"), ("featureUri", FEATURE_URI.Referral));
            // The sum since the start, not since the last call: a guest begins with 5000 coins,
            // and the second press must add nothing.
            return Service<PlayerStore>().Find(pid)!.Coins - 5000;
        }
        Lay(1);
        Assert.Equal(111, await Bring(3));
        // Once it was kept with how many friends the player had come, and no more.
        if (isOld) Keep(state => state.steps = null);
        // Targets were 1 to 4 and are now 2 to 5. Four friends reach three steps, all paid before,
        // so the sum stays 111; the fifth friend adds the 1000. Old states are made before this,
        // since three friends mean three steps on the first ladder but two on this one.
        Lay(2);
        Assert.Equal((111, 1111), (await Bring(4), await Bring(5)));
    }

    [Fact]
    public async Task Nobody_is_reminded_by_a_friend_whom_they_have_blocked()
    {
        var (host, newcomer, second) = (await Guest(), await Guest(), await Guest());
        Age(host, 1000);
        foreach (var friend in new[] { newcomer, second })
        {
            Assert.True(await Enter(friend, host.Pid));
            Play(friend.Pid, 1);
        }
        // The friend blocks the host here, and the host then asks for both to be reminded.
        Change(() => Service<Friendships>().Block(second.Pid, host.Pid));
        await Post(SendClevertapEvent.Path, ("pid", host.Pid), ("access_token", host.Token), ("eventName", global::Vantor.REFERRAL.Nudge),
            ("triggerPids", $"{newcomer.Pid},{second.Pid}"));
        bool IsReminded(string pid) => Service<Backend.Inbox.Letters>().WasSent(pid, $"nudge of {host.Pid} {ServerTime.Now:yyyy-MM-dd}");
        Assert.Equal((true, false), (IsReminded(newcomer.Pid), IsReminded(second.Pid)));
    }

    [Fact]
    public async Task Who_has_been_here_for_long_is_no_newcomer()
    {
        var (host, old) = (await Guest(), await Guest());
        // The host is a day older than the other account, so the refusal can't come from their
        // order: eight days alone are too many.
        Age(host, 9 * 86_400_000L);
        Age(old, 8 * 86_400_000L);
        Assert.False(await Enter(old, host.Pid));
        Assert.True((await Post($"/user/{old.Pid}/get_v2", ("access_token", old.Token))).Payload["user"]["hideReferralCode"].Bool);
    }

    [Fact]
    public async Task The_page_behind_a_link_hands_on_only_what_links_can_ask_for()
    {
        using var http = new HttpClient();
        var page = await http.GetStringAsync(host_.Address + "/invite.html?r=FOX4827&prc=%22%3E%3Cscript%3E&promo=/store");
        // The escapes are kept, and the closing quote right behind them shows that nothing of
        // promo was added.
        Assert.Contains("tokkara://open?r=FOX4827&amp;prc=%22%3E%3Cscript%3E\"", page);
        Assert.DoesNotContain("store", page);
        Assert.Contains("Open Duzu", page);
        // Weight decides, not order: xx is passed over despite its full weight of 1, and ur-PK at
        // 0.9 goes before de at 0.5.
        http.DefaultRequestHeaders.Add("Accept-Language", "xx, de;q=0.5, ur-PK;q=0.9");
        Assert.Contains("Duzu کھولیں", System.Net.WebUtility.HtmlDecode(await http.GetStringAsync(host_.Address + "/invite.html")));
    }
}
