using System.Collections;

namespace Duzu;

/// <summary>Subscriptions with cash for every day. It waits in the inbox; the server says when there is more.</summary>
public sealed class GemsDropController : AbstractController<GemsDropController>
{
    private const float UntilItHasChanged = 1;

    private long takenAt_;
    private Tween? asking_;

    public GemsDropLoginData Data { get; private set; } = new();
    /// <summary>The offer has come up by itself so often since the game was started.</summary>
    public int PopupSessionCount { get; private set; }
    public event Action? Changed;

    public bool CanShowSurfacingPopup => Data is { CanShowSurfacingPopup: true, IsEligibleForNewUI: true, configs.Count: > 0 } && PopupSessionCount < Data.popupSurfacingConfig.sessionLimit
        && DuzuCache.GemsDropPopupLifeTimeShowCount < Data.popupSurfacingConfig.lifetimeLimitDays && !PopupController.Instance.IsActive(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP);

    protected override void Initialize() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;

    protected override void OnDestroyed()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        base.OnDestroyed();
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (isBought && Data.configs.Exists(known => known.pkgId == pack)) Log.Watch(Refresh());
    }

    public void OnUserLogin(GemsDropLoginData data)
    {
        Take(data);
        foreach (var (_, reward) in data.oneTimeRewards.Entries)
            if (reward.IsObject) StartRoutine(ShowRenewal(reward));
    }

    private static IEnumerator ShowRenewal(JSONNode reward)
    {
        yield return Wait.Until(LobbyAction.IsLobbyFree);
        var rewards = DuzuRewards.FromJson(reward);
        rewards.ShownBy = GrantedRewardsPopup.With(POPUPS.DUZU_REWARD_POPUP, static () => new("DAILY_CASH_DROP", "SUBSCRIPTION_RENEWED_TOKENS"));
        DuzuRewardController.Instance.TriggerRewardFlow(rewards);
    }

    private void Take(GemsDropLoginData data)
    {
        (Data, takenAt_) = (data, Utils.MillisecondsNow());
        PaymentController.Instance.AddNewProduct(new()
        {
            packs = [.. data.configs.Select(pack => new TW.ConfigItem
            {
                pkg_id = pack.pkgId, price = [pack.price.LastOrDefault()], image = "Art/bag-cash", thanks = "SUBSCRIPTION_RUNS_NOTE",
                description_text = LanguageManager.Instance.GetText("SUBSCRIPTION_CHECKOUT", new Dictionary<string, string> { ["NUM"] = $"{(int)pack.Duration}" }),
            })],
        });
        asking_?.Kill();
        if (data.nextIn > 0) asking_ = Tween.Call(data.nextIn / 1000f + UntilItHasChanged, () => Log.Watch(Refresh())).Target(this);
        Log.Tell(Changed);
        StoreController.Instance.Tell();
    }

    private async Task Refresh()
    {
        if (await Server.Call<GemsDropLoginData>("/subscriptions") is { Success: true } answer) Take(answer.Payload!);
    }

    public async Task SetRenewal(GemsDropViewData pack, bool renews)
    {
        var answer = await Server.Call<GemsDropLoginData>("/subscriptions/renew", new RenewSubscription { pkgId = pack.pkgId, renews = renews });
        if (answer.Success) Take(answer.Payload!);
        else
        {
            Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
            Log.Tell(Changed);
        }
    }

    public async Task ClaimDailyReward(Button button, GemsDropDailyReward drop, Frame from)
    {
        var refusal = "";
        var answer = await Claim.Take<GemsDropClaimResult>(button, "/user/gemsdrop/claimreward", new ClaimGemsDrop { pkgId = drop.pkgId, day = drop.day, rewardInstanceId = drop.RewardInstanceId }, from, closes: false, confirm: result =>
        {
            refusal = result.success ? "" : result.error;
            return Task.FromResult(result.success);
        });
        if (answer != null)
        {
            Data.dailyRewards.Remove(drop);
            Log.Tell(Changed);
            if (Data.gracePeriodSubscriptions.Find(grace => grace.pkgId == drop.pkgId) is { } grace)
                ActionShowGenericPopup.Create("DAILY_CASH_DROP", LanguageManager.Instance.GetText("GRACE_PERIOD_DESC", new Dictionary<string, string> { ["NUM"] = $"{grace.daysLeft}" }), primaryButtonText: "PRIVACY_OKAY").RunAction();
        }
        else if (refusal.Length > 0)
        {
            Claim.Explain(0, refusal);
            // Perhaps it was collected on another device.
            await Refresh();
        }
    }

    /// <summary>What can still be collected.</summary>
    public IEnumerable<GemsDropDailyReward> Waiting => Data.dailyRewards.Where(drop => drop.deltaTimeMs < 1 || SecondsLeft(drop.deltaTimeMs) > 0);

    public void OnSurfacingPopupShown()
    {
        PopupSessionCount++;
        DuzuCache.GemsDropPopupLifeTimeShowCount++;
    }

    /// <summary>Seconds that are left of what had so many milliseconds when the server told of it.</summary>
    public long SecondsLeft(long milliseconds) => Math.Max(0, milliseconds - (Utils.MillisecondsNow() - takenAt_)) / 1000;
}

public sealed class SubscriptionsFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        if (answer.dataNode["gemsDropData"] is { IsObject: true } told) GemsDropController.Instance.OnUserLogin(Records.Read<GemsDropLoginData>(told));
    }

    public override IEnumerable<object> Rows =>
    [
        new InboxSection
        {
            Name = "subscription", Tab = InboxTabType.Announcements, Token = "DAILY_CASH_DROP", Order = -3, Card = "Widgets/GemsDropInboxItemView",
            Items = () => GemsDropController.Instance.Waiting.Select(drop => new InboxListItem(drop.RewardInstanceId, drop)), Badge = () => GemsDropController.Instance.Waiting.Count(),
        },
    ];
}

public static partial class StoreSections
{
    public static readonly StoreSection Subscriptions = new()
    {
        Name = "subscriptions", Tab = StoreTab.Cash, Order = 1, Token = "DAILY_CASH_DROP",
        Goods = () => GemsDropController.Instance.Data.configs.OrderBy(pack => pack.Duration).Select(pack => new StoreGoods
        {
            Name = LanguageManager.Instance.GetText("SUBSCRIPTION_DAYS", new Dictionary<string, string> { ["NUM"] = $"{(int)pack.Duration}" }),
            Picture = pack.Duration < DurationType.Month ? "Art/cash-medium" : pack.Duration < DurationType.BiMonthly ? "Art/bag-cash" : "Art/cash-large",
            IsOwned = pack.timeLeft > 0, Price = BundleController.PriceOf(pack.pkgId, pack.price.LastOrDefault()),
            Buy = _ => GemsDropSubscriptionPopup.Show(pack.pkgId), Show = () => GemsDropSubscriptionPopup.Show(pack.pkgId),
        }),
    };
}

public static partial class DuzuCache
{
    /// <summary>The offer has come up by itself so often.</summary>
    public static int GemsDropPopupLifeTimeShowCount { get => gemsDropPopupLifeTimeShowCount_.Value; set => gemsDropPopupLifeTimeShowCount_.Value = value; }
    private static readonly CacheValue<int> gemsDropPopupLifeTimeShowCount_ = Number("tw:t:GemsDropPopupLifeTimeShowCount");
}
