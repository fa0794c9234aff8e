using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Pass;

public enum Track { Free, Gold, Diamond }

/// <summary>One season of the pass.</summary>
/// <param name="Title">A text.</param>
/// <param name="Theme">Its folder in Themes: the scene, and texts that the game doesn't know.</param>
/// <param name="ThemeVersion">A higher one after each change there.</param>
/// <param name="Tiers">For each of them what everybody gets, then the owners of the gold and of the diamond pass.</param>
public sealed record Season(string Title, string Theme, uint ThemeVersion, Reward[][] Tiers) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Tiers.Any(tier => tier.Length != Enum.GetValues<Track>().Length)) throw new JsonException("Each tier has a reward on every track");
    }
}

/// <summary>What holds for every season.</summary>
/// <param name="Begins">The first one; each lasts so many days, and the next follows at once.</param>
/// <param name="Order">The seasons' files; after the last one the first comes again.</param>
/// <param name="Points">What each tier takes after the one before.</param>
/// <param name="Milestones">Tiers to look forward to.</param>
/// <param name="PointsPerCash">How many points of a tier that is skipped one cash pays.</param>
/// <param name="Discounts">By percent, the prices for whoever has got such a discount from a tier.</param>
public sealed record SeasonRules(DateTimeOffset Begins, double Days, string[] Order, int UnlockLevel, int PointsPerDay, PassPoints Tasks, int[] Points, int[] Milestones, int PointsPerCash,
    Dictionary<string, PassPrice> Prices, Dictionary<int, Dictionary<string, PassPrice>> Discounts, LuckyDropRules LuckyDrop, FriendPresent FriendPresent) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Days <= 0 || Order.Length == 0 || PointsPerCash <= 0 || Points.Any(points => points <= 0)) throw new JsonException("A season lasts some time, and each tier takes some points");
        if (LuckyDrop.Points <= 0 || LuckyDrop.Count < 0) throw new JsonException("A lucky drop takes some points");
    }
}

/// <summary>What a game earns.</summary>
public sealed record PassPoints(int Game, int Win, int Home, int Capture);

/// <param name="Amount">In rupees, then in dollars.</param>
public sealed record PassPrice(double[] Amount);

/// <summary>For whoever has reached the last tier: every so many points, so often.</summary>
public sealed record LuckyDropRules(int Points, int Count, Reward Reward);

/// <summary>For friends of whoever buys a pass.</summary>
/// <param name="Most">In a season.</param>
public sealed record FriendPresent(int Most, Reward Reward);

/// <summary>Which season it is. One follows the other by itself.</summary>
[Service]
public sealed class Seasons(ContentFiles content)
{
    public const string Gold = "season_gold", Diamond = "season_diamond", GoldToDiamond = "season_gold_to_diamond";
    /// <summary>The kind of their bundles.</summary>
    public const string Themes = "tokkarapass";

    private readonly Content<SeasonRules> rules_ = content.Open<SeasonRules>("seasons");
    private readonly Rotation<Season> seasons_ = new(content);

    public SeasonRules Rules => rules_.Always;
    public Turn<Season> Now => Find((int)Math.Floor((ServerTime.Now - Rules.Begins).TotalDays / Rules.Days) + 1);
    public Turn<Season> Find(int number) => seasons_.Find(Rules.Begins, Rules.Days, Rules.Order, number);

    public int CashFor(int tier) => (Rules.Points[tier - 1] + Rules.PointsPerCash - 1) / Rules.PointsPerCash;

    /// <summary>The season and the next one, for clients; null for those who know them.</summary>
    public JSONNode? Describe(string known)
    {
        var (now, data) = (Now, JSONNode.Object());
        foreach (var season in new[] { now, Find(now.Number + 1) }) data[$"{season.Number}"] = Describe(season);
        var version = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(data.ToString())))[..16];
        if (version == known) return null;
        var node = JSONNode.Object();
        (node["version"], node["data"]) = (version, data);
        return node;
    }

    private JSONNode Describe(Turn<Season> season)
    {
        var (rules, node, variant) = (Rules, JSONNode.Object(), JSONNode.Object());
        node["unlock_level"] = rules.UnlockLevel;
        node["rewards"] = JSONNode.Array(season.Value.Tiers.SelectMany(tier => tier).Append(rules.LuckyDrop.Reward).Select(reward => reward.ToNode()));

        var tiers = JSONNode.Object();
        tiers["0"] = JSONNode.Object();
        for (var i = 0; i < season.Value.Tiers.Length; i++)
        {
            var (tier, first) = (JSONNode.Object(), 3 * i + 1);
            (tier["tasksPointsRequired"], tier["tierSkipPurchaseAmount"]) = (rules.Points[i], CashFor(i + 1));
            (tier["rewards"], tier["tokkaraPassRewards"], tier["diamondPassRewards"]) = (new[] { first }, new[] { first + 1 }, new[] { first + 2 });
            tiers[$"{i + 1}"] = tier;
        }
        (variant["tiers"], variant["dayProgressLimit"], variant["milestone"]) = (tiers, rules.PointsPerDay, rules.Milestones);
        variant["tasks"] = JSONNode.Array(new[] { ("WIN_GAME_TOKEN", rules.Tasks.Win), ("PLAY_GAME_TOKEN", rules.Tasks.Game), ("REACH_HOME_TOKEN", rules.Tasks.Home), ("KILL_PAWN_TOKEN", rules.Tasks.Capture) }.Select(task =>
        {
            var one = JSONNode.Object();
            (one["id"], one["name"], one["point"]) = (task.Item1, task.Item1, task.Item2);
            return one;
        }));
        var theme = JSONNode.Object();
        (theme["themeName"], theme["bundle"], theme["version"]) = (season.Value.Title, season.Value.Theme, season.Value.ThemeVersion);
        if (ShippedBundles.ChecksumOf(Themes, season.Value.Theme) is > 0 and var checksum) theme["crc"] = checksum;
        variant["theme"] = theme;
        var prices = JSONNode.Object();
        (prices["goldInfo"], prices["diamondInfo"], prices["diamondWithGoldPurchasedInfo"]) = (Price(Gold), Price(Diamond), Price(GoldToDiamond));
        variant["diamondPrice"] = prices;
        var drop = JSONNode.Object();
        (drop["rewards"], drop["pointsRequiredPerDrop"], drop["dropCount"]) = (new[] { 3 * season.Value.Tiers.Length + 1 }, rules.LuckyDrop.Points, rules.LuckyDrop.Count);
        variant["luckyDrop"] = drop;

        var variants = JSONNode.Object();
        variants["2"] = variant;
        node["variants"] = variants;
        return node;
    }

    private JSONNode Price(string id)
    {
        var (price, discounts) = (Price(id, Rules.Prices[id]), JSONNode.Object());
        foreach (var (percent, prices) in Rules.Discounts)
        {
            var less = discounts[$"{percent}"] = Price($"{id}_{percent}", prices[id]);
            (less["offerPercent"], less["discountPkgId"]) = (percent, id);
        }
        price["discounts"] = discounts;
        return price;
    }

    private static JSONNode Price(string id, PassPrice price)
    {
        var node = JSONNode.Object();
        (node["pkgId"], node["amount"]) = (id, JSONNode.Array(price.Amount.Select(amount => (JSONNode)amount)));
        return node;
    }

    /// <summary>The pass that a product of the till is, whatever was paid for it: "season_gold_20" is the gold one.</summary>
    public static string PassIn(string product) => product.LastIndexOf('_') is var end and > 0 && int.TryParse(product[(end + 1)..], out _) ? product[..end] : product;
}
