namespace Duzu;

/// <summary>Rewards that are taken one after the other; the server knows where the player stands.</summary>
public abstract class LadderSaleAbstract
{
    private static readonly TimeSpan reminder_ = new(10, 40, 0);

    private readonly ScheduleEventData schedule_ = new();
    private LadderPayload told_ = new();
    private int popupCountPerLogin, askedInVain_;
    /// <summary>Since when the showings of the ladder are counted, in seconds since 1970.</summary>
    private readonly long firstAsked_ = DuzuCache.GetOfferPopupFreq("ls")["id"].Long is > 0 and var since ? since : Utils.SecondsNow();

    /// <summary>The token of the ladder's name.</summary>
    public abstract string Title { get; }
    /// <summary>The name by which servers know the ladder.</summary>
    public abstract string getFeatureSource();
    protected abstract string getRewardClaimEndpoint();
    protected abstract string getNotifName();
    /// <summary>The ladder's name in the lobby, the store and statistics.</summary>
    public abstract string getRewardStatsPhylum();
    public string getLadderCardStatsName() => getRewardStatsPhylum() + "_card";
    public abstract string getLadderCardPaymentSourceNanme();

    internal string EventId => schedule_.eventId;
    public IReadOnlyList<TierReward> Tiers { get; private set; } = [];
    public LadderSaleConfigData ladderSaleConfigData { get; private set; } = new();
    /// <summary>The index of the next step; the number of steps once all have been taken, and below 0 while there is no ladder.</summary>
    public int LadderProgressPointer => told_.progressPointer;

    /// <summary>Whether the ladder is on, though all of it may have been taken.</summary>
    public bool IsRunning =>
        LadderProgressPointer >= 0 && Tiers.Count > 0 && schedule_.GetState() is EventScheduleState.PROMOTION or EventScheduleState.STARTED;
    /// <summary>Whether something of the ladder is left to take.</summary>
    public bool CanShowLadder => CurrentTier != null;
    /// <summary>The step that comes next; null when nothing is left, and while the ladder isn't on.</summary>
    public TierReward? CurrentTier => IsRunning ? getTierReward(LadderProgressPointer) : null;
    public TierReward? getTierReward(int tierPointer) => Tiers.ElementAtOrDefault(tierPointer);
    public int getTotalTierCount() => Tiers.Count;
    public bool hasCollectedAllRewards() => LadderProgressPointer >= getTotalTierCount();
    public bool IsFirstRewardIap() => CurrentTier is { Pack: not null };
    /// <summary>The steps whose first rewards are shown at the top of the ladder's popup.</summary>
    public IEnumerable<TierReward> getTopRewardIds() => ladderSaleConfigData.BannerTierIds.Select(getTierReward).OfType<TierReward>();
    public long SecondsLeft => IsRunning ? schedule_.GetSecondsLeft() : 0;
    /// <summary>Seconds until the ladder begins, or ends; 0 for neither.</summary>
    internal long SecondsToChange =>
        LadderProgressPointer < 0 ? 0 : IsRunning ? SecondsLeft : Math.Max(0, (long)(schedule_.promotionTime - Clock.UtcNow).TotalSeconds);
    /// <summary>Whether players see when the ladder ends. A newcomers' ladder shows that only once a step was bought.</summary>
    public bool PurchaseInited => told_.eventTimerData?.purchaseInited != false;

    /// <summary>What is on the steps that are left.</summary>
    internal IEnumerable<TokkaraPassReward> Promised => CanShowLadder ? Tiers.Skip(LadderProgressPointer).SelectMany(RewardsOf) : [];

    public static IEnumerable<TokkaraPassReward> RewardsOf(TierReward tier) => TokkaraPassReward.DeserializeBulk(tier.reward);

    public virtual void SetConfigData(LadderPayload? configPayload)
    {
        (told_, popupCountPerLogin) = (configPayload ?? new(), 0);
        if (told_.eventTimerData is { } times) schedule_.Deserialize(Records.ToNode(times));
        else told_.progressPointer = -1;
        Refreshed();
    }

    public void ParseLadderSaleConfig(LadderSaleConfigData config)
    {
        // A ladder ends where a number is missing.
        (ladderSaleConfigData, Tiers) = (config, [.. Enumerable.Range(0, config.TierRewards.Count)
            .Select(tier => config.TierRewards.GetValueOrDefault($"{tier}")).TakeWhile(tier => tier != null)!]);
        Refreshed();
    }

    /// <summary>Moves on to the next step after one was taken, or bought.</summary>
    public virtual void OnCollectReward(LadderSaleRewardResponse answer)
    {
        for (var tier = Math.Max(0, LadderProgressPointer); tier < Math.Min(answer.tierId, Tiers.Count); tier++) Count("popup", tier);
        told_.progressPointer = answer.tierId;
        if (answer.eventTimerData is { } times)
        {
            told_.eventTimerData = times;
            schedule_.Deserialize(Records.ToNode(times));
        }
        Refreshed();
    }

    private void Count(string counter, int tier)
    {
        foreach (var reward in RewardsOf(Tiers[tier]))
            TW.StatsController.CountV2(counter, tier, Tiers[tier].Pack == null ? "reward_collect" : IsCounted(reward) ? "p_collect" : "purchase_collect",
                getRewardStatsPhylum(), $"{reward.type}", getRewardStatsValue(reward), "show");
    }

    private static bool IsCounted(TokkaraPassReward reward) =>
        reward.type is TokkaraPassReward.RewardType.xp_booster or TokkaraPassReward.RewardType.power_up_booster or TokkaraPassReward.RewardType.fragments;

    /// <summary>What statistics say of a reward: how many, which one, or how much.</summary>
    internal static string getRewardStatsValue(TokkaraPassReward reward) =>
        IsCounted(reward) ? $"{reward.quantity}"
            : reward.type == TokkaraPassReward.RewardType.chest || reward.IsAssetReward ? reward.GetId()
            : $"{reward.point}";

    private void Refreshed()
    {
        PaymentController.Instance.AddNewProduct(new()
        {
            packs = [.. Tiers.Select(tier => tier.Pack).OfType<IapPack>().Select(pack => new TW.ConfigItem
            {
                pkg_id = pack.pkgId, price = [.. pack.prices], image = "Art/ladder-sale",
                description_text = LanguageManager.Instance.GetText(Title),
            })],
        });
        UpdateNotification();
        // Its own look is there when somebody opens it.
        if (CanShowLadder) LadderTheme.Load(this, _ => { });
        LadderSaleFeatureController.Instance.Tell();
    }

    /// <summary>Plans a reminder for the next morning, as long as the next step costs no money.</summary>
    private void UpdateNotification()
    {
        var now = Clock.UtcNow.ToLocalTime();
        var morning = now.Date + reminder_;
        var wait = (long)((morning >= now ? morning : morning.AddDays(1)) - now).TotalMilliseconds;
        _TWSDK.NotificationHelper.QueueUnclaimedRewardNotification("TOKKARA", "LS_FREE_REWARD_LOGIN_CLAIM", getNotifName(),
            CurrentTier != null && !IsFirstRewardIap() && wait < 1000 * SecondsLeft ? wait : 0, getFeatureSource(),
            $"{LadderProgressPointer}", getRewardStatsPhylum());
    }

    /// <summary>Collects the rewards of the next step, for which nothing is left to pay or to do.</summary>
    public async Task ClaimLadderSaleReward(Button button, Frame from)
    {
        var step = new CollectTier { tierId = LadderProgressPointer, eventId = schedule_.eventId };
        if (await Claim.Take<LadderSaleRewardResponse>(button, getRewardClaimEndpoint(), step, from, closes: false,
            new() { Collected = () => Count("button", step.tierId) }) is { } answer)
            OnCollectReward(answer);
    }

    /// <summary>Whether the ladder may show itself: as often as the server says, in a login and on a day.</summary>
    internal bool MayShowItself => CanShowLadder && told_.PopupAutoShowMeta is { } limits && popupCountPerLogin < limits.PopUpSessionCount
        && PopupSurfacingHelper.isPopupAllowed(firstAsked_, new() { eachDay = 1, maxCount = limits.PopUpDailyCount },
            OfferPopupSource.USER_LOGIN, ref askedInVain_, "ls");

    internal SceneObject? ShowItself()
    {
        popupCountPerLogin++;
        return LadderSalesPopup.Create(this);
    }
}

/// <summary>The ladder that is there for everybody, now and then.</summary>
public sealed class LadderSaleEvent : LadderSaleAbstractWithPurchaseHandlers
{
    public LadderSaleEvent() => RegisterTierPurchaseRequirementHandler(PurchaseType.ADS, new LadderSaleAdsPurchaseRequirementHandler(this));

    public override string Title => "LADDER_SALE";
    public override string getFeatureSource() => "LadderSale";
    protected override string getRewardClaimEndpoint() => "/user/ladderSale/rewardCollect";
    protected override string getNotifName() => "ladderSale_daily_ln";
    public override string getRewardStatsPhylum() => "ladder_sale";
    public override string getLadderCardPaymentSourceNanme() => "ladderSale";
}

/// <summary>The ladder for newcomers, in the store.</summary>
public sealed class StarterLadderEvent : LadderSaleAbstract
{
    public override string Title => "STARTER_LADDER";
    public override string getFeatureSource() => "StarterLadder";
    protected override string getRewardClaimEndpoint() => "/user/starterLadderSale/rewardCollect";
    protected override string getNotifName() => "starterLadder_daily_ln";
    public override string getRewardStatsPhylum() => "starter_ladder";
    public override string getLadderCardPaymentSourceNanme() => "starterLadder";
}
