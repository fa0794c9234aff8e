using Duzu.Backend.CoOp;

namespace Duzu.Backend.Tests;

public sealed class TeamNewsTests : RunningBackend
{
    public TeamNewsTests()
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        File.WriteAllText(Path.Combine(folder_, "content", "coOp.json"), $$"""
            { "when": {{Calendar.When(hoursAgo: 1, hours: 96, everyDays: 14)}}, "announcedHours": 48, "cooldownHours": 6,
              "games": 0, "seats": 4, "suggestions": 8, "baseBundle": "coop-base", "freeCurrency": 30, "currency": { "win": 12, "finish": 5 },
              "computers": { "count": 0, "everyMinutes": 100000, "names": ["Clover", "Pepper"] }, "order": ["treetop"] }
            """);
    }

    private void Update(string pid, string type, string other) =>
        Service<CoOps>().Hear(pid, GlobalTeamUri.Update, Records.ToNode(new GlobalTeamUpdatePacketParams { UpdateType = type, PlayerIds = [other] }));

    /// <summary>None of them has the game open.</summary>
    [Fact]
    public async Task Teammates_who_are_away_are_reminded_by_one_letter_a_day_and_strangers_by_none()
    {
        var (ada, ben, eva) = (await Guest(), await Guest(), await Guest());
        Change(() => Service<Friendships>().Befriend(ada.Pid, ben.Pid));
        Update(ada.Pid, GlobalTeamUpdateType.SEND_INVITE, ben.Pid);
        Update(ben.Pid, GlobalTeamUpdateType.ACCEPT_INVITE, ada.Pid);
        Task Nudge(string name) => Post(SendClevertapEvent.Path, ("pid", ada.Pid), ("access_token", ada.Token), ("eventName", CoOpNews.Nudge), ("meta", "{}"),
            ("triggerPids", $"{ben.Pid},{eva.Pid},{ada.Pid}"), ("request_id", name));
        Change(() => Service<Friendships>().Block(ben.Pid, ada.Pid));
        await Nudge("while she is blocked");
        Assert.Empty(await Letters(ben));
        Change(() => Service<Friendships>().Unblock(ben.Pid, ada.Pid));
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
        Service<CoOps>().Hear(pid, PacketConstants.ROUTER_URI.URI_FEATURE_GET, JSONNode.None);
        Change(() => host_.Database.Execute("UPDATE coOpTeams SET points = 500"));
        Change(() => host_.Database.Execute("UPDATE coOpMembers SET points = 500"));
        Plan(1);
        for (var i = 0; i < 2; i++)
            await Post(FeatureApiRoutes.CollectReward, ("pid", pid), ("access_token", token), ("fname", "CoOp"), ("fid", "treetop_1"), ("request_id", $"{i}"));
        Assert.Equal(5200, Service<PlayerStore>().Find(pid)!.Coins);
    }
}
