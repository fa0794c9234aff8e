using System.Collections;
using Vantor;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>What the server has granted in one go.</summary>
public sealed class DuzuRewards : RewardResponse, IGrant
{
    /// <summary>The token of the title over the rewards, which says why the player has got them; empty for the usual one.</summary>
    public string title = "";
    public int cash, coins, xp;
    /// <summary>Experience that a booster has added.</summary>
    public int boosterXp;
    /// <summary>How many milestones of the quest are done now.</summary>
    public int questMilestones;
    /// <summary>Things that are only counted, by the keys of <see cref="CountedReward"/>.</summary>
    [NonSerialized] public Dictionary<string, int> counted = [];
    [NonSerialized] public BoostersData? boosters;
    public List<ChestRewardResponse>? chests;
    public VoicePacksData? voicePacks;
    /// <summary>Cosmetic items by kind.</summary>
    public Dictionary<string, AssetData>? assets;
    public Dictionary<string, RentedAssetData>? rentAssets;
    /// <summary>Pieces by rarity, then by kind and id: "dice_7".</summary>
    public Dictionary<string, Dictionary<string, int>>? fragments;
    [NonSerialized] public List<VantorRewardData>? vtrRewards;
    /// <summary>Prizes of the treasure trail that the granted cash has reached. The trail shows them in its own time.</summary>
    [NonSerialized] public DuzuRewards? TrailPrizes;
    /// <summary>Privileges, as they are shown.</summary>
    [NonSerialized] public List<TokkaraPassReward> perks = [];
    public UnlockChestQueueClientData? chestQueueData;
    public PointsModifierPerkMeta? cePointsModifierMeta;
    public int powerup;
    /// <summary>The season's state, when a pass for it was among the rewards.</summary>
    public JSONNode tokkaraPassData = JSONNode.None;
    /// <summary>The state of the quest of the week, when its pass was among the rewards.</summary>
    public JSONNode quest = JSONNode.None;
    /// <summary>The state of the wheels, when turns were among the rewards.</summary>
    public JSONNode luckySpinnerUserData = JSONNode.None;

    /// <summary>The granted money that the purse doesn't show yet.</summary>
    [NonSerialized] internal Purse.Arrival? Arrival;

    /// <summary>The pack that was bought; empty for all other grants.</summary>
    [NonSerialized] internal string Source = "";
    /// <summary>Whether the player has seen all rewards already, on cards or in a popup: only what these couldn't show is still shown.</summary>
    [NonSerialized] internal bool IsSeen;
    /// <summary>What <see cref="Match.Here"/> was when the player asked for the rewards.</summary>
    [NonSerialized] internal string? AskedAt;
    /// <summary>The parts that the player is still to see; null before the first.</summary>
    [NonSerialized] internal Queue<DuzuRewards>? Parts;
    /// <summary>Whether the rewards are left from an event that is over.</summary>
    [NonSerialized] internal bool IsLeft;
    /// <summary>The kinds and ids of rewards that had no place in the popup that has shown the rest.</summary>
    [NonSerialized] internal HashSet<(string, string)> Unplaced = [];
    /// <summary>Called when the player is about to see the grant.</summary>
    [NonSerialized] internal Action? OnShow;
    /// <summary>Called when the player has seen all parts of the grant.</summary>
    [NonSerialized] internal Action? OnSeen;
    /// <summary>Shows the whole grant at once, before its parts.</summary>
    [NonSerialized] internal Func<DuzuRewards, IEnumerator>? ShownBy;
    /// <summary>Called when the player collects the first of the rewards that are shown card by card.</summary>
    [NonSerialized] internal Action? OnCollectClicked;
    /// <summary>A button for something else that the player can do when the rewards are shown card by card.</summary>
    [NonSerialized] internal SequestionalGLButton? SGLActions;

    /// <summary>All money of the grant, with that from its chests.</summary>
    internal Money Money =>
        (chests ?? []).Select(chest => chest.Content).OfType<Rewards>()
            .Aggregate(new Money(coins, cash, xp) + (TrailPrizes?.Money ?? default),
                (sum, chest) => sum + new Money(chest.coins, chest.cash, 0) + (chest.Others?.Money ?? default));

    Money IGrant.Money => Money;
    void IGrant.Apply() => DuzuRewardController.ApplyAllRewards(this);

    /// <summary>Whether there is more than money, which needs no explanation.</summary>
    public bool HasThings => chests?.Count > 0 || GetRewards().Exists(reward => !reward.IsMoney);

    /// <summary>Whether all rewards are lent. They have a popup of their own then; among other rewards the cards say what is lent.</summary>
    internal bool IsLoan => GetRewards() is { Count: > 0 } rewards && rewards.TrueForAll(reward => reward.rentedAsset != null);

    public int Count(string key) => counted.GetValueOrDefault(key);

    private static readonly HashSet<string> keys_ = [.. typeof(DuzuRewards).GetFields().Select(field => field.Name), "perk", "morePerks", "perkMeta"];

    /// <summary>Logs rewards that no feature knows: they would vanish without a word.</summary>
    private static void TellOfUnknown(JSONNode node)
    {
        // These keys are in whole answers and in flat rewards, whose other numbers are no rewards.
        if (node.Has("returnCode") || node.Has("rewardId")) return;
        foreach (var (key, value) in node.Entries)
            if (value is { Kind: JSONKind.Number, Int: > 0 } && !keys_.Contains(key) && CountedReward.Find(key) == null)
                TWLogger.LogException($"Nobody knows the reward {key}: it needs a {nameof(CountedReward)} in its feature");
    }

    public static DuzuRewards FromJson(JSONNode node)
    {
        TellOfUnknown(node);
        var rewards = Records.Read<DuzuRewards>(node);
        rewards.counted = CountedReward.All.Where(kind => node[kind.Key].Int > 0).ToDictionary(kind => kind.Key, kind => node[kind.Key].Int);
        rewards.vtrRewards = ReadLibraryRewards(node);
        if (node[TrailGrant.Key].IsObject) rewards.TrailPrizes = FromJson(node[TrailGrant.Key]);
        rewards.perks = [.. node["morePerks"].Prepend(node).Where(perk => perk.Has("perk")).Select(TokkaraPassReward.OfPerk)];
        for (var i = 0; i < rewards.chests?.Count; i++)
        {
            if (rewards.chests[i].Content is not { } content) continue;
            content.Deserialize(node["chests"][i]["rewards"]["rewards"]);
            if (content is { coins: 0, cash: 0 } && rewards.chests[i].rewards!.rewardObj is { } money)
                (content.coins, content.cash) = (money.coins, money.cash);
        }
        if (node["assets"].Count == 0) rewards.AddItems(node["items"]);
        if (node["boosters"]["userBoosterData"].IsArray) rewards.boosters = new(node["boosters"]);
        return rewards;
    }

    /// <summary>Adds things that some servers send in another form: one by one, each under its kind.</summary>
    private void AddItems(JSONNode items)
    {
        foreach (var item in items)
        {
            var (kind, thing) = (item["item"].Text, item[item["item"].Text]);
            if (kind is not ("dice" or "board" or "frame") || !thing.IsObject) continue;
            assets ??= [];
            assets[kind] = new()
            {
                questInventory = thing["questInventory"], assetType = kind,
                assetId = [.. assets.GetValueOrDefault(kind)?.assetId ?? [], thing["assetId"].Int],
            };
        }
    }

    /// <summary>The live-ops library's part of a grant; null when there is none.</summary>
    internal static List<VantorRewardData>? ReadLibraryRewards(JSONNode node) =>
        node.Has("vtrRewards") || node["rewardsResponse"].Has("vantor") || node.Has("vantor") ? VantorController.Instance.OnRewardGrant(node) : null;

    /// <summary>Puts the whole grant into one opened chest. Only what chests can't hold stands beside it.</summary>
    internal void AddRewardsAsChest(string chestType)
    {
        var content = new Rewards { coins = coins, cash = cash, assets = assets, rentAssets = rentAssets, vantorRewards = vtrRewards };
        foreach (var (thing, count) in (fragments ?? []).SelectMany(rarity => rarity.Value))
        {
            if (thing.Split('_', 2) is not [var kind, var id]) continue;
            if (!content.fragments.TryGetValue(kind, out var pieces)) content.fragments[kind] = pieces = [];
            pieces[id] = pieces.GetValueOrDefault(id) + count;
        }
        if (content.GetRewards().Count == 0) return;
        (chests ??= []).Add(new() { type = chestType, rewards = new() { rewards = content } });
        (coins, cash, assets, rentAssets, fragments, vtrRewards) = (0, 0, null, null, null, null);
    }

    /// <summary>The rewards on cards, without what has a popup of its own: opened chests, and packs of stickers.</summary>
    internal DuzuRewards GetCards()
    {
        var cards = (DuzuRewards)MemberwiseClone();
        (cards.chests, cards.vtrRewards) = (chests?.FindAll(chest => chest.Content == null), null);
        return cards;
    }

    /// <summary>
    /// The rewards that are still to be shown. Of a grant that the player has seen these are only what had no place there, and pieces, as they were
    /// promised without the things that they belong to. Packs of stickers open by themselves.
    /// </summary>
    internal List<TokkaraPassReward> ToShow() =>
        GetRewards().FindAll(reward => reward.type != RewardType.albumCardPack
            && (!IsSeen || reward.type == RewardType.fragments || Unplaced.Contains(KeyOf(reward))));

    internal static (string, string) KeyOf(TokkaraPassReward reward) => (reward.Kind, reward.GetId());

    /// <summary>All rewards, opened chests first, each as one thing.</summary>
    public List<TokkaraPassReward> GetRewardsWithChests() =>
        [.. from chest in chests ?? [] where chest.Content != null select new TokkaraPassReward(RewardType.chest, chest.type, 1), .. GetRewards()];

    /// <summary>All rewards, as they are shown, but for what was in chests.</summary>
    public List<TokkaraPassReward> GetRewards()
    {
        return TokkaraPassReward.MergeRewards(
        [
            .. TokkaraPassReward.Money(coins, cash, xp),
            .. from kind in CountedReward.All where Count(kind.Key) > 0 select Counted(kind.Key, Count(kind.Key)),
            .. from milestones in new[] { questMilestones } where milestones > 0 select new TokkaraPassReward(RewardType.questMilestone, milestones),
            .. from chest in chests ?? [] where chest.Content == null select new TokkaraPassReward(RewardType.chest, chest.type, 1),
            .. from granted in boosters?.grantedBoosters ?? [] let kind = BoosterKind.Of(granted.Key) where kind != null
                select new TokkaraPassReward(kind.Reward, "", granted.Value.count),
            .. perks,
            .. from pack in new[] { voicePacks?.voice_pack } where pack != null
                select new TokkaraPassReward { type = RewardType.voice_pack, duration = pack.durationInHours },
            .. TokkaraPassReward.Things(assets, rentAssets, vtrRewards),
            .. from rarity in fragments ?? [] from item in rarity.Value
                select rarity.Key.Length == 0
                    ? Pieces(item.Key, item.Value)
                    : new TokkaraPassReward(RewardType.fragments, rarity.Key, item.Value) { assetId = item.Key },
        ]);
    }
}

/// <summary>The part of many answers that holds a grant.</summary>
public sealed class DuzuRewardsResponse
{
    public DuzuRewards? Rewards;

    public void Deserialize(JSONNode node) => Rewards = DuzuRewards.FromJson(node);
}
