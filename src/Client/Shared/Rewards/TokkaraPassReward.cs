using Vantor;

namespace Duzu;

/// <summary>One thing that a feature promises or grants, whichever feature it is.</summary>
public sealed partial class TokkaraPassReward
{
    /// <summary>The kinds of rewards. The names of the first four are also keys of a reward's JSON.</summary>
    public enum RewardType
    {
        xp = 0, cash = 1, coins = 2, chest = 3, board = 4, dice = 5, frame = 6, emoji = 7, emojiPack = 8, pawn = 9, voice_pack = 10,
        xp_booster = 11, power_up_booster = 12, recover_coins_booster = 13, league_point_booster = 14, free_powerup_booster = 15,
        name_in_gold = 16, fragments = 17, CHEST_QUEUE = 18, GOLDPASS_DISCOUNT = 19, FREE_POWERUP = 20, FIFTH_CHEST_SLOT = 21,
        none = 22, name_in_diamond = 23, rentedAssets = 24, trail = 25, albumCardPack = 26, counted = 27, NO_ADS = 28, questMilestone = 29,
        CE_POINTS_MODIFIER = 32,
    }

    private static readonly (string Key, RewardType Type)[] money_ =
    [
        ("cash", RewardType.cash), ("gems", RewardType.cash), ("xp", RewardType.xp), ("coins", RewardType.coins), ("chips", RewardType.coins),
    ];
    private static readonly string[] chestTiers_ = ["GOLD", "SILVER", "BRONZE", "DIAMOND", "RUBY", "EMERALD", "MINIEVENT", "STARTER"];
    private static readonly string[] rarities_ = ["COMMON", "RARE", "EPIC"];
    private static readonly RewardType[] itemKinds_ =
        [RewardType.dice, RewardType.frame, RewardType.board, RewardType.emoji, RewardType.emojiPack, RewardType.pawn, RewardType.trail];

    public RewardType type;
    /// <summary>How much of a currency.</summary>
    public int point;
    /// <summary>The tier of a chest: "GOLD" and so on.</summary>
    public string chestName = "";
    /// <summary>The server's name of the feature that brings the chest, as odds differ; empty where nobody says.</summary>
    public string chestFeature = "";
    /// <summary>The rarity of fragments.</summary>
    public string fragmentName = "";
    /// <summary>The id of a cosmetic item or a card pack, or the key of a <see cref="CountedReward"/>; null when the reward names none.</summary>
    public string? assetId;
    /// <summary>How many; with a pass discount its percentage.</summary>
    public int quantity;
    /// <summary>A booster's key as the server names it.</summary>
    public string keyVal = "";
    public string powerupDiscount = "";
    public int freePowerupDailyLimit;
    /// <summary>Hours of voice chat, or of a privilege; below 0 for ever.</summary>
    public int duration;
    /// <summary>What a modifier of the collection event does to its points.</summary>
    public PointsModifierPerkMeta? cePointsModifierMeta;
    public JSONNode voiceChatBalance = JSONNode.None;
    public RewardType chestType;
    public RentedAsset? rentedAsset;
    public List<VantorRewardParams> vantorRewards = [];
    /// <summary>What is given when the card pack can't be.</summary>
    public TokkaraPassReward? fallback;

    public TokkaraPassReward() { }

    public TokkaraPassReward(RewardType type, int amount) => (this.type, point) = (type, amount);

    public TokkaraPassReward(RewardType type, string id, int amount)
    {
        this.type = type;
        quantity = amount;
        switch (type)
        {
            case RewardType.fragments: fragmentName = id; break;
            case RewardType.chest: chestName = id; break;
            default: assetId = id; break;
        }
    }

    public static TokkaraPassReward Counted(string key, int amount) => new(RewardType.counted, amount) { assetId = key };

    /// <summary>The name of the reward's kind; for counted rewards their key.</summary>
    public string Kind => type == RewardType.counted ? assetId! : $"{type}";

    /// <summary>The id of the reward's first pack of stickers.</summary>
    private string CardPackId => vantorRewards.FirstOrDefault()?.album?.cardPack?.id ?? "";

    /// <summary>Whether the reward goes into the purse.</summary>
    public bool IsMoney => type is RewardType.coins or RewardType.cash or RewardType.xp;

    public string GetId() => type switch
    {
        RewardType.chest => chestName,
        RewardType.fragments => fragmentName,
        RewardType.counted => "",
        _ => assetId ?? rentedAsset?.assetId ?? "",
    };

    /// <summary>Reads one reward: the first key that is known decides, the others are passed over.</summary>
    public void Deserialize(JSONNode node)
    {
        if (node.Has("vantor")) ParseVantorReward(node);
        else if (money_.FirstOrDefault(money => node.Has(money.Key)) is { Key: not null } money) (type, point) = (money.Type, node[money.Key].Int);
        else if (CountedReward.All.FirstOrDefault(kind => node.Has(kind.Key)) is { } counted)
            // An object in place of a number stands for one.
            (type, assetId, point) = (RewardType.counted, counted.Key, node[counted.Key].IsObject ? 1 : node[counted.Key].Int);
        else if (node.Has("questMilestone")) (type, quantity) = (RewardType.questMilestone, 1);
        else if (node.Has("chest")) (type, chestName) = (RewardType.chest, node["chest"].Text);
        else if (node.Has("voicepack")) (type, duration) = (RewardType.voice_pack, node["voicepack"]["durationInHours"].Int);
        else if (node.Has("boosters")) ReadBooster(node["boosters"]["reward"]);
        else if (node.Has("chests")) ReadChest(node["chests"]["reward"]);
        else if (node.Has("fragments")) ReadFragments(node["fragments"]["reward"]);
        else if (!node["assets"].Has("reward") && DeserializeRentAssets(node["assets"]["rent"]) is [var lent, ..])
            (type, rentedAsset) = (lent.type, lent.rentedAsset);
        else if (node.Has("assets")) ReadItem(node["assets"]["reward"], item => assetId = item["id"][0].Text);
        else if (node["rentAssets"].Has("reward"))
            ReadItem(node["rentAssets"]["reward"], item => rentedAsset = new() { assetId = item["id"][0].Text, rentDur = item["rentDur"].Long });
        else if (node.Has("perk")) ReadPerk(node["perk"]);
        else (type, point) = (RewardType.none, 0);
    }

    /// <summary>Reads a pack of stickers, with what players get in its place who have no album.</summary>
    public void ParseVantorReward(JSONNode node)
    {
        vantorRewards = [.. node["vantor"].Where(reward => reward.IsObject).Select(Records.Read<VantorRewardParams>)];
        if (vantorRewards.Count == 0) return;
        if (vantorRewards[0].album?.fallback is { IsObject: true } other)
        {
            fallback = new();
            fallback.Deserialize(other);
        }
        (type, assetId, quantity) = (RewardType.albumCardPack, CardPackId, 1);
    }

    private void ReadBooster(JSONNode reward)
    {
        foreach (var kind in BoosterKind.All)
            if (reward[$"{(int)kind.Type}"] is { Exists: true } booster)
                (type, quantity, keyVal, duration) = (kind.Reward, booster["quantity"].Int, booster["key"].Text, 0);
    }

    private void ReadChest(JSONNode reward)
    {
        quantity = 1;
        foreach (var tier in chestTiers_)
            if (reward.Has(tier)) (type, chestName, quantity) = (RewardType.chest, tier, reward[tier]["count"].Int);
    }

    private void ReadFragments(JSONNode reward)
    {
        foreach (var rarity in rarities_)
            if (reward["skuByRarityNumber"][rarity].Int > 0)
                (type, fragmentName, quantity) = (RewardType.fragments, rarity, reward["grantedFragmentsByRarity"][rarity].Int);
    }

    private void ReadItem(JSONNode reward, Action<JSONNode> read)
    {
        foreach (var kind in itemKinds_)
        {
            if (!reward.Has($"{kind}")) continue;
            type = kind;
            read(reward[$"{kind}"]);
            return;
        }
    }

    private void ReadPerk(JSONNode node)
    {
        if (node["perks"].Count > 0) SetPerk((Perk)node["perks"][0].Int, node["meta"][node["perks"][0].Text], node["days"].Int);
    }

    /// <summary>A privilege that was granted: { "perk": 3, "perkMeta": { "dailyLimit": 4 } }.</summary>
    internal static TokkaraPassReward OfPerk(JSONNode node)
    {
        var reward = new TokkaraPassReward { type = RewardType.none };
        reward.SetPerk((Perk)node["perk"].Int, node["perkMeta"], node["perkMeta"]["days"].Int);
        if (reward.type == RewardType.CE_POINTS_MODIFIER && node["cePointsModifierMeta"] is { IsObject: true } modifier)
            reward.cePointsModifierMeta = Records.Read<PointsModifierPerkMeta>(modifier);
        return reward;
    }

    private void SetPerk(Perk perk, JSONNode meta, int days)
    {
        type = perk switch
        {
            Perk.NAME_IN_GOLD => RewardType.name_in_gold,
            Perk.CHEST_QUEUE => RewardType.CHEST_QUEUE,
            Perk.GOLDPASS_DISCOUNT => RewardType.GOLDPASS_DISCOUNT,
            Perk.FREE_POWERUP => RewardType.FREE_POWERUP,
            Perk.FIFTH_CHEST_SLOT => RewardType.FIFTH_CHEST_SLOT,
            Perk.NAME_IN_DIAMOND => RewardType.name_in_diamond,
            Perk.NO_ADS => RewardType.NO_ADS,
            Perk.CE_POINTS_MODIFIER => RewardType.CE_POINTS_MODIFIER,
            _ => type,
        };
        duration = 24 * days;
        if (perk == Perk.GOLDPASS_DISCOUNT)
        {
            if (meta.Has("offerPercent")) quantity = meta["offerPercent"].Int;
            if (meta.Has("newDiscount")) powerupDiscount = meta["newDiscount"].Text;
        }
        if (perk == Perk.CE_POINTS_MODIFIER && meta.Has("qty")) cePointsModifierMeta = Records.Read<PointsModifierPerkMeta>(meta);
        if (perk == Perk.FREE_POWERUP && meta.Has("dailyLimit")) freePowerupDailyLimit = meta["dailyLimit"].Int;
    }
}
