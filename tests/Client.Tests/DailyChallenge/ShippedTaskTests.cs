/*
 * Proves that every task and medal in the shipped content can be done, by doing it. Find collects
 * the tasks from the embedded JSON. Play then runs games of each kind in worlds of its own, alone
 * and among friends, and reads from the stored state whether the tasks moved. DoOutsideGames and
 * FollowButtons use this class's own client and server instead: the first compares the wanted
 * deeds with those that deeds_ has heard of, the second taps the way to a table and asks the task
 * whether it counts. Each returns descriptions of what failed, so that one run reports all of it.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Duzu.Backend.Achievements;
using Duzu.Backend.Chests;
using Duzu.Backend.DailyChallenge;
using Duzu.Backend.Tests;
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

/// <summary>Plays whatever the content of any feature names by a "deed", and medals that want a kind of game. What is added there is played, too.</summary>
public sealed class ShippedTaskTests : SlowTable
{
    /// <summary>
    /// Chance decides what happens in a game, so a kind is tried up to this often before its tasks
    /// are reported.
    /// </summary>
    private const int MostGames = 40;

    /// <summary>
    /// HasMoved gets a player's id and reads the stored state anew at each call, so it can be asked
    /// after every game.
    /// </summary>
    private sealed record Asked(string Name, PlayedAt Where, Func<string, bool> HasMoved);

    private sealed class Deeds : Backend.Feature
    {
        public readonly HashSet<QuestDeed> Seen = [];
        public override void OnDeed(string pid, QuestDeed deed) => Seen.Add(deed);
    }

    /// <summary>
    /// Field initialisers run before the base constructor, so this is set even if Replace is called
    /// from there. The server and DoOutsideGames must share this one instance.
    /// </summary>
    private readonly Deeds deeds_ = new();

    protected override void Replace(IServiceCollection services)
    {
        base.Replace(services);
        services.AddSingleton<Backend.Feature>(deeds_);
    }

    [Fact]
    public void Whatever_is_asked_for_can_be_done_alone_and_at_friends_tables_and_buttons_lead_there()
    {
        // Takes every embedded JSON file, so new content is covered without a change here. The
        // last five characters cut off are ".json". Tasks are equal by deed, rule, type and bet,
        // so Distinct leaves each combination to be played once.
        var named = typeof(ContentFiles).Assembly.GetManifestResourceNames().Where(name => name.EndsWith(".json", StringComparison.Ordinal))
            .SelectMany(name => Find(JsonNode.Parse(QuietDays.Shipped(name[..^5]), documentOptions: new() { CommentHandling = JsonCommentHandling.Skip })))
            .Distinct().ToArray();
        // Relies on the order of QuestDeed: whatever stands before Chest is done in games, the
        // rest outside them. A new deed has to be put on the right side of it.
        var inGames = named.Where(task => task.Deed < QuestDeed.Chest).ToArray();
        var medals = Service<ContentFiles>().Open<Medals>("achievements").Always.Tasks;
        string[] wrong =
        [
            .. Play(inGames, medals, areFriends: false).Select(task => $"Alone: {task}"),
            .. Play(inGames, medals, areFriends: true).Select(task => $"Among friends: {task}"),
            .. DoOutsideGames(named.Except(inGames).Select(task => task.Deed)
                .Concat(Enum.GetValues<QuestDeed>().Where(deed => medals.Values.Any(medal => $"{medal.Counts}" == $"{deed}")))),
            .. FollowButtons(Service<ContentFiles>().Open<ChallengePlan>("dailyChallenge").Always.Buckets.SelectMany(tasks => tasks)),
        ];
        Assert.True(wrong.Length == 0, string.Join('\n', wrong));
    }

    [Fact]
    public void Nobody_is_asked_for_a_game_that_opens_later()
    {
        static JsonNode Read(string name) => JsonNode.Parse(QuietDays.Shipped(name), documentOptions: new() { CommentHandling = JsonCommentHandling.Skip })!;
        var games = Read("login")["ruleUI"]!;
        // A plan is any file with an unlockLevel. Its tasks stand in the file itself and in those
        // that its "order" names; names without a file are passed over. A rule with uLvl 6 in a
        // plan that opens at 4 would be reported. A rule that ruleUI doesn't list gives null, and
        // as no comparison with null is true, such a task passes.
        var early = from name in typeof(ContentFiles).Assembly.GetManifestResourceNames()
                    where name.EndsWith(".json", StringComparison.Ordinal) && Read(name[..^5]) is JsonObject all && all.ContainsKey("unlockLevel")
                    let plan = Read(name[..^5])
                    from part in (plan["order"]?.AsArray().Select(other => $"{other}") ?? []).Prepend(name[..^5])
                    where typeof(ContentFiles).Assembly.GetManifestResourceInfo(part + ".json") != null
                    from task in Find(Read(part))
                    where games[$"{(int)task.Where.Rule}"]?["uLvl"]!.GetValue<int>() > plan["unlockLevel"]!.GetValue<int>()
                    select $"{part}: {task}";
        Assert.Empty(early);
    }

    /// <summary>
    /// Walks the whole tree, also below a task that was found, and yields nothing for plain values
    /// and null. A missing rule or type becomes NONE and a missing bet 0, which stand for any game.
    /// A misspelt deed, rule or type makes Enum.Parse throw, and so fails the test.
    /// </summary>
    private static IEnumerable<(QuestDeed Deed, PlayedAt Where)> Find(JsonNode? node)
    {
        // The friends' programme also pays for who has come, or has paid.
        if (node is JsonObject && node["deed"]?.GetValue<string>() is { } deed and not ("Invite" or "Buy"))
            yield return (Enum.Parse<QuestDeed>(deed), new(Enum.Parse<RuleType>(node["rule"]?.GetValue<string>() ?? "NONE"),
                Enum.Parse<GameType>(node["type"]?.GetValue<string>() ?? "NONE"), node["bet"]?.GetValue<long>() ?? 0));
        foreach (var part in node switch { JsonObject all => all.Select(part => part.Value), JsonArray all => all, _ => [] })
            foreach (var found in Find(part)) yield return found;
    }

    /// <summary>Returns the tasks and medals that haven't moved in any game of the kind that they name.</summary>
    private static IEnumerable<string> Play((QuestDeed Deed, PlayedAt Where)[] tasks, Dictionary<string, Medal> medals, bool areFriends)
    {
        using var world = new GameWorld();
        // Players have them all at once, and no others come.
        world.SetContent("dailyChallenge", QuietDays.Shipped("dailyChallenge").Replace("\"unlockLevel\": 4", "\"unlockLevel\": 99"));
        // Gives a player all tasks at once, in the order of the array, since HasMoved finds them
        // by the same index. The goal of 1000 keeps them from being finished, so any count above 0
        // means progress.
        void Deal(string pid) => world.Change(() =>
        {
            var state = world.States.Read<ChallengeState>(pid);
            state.buckets = [.. tasks.Select(task => new BucketState { number = 1, what = $$"""
                { "deed": "{{task.Deed}}", "count": 1000, "stars": 1, "reward": {}, "rule": "{{task.Where.Rule}}", "type": "{{task.Where.Type}}", "bet": {{task.Where.Bet}} }
                """ })];
            world.States.Save(state);
        });
        // Medals that name no rule, type or bet are left out here, as any game would do for them.
        List<Asked> open =
        [
            .. tasks.Select((task, i) => new Asked($"{task}", task.Where, pid => world.States.Read<ChallengeState>(pid).buckets[i].count > 0)),
            .. medals.Select(medal => new Asked(medal.Key, new(medal.Value.Rule, medal.Value.Type, medal.Value.Bet),
                pid => world.States.Read<AchievementsState>(pid).counts.ContainsKey(medal.Key))).Where(medal => medal.Where != default),
        ];
        // The array is a copy, needed because open shrinks inside the loop. High bets come first:
        // a game can move tasks of other kinds too, and these then need no game of their own.
        foreach (var where in open.Select(task => task.Where).Distinct().OrderByDescending(where => where.Bet).ToArray())
        {
            var rule = where.Rule == RuleType.NONE ? RuleType.CLASSIC : where.Rule;
            var type = where.Type == GameType.NONE ? GameType.TYPE_1v1 : where.Type;
            // Picks the first bet on offer that isn't below the task's: with 100, 500 and 1000 on
            // offer, a task for 300 is played at 500. If none is high enough, the result is 0.
            var bet = world.Server.Offer.Bets[(int)rule][(int)(areFriends ? GameType.TYPE_PRIVATE : type)].Select(row => (long)row[0])
                .FirstOrDefault(bet => bet >= where.Bet);
            // Friends don't play for every bet, and nobody plays with them alone.
            if (areFriends ? bet == 0 : type == GameType.TYPE_PRIVATE) open.RemoveAll(task => task.Where == where);
            for (var game = 0; game < MostGames && open.Exists(task => task.Where == where); game++)
            {
                // New players for each game, so that progress can only stem from this one. Alone
                // it takes one; friends must fill the table, with two for 1v1 and four otherwise.
                var players = Enumerable.Range(0, !areFriends ? 1 : type == GameType.TYPE_1v1 ? 2 : 4).Select(_ => world.NewPlayer(bet)).ToArray();
                foreach (var player in players) Deal(player.Pid);
                if (areFriends) players[0].OpenPrivateTable(rule, type == GameType.TYPE_2v2 ? type : GameType.TYPE_PRIVATE, bet);
                else players[0].Join(rule, type, bet);
                // The friends need the room's id, so the first player's table has to be open
                // before they join.
                foreach (var friend in players[1..]) friend.Join(rule, GameType.TYPE_PRIVATE, bet, players[0].Game!.RoomId);
                if (areFriends) players[0].Say(new GameStartActionPacket(false, 0));
                world.PassUntil(() => players.All(player => player.Game!.IsGameOver));
                // Progress of any one player is enough, as only one of them may have won. Tasks of
                // other kinds that moved as well are crossed off, too.
                open.RemoveAll(task => players.Any(player => task.HasMoved(player.Pid)));
            }
        }
        return open.Select(task => task.Name);
    }

    /// <summary>Does what counts outside games, as the only player on the server. Returns the deeds that couldn't be done.</summary>
    private IEnumerable<string> DoOutsideGames(IEnumerable<QuestDeed> named)
    {
        Levels.Reach(backend, 4);
        WinGames(1, prize: 100_000);
        var clip = new Dictionary<string, string> { ["placementId"] = AdsController.RewardedPlacements.QUEST_WATCH_ADS, ["guid"] = "1" };
        foreach (var (path, request) in new (string, object)[]
        {
            ("/user/openChest", new OpenChest { slot_id = "1", chest_type = $"{ChestType.STARTER}", cash_amount = 9 }), ("/user/tryResultShare", new { }),
            ("/user/claimDailyStoreRewards", new ClaimStoreReward { assetType = "coins" }),
            ("/payment/ClientOfferWallReward", WatchedClip.Of(Player.Pid, Player.AccessToken, "1", 1, clip)),
            ("/user/onLuckySpinner", new UseSpinner { spinnerType = $"{SpinnerType.normalSpinner}" }),
        })
        {
            // The call can only finish while the stage goes on, which Await sees to. What the
            // answer says isn't looked at: a deed counts as done only if it reached deeds_.
            var answer = Server.Call<DummyPayload>(path, request);
            LoopbackServer.Await(stage, () => answer.IsCompleted);
        }
        return named.Distinct().Except(deeds_.Seen).Select(deed => $"Alone: {deed}");
    }

    /// <summary>Returns the daily tasks whose "Play" button leads to a game that doesn't count for them.</summary>
    private List<string> FollowButtons(IEnumerable<DailyTask> all)
    {
        var (tasks, wrong) = (all.Where(task => task.IsInGames).DistinctBy(task => task.Where).ToArray(), new List<string>());
        // Leaves a finished game behind for the buttons that simply start the next one. As that
        // repeats the last game, such a task must also take default, which names no rule, type or
        // bet.
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        PlayOn(() => Game.IsGameOver);
        // The next game is like the last one, whatever that was.
        wrong.AddRange(tasks.Where(task => ChallengeRoute.ShouldStartNextGameForOnlineCta(task.Route.Split('.')) && !task.Takes(default))
            .Select(task => $"After a game: {task.Where}"));
        foreach (var task in tasks)
        {
            // Each task starts from a quiet lobby: the last table is left and its popups are
            // hidden, as they could cover the start popup that the route opens.
            Match.Disconnect(true);
            Await(() => InLobby);
            stage.Advance(1);
            PopupController.Instance.HideAllActivePopups();
            ChallengeRoute.Follow(task.Route, task.Bet, mayInterrupt: false);
            stage.Advance(1);
            Tap("StartButton");
            AwaitGame();
            // Asks the task about the table that was really joined, so a wrong rule, type or bet
            // on the way there is noticed.
            if (!task.Takes(new(Game.RuleType, Game.GameType, Game.BetAmount))) wrong.Add($"From the lobby: {task.Where}");
        }
        return wrong;
    }
}
