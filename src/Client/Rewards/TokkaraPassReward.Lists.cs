/*
 * Turns the server's JSON of rewards into a flat list, and condenses such a list for statistics or
 * for display. DeserializeBulk takes each key as one reward, except "assets", which is split into
 * owned and rented items. Owned items are wrapped back into the nested shape that Deserialize
 * reads, while rented ones are built directly. MergeRewards and GetTypeAndValueString work on
 * finished lists and leave the rewards in them unchanged.
 */
namespace Duzu;

public sealed partial class TokkaraPassReward
{
    public static List<TokkaraPassReward> DeserializeBulk(JSONNode node, string mainKey) => DeserializeBulk(node[mainKey]);

    /// <summary>Every key of the node is a reward; "assets" can hold many.</summary>
    public static List<TokkaraPassReward> DeserializeBulk(JSONNode node)
    {
        var rewards = new List<TokkaraPassReward>();
        foreach (var (key, value) in node.Entries)
        {
            if (key == "assets")
            {
                rewards.AddRange(DeserializeAssets(value["reward"]));
                rewards.AddRange(DeserializeRentAssets(value["rent"]));
            }
            else rewards.Add(Read(With(key, value)));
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
        // The key must match a name in RewardType, case included; a kind that is unknown here is
        // passed over without an error. Each rented item gets its id and duration in rentedAsset,
        // and its assetId is not set here.
        foreach (var (key, items) in rentNode.Entries)
            if (Enum.TryParse<RewardType>(key, out var kind))
                rewards.AddRange(items["id"].Entries.Select(item => new TokkaraPassReward { type = kind, rentedAsset = new() { assetId = item.Key, rentDur = item.Value.Long } }));
        return rewards;
    }

    private static TokkaraPassReward Read(JSONNode node)
    {
        var reward = new TokkaraPassReward();
        reward.Deserialize(node);
        return reward;
    }

    /// <summary>
    /// Nested calls build a path from the inside out: the id "7" of kind "dice" ends as {"assets":
    /// {"reward": {"dice": {"id": ["7"]}}}}.
    /// </summary>
    private static JSONNode With(string key, JSONNode value)
    {
        var node = JSONNode.Object();
        node[key] = value;
        return node;
    }

    /// <summary>For the statistics of claims: what was got, by kind.</summary>
    public static Dictionary<string, string> GetTypeAndValueString(IEnumerable<TokkaraPassReward> list)
    {
        var texts = new Dictionary<string, string>();
        foreach (var reward in list)
        {
            // Pieces of different items need keys of their own, so the item's name goes in front;
            // other rewards share the key of their type.
            var kind = reward.type == RewardType.fragments ? $"{reward.fragmentName}_fragments" : $"{reward.type}";
            var value = reward.type switch
            {
                RewardType.chest => reward.chestName,
                RewardType.dice or RewardType.frame or RewardType.emoji or RewardType.emojiPack => reward.assetId ?? "",
                RewardType.fragments => $"{reward.quantity}",
                RewardType.albumCardPack => reward.CardPackId,
                _ => $"{reward.point}",
            };
            // Values of one kind are joined, not summed: 50 coins and then 20 coins give "50,20".
            texts[kind] = texts.TryGetValue(kind, out var before) ? $"{before},{value}" : value;
        }
        return texts;
    }

    /// <summary>One entry for all that is alike. Kinds that are never shown together with others are left out.</summary>
    public static List<TokkaraPassReward> MergeRewards(IReadOnlyCollection<TokkaraPassReward> list)
    {
        // Counts equal ids, so two rewards for dice "7" become one entry with quantity 2. Rented
        // items are kept out because they are grouped at the end, and entries without an id are
        // dropped.
        IEnumerable<TokkaraPassReward> Items(RewardType kind) => list.Where(r => r.type == kind && r.rentedAsset == null && !string.IsNullOrEmpty(r.assetId))
            .GroupBy(r => r.assetId!).Select(same => new TokkaraPassReward(kind, same.Key, same.Count()));

        // The order here is the order of the result. Points and pieces are summed, chests counted,
        // and card packs stay single entries. Rented items merge only when type, id and duration
        // all agree, so one pawn for a day and the same pawn for a week remain two entries.
        return
        [
            .. list.Where(r => r.type is RewardType.xp or RewardType.cash or RewardType.coins)
                .GroupBy(r => r.type).Select(same => new TokkaraPassReward(same.Key, same.Sum(r => r.point))),
            .. list.Where(r => r.type == RewardType.chest).GroupBy(r => r.chestName).Select(same => new TokkaraPassReward(RewardType.chest, same.Key, same.Count())),
            .. Items(RewardType.dice), .. Items(RewardType.frame), .. Items(RewardType.pawn), .. Items(RewardType.emojiPack),
            .. list.Where(r => r.type == RewardType.fragments).GroupBy(r => r.fragmentName).Select(same => new TokkaraPassReward(RewardType.fragments, same.Key, same.Sum(r => r.quantity))),
            .. list.Where(r => r.type == RewardType.albumCardPack && r.CardPackId.Length > 0),
            .. list.Where(r => r.rentedAsset != null).GroupBy(r => (r.type, r.rentedAsset!.assetId, r.rentedAsset.rentDur))
                .Select(same => new TokkaraPassReward(same.Key.type, same.Key.assetId, same.Count()) { rentedAsset = new() { assetId = same.Key.assetId, rentDur = same.Key.rentDur } }),
        ];
    }
}
