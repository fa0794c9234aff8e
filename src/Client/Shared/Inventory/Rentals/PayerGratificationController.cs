namespace Duzu;

/// <summary>Thanks players who have paid for something: now and then they get a trail with it.</summary>
public sealed class PayerGratificationController : AbstractController<PayerGratificationController>
{
    /// <summary>Whether the next purchase may bring a trail, or the last one has.</summary>
    public bool IsEligible { get; private set; }

    public void OnExtendedLogin(PayerGratificationData? told)
    {
        IsEligible = told?.isEligible == true;
        if (IsEligible && told!.trailId.Length > 0) ItemArt.Await("trail", told.trailId, 1, this, static () => { });
    }

    internal void OnGameStarted()
    {
        if (IsEligible && Match.Current is { } match
            && UserController.GetCurrentUser()?.GetCurrentEquippedAsset(InventoryCardType.TRAIL) is { Length: > 0 } trail)
            LogTrailVisibleStat("debug", trail, match.InstanceId);
    }

    public static void ApplyRewards(DuzuRewards? rewards, Dictionary<string, string> equipped)
    {
        if (rewards != null) DuzuRewardController.ApplyAllRewards(rewards);
        foreach (var (kind, id) in equipped) InventoryController.Instance.UpdateEquippedItem(kind, id);
        InventoryController.Instance.RearrangeOrders();
    }

    /// <summary>Counts whether a trail's art was there when it was to be seen.</summary>
    /// <param name="assetId">Empty for the hint that there are trails: that is always seen.</param>
    public void LogTrailVisibleStat(string counter, string assetId, string genus = "")
    {
        var isVisible = ItemArt.Await("trail", assetId, 1, this, static () => { });
        TW.StatsController.CountV2(counter, isVisible ? 1 : 0, "payer_gratification", "trail_visible", assetId,
            isVisible && assetId.Length > 0 ? "bundle" : "no_bundle", genus);
    }
}

/// <summary>Gives the trail that comes with a purchase, and shows it after what was bought.</summary>
public static class ActionShowPayerGratificationReward
{
    /// <param name="askedAt"><see cref="Match.Here"/> when the player made the purchase.</param>
    public static void Run(PurchaseResult result, string? askedAt)
    {
        var gratification = result.Part<PayerGratificationResult>();
        var (rewards, equipped) = (gratification.payerGratificationRewards is { IsObject: true } told ? DuzuRewards.FromJson(told) : null,
            gratification.payerGratificationEquipped ?? []);
        if (rewards == null && equipped.Count == 0) return;
        PayerGratificationController.ApplyRewards(rewards, equipped);
        // The server may only have put something to use that the player had already.
        rewards ??= new() { ShownBy = thanks => RentItemCongoPopup.Show(equipped.First().Key, equipped.First().Value, thanks.title) };
        if (equipped.GetValueOrDefault("trail") is { } trail) PayerGratificationController.Instance.LogTrailVisibleStat("popup", trail);
        rewards.title = "PG_TRAIL_GRANTED_TITLE";
        DuzuRewardController.Instance.TriggerRewardFlow(rewards, askedAt: askedAt);
    }
}

public sealed class PayerGratificationFeature : Feature
{
    public override IEnumerable<object> Rows => [new AtTable<BootCollectPacket>(_ => PayerGratificationController.Instance.OnGameStarted())];
    public override void OnExtendedLogin(UserGetExtendedResponse answer) =>
        PayerGratificationController.Instance.OnExtendedLogin(answer.Part<PayerGratificationLogin>().payerGratification);
}
