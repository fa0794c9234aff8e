/*
 * Measures players against long tasks and pays for the stars they reach. Progress comes from two
 * places: AchievementsState holds what OnLogin and OnGameFinished add up, and the rest is read
 * from the player and the items whenever Count is asked. Login, receipts, profiles and the read
 * route all pass through Tell, which writes progress and taken stars into the answer. Take pays
 * one star a call, in the order of the task's quantities.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Inventory;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Achievements;

public sealed class AchievementsState : PlayerState
{
    /// <summary>
    /// Running totals. The days are those with a login, and they needn't follow one another.
    /// </summary>
    public int homes, sixes, days;
    /// <summary>Days since 1970.</summary>
    public long lastDay;
    /// <summary>By task, how much the last star that was taken had needed.</summary>
    public Dictionary<string, int> rewarded = [];
}

/// <summary>Long tasks that everybody has, with three stars each. Every star is taken once.</summary>
public sealed partial class AchievementsFeature(PlayerStates states, Items items, Grants grants, ContentFiles content) : Feature
{
    private const string Id = "all", Variant = "2";
    private const long Day = 86_400;

    /// <summary>
    /// Lets the content name what a task counts by word instead of number.
    /// </summary>
    [JsonConverter(typeof(JsonStringEnumConverter<Counted>))]
    private enum Counted { Won, Homes, Captures, Sixes, Streak, WithFriends, Things, Days }

    private sealed record Star(long Coins = 0, long Cash = 0, long Xp = 0);
    private sealed record Task(Counted Counts, int[] Quantity);

    private sealed record Deeds(Dictionary<string, Star> Rewards, Dictionary<string, Task> Tasks) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            // Take uses one index for both a task's quantities and the rewards, so their numbers
            // must match. Quantities must also rise strictly from at least 1: [5, 10, 10] fails
            // because Distinct shortens it, [10, 5] because Order turns it round.
            if (Tasks.Values.Any(task => task.Quantity.Length != Rewards.Count || task.Quantity[0] < 1 || !task.Quantity.SequenceEqual(task.Quantity.Order().Distinct()))) throw new JsonException("Every star takes more than the one before");
        }
    }

    private readonly Content<Deeds> deeds_ = content.Open<Deeds>("achievements");

    public override void Map(Routes routes)
    {
        routes.Read("/user/fetchAchievementData", call => Tell(call.Player, JSONNode.Object()));
        routes.Change("/user/collectAchievementReward", Take);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        // Whole days since 1970, so a new day begins at midnight UTC.
        var (state, today) = (states.Read<AchievementsState>(call.Pid), ServerTime.Now.ToUnixTimeSeconds() / Day);
        // A second login on the same day adds nothing, and a gap of some days doesn't set the
        // count back.
        if (state.lastDay != today)
        {
            (state.lastDay, state.days) = (today, state.days + 1);
            states.Save(state);
        }
        var document = Document();
        // The first 16 hex digits of the hash of the document's text. Any change to tasks or
        // rewards thus gives a new version without anybody having to raise a number.
        var version = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(document.ToString())))[..16];
        // A client that names the current version gets null in place of the document, as it has
        // that already.
        user["achievementConfig"] = Node(("version", version), ("config", call["achievementConfigVersion"] == version ? null : document));
        user["achievementNotifValues"] = JSONNode.Array([.5f, 1]);
        Tell(call.Player, user);
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => Tell(call.Player, receipt);
    public override void OnProfile(Player player, JSONNode profile) => Tell(player, profile);

    /// <summary>
    /// Adds just the two totals that the state keeps for games; Count takes wins, captures and
    /// streaks from the player.
    /// </summary>
    public override void OnGameFinished(GameResult result)
    {
        var state = states.Read<AchievementsState>(result.Pid);
        state.homes += result.Homes;
        state.sixes += result.Sixes;
        states.Save(state);
    }

    /// <summary>
    /// The total so far for one kind. Private games are summed over all rules. Things are items
    /// that the catalogue knows, that aren't free and that aren't emoji; an id that the catalogue
    /// lacks doesn't match the pattern and isn't counted. The last arm serves Days.
    /// </summary>
    private int Count(Player player, AchievementsState state, Counted what) => what switch
    {
        Counted.Won => (int)player.GamesWon,
        Counted.Homes => state.homes,
        Counted.Captures => (int)player.Captures,
        Counted.Sixes => state.sixes,
        Counted.Streak => player.Games.bestStreak,
        Counted.WithFriends => player.Games.rules.Values.Sum(played => played.GetValueOrDefault((int)GameType.TYPE_PRIVATE)),
        Counted.Things => items.Levels(player.Pid).Sum(kind => kind.Value.Keys.Count(id => Catalogue.Shipped.Find(kind.Key, id) is { IsFree: false, Kind: not "emoji" })),
        _ => state.days,
    };

    /// <summary>
    /// Writes into the node it is given and returns that same node, so callers can add to an answer
    /// or start with an empty one.
    /// </summary>
    private JSONNode Tell(Player player, JSONNode answer)
    {
        var state = states.Read<AchievementsState>(player.Pid);
        answer["achievementId"] = Id;
        // The "reward" here is the quantity of the last star taken, or 0 before the first.
        answer["achievementData"] = Node([.. deeds_.Always.Tasks.Select(task => (task.Key, Node(("progress_quantity", Count(player, state, task.Value.Counts)), ("reward", state.rewarded.GetValueOrDefault(task.Key)))))]);
        return answer;
    }

    private static JSONNode Node(params ReadOnlySpan<(string Key, JSONNode? Value)> values)
    {
        var node = JSONNode.Object();
        foreach (var (key, value) in values) node[key] = value;
        return node;
    }

    /// <summary>As clients read it: each task names its texts, and what its stars take and bring.</summary>
    private JSONNode Document()
    {
        // Quantities and reward names are matched by position: the first quantity belongs to the
        // first key of the rewards. Both stand under the same variant key.
        var (tasks, rewards) = (deeds_.Always.Tasks, deeds_.Always.Rewards);
        return Node(
            ("achievements", Node((Id, tasks.Keys.ToArray()))),
            ("tasks", Node([.. tasks.Select(task => (task.Key, Node(
                ("title", task.Key), ("label", $"ACHIEVEMENT_{task.Key.ToUpperInvariant()}"), ("description", $"ACHIEVEMENT_{task.Key.ToUpperInvariant()}_TEXT"),
                ("quantity", Node((Variant, task.Value.Quantity))), ("reward", Node((Variant, rewards.Keys.ToArray()))))))])),
            ("rewards", Node([.. rewards.Select(star => (star.Key, Node(("coins", star.Value.Coins), ("cash", star.Value.Cash), ("xp", star.Value.Xp))))])));
    }

    private JSONNode Take(ApiCall call)
    {
        var (id, state) = (call["task_id"], states.Read<AchievementsState>(call.Pid));
        if (!deeds_.Always.Tasks.TryGetValue(id, out var task)) throw new ApiException(ReturnCode.BadParams, "No such task");
        // Finds how many stars are taken from the quantity last paid. With quantities [5, 20, 50]
        // and 20 paid, two are not above 20, so the next star has index 2 and needs 50.
        var stars = task.Quantity.Count(quantity => quantity <= state.rewarded.GetValueOrDefault(id));
        // The test for the last star comes first, because the index would otherwise run past the
        // end. A star not yet reached gets the same refusal as one already taken.
        if (stars == task.Quantity.Length || Count(call.Player, state, task.Counts) < task.Quantity[stars]) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        // Moves on by one star, even if progress has passed several; the others take further
        // calls.
        state.rewarded[id] = task.Quantity[stars];
        states.Save(state);
        var star = deeds_.Always.Rewards.Values.ElementAt(stars);
        // The reason names task and star, counted from 1, so each star has its own.
        grants.Give(call, $"achievement {id} {stars + 1}", Reward.Of(star.Coins, star.Cash, star.Xp));
        return Tell(call.Player, JSONNode.Object());
    }
}
