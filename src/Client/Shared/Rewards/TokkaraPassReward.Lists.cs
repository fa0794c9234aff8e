using Vantor;

namespace Duzu;

public sealed partial class TokkaraPassReward
{
    /// <summary>The kinds that come first when merged rewards are shown; the others follow, and what is rented comes last.</summary>
    private static readonly RewardType[] first_ =
    [
        RewardType.xp, RewardType.cash, RewardType.coins, RewardType.chest, RewardType.dice, RewardType.frame, RewardType.pawn, RewardType.emojiPack,
        RewardType.fragments, RewardType.albumCardPack,
    ];

    public static List<TokkaraPassReward> DeserializeBulk(JSONNode node, string mainKey) => DeserializeBulk(node[mainKey]);

    /// <summary>
    /// Reads the rewards that a feature promises, from one object or a list of them. Every key is a kind, with one or several rewards.
    /// </summary>
    public static List<TokkaraPassReward> DeserializeBulk(JSONNode node)
    {
        if (node.IsArray) return [.. node.SelectMany(DeserializeBulk)];
        // Only a 0 means none: what isn't counted is there once.
        static bool IsNone(JSONNode amount) => amount.Text == "0";
        var rewards = new List<TokkaraPassReward>();
        foreach (var (key, value) in node.Entries)
        {
            var parts = value["reward"];
            if (key == "assets")
            {
                rewards.AddRange(DeserializeAssets(parts));
                rewards.AddRange(DeserializeRentAssets(value["rent"]));
            }
            else if (key is "chests" or "boosters")
                rewards.AddRange(from part in parts.Entries where !IsNone(part.Value[key == "chests" ? "count" : "quantity"])
                                 select Read(With(key, With("reward", With(part.Key, part.Value)))));
            else if (key == "fragments")
                rewards.AddRange(from rarity in parts["grantedFragmentsByRarity"].Entries where rarity.Value.Int > 0
                                 select new TokkaraPassReward(RewardType.fragments, rarity.Key, rarity.Value.Int));
            else if (key == "albumCardPack")
                rewards.AddRange(parts.Entries.Select(pack => new TokkaraPassReward(RewardType.albumCardPack, pack.Key, Math.Max(1, pack.Value["count"].Int))));
            else if (key == "vantor") rewards.AddRange(value.Select(pack => Read(With(key, JSONNode.Array([pack])))));
            else if (!IsNone(value)) rewards.Add(Read(With(key, value)));
        }
        return rewards;
    }

    /// <summary>Items by kind: {"dice": {"id": ["7", "9"]}}.</summary>
    public static List<TokkaraPassReward> DeserializeAssets(JSONNode rewardNode) =>
    [
        .. from kind in rewardNode.Entries
           from id in kind.Value["id"]
           select Read(With("assets", With("reward", With(kind.Key, With("id", JSONNode.Array([id])))))),
    ];

    /// <summary>Rented items by kind, each with its milliseconds: {"pawn": {"id": {"3": 86400000}}}.</summary>
    public static List<TokkaraPassReward> DeserializeRentAssets(JSONNode rentNode)
    {
        var rewards = new List<TokkaraPassReward>();
        foreach (var (key, items) in rentNode.Entries)
            if (Enum.TryParse<RewardType>(key, out var kind))
                rewards.AddRange(items["id"].Entries.Select(item => new TokkaraPassReward
                {
                    type = kind, rentedAsset = new() { assetId = item.Key, rentDur = item.Value.Long },
                }));
        return rewards;
    }

    internal static TokkaraPassReward Read(JSONNode node)
    {
        var reward = new TokkaraPassReward();
        reward.Deserialize(node);
        return reward;
    }

    /// <summary>Rewards for amounts of money; none for those that are 0.</summary>
    internal static IEnumerable<TokkaraPassReward> Money(int coins, int cash, int xp = 0) =>
        from money in new TokkaraPassReward[] { new(RewardType.coins, coins), new(RewardType.cash, cash), new(RewardType.xp, xp) }
        where money.point > 0 select money;

    /// <summary>Things that were granted, to own or for a while, and opened packs of cards.</summary>
    internal static IEnumerable<TokkaraPassReward> Things(Dictionary<string, AssetData>? assets, Dictionary<string, RentedAssetData>? rentAssets,
        List<VantorRewardData>? packs)
    {
        static RewardType Kind(string kind) => Enum.TryParse<RewardType>(kind, out var type) ? type : RewardType.none;

        return
        [
            .. from kind in assets ?? [] from id in kind.Value.assetId select new TokkaraPassReward(Kind(kind.Key), $"{id}", 1),
            .. from kind in rentAssets ?? [] from item in kind.Value.assetsRented select new TokkaraPassReward { type = Kind(kind.Key), rentedAsset = item },
            .. from pack in packs ?? [] select new TokkaraPassReward(RewardType.albumCardPack, pack.albumRewards?.albumCardPackRewardResponse?.packId ?? "", 1),
        ];
    }

    /// <summary>Pieces of a certain thing.</summary>
    /// <param name="thing">"dice_12".</param>
    internal static TokkaraPassReward Pieces(string thing, int count) =>
        new(RewardType.fragments, InventoryController.Instance.FindCard(thing)?.rarity ?? "COMMON", count) { assetId = thing };

    private static JSONNode With(string key, JSONNode value)
    {
        var node = JSONNode.Object();
        node[key] = value;
        return node;
    }

    /// <summary>How much or which of each kind, for statistics, such as "500" of coins, and "7,12" of dice.</summary>
    public static Dictionary<string, string> GetTypeAndValueString(IEnumerable<TokkaraPassReward> list) =>
        list.GroupBy(reward => reward.type == RewardType.fragments ? $"{reward.fragmentName}_fragments" : reward.Kind, reward => reward.type switch
        {
            RewardType.fragments => $"{reward.quantity}",
            RewardType.chest or RewardType.dice or RewardType.frame or RewardType.emoji or RewardType.emojiPack or RewardType.albumCardPack => reward.GetId(),
            _ => $"{reward.point}",
        }).ToDictionary(kind => kind.Key, kind => string.Join(',', kind));

    /// <summary>Merges rewards that are alike into one, and puts all in the usual order.</summary>
    public static List<TokkaraPassReward> MergeRewards(IEnumerable<TokkaraPassReward> list)
    {
        static int Place(TokkaraPassReward reward) =>
            reward.rentedAsset != null ? int.MaxValue : Array.IndexOf(first_, reward.type) is >= 0 and var place ? place : first_.Length;

        return [.. list.Where(reward => reward.type != RewardType.none)
            .GroupBy(reward => (reward.type, reward.GetId(), reward.assetId, reward.rentedAsset?.rentDur, reward.freePowerupDailyLimit)).Select(same =>
            {
                var merged = (TokkaraPassReward)same.First().MemberwiseClone();
                merged.point = same.Sum(reward => reward.point);
                if (merged.point == 0 && merged.type != RewardType.GOLDPASS_DISCOUNT) merged.quantity = same.Sum(reward => Math.Max(1, reward.quantity));
                if (merged.duration > 0) merged.duration = same.Sum(reward => reward.duration);
                return merged;
            }).OrderBy(Place)];
    }
}
