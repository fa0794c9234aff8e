using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Chests;

/// <summary>Knows what chests there are, how they are won, and what is in them.</summary>
[Service]
public sealed class ChestKinds(Grants grants, ContentFiles content, Database database)
{
    /// <param name="Bet">The least bet for these chests.</param>
    private sealed record Win(long Bet, Dictionary<ChestType, int> Percent);

    private sealed record AllChests(int ClipsPerDay, int Queue, Win[] Wins, BonusRules Bonus, Dictionary<ChestType, ChestKind> Kinds, bool Lesson = false)
        : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Enum.GetValues<ChestType>().Except(Kinds.Keys).Any()) throw new JsonException("Each type of chest needs its contents");
            if (Wins is not [{ Bet: 0 }, ..] || Wins.Any(win => win.Percent.Values.Sum() != 100))
                throw new JsonException("Winners get a chest at every bet, so their percents make a hundred");
        }
    }

    private readonly ToldContent<AllChests> chests_ = new(content, database, "chests");

    /// <summary>The chests as the player was told of them.</summary>
    public IReadOnlyDictionary<ChestType, ChestKind> For(string pid) => chests_.For(pid).Kinds;
    public BonusRules Bonus => chests_.Always.Bonus;
    /// <summary>Whether newcomers are shown how their first chest is opened.</summary>
    public bool HasLesson => chests_.Always.Lesson;
    /// <summary>The number of clips on a day that shorten the time in which a chest unlocks.</summary>
    public int ClipsPerDay(string pid) => chests_.For(pid).ClipsPerDay;
    /// <summary>How many chests may wait for the one that is unlocking.</summary>
    public int Queue => chests_.Always.Queue;

    private sealed record Written(AllChests Of, JSONNode Document, string Version);
    private volatile Written? document_;

    /// <summary>What clients keep of all chests, until it has another version.</summary>
    public (JSONNode Document, string Version) Tell(string pid)
    {
        var now = chests_.Tell(pid);
        if (document_ is { } known && ReferenceEquals(known.Of, now)) return (known.Document, known.Version);
        var document = Records.ToNode(new ChestConfiguration
        {
            victoryChest = new()
            {
                experiment = new() { ["2"] = [.. now.Kinds.Where(kind => kind.Value.Price == 0).Select(Describe)] },
                ads = new()
                {
                    ["2"] = new()
                    {
                        adLimit = now.ClipsPerDay,
                        reductions = now.Kinds.Where(kind => kind.Value.Clip > 0)
                        .ToDictionary(kind => $"{kind.Key}", kind => new ChestAdsReduction
                        {
                            timerReductionPerAd = kind.Value.SavedByClip, timerMargin = kind.Value.SavedByClip / 2,
                        }),
                    }
                },
            },
            storeChest = new()
            {
                experiment = new() { ["2"] = [.. now.Kinds.Where(kind => kind.Value.Price > 0).Select(Describe)] },
                paymentInfos = new()
                {
                    ["cash"] = now.Kinds.Where(kind => kind.Value.Price > 0).ToDictionary(kind => $"{kind.Key}", kind => kind.Value.Price),
                },
            },
        });
        var version = DocumentVersion.Of(document);
        document_ = new(now, document.Fix(), version);
        return (document, version);
    }

    private static ChestInfo Describe(KeyValuePair<ChestType, ChestKind> kind) => new()
    {
        chestType = $"{kind.Key}", chestName = $"{kind.Key}", timeToUnlock = kind.Value.Milliseconds,
        cashToUnlock = kind.Value.GetCashToUnlock(kind.Value.Milliseconds), cashToUnlockPerHour = kind.Value.CashPerHour,
        coinRange = kind.Value.Coins, cashRange = kind.Value.Cash,
        purchaseProperties = kind.Value.Price > 0 ? new() { maxPurchaseCount = kind.Value.PerDay, paymentInfo = new() { ["cash"] = $"{kind.Key}" } } : null,
        always = kind.Value.Always.ToNode(),
        perhaps = [.. kind.Value.Perhaps.Select(chance => new ChestChance { percent = chance.Percent, reward = chance.Reward.ToNode() })],
    };

    /// <summary>Draws the chest that somebody wins with a bet.</summary>
    public ChestType Draw(long bet)
    {
        var left = Random.Shared.Next(100);
        return chests_.Always.Wins.Last(win => win.Bet <= bet).Percent.First(type => (left -= type.Value) < 0).Key;
    }

    /// <summary>
    /// Draws what is in a chest, and gives it to the player, within a change. Returns what the client is told: { "type": "GOLD", "rewards": {
    /// "rewards": { "coins": 900 ... } } }.
    /// </summary>
    public JSONNode Open(string pid, ChestType type)
    {
        var kind = For(pid)[type];
        static int Between(int[] range) => Random.Shared.Next(range[0], range[1] + 1);
        var content = grants.Give(pid, $"{type} chest", [
            Reward.Of(coins: Between(kind.Coins), cash: Between(kind.Cash)), kind.Always,
            .. kind.Perhaps.Where(chance => Random.Shared.NextDouble() * 100 < chance.Percent).Select(chance => chance.Reward)]);
        // Within chests pieces stand by kind and id.
        var pieces = new Dictionary<string, Dictionary<string, int>>();
        foreach (var (thing, count) in content["fragments"].SelectMany(rarity => rarity.Entries))
            if (thing.Split('_', 2) is [var of, var id]) (pieces.TryGetValue(of, out var things) ? things : pieces[of] = [])[id] = count.Int;
        if (pieces.Count > 0) content["fragments"] = Records.ToNode(pieces);
        var chest = JSONNode.Object();
        chest["type"] = $"{type}";
        (chest["rewards"] = JSONNode.Object())["rewards"] = content;
        return chest;
    }
}
