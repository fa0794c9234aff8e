/*
 * Changes, damages or removes content files under a running back end and checks that what players
 * were told stays as it was. The constructor writes the calendars with a beginning 30 hours ago;
 * Write and Replace edit the files from there. Told takes a snapshot of what runs and how a player
 * stands, and AssertSame compares two of them, often with Restart in between to show that it
 * doesn't hang on memory alone. Play gives a player progress that could get lost. Some tests use
 * SQL to bring the database into an older layout or to reach a result at once.
 */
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

namespace Duzu.Backend.Tests;

/// <summary>Whoever keeps a back end changes the lists of coming events, of all kinds at once, while people play.</summary>
public sealed class ChangedListsTests : RunningBackend
{
    /// <summary>The files with a list of what comes one after the other; those of new events are found by themselves.</summary>
    private static readonly string[] kinds_ =
    [
        .. from file in typeof(ContentFiles).Assembly.GetManifestResourceNames() where file.EndsWith(".json", StringComparison.Ordinal)
           let name = file[..^".json".Length] where Shipped(name) is JsonObject rules && rules["order"] is JsonArray && (rules["when"] ?? rules)["begins"] != null
           select name,
    ];

    public ChangedListsTests()
    {
        Directory.CreateDirectory(Path.Combine(folder_, "content"));
        // Thirty hours in, the first of each order is meant to be running, so a test knows what it
        // meets. With the starter removed below, players see the quests of the calendar.
        foreach (var kind in kinds_) Write(kind, rules => (rules["when"] ?? rules)["begins"] = $"{Calendar.Now.AddHours(-30):O}");
        Write("quests", rules => rules.AsObject().Remove("starter"));
    }

    /// <summary>
    /// Reads what is built into the assembly, whatever the content folder holds. Comments in the
    /// JSON are skipped; by default the parser would refuse them.
    /// </summary>
    private static JsonNode Shipped(string name)
    {
        using var file = typeof(ContentFiles).Assembly.GetManifestResourceStream(name + ".json")!;
        return JsonNode.Parse(file, documentOptions: new() { CommentHandling = JsonCommentHandling.Skip })!;
    }

    /// <summary>
    /// The change is made to the file in the folder if there is one, and to the shipped content
    /// otherwise, so changes made one after the other add up.
    /// </summary>
    private void Write(string name, Action<JsonNode> change)
    {
        var file = Path.Combine(folder_, "content", name + ".json");
        var content = File.Exists(file) ? JsonNode.Parse(File.ReadAllText(file))! : Shipped(name);
        change(content);
        File.WriteAllText(file, content.ToJsonString());
    }

    private void Replace(string name, string pattern, string by)
    {
        // An empty change makes sure that the file exists, and writes it without spaces between
        // names and values. The patterns for coins and cash rely on that.
        Write(name, _ => { });
        var file = Path.Combine(folder_, "content", name + ".json");
        File.WriteAllText(file, Regex.Replace(File.ReadAllText(file), pattern, by));
    }

    /// <summary>For each kind, what runs at this moment, and how the player stands in it.</summary>
    private Dictionary<string, (string What, string Standing)> Told(string pid)
    {
        // Content and standing are kept apart as text, so that a test can compare what two players
        // are told without their progress.
        var told = new Dictionary<string, (string, string)>();
        Change(() =>
        {
            var (quest, season, pass) = (Service<WeeklyQuests>().QuestFor(pid, ""), Service<Seasons>().Now, Service<Passes>().PassOf(pid));
            told["quest"] = ($"{quest.questConfig!.config}", $"{quest.eventPass!.currentOwnedTier} {Records.Write(quest.eventData!)}");
            told["season"] = ($"{season.Number} {season.Until} {string.Concat(season.Value.Tiers.SelectMany(tier => tier).Select(reward => reward.ToNode()))}",
                $"{pass.isPaidUser} {pass.MilestoneProgress} {pass.FreeRewardCollected}");
            var (mini, tokens) = (Service<MiniEvents>().EventOf(pid), Service<CollectionEvents>().EventFor(pid));
            told["mini event"] = ($"{mini.eventId} {mini.theme!.themeName} {Records.Write(mini.rewardDefinitions!)}",
                $"{mini.MilestoneProgression} {mini.CollectedMilestone}");
            told["collection event"] = ($"{tokens.eventId} {tokens.config}", $"{tokens.MilestoneProgress} {tokens.RewardCollected}");
            told["co-op"] = ($"{Service<CoOps>().BalanceOf(pid)} {Service<CoOps>().Stamp}", "");
            told["boards"] = ($"{Service<SeasonBoards>().DocumentFor(pid, "")!.config}", "");
            told["league"] = (Records.Write(Service<WeeklyLeagues>().StandingOf(pid).leagueDefs!), "");
            var day = Service<DailyChallenges>().ChallengesOf(pid);
            told["challenges"] = ($"{day.rewardDefinitions!["tier_0"].reward}",
                string.Join(',', day.tasks.Select(task => $"{task.taskName} {task.taskProgress[0]}")));
            foreach (var feature in Service<IEnumerable<ILiveFeature>>())
            {
                var payload = feature.PayloadFor(pid, LiveOps.NoVersions);
                foreach (var (id, node) in payload.EVI.Where(one => one.Value.EC != null))
                    told[feature.Name] = ($"{id} {node.PE["UI"]} {Records.Write(node.EC!)} {Records.Write(node.embedded?.Values.First().Values.First().EC ?? new())}",
                        $"{node.PE} {Records.Write(payload.RE)}");
            }
        });
        return told;
    }

    /// <summary>
    /// Gives a guest the experience of level 12 and 50 played games, so that a threshold below
    /// these doesn't keep them out of an event.
    /// </summary>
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
        // Each file stays valid JSON but lacks something that matters when it's used: a list of
        // prizes is empty, an entry is missing, or two pages share an id.
        Write("hubChest", rules => rules["rewards"]!.AsArray().Clear());
        Write("interactable", rules => rules["rewards"]!.AsArray().Clear());
        Write("tournaments", rules => rules["cups"]![0]!["prizes"]!.AsArray().Clear());
        Write("ladders", rules => rules["starter_ladder"]!["editions"]![0]!["tiers"]![0]!["rewards"]![0]!.AsArray().Clear());
        Write("ads", rules => rules.AsObject().Remove("cash_on_ads"));
        // It would hold until its end.
        Write("longWayHome", album => album["pages"]![1]!["id"] = album["pages"]![0]!["id"]!.GetValue<string>());
        var (pid, token) = await Guest();
        foreach (var path in new[] { "/user/getUserExtendedInfo", "/zederu/page" }) Assert.Equal(0, (await Post(path, ("pid", pid), ("access_token", token))).Code);
        _ = Told(await Newcomer());
        // The one that runs may have been read before.
        _ = Service<ContentFiles>().Open<Album.AlbumPlan>("longWayHome").Now;
        var log = await File.ReadAllTextAsync(Path.Combine(folder_, BackendHost.LogFile));
        Assert.All(["hubChest", "interactable", "tournaments", "ladders", "ads", "longWayHome"], name => Assert.Contains($"content/{name}.json isn't used, because of $", log));
        Assert.DoesNotContain(" failed ", log);
    }

    [Theory]
    [InlineData("gone", "shells")]
    [InlineData("gone")]
    public async Task An_event_whose_file_is_missing_keeps_nobody_from_buying(params string[] order)
    {
        var pid = (await Guest()).Pid;
        Write("collectionEvent", rules => rules["order"] = new JsonArray([.. order.Select(name => JsonValue.Create(name))]));
        IReadOnlyList<Reward>? Sell(string pack) => Service<Features>().Sell(new Order(pid, pack, [], Calendar.Now));
        // All features are asked for what nobody sells.
        Change(() => Assert.Equal((true, false), (Sell("cash_pack_1") != null, Sell("nosuch") != null)));
    }

    private static void AssertSame(Dictionary<string, (string, string)> before, Dictionary<string, (string, string)> now)
    {
        // A kind missing from now compares as an empty pair and fails. One that has come in
        // addition isn't compared. The name in front tells which kind differs.
        foreach (var (kind, told) in before) Assert.Equal($"{kind}: {told}", $"{kind}: {now.GetValueOrDefault(kind)}");
    }

    /// <summary>
    /// Leaves a mark in several kinds at once: paid passes, a finished milestone, points, keys,
    /// tokens and counted deeds. A standing that fell back to nothing would then show in a
    /// comparison.
    /// </summary>
    private void Play(string pid) => Change(() =>
    {
        Assert.True(Service<WeeklyQuests>().OwnPass(pid, "") && Service<Passes>().Own(pid, Backend.Pass.Track.Gold));
        Service<WeeklyQuests>().FinishMilestone(pid);
        Service<Passes>().Give(pid, 500);
        Service<MiniEvents>().Unlock(pid);
        Service<MiniEvents>().GiveKeys(pid, 20);
        Service<CollectionEvents>().Add(pid, 7);
        Service<DailyChallenges>().Count(pid, new(RuleType.CLASSIC, GameType.TYPE_1v1, 1000), (QuestDeed.Play, 1), (QuestDeed.Win, 1),
            (QuestDeed.Home, 1), (QuestDeed.Capture, 1));
    });

    private async Task Restart()
    {
        // The old host is shut down before another starts on the same folder. What was taken from
        // Service or host_ earlier belongs to the old one and mustn't be used afterwards.
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
    }

    [Fact]
    public async Task Whoever_is_in_an_event_notices_nothing_of_a_damaged_calendar()
    {
        var pid = await Newcomer();
        Play(pid);
        var before = Told(pid);
        var right = kinds_.ToDictionary(kind => Path.Combine(folder_, "content", kind + ".json"), kind => File.ReadAllText(Path.Combine(folder_, "content", kind + ".json")));
        // Inside this test, this function hides the method of the same name, and writes all kinds
        // at once.
        void Write(Func<string, string> text)
        {
            foreach (var (file, was) in right) File.WriteAllText(file, text(was));
        }

        // Without its last two characters the JSON isn't closed and can't be parsed. It's checked
        // first with the host that had read the good files, then with one that has met nothing but
        // the damaged ones.
        Write(was => was[..^2]);
        AssertSame(before, Told(pid));
        await Restart();
        AssertSame(before, Told(pid));

        // Its keeper's editor takes a file away, and writes it anew.
        foreach (var file in right.Keys) File.Delete(file);
        // What is told while the files are gone isn't compared; the call makes the back end look
        // at that moment, so that it could take the loss for a change.
        _ = Told(pid);
        Write(was => was);
        AssertSame(before, Told(pid));
    }

    /// <summary>A keeper may have changed the beginning by mistake, and put it back.</summary>
    [Fact]
    public async Task Another_beginning_ends_what_runs_for_good_and_a_paid_pass_goes_on_in_what_takes_its_place()
    {
        var pid = await Newcomer();
        Play(pid);
        var before = Told(pid);
        // First an hour later than at the start, then back again. The old events mustn't come to
        // life by that: the second round is compared with the first, not with the start.
        foreach (var hours in new[] { -29, -30 })
        {
            foreach (var kind in kinds_) Write(kind, rules => (rules["when"] ?? rules)["begins"] = $"{Calendar.Now.AddHours(hours):O}");
            var now = Told(pid);
            // Neither has a calendar among those.
            Assert.Equal(["boards", "challenges", "league", "referral"], now.Where(one => before[one.Key] == one.Value).Select(one => one.Key).Order());
            // The paid season pass stays paid, while progress and collected rewards start from 0.
            // The quest pass is kept as well, and the mini event begins with nothing.
            Assert.Equal(("True 0 0", true, "0 0"), (now["season"].Standing, now["quest"].Standing.StartsWith(QuestPart.PassTier), now["mini event"].Standing));
            AssertSame(now, Told(pid));
            await Restart();
            AssertSame(now, Told(pid));
            before = now;
        }
        // What was ready waits, and is there once.
        var states = Service<PlayerStates>();
        // Two beginnings have passed, yet what was left over from Play is there once; storing it
        // again at the second change would give higher counts.
        Assert.Equal((10, 5, 1),
            (states.Read<PassState>(pid).uncollected.Count, states.Read<QuestState>(pid).left.Count, states.Read<MiniEventState>(pid).left.Count));
    }

    /// <summary>It's the pause between two quests. The numbers are the new beginnings, in hours from now, one after the other.</summary>
    [Theory]
    [InlineData(20, -162), InlineData(2, -162, 1, -162), InlineData(-1, -1, -162), InlineData(-160), InlineData(-500, 30, -160)]
    public async Task A_pass_of_a_quest_that_was_announced_goes_on_whatever_becomes_of_its_beginning(params int[] begins)
    {
        void Begin(int hours) => Write("quests", rules => rules["begins"] = $"{Calendar.Now.AddHours(hours):O}");
        Begin(-162);
        var (pid, token) = await Guest();
        Change(() => Assert.True(Service<WeeklyQuests>().OwnPass(pid, "")));
        foreach (var hours in begins)
        {
            Begin(hours);
            // Each beginning is looked at twice, first by the host that was running as the file
            // changed, and then after a restart. The second look needs no restart after it, as the
            // next beginning is to meet a running host.
            foreach (var isAgain in new[] { false, true })
            {
                Assert.Equal(0, (await Post($"/user/{pid}/get_v2", ("access_token", token))).Code);
                Change(() => Assert.Equal(QuestPart.PassTier, Service<WeeklyQuests>().QuestFor(pid).eventPass!.currentOwnedTier));
                if (!isAgain) await Restart();
            }
        }
    }

    /// <summary>Players who are in the lobby while an event is announced needn't come again when it begins.</summary>
    [Fact]
    public async Task What_is_announced_comes_as_players_were_told_it()
    {
        foreach (var kind in kinds_) Write(kind, rules => (rules["when"] ?? rules)["begins"] = $"{Calendar.Now.AddHours(10):O}");
        var pid = await Newcomer();
        string[] announced = ["quest", "mini event", "collection event", "co-op"];
        Dictionary<string, (string, string)> Announced() => Told(pid).Where(one => announced.Contains(one.Key)).ToDictionary();
        var before = Announced();
        foreach (var kind in kinds_) Write(kind, rules =>
        {
            var order = rules["order"]!.AsArray();
            // The plans in the order get other prizes, and the order itself turns by one, so both
            // the event and its rewards would differ if they were read anew. From a, b, c it
            // becomes b, c, a.
            foreach (var name in order) Replace($"{name}", "\"(cash|coins)\":\\d+", "\"$1\":4320");
            // A JsonNode can have one parent only, so the name is cloned before it's appended.
            order.Add(order[0]!.DeepClone());
            order.RemoveAt(0);
        });
        AssertSame(before, Announced());
    }

    /// <summary>The earlier version has stored what each quest has cut short, but not when players came.</summary>
    [Fact]
    public async Task A_pass_of_a_quest_that_was_announced_in_an_earlier_version_goes_on()
    {
        void Begin(int hours) => Write("quests", rules => rules["begins"] = $"{Calendar.Now.AddHours(hours):O}");
        Begin(-162);
        var pid = (await Guest()).Pid;
        Change(() => Assert.True(Service<WeeklyQuests>().OwnPass(pid, "")));
        // Another one takes its place, and is to go on when the next beginning is still to come.
        foreach (var hours in new[] { -1, 30 })
        {
            // Brings the table into the older layout and forgets that the migration has run, so
            // that the next start runs it again on these rows. It's done in each round, since a
            // restart leaves the new layout behind.
            Change(() => host_.Database.Execute("""
                ALTER TABLE turns DROP COLUMN seen;
                ALTER TABLE turns ADD COLUMN cut INTEGER NOT NULL DEFAULT 0;
                UPDATE turns SET cut = 2 WHERE kind = 'quest' AND number = 3;
                DELETE FROM migrations WHERE name LIKE '%/6-seen'
                """));
            Begin(hours);
            await Restart();
            Change(() => Assert.Equal((QuestPart.PassTier, 3),
                (Service<WeeklyQuests>().QuestFor(pid).eventPass!.currentOwnedTier, Service<PlayerStates>().Read<QuestState>(pid).quest)));
        }
    }

    /// <summary>A changed file may promise less. Players who were away are owed what they had read before.</summary>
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
        // This tells the player the full prizes. It has to happen before the files are cut to 1,
        // because what was told is what is owed.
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
            // In front, and not at the finish yet.
            Service<Race.Races>().Join(pid);
            db.Execute("UPDATE racers SET points = 1");
        });
        // Prizes fall to 1 first, and then a new beginning one second ago ends what runs. Sums in
        // the hundreds, as expected below, can't come from the changed files.
        foreach (var name in new[] { "torchValley", "wayfarers", "raceHills", "leagues", "leaderboards", "collectionEvent" })
            Replace(name, "\"(coins|cash)\":\\d+", "\"$1\":1");
        foreach (var kind in new[] { "winStreak", "puzzles", "race", "leagues", "leaderboards", "collectionEvent" })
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
        Assert.Equal("board 10000, league 2500, minirace 380, places 600, puzzleMania 380, streak 250", string.Join(", ", paid.OrderBy(one => one.Key).Select(one => $"{one.Key} {one.Value}")));
    }

    [Fact]
    public async Task An_event_whose_file_has_gone_goes_on_to_its_end_and_one_that_nobody_can_read_any_more_becomes_another()
    {
        foreach (var kind in kinds_) Write(kind, rules =>
        {
            // A copy of the first plan under another name goes to the front of the order, so what
            // runs has a file of its own that can be deleted while the shipped plan stays
            // available to follow it.
            var order = rules["order"]!.AsArray();
            File.WriteAllText(Path.Combine(folder_, "content", $"gone{order[0]}.json"), Shipped(order[0]!.GetValue<string>()).ToJsonString());
            order.Insert(0, $"gone{order[0]}");
            (rules["when"] ?? rules)["begins"] = $"{Calendar.Now.AddHours(-29):O}";
        });
        var pid = await Newcomer();
        Play(pid);
        var before = Told(pid);
        foreach (var file in Directory.GetFiles(Path.Combine(folder_, "content"), "gone*")) File.Delete(file);
        await Restart();
        AssertSame(before, Told(pid));

        // With the stored text emptied, nothing is left to read the event from. The restart makes
        // sure that no copy in memory helps out.
        Change(() => host_.Database.Execute("UPDATE toldContents SET text = '{}' WHERE version IN (SELECT version FROM turns WHERE name LIKE 'gone%')"));
        await Restart();
        var now = Told(pid);
        // The same kinds still run, now with content that doesn't mention a gone name, and a
        // second look finds the same choice.
        Assert.Equal(before.Keys.Order(), now.Keys.Order());
        Assert.DoesNotContain(now.Values, told => told.What.Contains("gone"));
        AssertSame(now, Told(pid));
    }

    /// <summary>The earlier version has stored what each player was told.</summary>
    [Fact]
    public async Task What_ran_in_an_earlier_version_goes_on_as_players_were_told_it_last()
    {
        var (pid, newcomer, now) = (await Newcomer(), (await Guest()).Pid, Calendar.Now.ToUnixTimeMilliseconds());
        _ = Told(pid);
        // The amount tells which text was used: 400 was told last, 1 before it, and the file in
        // the folder says 3.
        string Way(int coins) => $$"""{ "milestones": [{ "target": 1, "reward": { "coins": {{coins}} }, "recovery": { "purchaseWith": "cash", "amount": 1 } }] }""";
        string Quest(int count) => """{"name":"","story":"","theme":"","milestones":[{"tasks":[{"deed":"Clip","count":7,"reward":{}}],"reward":{},"passReward":{}}]}"""
            .Replace("7", $"{count}");
        // Three migrations are forgotten and the tables put back to an older layout, so that the
        // next start runs them on these rows. Times decide between texts: right was told after
        // slip to the same player. The text others is later than own, but was told to somebody
        // else, so the newcomer's quest has to be own, with its count of 33.
        Change(() => host_.Database.Execute("""
            ALTER TABLE turns DROP COLUMN version;
            ALTER TABLE turns DROP COLUMN seen;
            ALTER TABLE turns ADD COLUMN held INTEGER NOT NULL DEFAULT 0;
            DELETE FROM turns WHERE kind = 'collectionEvent places';
            DELETE FROM migrations WHERE name LIKE '%/4-versions' OR name LIKE '%/5-told-alike' OR name LIKE '%/6-seen';
            INSERT INTO toldContents (version, text) VALUES ('slip', $slip), ('right', $right), ('own', $own), ('others', $others),
              ('friends', '{"milestones":[{"target":2},{"target":3}]}');
            INSERT INTO told (pid, name, version, at) VALUES ($pid, 'torchValley', 'slip', $now - 2), ($pid, 'torchValley', 'right', $now - 1),
              ($new, 'questStarter', 'own', $now - 2), ($pid, 'questStarter', 'others', $now - 1), ($new, 'referralProgramme', 'friends', $now);
            INSERT OR REPLACE INTO playerStates (pid, name, version, state) VALUES
              ($new, 'QuestState', 1, '{"quest":-1,"hasBegun":true,"starter":2,"starterSince":' || $now || ',"starterQuest":"questStarter","starterDays":5}'),
              ($new, 'ReferralProgrammeState', 1, '{"friends":["a","b"],"claimed":2}')
            """, ("$pid", pid), ("$new", newcomer), ("$now", now), ("$slip", Way(1)), ("$right", Way(400)), ("$own", Quest(33)), ("$others", Quest(3))));
        File.WriteAllText(Path.Combine(folder_, "content", "torchValley.json"), Way(3));
        Replace("quests", "^{", """{"starter":{"quest":"questStarter","games":1,"days":1},""");
        await Restart();
        // The 400 coins show as 1000 since coins grow with the level, here 2.5 times.
        Assert.Contains("\"coins\":1000", Told(pid)["streak"].What);
        // The stored 2 counts friends, while steps counts milestones: two friends reach the target
        // of 2 but not that of 3, which makes one step.
        Assert.Equal(1, Service<PlayerStates>().Read<Backend.Referral.ReferralProgrammeState>(newcomer).steps);
        Change(() => Assert.Equal((StarterQuestLifecycleState.ACTIVE, 33), (Service<WeeklyQuests>().Enter(newcomer).starter,
            Service<WeeklyQuests>().QuestFor(newcomer, "").questConfig!.config["tasks"]["11"]["quantity"].Int)));
    }

    [Fact]
    public async Task What_runs_stays_as_it_was_for_everybody_and_after_a_restart_and_the_next_time_has_the_change()
    {
        var pid = await Newcomer();
        Play(pid);
        var before = Told(pid);
        // What isn't among them can't be seen to change.
        string[] all = ["album", "boards", "challenges", "co-op", "collection event", "league", "mini event", "minirace", "puzzleMania", "quest", "referral",
            "season", "streak"];
        // AssertSame goes through the kinds in before, so one missing here would go unchecked.
        Assert.Empty(all.Except(before.Keys));

        foreach (var kind in kinds_) Write(kind, rules =>
        {
            var (order, when) = (rules["order"]!.AsArray(), rules["when"] ?? rules);
            var now = order[0]!.GetValue<string>();
            // The shipped plan is copied before the running plan's file is changed, so the copy
            // has the old prizes under a new name. It goes to the front, where it would take over
            // if the order were read anew.
            var plan = Shipped(now).ToJsonString();
            File.WriteAllText(Path.Combine(folder_, "content", $"other{now}.json"), plan);
            order.Insert(0, $"other{now}");
            order.Add($"other{now}");
            foreach (var (length, more) in new[] { ("days", 1), ("everyDays", 1), ("hours", 24) })
                if (when[length] != null) when[length] = when[length]!.GetValue<int>() + more;
            Write(now, changed =>
            {
                // A list with a single entry keeps it, so that none of them ends up empty.
                foreach (var list in new[] { "milestones", "tiers", "rewards", "pages", "levels" })
                    if (changed[list] is JsonArray { Count: > 1 } steps) steps.RemoveAt(0);
            });
            Replace(now, "\"(cash|coins)\":\\d+", "\"$1\":4320");
        });
        // These three don't get the changes above, so their prizes, counted deeds and tasks are
        // changed one by one. An addition in front moves all that follows by one place.
        foreach (var name in new[] { "leagues", "leaderboards", "dailyChallenge" }) Replace(name, "\"(cash|coins)\":\\d+", "\"$1\":4320");
        Write("leaderboards", rules => rules["country"]!["counts"]!.AsArray().Insert(0, "GIFTSENT"));
        Write("dailyChallenge", rules =>
        {
            foreach (var tasks in rules["buckets"]!.AsArray()) tasks!.AsArray().Insert(0, tasks[tasks.AsArray().Count - 1]!.DeepClone());
        });
        AssertSame(before, Told(pid));
        await Restart();
        AssertSame(before, Told(pid));
        // Drops the standings, because a newcomer has made no progress but has to be told the same
        // content.
        static Dictionary<string, (string, string)> Whats(Dictionary<string, (string What, string)> told) =>
            told.ToDictionary(one => one.Key, one => (one.Value.What, ""));
        AssertSame(Whats(before), Whats(Told(await Newcomer())));

        // Removing the front entry puts the plan with the changed prizes first, and a beginning
        // one second ago starts it now. A changed prize shows as 4320, or as 10800 where the
        // player's level multiplies it by 2.5.
        foreach (var kind in (string[])[.. kinds_, "leagues", "leaderboards", "dailyChallenge"]) Write(kind, rules =>
        {
            if (rules["order"] is JsonArray order) order.RemoveAt(0);
            (rules["when"] ?? rules["country"] ?? rules)["begins"] = $"{Calendar.Now.AddSeconds(-1):O}";
        });
        // Coins grow with the player's level. The friends' programme runs for ever; of the team event only a version is read here.
        Assert.Equal(["co-op", "referral"], Told(pid).Where(now => !Regex.IsMatch(now.Value.What, "4320|10800")).Select(now => now.Key));
    }
}
