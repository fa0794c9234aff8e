using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Duzu.Backend.CollectionEvent;
using Duzu.Backend.CoOp;
using Duzu.Backend.DailyChallenge;
using Duzu.Backend.Leaderboards;
using Duzu.Backend.Leagues;
using Duzu.Backend.MiniEvent;
using Duzu.Backend.Pass;
using Duzu.Backend.Quests;
using Duzu.Backend.Vantor;

namespace Duzu.Backend.Tests.Events;

/// <summary>Whoever keeps a back end changes what comes next while people play: of all events at once.</summary>
public sealed class ChangedListsTests : RunningBackend
{
    private static readonly string[] kinds_ = ["quests", "seasons", "miniEvents", "collectionEvent", "coOp", "albums", "puzzles", "race", "winStreak"];

    public ChangedListsTests()
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        foreach (var kind in kinds_) Write(kind, rules => (rules["when"] ?? rules)["begins"] = $"{Calendar.Now.AddHours(-30):O}");
        Write("quests", rules => rules.AsObject().Remove("starter"));
    }

    private static JsonNode Shipped(string name)
    {
        using var file = typeof(ContentFiles).Assembly.GetManifestResourceStream(name + ".json")!;
        return JsonNode.Parse(file, documentOptions: new() { CommentHandling = JsonCommentHandling.Skip })!;
    }

    private void Write(string name, Action<JsonNode> change)
    {
        var file = Path.Combine(folder_, "content", name + ".json");
        var content = File.Exists(file) ? JsonNode.Parse(File.ReadAllText(file))! : Shipped(name);
        change(content);
        File.WriteAllText(file, content.ToJsonString());
    }

    /// <summary>What there is at this moment, and what the player has in it.</summary>
    private Dictionary<string, (string What, string Standing)> Told(string pid)
    {
        var told = new Dictionary<string, (string, string)>();
        Change(() =>
        {
            var (quest, season, pass) = (Service<WeeklyQuests>().QuestFor(pid, ""), Service<Seasons>().Now, Service<Passes>().PassOf(pid));
            told["quest"] = ($"{quest.questConfig!.config}", $"{quest.eventPass!.currentOwnedTier} {Records.Write(quest.eventData!)}");
            told["season"] = ($"{season.Number} {season.Value.Title} {season.Until}", $"{pass.isPaidUser} {pass.MilestoneProgress}");
            var (mini, tokens) = (Service<MiniEvents>().EventOf(pid), Service<CollectionEvents>().EventFor(pid));
            told["mini event"] = ($"{mini.eventId} {mini.theme!.themeName}", $"{mini.MilestoneProgression}");
            told["collection event"] = ($"{tokens.eventId} {tokens.config}", $"{tokens.MilestoneProgress}");
            told["co-op"] = ($"{Service<CoOps>().BalanceOf(pid)}", "");
            told["boards"] = ($"{Service<SeasonBoards>().DocumentFor(pid, "")!.config}", "");
            told["challenges"] = ("", string.Join(',', Service<DailyChallenges>().ChallengesOf(pid).tasks.Select(task => $"{task.taskName} {task.taskProgress[0]}")));
            foreach (var feature in Service<IEnumerable<ILiveFeature>>())
                foreach (var (id, node) in feature.PayloadFor(pid, LiveOps.NoVersions).EVI)
                    if (node.EC != null) told[feature.Name] = ($"{id} {node.PE["UI"]}", $"{node.PE}");
        });
        return told;
    }

    private async Task<string> Newcomer()
    {
        var pid = (await Guest()).Pid;
        Change(() =>
        {
            Service<Purses>().Add(pid, "test", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(12));
            host_.Database.Execute("UPDATE players SET played = 50 WHERE pid = $pid", ("$pid", pid));
        });
        Service<CoOps>().Tell(pid);
        return pid;
    }

    [Fact]
    public async Task What_would_fail_only_as_somebody_wins_it_is_named_and_not_used()
    {
        Write("hubChest", rules => rules["rewards"]!.AsArray().Clear());
        Write("interactable", rules => rules["rewards"]!.AsArray().Clear());
        Write("tournaments", rules => rules["cups"]![0]!["prizes"]!.AsArray().Clear());
        Write("ladders", rules => rules["starter_ladder"]!["editions"]![0]!["tiers"]![0]!["rewards"]![0]!.AsArray().Clear());
        Write("ads", rules => rules.AsObject().Remove("cash_on_ads"));
        var (pid, token) = await Guest();
        foreach (var path in new[] { "/user/getUserExtendedInfo", "/zederu/page" }) Assert.Equal(0, (await Post(path, ("pid", pid), ("access_token", token))).Code);
        var log = await File.ReadAllTextAsync(Path.Combine(folder_, BackendHost.LogFile));
        Assert.All(["hubChest", "interactable", "tournaments", "ladders", "ads"], name => Assert.Contains($"content/{name}.json isn't used, because of $", log));
        Assert.DoesNotContain(" failed ", log);
    }

    [Fact]
    public async Task An_event_whose_file_is_missing_keeps_nobody_from_buying()
    {
        var pid = (await Guest()).Pid;
        Write("collectionEvent", rules => rules["order"]!.AsArray().Insert(0, "gone"));
        Change(() => Assert.NotNull(Service<Features>().Sell(new Order(pid, "cash_pack_1", [], Calendar.Now))));
    }

    private static void AssertSame(Dictionary<string, (string, string)> before, Dictionary<string, (string, string)> now)
    {
        foreach (var (kind, told) in before) Assert.Equal($"{kind}: {told}", $"{kind}: {now.GetValueOrDefault(kind)}");
    }

    private void Play(string pid) => Change(() =>
    {
        Assert.True(Service<WeeklyQuests>().OwnPass(pid, "") && Service<Passes>().Own(pid, Backend.Pass.Track.Gold));
        Service<WeeklyQuests>().FinishMilestone(pid);
        Service<Passes>().Give(pid, 500);
        Service<MiniEvents>().Unlock(pid);
        Service<MiniEvents>().GiveKeys(pid, 5);
        Service<CollectionEvents>().Add(pid, 7);
        Service<DailyChallenges>().Count(pid, new(RuleType.CLASSIC, GameType.TYPE_1v1, 1000), (QuestDeed.Play, 1), (QuestDeed.Win, 1),
            (QuestDeed.Home, 1), (QuestDeed.Capture, 1));
    });

    private async Task Restart()
    {
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
    }

    [Fact]
    public async Task Whoever_is_in_an_event_notices_nothing_of_a_damaged_calendar_and_has_it_again_after_a_wrong_one()
    {
        var pid = await Newcomer();
        Play(pid);
        var before = Told(pid);
        var right = kinds_.ToDictionary(kind => Path.Combine(folder_, "content", kind + ".json"), kind => File.ReadAllText(Path.Combine(folder_, "content", kind + ".json")));
        void Write(Func<string, string> text)
        {
            foreach (var (file, was) in right) File.WriteAllText(file, text(was));
        }

        Write(was => was[..^2]);
        AssertSame(before, Told(pid));
        await Restart();
        AssertSame(before, Told(pid));

        Write(was => was.Replace($"{Calendar.Now.AddHours(-30):yyyy-MM-ddTHH}", $"{Calendar.Now.AddHours(-29):yyyy-MM-ddTHH}"));
        // Neither has a calendar among those.
        Assert.Equal(["boards", "challenges", "referral"], Told(pid).Where(now => before[now.Key] == now.Value).Select(now => now.Key).Order());
        await Restart();
        Write(was => was);
        AssertSame(before, Told(pid));

        foreach (var file in right.Keys) File.Delete(file);
        _ = Told(pid);
        Write(was => was);
        AssertSame(before, Told(pid));
    }

    [Fact]
    public async Task A_board_that_seemed_to_be_over_for_a_moment_goes_on_to_its_end()
    {
        var (pid, boards, now) = (await Newcomer(), Service<SeasonBoards>(), Calendar.Now);
        void Begin(int hours) => Write("leaderboards", rules => rules["country"]!["begins"] = $"{now.AddHours(hours):O}");
        Dictionary<string, LbResult> Results()
        {
            var results = new Dictionary<string, LbResult>();
            Change(() => results = boards.BoardsOf<LeaderboardNews>(Service<PlayerStore>().Find(pid)!).lbResult!);
            return results;
        }
        Begin(-30);
        Change(() => boards.Join(Service<PlayerStore>().Find(pid)!));
        boards.Count(pid, ("SIXROLLED", 5));
        Begin(-5);
        Assert.True(Assert.Single(Results()).Value.pastRank > 1);
        Begin(-30);
        Assert.Empty(Results());
        boards.Count(pid, ("SIXROLLED", 100_000));
        Begin(-4);
        var result = Assert.Single(Results()).Value;
        Assert.Equal((1, 60), (result.pastRank, result.Cash));
    }

    /// <summary>The next time may bring less: who was away until then is owed what they read.</summary>
    [Fact]
    public async Task What_somebody_has_reached_pays_what_they_were_told_also_when_its_file_has_changed_since()
    {
        foreach (var kind in new[] { "leagues", "leaderboards" }) Write(kind, rules => (rules["country"] ?? rules)["begins"] = $"{Calendar.Now.AddHours(-30):O}");
        var (pid, db) = (await Newcomer(), host_.Database);
        Change(() =>
        {
            Service<SeasonBoards>().Join(Service<PlayerStore>().Find(pid)!);
            Service<WeeklyLeagues>().Count(new(pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, true, 0));
            Service<CollectionEvents>().Add(pid, 100_000);
        });
        Service<SeasonBoards>().Count(pid, ("SIXROLLED", 100_000));
        _ = Told(pid);
        Change(() =>
        {
            _ = Service<WeeklyLeagues>().StandingOf(pid);
            Service<CollectionEvents>().Connect(pid, new());
            db.Execute("UPDATE leagueMembers SET points = 100000");
            var states = Service<PlayerStates>();
            var (streak, puzzle) = (states.Read<Backend.WinStreak.WinStreakState>(pid), states.Read<Puzzle.PuzzleState>(pid));
            (streak.points, puzzle.revealed) = (1, new() { ["lake"] = [0, 1, 2, 3, 4, 5, 6, 7, 8] });
            states.Save(streak);
            states.Save(puzzle);
        });
        foreach (var name in new[] { "torchValley", "wayfarers", "leagues", "leaderboards", "collectionEvent" })
        {
            Write(name, _ => { });
            var file = Path.Combine(folder_, "content", name + ".json");
            File.WriteAllText(file, Regex.Replace(File.ReadAllText(file), "\"(coins|cash)\":\\d+", "\"$1\":1"));
        }
        foreach (var kind in new[] { "winStreak", "puzzles", "leagues", "leaderboards", "collectionEvent" })
            Write(kind, rules => (rules["when"] ?? rules["country"] ?? rules)["begins"] = $"{Calendar.Now.AddSeconds(-1):O}");

        var paid = new Dictionary<string, long>();
        Change(() =>
        {
            // They hear of the new ones first.
            _ = Told(pid);
            foreach (var feature in Service<IEnumerable<ILiveFeature>>())
                if (feature.PayloadFor(pid, LiveOps.NoVersions).RE.Values is { Count: > 0 } left)
                    paid[feature.Name] = left.SelectMany(result => result.RewardsJson).Max(reward => reward["coins"].Long);
            paid["league"] = Service<WeeklyLeagues>().StandingOf(pid).leagues!.result!.chips;
            paid["board"] = Service<SeasonBoards>().BoardsOf<LeaderboardNews>(Service<PlayerStore>().Find(pid)!).lbResult!.Values.Single().Coins;
            paid["places"] = Service<PlayerStates>().Read<CollectionState>(pid).results.Single().reward["coins"].Long;
        });
        Assert.Equal("board 10000, league 2500, places 600, puzzleMania 380, streak 250", string.Join(", ", paid.OrderBy(one => one.Key).Select(one => $"{one.Key} {one.Value}")));
    }

    [Theory, InlineData(true), InlineData(false)]
    public async Task Whoever_is_in_an_event_whose_file_has_gone_has_the_same_in_the_one_that_has_its_place(bool isStillInTheList)
    {
        foreach (var kind in kinds_) Write(kind, rules =>
        {
            var order = rules["order"]!.AsArray();
            var plan = Shipped(order[0]!.GetValue<string>());
            foreach (var page in plan["pages"]?.AsArray() ?? []) page!["id"] = $"gone{page["id"]}";
            File.WriteAllText(Path.Combine(folder_, "content", $"gone{order[0]}.json"), plan.ToJsonString());
            order.Insert(0, $"gone{order[0]}");
            (rules["when"] ?? rules)["begins"] = $"{Calendar.Now.AddHours(-29):O}";
        });
        var pid = await Newcomer();
        Play(pid);
        _ = Told(pid);
        Change(() =>
        {
            var (puzzle, album) = (Service<PlayerStates>().Read<Puzzle.PuzzleState>(pid), Service<PlayerStates>().Read<Album.AlbumState>(pid));
            (puzzle.revealed, puzzle.paid) = (new() { ["gonelake"] = [0, 1, 2, 3, 4, 5, 6, 7, 8], ["goneballoons"] = [2, 4] }, ["gonelake"]);
            album.cards = new() { ["gonespace-4"] = 2, ["gonespace-9"] = 1, ["gonepeak-1"] = 3 };
            Service<PlayerStates>().Save(puzzle);
            Service<PlayerStates>().Save(album);
        });
        Write("quests", rules => rules["starter"] = new JsonObject { ["quest"] = "gonequestHunt", ["games"] = 0, ["days"] = 5 });
        var newcomer = (await Guest()).Pid;
        Change(() => Service<WeeklyQuests>().FinishMilestone(newcomer));
        var (before, quest) = (Told(pid), Service<PlayerStates>().Read<QuestState>(newcomer));
        Assert.Equal((4, "gonequestHunt"), (before.Values.Count(told => told.What.StartsWith("gone")), quest.starterQuest));

        foreach (var file in Directory.GetFiles(Path.Combine(folder_, "content"), "gone*")) File.Delete(file);
        Write("quests", rules => rules["starter"]!["quest"] = "questHunt");
        if (!isStillInTheList)
            foreach (var kind in kinds_) Write(kind, rules => rules["order"]!.AsArray().RemoveAt(0));
        await Restart();
        AssertSame(before.ToDictionary(one => one.Key, one => (one.Value.What.Replace("gone", ""), one.Value.Standing.Replace("gone", ""))), Told(pid));
        Change(() => Assert.Equal(quest.steps[0].counts, Service<WeeklyQuests>().Read(newcomer).steps[0].counts));
    }

    [Fact]
    public async Task What_runs_stays_what_it_is_with_its_counts_and_its_paid_pass_for_everybody_and_after_a_restart()
    {
        var pid = await Newcomer();
        Play(pid);
        var before = Told(pid);
        Assert.Equal(12, before.Count);

        foreach (var kind in kinds_) Write(kind, rules =>
        {
            var (order, when) = (rules["order"]!.AsArray(), rules["when"] ?? rules);
            var other = "other" + order[0]!.GetValue<string>();
            File.WriteAllText(Path.Combine(folder_, "content", other + ".json"), Shipped(order[0]!.GetValue<string>()).ToJsonString());
            order.Insert(0, other);
            order.Add(other);
            foreach (var (length, more) in new[] { ("days", 1), ("everyDays", 1), ("hours", 24) })
                if (when[length] != null) when[length] = when[length]!.GetValue<int>() + more;
        });
        Write("leaderboards", rules => rules["country"]!["counts"]!.AsArray().Insert(0, "GIFTSENT"));
        Write("dailyChallenge", rules =>
        {
            foreach (var tasks in rules["buckets"]!.AsArray()) tasks!.AsArray().Insert(0, tasks[tasks.AsArray().Count - 1]!.DeepClone());
        });
        AssertSame(before, Told(pid));
        await Restart();
        AssertSame(before, Told(pid));
        static Dictionary<string, (string, string)> Whats(Dictionary<string, (string What, string)> told) =>
            told.ToDictionary(one => one.Key, one => (one.Value.What, ""));
        AssertSame(Whats(before), Whats(Told(await Newcomer())));
    }
}
