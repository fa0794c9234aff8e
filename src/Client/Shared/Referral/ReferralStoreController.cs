using Vantor;

namespace Duzu;

/// <summary>Something that the referral store sells.</summary>
/// <param name="Reward">What the player gets.</param>
/// <param name="Cut">What the same price has brought before; null without an offer.</param>
public sealed record StorePack(string PackId, TokkaraPassReward Reward, TokkaraPassReward? Cut, Cost Cost, StoreItemLook? Premium);

/// <summary>The store of the referral programme, which sells things for orbs.</summary>
public sealed class ReferralStoreController : AbstractFeatureController
{
    private StoreConfig config_ = new();
    private List<string> ordersList = [];

    public override string FeatureUri => "uri_not_set";
    public override string GetFeatureName() => REFERRAL.Store;
    /// <summary>The id of the store.</summary>
    public string FeatureId { get; private set; } = "";

    protected override void HandleFeatureConfig(string featureId, JSONNode config)
    {
        FeatureId = featureId;
        if (!config.IsObject) return;
        var told = Records.Read<StoreConfig>(config);
        // The player's own order isn't told anew with every change.
        if (!told.Order.SequenceEqual(config_.Order)) ordersList = [.. told.Order];
        config_ = told;
    }

    protected override void HandleFeatureInfo(string featureId, JSONNode info)
    {
        if (info["DT"][UserController.GetCurrentUser()?.Pid ?? ""]["order"] is { IsArray: true } own)
            ordersList = [.. own.Where(pack => pack.Kind == JSONKind.Text).Select(pack => pack.Text)];
    }

    public IEnumerable<StorePack> Packs => ordersList.Where(config_.Items.ContainsKey).Select(Read).Where(pack => !IsOwned(pack.Reward));
    /// <summary>Whether the player has a thing: they may have got it elsewhere meanwhile.</summary>
    private static bool IsOwned(TokkaraPassReward reward) =>
        reward.IsAssetReward && InventoryController.Instance.IsInventoryIdOwned($"{reward.type}", reward.GetId());
    /// <summary>The pack with the great prize; null when the player has it.</summary>
    public StorePack? PremiumPack => Packs.FirstOrDefault(pack => pack.Premium != null);
    /// <summary>The great prize, also when the player has it.</summary>
    public StoreItemLook? PremiumLook =>
        ordersList.Concat(config_.Order).Select(id => config_.Items.GetValueOrDefault(id)?.Look).FirstOrDefault(look => look is { IsPremium: true });

    public long GetPremiumRewardPrice() => PremiumPack?.Cost.Now.Amount ?? 0;

    private bool IsUserEligibleForPack(string packId) => ordersList.Contains(packId) && config_.Items.ContainsKey(packId);
    /// <summary>Players who have bought something that this player can buy, too.</summary>
    public IEnumerable<WinnerData> Winners =>
        config_.Winners.Where(winner => IsUserEligibleForPack(winner.Purchased))
            .Select(winner => new WinnerData(winner.SnAvatarId, Read(winner.Purchased).Reward));

    /// <summary>The picture of a prize; a present for what neither the game nor the programme's bundle has a picture of.</summary>
    public static string PictureOf(StoreItemLook great) =>
        Art.Pictures.Named(great.PremiumRewardToken) ?? ReferralController.Instance.ArtOf(great.PremiumRewardToken) ?? "Art/gift";

    private StorePack Read(string id)
    {
        var (item, grant) = (config_.Items[id], config_.Items[id].Meta.Grant);
        TokkaraPassReward Of(int reward) => TokkaraPassReward.FromFlat(item.AllRewards[$"{reward}"]);
        return new(id, Of(grant.Offer?.RewardId ?? grant.RewardId), grant.Offer == null ? null : Of(grant.RewardId), item.Meta.Cost,
            item.Look is { IsPremium: true } great ? great : null);
    }

    public EconomyOrbs PriceOf(string packId) => config_.Items[packId].Meta.Cost.Now;

    /// <summary>The id of the cheapest pack of cash for a kind of orbs, to which the tour leads; of equally cheap ones the last.</summary>
    public string GetCheapestCashRewardPackId(string purchaseWith) => Packs.Where(pack => pack.Reward.type == TokkaraPassReward.RewardType.cash
        && pack.Cost.Now.PurchaseType == purchaseWith)
        .Reverse().MinBy(pack => pack.Cost.Now.Amount)?.PackId ?? "";

    /// <summary>Takes a bought pack out of the store when its thing can be owned only once.</summary>
    internal void RemoveStorePack(string packId)
    {
        if (Read(packId).Reward.IsAssetReward) ordersList.Remove(packId);
    }
}
