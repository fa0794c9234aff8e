/*
 * Runs the team event with content files written by the tests, and checks its reminder letters,
 * its milestone payments and how long old teams are kept. Publish writes the event's calendar and
 * rules, a test may add the plan treetop.json, and then packets, posts or direct SQL bring players
 * and teams into the state wanted. The clock isn't moved: a test chooses how many hours ago the
 * event began instead.
 */
using Duzu.Backend.CoOp;

namespace Duzu.Backend.Tests;

public sealed class TeamNewsTests : RunningBackend
{
    public TeamNewsTests()
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        Publish(hoursAgo: 1);
    }

    /// <summary>
    /// The event lasts 96 hours and returns every 14 days. By default there are no computer
    /// players, and their interval of 100000 minutes is far longer than a test.
    /// </summary>
    private void Publish(double hoursAgo, int computers = 0, double everyMinutes = 100000) =>
        File.WriteAllText(Path.Combine(folder_, "content", "coOp.json"), $$"""
            { "when": {{Calendar.When(hoursAgo, hours: 96, everyDays: 14)}}, "announcedHours": 48, "cooldownHours": 6,
              "games": 0, "seats": 4, "suggestions": 8, "baseBundle": "coop-base", "freeCurrency": 30, "currency": { "win": 12, "finish": 5 },
              "computers": { "count": {{computers}}, "everyMinutes": {{everyMinutes}}, "names": ["Clover", "Pepper"] }, "order": ["treetop"] }
            """);

    /// <summary>
    /// Hands the packet straight to the event, as if this player's client had sent it.
    /// </summary>
    private void Update(string pid, string type, string other) =>
        Service<CoOps>().Hear(pid, GlobalTeamUri.Update, Records.ToNode(new GlobalTeamUpdatePacketParams { UpdateType = type, PlayerIds = [other] }));

    /// <summary>None of the players has the game open.</summary>
    [Fact]
    public async Task Teammates_who_are_away_are_reminded_by_one_letter_a_day_and_strangers_by_none()
    {
        var (ada, ben, eva) = (await Guest(), await Guest(), await Guest());
        Change(() => Service<Friendships>().Befriend(ada.Pid, ben.Pid));
        Update(ada.Pid, GlobalTeamUpdateType.SEND_INVITE, ben.Pid);
        Update(ben.Pid, GlobalTeamUpdateType.ACCEPT_INVITE, ada.Pid);
        // It's addressed to Ben, who is in the team, to Eva, who isn't, and to Ada herself; Ben
        // alone is to get a letter.
        Task Nudge(string name) => Post(SendClevertapEvent.Path, ("pid", ada.Pid), ("access_token", ada.Token), ("eventName", CoOpNews.Nudge), ("meta", "{}"),
            ("triggerPids", $"{ben.Pid},{eva.Pid},{ada.Pid}"), ("request_id", name));
        Change(() => Service<Friendships>().Block(ben.Pid, ada.Pid));
        await Nudge("while she is blocked");
        Assert.Empty(await Letters(ben));
        Change(() => Service<Friendships>().Unblock(ben.Pid, ada.Pid));
        // The request ids differ, so the second nudge isn't a mere repetition of the first, and
        // it's the daily limit that holds it back.
        for (var i = 0; i < 2; i++) await Nudge($"{i}");
        async Task<string[]> Letters((string Pid, string Token) player) =>
            [.. (await Post("/inbox/list", ("pid", player.Pid), ("access_token", player.Token))).Payload["letters"].Select(letter => letter["text"].Text)
                .Where(text => text.StartsWith("COOP", StringComparison.Ordinal))];
        Assert.Equal(["COOP_NUDGE_LETTER"], await Letters(ben));
        Assert.Empty((await Letters(eva)).Concat(await Letters(ada)));
    }

    [Fact]
    public async Task A_milestone_pays_what_its_player_was_told_once()
    {
        void Plan(int coins) => File.WriteAllText(Path.Combine(folder_, "content", "treetop.json"), $$"""
            { "name": "Treetop home", "bundle": "coop-treetop", "version": 1, "milestones": [{ "target": 500, "reward": { "coins": {{coins}} } }],
              "wheel": { "cost": 10, "multipliers": [1], "fields": [{ "colour": "#D63A63", "points": 100 }] } }
            """);
        Plan(200);
        var (pid, token) = await Guest();
        // Opening the event tells the player the plan with 200 coins; this has to come before the
        // file changes to 1 coin.
        Service<CoOps>().Hear(pid, PacketConstants.ROUTER_URI.URI_FEATURE_GET, JSONNode.None);
        Change(() => host_.Database.Execute("UPDATE coOpTeams SET points = 500"));
        Change(() => host_.Database.Execute("UPDATE coOpMembers SET points = 500"));
        Plan(1);
        // Two request ids make two separate claims. 5000 coins at the start and 200 once give
        // 5200; the changed file would give 5001, a second payment 5400.
        for (var i = 0; i < 2; i++)
            await Post(FeatureApiRoutes.CollectReward, ("pid", pid), ("access_token", token), ("fname", "CoOp"), ("fid", "treetop_1"), ("request_id", $"{i}"));
        Assert.Equal(5200, Service<PlayerStore>().Find(pid)!.Coins);
    }

    /// <summary>The computer player comes to the next milestone every two milliseconds, also between two looks at the clock.</summary>
    [Fact]
    public async Task What_the_team_reaches_while_a_player_collects_is_paid_as_well()
    {
        const int Count = 1000;
        // A thousand milestones of one coin each, at 1001 to 2000 points. The team is set to 1000
        // below, just short of the first.
        File.WriteAllText(Path.Combine(folder_, "content", "treetop.json"), $$"""
            { "name": "Treetop home", "bundle": "coop-treetop", "version": 1,
              "milestones": [{{string.Join(',', Enumerable.Range(Count + 1, Count).Select(target => $$"""{ "target": {{target}}, "reward": { "coins": 1 } }"""))}}],
              "wheel": { "cost": 10, "multipliers": [1], "fields": [{ "colour": "#D63A63", "points": 1 }] } }
            """);
        // The interval is in minutes: .002 / 60 of one is .002 seconds.
        Publish(hoursAgo: 0, computers: 1, everyMinutes: .002 / 60);
        var (pid, token) = await Guest();
        Service<CoOps>().Hear(pid, PacketConstants.ROUTER_URI.URI_FEATURE_GET, JSONNode.None);
        Change(() => host_.Database.Execute($"UPDATE coOpTeams SET points = {Count}"));
        Change(() => host_.Database.Execute($"UPDATE coOpMembers SET points = {Count}"));
        var season = host_.Database.Query("SELECT season FROM coOpMembers", row => row.GetInt32(0))[0];
        // A post may collect several milestones or none, so it goes on until all thousand are
        // claimed; the limit of 10,000 ends the loop if they never are.
        for (var i = 0; i < 10_000 && host_.Database.Query("SELECT claimed FROM coOpMembers", row => row.GetInt32(0))[0] < Count; i++)
            await Post(FeatureApiRoutes.CollectReward, ("pid", pid), ("access_token", token), ("fname", "CoOp"), ("fid", $"treetop_{season}"), ("request_id", $"{i}"));
        Assert.Equal(5000 + Count, Service<PlayerStore>().Find(pid)!.Coins);
    }

    /// <summary>While its clock was ahead, the back end may have ended seasons that aren't over.</summary>
    [Fact]
    public async Task A_team_is_forgotten_only_when_three_seasons_have_come_after_it()
    {
        // Four periods of 14 days are 1344 hours; with one hour more, the fifth season runs.
        Publish(hoursAgo: 1 + 24 * 14 * 4);
        var (pid, _) = await Guest();
        for (var season = 1; season < 5; season++)
        {
            Change(() => host_.Database.Execute("INSERT INTO coOpTeams (id, season) VALUES ($season, $season)", ("$season", season)));
            Change(() => host_.Database.Execute("INSERT INTO coOpMembers (pid, season, team, currency, joined) VALUES ($pid, $season, $season, 0, 0)",
                ("$pid", pid), ("$season", season)));
        }
        // Season 1 has the ended 2, 3 and 4 after it, and goes. Season 2 has two ended ones and
        // the running fifth after it, and stays.
        Service<CoOps>().Tell(pid);
        Assert.Equal([2, 3, 4], host_.Database.Query("SELECT season FROM coOpTeams WHERE season < 5 ORDER BY season", row => row.GetInt32(0)));
    }
}
