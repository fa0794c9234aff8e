/*
 * Rewrites the reward steps of four live events, a puzzle and an album while players are on them,
 * and checks by coin balances or saved state that nothing reached is lost or paid twice. Write and
 * Lay put the lists into the content folder, Come lets the players hear of them, Go gives points
 * and Collect claims the rewards over the routes a client uses. Had turns the balances back into
 * letters, which works because CoinsOf gives each letter its own power of four. Come, Go and
 * Collect look players up in players_, so the kinds they name must be there first.
 */
using Duzu.Backend.CollectionEvent;
using Duzu.Backend.CoOp;
using Duzu.Backend.MiniEvent;
using Duzu.Backend.Vantor;
using Duzu.Backend.WinStreak;

namespace Duzu.Backend.Tests.Events;

/// <summary>The rewards on the way of an event change while players are on it: of all events at once.</summary>
public sealed class ChangedWaysTests : RunningBackend
{
    /// <summary>
    /// Each step is a total of points and the letter of a reward. The big test goes to 10 and then
    /// to 22 points, so A is collected, B is ready and C is out of reach; other numbers here would
    /// change what each case expects.
    /// </summary>
    private const string First = "10A 20B 30C";

    /// <summary>
    /// xUnit makes a new instance for each case, so each starts from these settings. Had goes by
    /// the coin balance alone: a setting here that paid coins beside the rewards of the steps would
    /// spoil its letters.
    /// </summary>
    public ChangedWaysTests()
    {
        // Begun an hour ago and open for 60 hours, so the events run throughout a test. The result
        // is put into the JSON without quotes.
        var when = Calendar.When(hoursAgo: 1, hours: 60, everyDays: 14);
        Write("winStreak", $$"""{ "when": {{when}}, "games": 0, "shields": 1, "gameConfigs": { "streakPointsConfig": {} }, "order": ["torchValley"] }""");
        Write("miniEvents", $$"""
            { "begins": "{{Calendar.Now.AddHours(-1):O}}", "hours": 60, "everyDays": 14, "announcedHours": 2, "unlockLevel": 1,
              "boost": { "factor": 2, "minutes": 30, "clips": 1, "cash": [4] }, "bonus": { "clips": 1, "keys": 5 }, "order": ["miniKites"] }
            """);
        Write("collectionEvent", $$"""
            { "when": {{when}}, "announcedHours": 20, "lastGamesHours": 1, "unlockLevel": 1, "freeReward": 3, "clip": 4, "waves": 8, "mostCollected": 2,
              "places": { "fromTier": 99, "players": 1, "joinHours": 30, "keenest": 2, "computerNames": ["A"], "prizes": [] }, "order": ["moonflowers"] }
            """);
        Write("coOp", $$"""
            { "when": {{when}}, "announcedHours": 48, "cooldownHours": 6, "games": 0, "seats": 4, "suggestions": 8, "baseBundle": "coop-base", "freeCurrency": 30,
              "currency": { "win": 12, "finish": 5 }, "computers": { "count": 0, "everyMinutes": 100000, "names": [] }, "order": ["treetop"] }
            """);
        Lay(First);
    }

    /// <summary>
    /// An earlier file of the same name is replaced, which is how Lay changes a list under a
    /// running host.
    /// </summary>
    private void Write(string name, string json) =>
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, name + ".json"), json);

    /// <summary>Four times as many for each letter: a sum says how often which were paid.</summary>
    private static int CoinsOf(char reward) => 10 << 2 * (reward - 'A');

    /// <param name="way">"10A 20B": what is where, for all four events.</param>
    private void Lay(string way)
    {
        // The last character of a step is its letter, the rest its number: "15D" gives 15 and 640
        // coins. A letter is worth the same wherever it stands, so a reward that has moved can be
        // told from a new one.
        var steps = way.Split(' ').Select(step => (At: int.Parse(step[..^1]), Reward: $$"""{ "coins": {{CoinsOf(step[^1])}} }""")).ToArray();
        // List reads the variable steps when it is called, so after the reassignment below it
        // writes differences instead of totals. The text in more follows the reward directly and
        // has to bring its own comma.
        string List(string key, string more = "") => string.Join(", ", steps.Select(step => $$"""{ "{{key}}": {{step.At}}, "reward": {{step.Reward}}{{more}} }"""));
        Write("torchValley", $$"""{ "milestones": [{{List("target", """, "recovery": { "purchaseWith": "cash", "amount": 1 }""")}}] }""");
        Write("miniKites", $$"""{ "theme": "mini-kites", "version": 1, "tasks": [{ "deed": "Play", "count": 1, "keys": 3 }], "rewards": [{{List("keys")}}] }""");
        Write("treetop", $$"""
            { "name": "Treetop home", "bundle": "coop-treetop", "version": 1, "milestones": [{{List("target")}}],
              "wheel": { "cost": 10, "multipliers": [1], "fields": [{ "colour": "#D63A63", "points": 100 }] } }
            """);
        // Tokens are counted from one step to the next.
        steps = [.. steps.Select((step, i) => (step.At - (i == 0 ? 0 : steps[i - 1].At), step.Reward))];
        // "10A 15D 20B 30C" is written as needs of 10, 5, 5 and 10. The new array is complete
        // before it is assigned, so steps[i - 1] was still a total while the differences were
        // taken.
        Write("moonflowers", $$"""{ "theme": "moonflower", "tiers": [{{List("needs")}}] }""");
    }

    /// <summary>
    /// Keys of players_, and the order in which Had and All list the players. The last two are put
    /// on one team by the big test.
    /// </summary>
    private static readonly string[] kinds_ = ["torch run", "mini event", "token event", "team event", "teammate"];
    private readonly Dictionary<string, (string Pid, string Token)> players_ = [];

    /// <summary>All of them are told, as after a login.</summary>
    private void Come() => Change(() =>
    {
        Service<WinStreaks>().PayloadFor(players_["torch run"].Pid, LiveOps.NoVersions);
        Service<MiniEvents>().EventOf(players_["mini event"].Pid);
        Service<CollectionEvents>().EventFor(players_["token event"].Pid);
        foreach (var kind in new[] { "team event", "teammate" })
            Service<CoOps>().Hear(players_[kind].Pid, PacketConstants.ROUTER_URI.URI_FEATURE_GET, JSONNode.None);
    });

    /// <summary>
    /// Points are added to what is there: 10 and then 12 make 22. The team event gets them straight
    /// in its tables, for teams and members alike; without a WHERE, every team there gets them.
    /// </summary>
    private void Go(int points) => Change(() =>
    {
        var torch = players_["torch run"].Pid;
        Service<WinStreaks>().Win(new(torch, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, true, 0), points);
        Service<MiniEvents>().Unlock(players_["mini event"].Pid);
        Service<MiniEvents>().GiveKeys(players_["mini event"].Pid, points);
        Service<CollectionEvents>().Add(players_["token event"].Pid, points);
        host_.Database.Execute("UPDATE coOpTeams SET points = points + $points", ("$points", points));
        host_.Database.Execute("UPDATE coOpMembers SET points = points + $points", ("$points", points));
    });

    /// <summary>Presses whatever there is, and more often than it pays.</summary>
    private async Task Collect()
    {
        // A fresh request_id makes each press a request of its own and not a repeat of the last.
        // Eight are more than the four steps of the longest list, so the surplus ones must bring
        // nothing.
        async Task Press(string kind, string path, params (string, string)[] form)
        {
            for (var i = 0; i < 8; i++)
                await Post(path, [("pid", players_[kind].Pid), ("access_token", players_[kind].Token), ("request_id", $"{Guid.NewGuid()}"), .. form]);
        }
        foreach (var season in new[] { "torchValley_1", "torchValley_0" })
            await Press("torch run", FeatureApiRoutes.CollectReward, ("fname", FEATURE_NAME.Streak), ("featureUri", FEATURE_URI.Streak), ("fid", season));
        // Both routes are pressed for the mini event, and for the token event below, so the
        // expected letters don't depend on which of them pays a reward.
        await Press("mini event", "/user/collectMiniEventsMilestoneReward");
        await Press("mini event", "/user/collectMiniEventsUncollectedReward");
        await Press("token event", "/user/collectible/claim");
        await Press("token event", "/user/collectible/claimuncollected");
        foreach (var kind in new[] { "team event", "teammate" }) await Press(kind, FeatureApiRoutes.CollectReward, ("fname", "CoOp"), ("fid", "treetop_1"));
    }

    /// <summary>"torch run ABC": what each has had so far.</summary>
    private string[] Had() => [.. kinds_.Select(kind =>
    {
        // These coins follow the player's level when they hear of the event: beginners hear of the mini event.
        var coins = (Service<PlayerStore>().Find(players_[kind].Pid)!.Coins - 5000) / (kind is "mini event" or "token event" ? 1 : 2) / 10;
        // Two bits for each letter hold how often it was paid. A, B and D bring 10 + 40 + 640 =
        // 690 coins, so 69 here, which is 1 + 4 + 64 and reads "ABD". A letter paid twice shows
        // twice; a fourth payment would carry over into the next letter.
        return $"{kind} {string.Concat("ABCDE".Select((letter, i) => new string(letter, (int)(coins >> 2 * i & 3))))}";
    })];

    /// <summary>
    /// The same letters for all five, since a changed list must have the same outcome in each
    /// event.
    /// </summary>
    private static string[] All(string had) => [.. kinds_.Select(kind => $"{kind} {had}")];

    /// <summary>
    /// The new host works on the same folder, so what the players have reached and collected must
    /// have been kept there. Their ids and tokens in players_ are used on.
    /// </summary>
    private async Task Restart()
    {
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
    }

    /// <summary>Everybody has collected the first reward, and the second is ready.</summary>
    /// <param name="ways">One after the other.</param>
    /// <param name="paid">What they have had as soon as they have collected all that there is.</param>
    /// <param name="atLast">And when they have come to the end.</param>
    [Theory]
    [InlineData("put in front", "5D 10A 20B 30C", "ABD", "ABCD")]
    [InlineData("put in the middle", "10A 15D 20B 30C", "ABD", "ABCD")]
    [InlineData("put behind", "10A 20B 30C 40D", "AB", "ABCD")]
    [InlineData("the first taken away", "20B 30C", "AB", "ABC")]
    [InlineData("the first taken away, and all nearer", "10B 20C", "ABC", "ABC")]
    [InlineData("the one that is ready taken away", "10A 30C", "AB", "ABC")]
    [InlineData("the last taken away", "10A 20B", "AB", "AB")]
    [InlineData("fewer than were collected", "40C", "AB", "ABC")]
    [InlineData("dearer", "20A 40B 60C", "AB", "ABC")]
    [InlineData("cheaper", "1A 2B 3C", "ABC", "ABC")]
    [InlineData("in another order", "10C 20B 30A", "ABC", "ABC")]
    [InlineData("the first put at the end", "10B 20C 30A", "ABC", "ABC")]
    [InlineData("other rewards", "10D 20E 30C", "AB", "ABC")]
    [InlineData("all rewards as high as the next was", "10B 20C 30D", "AB", "ABD")]
    [InlineData("one put in front, and all others where the next was", "10D 20A 30B", "ABD", "ABD")]
    [InlineData("other rewards and dearer", "15D 25D 35E", "AB", "ABDE")]
    [InlineData("all but the first in one", "10A 60E", "AB", "ABE")]
    [InlineData("taken away, and put back", "20B 30C, 10A 20B 30C", "AB", "ABC")]
    [InlineData("taken away while it's ready, and put back", "10A 30C, 10A 20B 30C", "AB", "ABC")]
    [InlineData("taken away, and put back elsewhere", "20B 30C, 20B 30C 40A", "AB", "ABC")]
    [InlineData("dearer, and as it was", "10A 40B 50C, 10A 20B 30C", "AB", "ABC")]
    public async Task What_players_reach_is_paid_once_whatever_becomes_of_the_list(string what, string ways, string paid, string atLast)
    {
        // Players who were there hear of each list, with a restart after it; those who were away
        // hear only of the last. With "20B 30C, 10A 20B 30C" the latter are never told that A was
        // gone. Both rounds share one folder, so First is laid again and new guests are taken.
        foreach (var wereAway in new[] { false, true })
        {
            Lay(First);
            foreach (var kind in kinds_) players_[kind] = await Guest();
            // This comes before Come, because the halving in Had counts on the level at which the
            // players hear of their events.
            Change(() => players_.Values.ToList().ForEach(player => Service<Purses>().Add(player.Pid, "test", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(8))));
            Come();
            // Moves the teammate into the other player's team, so that one team's progress has to
            // pay two members, each once.
            Change(() => host_.Database.Execute("UPDATE coOpMembers SET team = (SELECT team FROM coOpMembers WHERE pid = $pid) WHERE pid = $mate",
                ("$pid", players_["team event"].Pid), ("$mate", players_["teammate"].Pid)));
            Go(10);
            await Collect();
            Assert.Equal(All("A"), Had());
            // Now at 22 points, with B reached at 20 but not collected. It was earned under the
            // old list, so "dearer" expects B at once although 20A 40B 60C asks 40 for it.
            Go(12);
            foreach (var way in ways.Split(", "))
            {
                Lay(way);
                // The lists in between are written, but nobody hears of them.
                if (wereAway) continue;
                Come();
                await Restart();
            }
            Come();
            await Collect();
            // The case and the round are compared along with the result only to be named when it
            // fails. Had sorts by letter, not by time of payment, so the expected letters must be
            // in alphabetical order.
            Assert.Equal((what, wereAway, string.Join(", ", All(paid))), (what, wereAway, string.Join(", ", Had())));
            // 122 points are beyond every list, the farthest step being at 60. A letter still
            // missing now is one that the last list no longer pays: "10A 20B" ends with "AB".
            Go(100);
            Come();
            await Collect();
            Assert.Equal((what, wereAway, string.Join(", ", All(atLast))), (what, wereAway, string.Join(", ", Had())));
        }
    }

    [Fact]
    public async Task Who_has_come_to_the_end_of_a_torch_run_loses_nothing_when_it_was_longer_before()
    {
        // Only the torch run is looked at, but Come and Go need a player of each kind.
        foreach (var kind in kinds_) players_[kind] = await Guest();
        Come();
        // 25 points are short of the 30 in First, but past the end of the list "10A" that comes
        // next.
        Go(25);
        foreach (var way in new[] { "10A", First })
        {
            Lay(way);
            Come();
            // Two defeats, one more than the single shield could take, and only while the list is
            // short and the run at its end.
            for (var defeat = 0; way != First && defeat < 2; defeat++) Service<WinStreaks>().Lose(players_["torch run"].Pid);
        }
        // Points, shield and streak are as before the defeats, although the run has a step ahead
        // again at 30.
        var state = Service<PlayerStates>().Read<WinStreakState>(players_["torch run"].Pid);
        Assert.Equal((25, 1, false), (state.points, state.shields, state.isBroken));
    }

    /// <summary>Of two pictures, and two pages of an album, one is whole and not collected.</summary>
    [Theory]
    [InlineData("[1, 2, 3, 4, 5]", "first", "one piece more")]
    [InlineData("[1, 2]", "first", "some fewer")]
    [InlineData("[1, 2, 3, 4]", "other", "another in its place")]
    public async Task What_was_whole_pays_once_however_many_pieces_it_has_now(string pieces, string id, string what)
    {
        // Only the first page changes. It brings 10 coins, the second 1000 and the whole picture
        // or album cash, so the coin balance tells which page was paid.
        void Show(string first, string of)
        {
            Write("wayfarers", $$"""
                { "bundle": "puzzle-wayfarers", "version": 1, "pages": [{ "id": "{{first}}", "costs": [{{of}}], "reward": { "coins": 10 } },
                  { "id": "second", "costs": [[1]], "reward": { "coins": 1000 } }], "reward": { "cash": 7 } }
                """);
            Write("longWayHome", $$"""
                { "bundle": "album-long-way-home", "version": 1, "pages": [{ "id": "{{first}}", "stars": {{of}}, "reward": { "coins": 10 } },
                  { "id": "second", "stars": [1, 2, 3, 4, 5], "reward": { "coins": 1000 } }], "reward": { "cash": 7 } }
                """);
        }
        var (when, pack) = (Calendar.When(hoursAgo: 1, hours: 60, everyDays: 14), """{ "cards": 3, "least": 1, "new": 2, "odds": [20, 20, 20, 20, 20] }""");
        Write("puzzles", $$"""{ "when": {{when}}, "games": 0, "freeTokens": 0, "tokens": { "win": 2, "home": 1 }, "reminders": [], "order": ["wayfarers"] }""");
        Write("albums", $$"""
            { "when": {{when}}, "games": 0, "unlockLevel": 1, "reminders": [], "packs": { "BRONZE": {{pack}}, "SILVER": {{pack}}, "GOLD": {{pack}} }, "order": ["longWayHome"] }
            """);
        Show("first", "[1, 2, 3, 4]");
        var player = await Guest();
        // What the puzzle and the album offer for collecting, as "uri key"; the blank is where the
        // presses below split it.
        string[] Waiting() => host_.Database.Change(() => Service<IEnumerable<ILiveFeature>>().Where(feature => feature.Uri is FEATURE_URI.PUZZLE or FEATURE_URI.Album)
            .SelectMany(feature => feature.PayloadFor(player.Pid, LiveOps.NoVersions).RE.Keys.Select(key => $"{feature.Uri} {key}")).ToArray());
        // Nothing is offered yet. The call also has the player hear of both features before their
        // states are written.
        Assert.Empty(Waiting());
        Change(() =>
        {
            var states = Service<PlayerStates>();
            var (puzzle, album) = (states.Read<Puzzle.PuzzleState>(player.Pid), states.Read<Album.AlbumState>(player.Pid));
            // All four pieces of the first page, counted from 0, while the cards of the album are
            // counted from 1. Writing the states directly makes the pages whole without a reward
            // being collected.
            puzzle.revealed["first"] = [0, 1, 2, 3];
            for (var i = 1; i <= 4; i++) album.cards[$"first-{i}"] = 1;
            states.Save(puzzle);
            states.Save(album);
        });
        // Laid before anything is asked for again, so the backend first meets the whole pages when
        // their pieces or id have already changed.
        Show(id, pieces);
        // Besides what is offered, the ids of the pages as they were are pressed, and all of it
        // twice. Whichever of them pays, the others must not pay again.
        for (var press = 0; press < 2; press++)
            foreach (var waiting in Waiting().Append($"{FEATURE_URI.PUZZLE} wayfarers-first_1").Append($"{FEATURE_URI.Album} longWayHome-first_1"))
                await Post(FeatureApiRoutes.CollectReward, ("pid", player.Pid), ("access_token", player.Token), ("request_id", $"{Guid.NewGuid()}"),
                    ("featureUri", waiting.Split(' ')[0]), ("fid", waiting.Split(' ')[1]));
        // 5000 to begin with, and 10 each for the puzzle and the album. Paying twice would give
        // more, and a second page 1000 more.
        Assert.Equal((what, 5020L), (what, Service<PlayerStore>().Find(player.Pid)!.Coins));
    }
}
