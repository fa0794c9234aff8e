using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Pass;

public enum Track { Free, Gold, Diamond }

/// <summary>One season of the pass.</summary>
/// <param name="Title">The name of a text.</param>
/// <param name="Theme">The season's folder in Themes: the scene, and texts that the game doesn't know.</param>
/// <param name="ThemeVersion">A number that rises with each change in the season's folder.</param>
/// <param name="Tiers">For each tier, the rewards for everybody, then those for the owners of the gold and of the diamond pass.</param>
public sealed record Season(string Title, string Theme, uint ThemeVersion, Reward[][] Tiers) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Tiers.Any(tier => tier.Length != Enum.GetValues<Track>().Length)) throw new JsonException("Each tier has a reward on every track");
    }
}

/// <summary>The rules of all seasons.</summary>
/// <param name="Begins">The start of the first season. Each lasts <paramref name="Days"/> days, and the next follows at once.</param>
/// <param name="Order">The seasons' files; after the last one the first comes again.</param>
/// <param name="Points">The points that each tier takes after the one before.</param>
/// <param name="Milestones">Tiers to look forward to.</param>
/// <param name="PointsPerCash">How many points of a tier that is skipped one cash pays.</param>
/// <param name="Discounts">By percent, the prices for whoever has got such a discount from a tier.</param>
/// <param name="Popups">How often the season shows itself.</param>
public sealed record SeasonRules(DateTimeOffset Begins, double Days, string[] Order, int UnlockLevel, int PointsPerDay, PassPoints Tasks, int[] Points,
    int[] Milestones, int PointsPerCash,
    Dictionary<string, PassPrice> Prices, Dictionary<int, Dictionary<string, PassPrice>> Discounts, LuckyDropRules LuckyDrop, FriendPresent FriendPresent,
    PassPopups Popups) : IJsonOnDeserialized
{
    /// <summary>The cash that it costs to skip a tier.</summary>
    public int CashFor(int tier) => (Points[tier - 1] + PointsPerCash - 1) / PointsPerCash;

    public void OnDeserialized()
    {
        if (Days <= 0 || Order.Length == 0 || PointsPerCash <= 0 || Points.Any(points => points <= 0))
            throw new JsonException("A season lasts some time, and each tier takes some points");
        if (Discounts.Values.Prepend(Prices).Any(prices => new[] { Seasons.Gold, Seasons.Diamond, Seasons.GoldToDiamond }.Except(prices.Keys).Any()))
            throw new JsonException($"{Seasons.Gold}, {Seasons.Diamond} and {Seasons.GoldToDiamond} have a price, also with a discount");
        if (Discounts.Keys.Any(percent => percent is <= 0 or >= 100)) throw new JsonException("A discount is some percent");
        if (LuckyDrop.Points <= 0 || LuckyDrop.Count < 0) throw new JsonException("A lucky drop takes some points");
    }
}

/// <summary>The points that a game earns.</summary>
public sealed record PassPoints(int Game, int Win, int Home, int Capture, int Six = 0, int Power = 0);

/// <summary>The price of a pass.</summary>
/// <param name="Amount">The price in rupees, then in dollars.</param>
public sealed record PassPrice(double[] Amount) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Amount is not [> 0, > 0]) throw new JsonException("A price is in rupees and in dollars");
    }
}

/// <summary>
/// The rules of lucky drops, for whoever has reached the last tier: every <paramref name="Points"/> points bring a reward, <paramref name="Count"/>
/// times at most.
/// </summary>
public sealed record LuckyDropRules(int Points, int Count, Reward Reward);

/// <summary>The rules for popups of the season.</summary>
/// <param name="ValueEvery">Seconds after which a player without a pass is told again what it would have brought.</param>
/// <param name="SeasonEvery">Seconds between two showings of the new season.</param>
/// <param name="SeasonTimes">How often the new season is shown.</param>
public sealed record PassPopups(int ValueEvery, int SeasonEvery, int SeasonTimes);

/// <summary>The reward for friends of whoever buys a pass.</summary>
/// <param name="Most">How many such rewards a player can get in a season.</param>
public sealed record FriendPresent(int Most, Reward Reward);

/// <summary>Knows which season it is. One follows the other by itself.</summary>
[Service]
public sealed class Seasons(ContentFiles content, Database database, ILogger<Seasons> log)
{
    public const string Gold = "season_gold", Diamond = "season_diamond", GoldToDiamond = "season_gold_to_diamond";
    /// <summary>The type under which clients fetch the seasons' bundles.</summary>
    public const string Themes = "tokkarapass";

    private readonly ToldContent<SeasonRules> rules_ = new(content, database, "seasons");
    private readonly Rotation<Season> seasons_ = new(content, database, "season");

    public SeasonRules Rules => rules_.Always;
    private Schedule Schedule => new(Rules.Begins, 24 * Rules.Days, Rules.Days, Rules.Order);
    public Turn<Season> Now => seasons_.Open(seasons_.Last(Schedule, ServerTime.Now));
    public Turn<Season> Find(int number) => seasons_.Open(seasons_.Find(Schedule, number, ServerTime.Now));

    /// <summary>The seasons whose place another one has taken, because another beginning has cut them short.</summary>
    public IEnumerable<int> CutFor(int number) => seasons_.CutFor(number);

    /// <summary>The rules as the player was told them.</summary>
    public SeasonRules RulesFor(string pid) => rules_.For(pid);

    private sealed record Written(SeasonRules Rules, Turn<Season> Now, Turn<Season> Next, JSONNode Config, string Version);
    private volatile Written? written_;

    /// <summary>The season and the next one, as clients read them; none for those who know them.</summary>
    public JSONNode SeasonsFor(string pid, string known = "")
    {
        var (rules, now) = (rules_.Tell(pid), Now);
        var next = seasons_.Open(seasons_.Next(Schedule, ServerTime.Now)!.Value);
        if (written_ is not { } written || written.Rules != rules || written.Now != now || written.Next != next)
        {
            var config = new TokkaraPassConfig { data = { [$"{now.Number}"] = EventOf(now), [$"{next.Number}"] = EventOf(next) } };
            config.version = DocumentVersion.Number(config);
            written_ = written = new(rules, now, next, Records.ToNode(config).Fix(), $"{config.version}");
        }
        return written.Version == known ? JSONNode.None : written.Config;
    }

    private TokkaraPassEvent EventOf(Turn<Season> season) => new()
    {
        start_time = season.From.ToUnixTimeMilliseconds(), end_time = season.Until.ToUnixTimeMilliseconds(), unlockLevel = Rules.UnlockLevel,
        variants = { ["2"] = VariantOf(season.Value) },
        rewards = [.. season.Value.Tiers.SelectMany(tier => tier).Append(Rules.LuckyDrop.Reward).Select(reward => reward.ToNode())],
    };

    private TokkaraPassVariant VariantOf(Season season)
    {
        var rules = Rules;
        var variant = new TokkaraPassVariant
        {
            dayProgressLimit = rules.PointsPerDay, PriceInfo = Price(Gold),
            DPriceInfo = new() { goldInfo = Price(Gold), diamondInfo = Price(Diamond), diamondWithGoldPurchasedInfo = Price(GoldToDiamond) },
            milestone = rules.Milestones,
            tasks = [.. from task in new[]
            {
                ("win", "WIN_GAME_TOKEN", rules.Tasks.Win), ("play", "PLAY_GAME_TOKEN", rules.Tasks.Game),
                ("home", "REACH_HOME_TOKEN", rules.Tasks.Home), ("kill", "KILL_PAWN_TOKEN", rules.Tasks.Capture),
                ("power", "USE_POWER_TOKEN", rules.Tasks.Power), ("six", "ROLL_SIX_TOKEN", rules.Tasks.Six),
            }
                        where task.Item3 > 0 select new TokkaraPassTaskData { id = task.Item1, name = task.Item2, point = task.Item3 }],
            theme = new()
            {
                themeName = season.Title, assetBundleName = season.Theme, version = season.ThemeVersion,
                crc = ShippedBundles.ChecksumOf(Themes, season.Theme),
            },
            friendRewardInfo = new() { coins = (int)rules.FriendPresent.Reward.Coins, cash = (int)rules.FriendPresent.Reward.Cash },
            valuePopupInterval = rules.Popups.ValueEvery, newSeasonPopupFrequency = rules.Popups.SeasonEvery, newSeasonPopupLimit = rules.Popups.SeasonTimes,
            luckyDropConfig = new()
            {
                rewards = [3 * season.Tiers.Length + 1], pointsRequiredPerDrop = rules.LuckyDrop.Points, dropCount = rules.LuckyDrop.Count,
            },
        };
        variant.tiers[0] = new();
        if (season.Tiers.Length > rules.Points.Length)
            log.LogWarning("{Season} has {Tiers} tiers, and \"points\" of seasons.json only {Points}: nobody can reach the others",
                season.Title, season.Tiers.Length, rules.Points.Length);
        for (var i = 0; i < Math.Min(season.Tiers.Length, rules.Points.Length); i++)
            variant.tiers[i + 1] = new()
            {
                tasksPointsRequired = rules.Points[i], tierSkipPurchaseAmount = rules.CashFor(i + 1), rewards = [3 * i + 1],
                tokkaraPassRewards = [3 * i + 2], diamondPassRewards = [3 * i + 3],
            };
        return variant;
    }

    private DPWithDiscountPriceInfo Price(string id) => new()
    {
        pkgId = id, amount = Rules.Prices[id].Amount,
        discounts = Rules.Discounts.ToDictionary(discount => $"{discount.Key}", discount => new TokkaraPassPriceInfo
        {
            pkgId = $"{id}_{discount.Key}", discountPkgId = id, offerPercent = discount.Key, amount = discount.Value[id].Amount,
        }),
    };

    /// <summary>The pass that is sold as a product, with or without a discount: "season_gold_20" is "season_gold".</summary>
    public static string PassIn(string product) =>
        product.LastIndexOf('_') is var end and > 0 && int.TryParse(product[(end + 1)..], out _) ? product[..end] : product;
}
