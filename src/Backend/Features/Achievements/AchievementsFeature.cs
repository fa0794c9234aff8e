using System.Globalization;

namespace Duzu.Backend.Achievements;

public sealed class AchievementsState : PlayerState
{
    public int homes, sixes, days, daysInRow;
    /// <summary>The day of the last visit, counted from 1970 by the player's own time, and how far that time is ahead of Greenwich, in milliseconds.</summary>
    public long lastDay, zone;
    /// <summary>For each medal, the count that this feature keeps, as it isn't known from elsewhere.</summary>
    public Dictionary<string, int> counts = [];
    /// <summary>The number of stars that were taken, by medal.</summary>
    public Dictionary<string, int> stars = [];
    /// <summary>For each medal, the count that its last collected star needed. Only earlier versions stored this.</summary>
    public Dictionary<string, int> rewarded = [];
}

/// <summary>Gives stars for long tasks that everybody has, three for each. Every star is taken once.</summary>
public sealed partial class AchievementsFeature(PlayerStates states, Items items, Friendships friends, Features features, Grants grants, ContentFiles content,
    Database database) : Feature
{
    private const string Id = "all", Variant = "2";
    /// <summary>How many hours places are ahead of Greenwich, at most and at least, and how many days their dates differ at most.</summary>
    private const int EarliestZone = 14, LatestZone = -12, MostDaysApart = 2;

    private readonly ToldContent<Medals> medals_ = new(content, database, "achievements");
    private volatile Document? document_;

    public override void Map(Routes routes)
    {
        routes.Read("/user/fetchAchievementData", call => AddMedals(call.Player, JSONNode.Object()));
        routes.Change("/user/collectAchievementReward", Take);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var (state, zone) = (states.Read<AchievementsState>(call.Pid), ZoneOf(call));
        var (today, isNews) = (DayIn(zone), CountOldStars(state));
        // A day farther ahead was counted by a wrong clock.
        if (today > state.lastDay || today < state.lastDay - MostDaysApart)
        {
            // Over the date line a day goes by that nobody has missed.
            var isNext = today > state.lastDay && Math.Min(today, DayIn(state.zone)) <= state.lastDay + 1;
            (state.daysInRow, state.lastDay, state.zone, state.days) = (isNext ? state.daysInRow + 1 : 1, today, zone, state.days + 1);
            Add(state, medal => medal.Counts switch { Counted.DaysInRow => state.daysInRow, Counted.League => features.FindLeague(call.Pid), _ => 0 });
            isNews = true;
        }
        // A second visit on the same day writes nothing, and keeps nobody waiting.
        if (isNews) states.Save(state);
        var document = Describe(medals_.Tell(call.Pid));
        user["achievementConfig"] = Node(("version", document.Version),
            ("config", call["achievementConfigVersion"] == document.Version ? null : document.Content));
        user["achievementNotifValues"] = JSONNode.Array([.5f, 1]);
        AddMedals(call.Player, user);
    }

    private AchievementsState Read(string pid)
    {
        var state = states.Read<AchievementsState>(pid);
        CountOldStars(state);
        return state;
    }

    /// <returns>Whether there were stars as earlier versions kept them: they must be saved before the player is told other medals.</returns>
    private bool CountOldStars(AchievementsState state)
    {
        if (state.rewarded.Count == 0) return false;
        var tasks = medals_.For(state.Pid).Tasks;
        foreach (var (id, needed) in state.rewarded)
            state.stars[id] = tasks.TryGetValue(id, out var medal) ? medal.Quantity.Count(quantity => quantity <= needed) : 0;
        state.rewarded = [];
        return true;
    }

    private static long DayIn(long zone) => (ServerTime.Now.ToUnixTimeMilliseconds() + zone) / ServerTime.Day;

    private static long ZoneOf(ApiCall call) => long.TryParse(call["client_time"], CultureInfo.InvariantCulture, out var time)
        ? Math.Clamp(time - ServerTime.Now.ToUnixTimeMilliseconds(), LatestZone * ServerTime.Hour, EarliestZone * ServerTime.Hour)
        : 0;

    public override void OnReceipt(ApiCall call, JSONNode receipt) => AddMedals(call.Player, receipt);
    public override void OnProfile(Player player, JSONNode profile) => AddMedals(player, profile);
    public override void OnPurchase(ApiCall call, string pack, JSONNode result) => AddMedals(call.Player, result);
    public override void OnThingBought(ApiCall call, JSONNode answer) => AddMedals(call.Player, answer);

    public override void OnGameFinished(GameResult result)
    {
        var state = Read(result.Pid);
        state.homes += result.Homes;
        state.sixes += result.Sixes;
        Add(state, medal => medal.In(result));
        states.Save(state);
    }

    public override void OnDeed(string pid, QuestDeed deed)
    {
        if (!Enum.TryParse<Counted>($"{deed}", out var counted)) return;
        var state = Read(pid);
        Add(state, medal => medal.Counts == counted ? 1 : 0);
        states.Save(state);
    }

    public override void OnLeague(string pid, int league)
    {
        var state = Read(pid);
        Add(state, medal => medal.Counts == Counted.League ? league : 0);
        states.Save(state);
    }

    private void Add(AchievementsState state, Func<Medal, int> find)
    {
        foreach (var (id, medal) in medals_.Always.Tasks)
            if (medal.IsKept && find(medal) is > 0 and var added)
                state.counts[id] = state.counts.GetValueOrDefault(id) is var before && medal.IsBest ? Math.Max(before, added) : before + added;
    }

    private Func<string, Medal, int> CountsOf(Player player, AchievementsState state)
    {
        // The player's things are looked up once: many medals ask for them.
        var things = new Lazy<Item[]>(() => [.. items.Levels(player.Pid).SelectMany(kind => kind.Value.Keys.Select(id => Catalogue.Shipped.Find(kind.Key, id)))
            .OfType<Item>().Where(item => item is { IsFree: false, Kind: not "emoji" })]);
        // Things that were lent for clips count for medals that clients count, too.
        var clips = new Lazy<ItemClipsState>(() => states.Read<ItemClipsState>(player.Pid));
        return (id, medal) => medal.IsKept ? state.counts.GetValueOrDefault(id) : medal.Counts switch
        {
            Counted.Played => player.Games.Played,
            Counted.Won => (int)player.GamesWon,
            Counted.Homes => state.homes,
            Counted.Captures => (int)player.Captures,
            Counted.Sixes => state.sixes,
            Counted.Streak => player.Games.bestStreak,
            Counted.WithFriends => player.Games.WithFriends,
            Counted.Earned => (int)Math.Min(player.Earnings, int.MaxValue),
            Counted.Level => player.Level,
            Counted.Things => things.Value.Count(item => (medal.Kind.Length == 0 || medal.Kind == item.Kind)
                && (medal.Rarity.Length == 0 || medal.Rarity == item.Rarity)) + (medal.Title.Length > 0 ? clips.Value.lent.GetValueOrDefault(medal.Kind) : 0),
            Counted.Friends => friends.CountFriends(player.Pid),
            _ => state.days,
        };
    }

    /// <summary>The count that a medal needs for a number of stars: clients know by it how many stars were taken.</summary>
    private static int NeededBy(int stars, Medal medal) => stars == 0 ? 0 : medal.Quantity[stars - 1];

    private JSONNode AddMedals(Player player, JSONNode answer)
    {
        var state = Read(player.Pid);
        var count = CountsOf(player, state);
        answer["achievementId"] = Id;
        answer["achievementData"] = Node([.. medals_.For(player.Pid).Tasks.Select(medal => (medal.Key, Node(
            ("progress_quantity", count(medal.Key, medal.Value)), ("reward", NeededBy(state.stars.GetValueOrDefault(medal.Key), medal.Value)))))]);
        return answer;
    }

    private static JSONNode Node(params ReadOnlySpan<(string Key, JSONNode? Value)> values)
    {
        var node = JSONNode.Object();
        foreach (var (key, value) in values) node[key] = value;
        return node;
    }

    private sealed record Document(Medals Of, JSONNode Content, string Version);

    /// <summary>The medals as clients read them: each names its texts, and what its stars take and bring.</summary>
    private Document Describe(Medals medals)
    {
        if (document_?.Of == medals) return document_;
        static string StarId(string worth, int star) => $"{worth} {star + 1}";
        var content = Node(
            ("localization", JSONNode.Parse(medals.Localization?.ToJsonString() ?? "{}")),
            ("achievements", Node((Id, medals.Tasks.Keys.ToArray()))),
            ("tasks", Node([.. medals.Tasks.Select(task => (task.Key, Node(
                ("title", task.Value.Title.Length > 0 ? task.Value.Title : task.Key), ("label", $"ACHIEVEMENT_{task.Key.ToUpperInvariant()}"),
                ("description", $"ACHIEVEMENT_{(task.Value.Text.Length > 0 ? task.Value.Text : task.Key).ToUpperInvariant()}_TEXT"),
                ("rule", (int)task.Value.Rule), ("type", (int)task.Value.Type), ("bet", task.Value.Bet), ("ranking", task.Value.Ranking ?? []),
                ("quantity", Node((Variant, task.Value.Quantity))),
                ("reward", Node((Variant, task.Value.Quantity.Select((_, star) => StarId(task.Value.Worth, star)).ToArray()))))))])),
            ("rewards", Node([.. from worth in medals.Rewards from star in worth.Value.Index()
                select (StarId(worth.Key, star.Index), Node(("coins", star.Item.Coins), ("cash", star.Item.Cash), ("xp", star.Item.Xp)))])));
        return document_ = new(medals, content.Fix(), DocumentVersion.Of(content));
    }

    private JSONNode Take(ApiCall call)
    {
        var (asked, state, medals) = (call.Read<CollectAchievementReward>(), Read(call.Pid), medals_.For(call.Pid));
        var id = asked.task_id;
        if (!medals.Tasks.TryGetValue(id, out var medal)) throw new ApiException(ReturnCode.BadParams, "No such task");
        var stars = state.stars.GetValueOrDefault(id);
        call.MustHaveSeen(asked.stars, stars, "COLLECTED_ALREADY");
        if (stars == medal.Quantity.Length || CountsOf(call.Player, state)(id, medal) < medal.Quantity[stars])
            throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.stars[id] = stars + 1;
        states.Save(state);
        var star = medals.Rewards[medal.Worth][stars];
        grants.Give(call, $"achievement {id} {stars + 1}", Reward.Of(star.Coins, star.Cash, star.Xp));
        return AddMedals(call.Player, JSONNode.Object());
    }
}
