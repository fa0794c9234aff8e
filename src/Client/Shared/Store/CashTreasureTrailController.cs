using System.Collections;

namespace Duzu;

/// <summary>The treasure trail: while there is one, cash from the store leads the player from prize to prize.</summary>
public sealed class CashTreasureTrailController : AbstractController<CashTreasureTrailController>
{
    private sealed class Parser : IConfigParser<TkCashTreasureTrailConfig>
    {
        public TkCashTreasureTrailConfig ParseConfig(JSONNode node) => Records.Read<TkCashTreasureTrailConfig>(node);
    }

    private const float UntilPrizes = .5f;
    internal const string Section = "treasure_trail";

    private TkCashTreasureTrailModel TkCashTreasureTrailModelRef = new();
    private long endsAt_;
    /// <summary>Prizes that were granted and haven't been shown: the player first sees the way to them.</summary>
    private readonly List<DuzuRewards> rewardsGranted_ = [];

    private JsonConfigHandler<TkCashTreasureTrailConfig> ConfigHandler { get; } = JsonConfigHandler<TkCashTreasureTrailConfig>.CreateSingleton(
        new("cash_treasure_trail"), new Parser());

    public News Changed { get; } = new();

    public TkCashTreasureTrailConfig? Config => ConfigHandler.Config;
    public string EventId => TkCashTreasureTrailModelRef.eventID;
    public long totalPoints => TkCashTreasureTrailModelRef.totalPointsCollected;
    /// <summary>The cash up to which the player has seen their way along the trail. They see the rest when they next look at it.</summary>
    internal long ShownPoints { get; set; } = -1;
    /// <summary>The pack whose cash last led along the trail; empty for free cash.</summary>
    internal string Bought { get; set; } = "";
    public long SecondsLeft => Math.Max(0, Utils.GetTimeRemaining(endsAt_)) / 1000;
    public bool IsCashTreasureTrailEnabled => TkCashTreasureTrailModelRef.isCurrentCycleActive && SecondsLeft > 0 && Tiers.Length > 0;
    /// <summary>The prizes on the way, whatever order they are written in.</summary>
    public CashTreasureTrailTierData[] Tiers { get; private set; } = [];
    /// <summary>The place of the next prize, or of the last when all are reached.</summary>
    public int nextMileStone => Array.FindIndex(Tiers, tier => tier.Points > totalPoints) is >= 0 and var next ? next : Math.Max(0, Tiers.Length - 1);
    public bool IsAllMileStoneUnlocked() => Tiers is [.., var last] && totalPoints >= last.Points;

    /// <summary>
    /// The rewards of a prize, without those that the configuration doesn't describe. The server may send those of the last prize by themselves.
    /// </summary>
    public List<TokkaraPassReward> RewardsOf(CashTreasureTrailTierData tier) =>
        tier == Tiers[^1] && TokkaraPassReward.DeserializeBulk(TkCashTreasureTrailModelRef.finalReward["rewards"]) is { Count: > 0 } last ? last
            : [.. tier.rewards.Select(id => Config?.Rewards_.GetValueOrDefault($"{id}")).OfType<JSONNode>().SelectMany(TokkaraPassReward.DeserializeBulk)];

    public void AddParams(Dictionary<string, string> form) => form["cashTreasureTrailVersion"] = ConfigHandler.LastLoadedVersion();

    public void OnLogin(TkCashTreasureTrailModel told)
    {
        if (ShownPoints < 0 || told.eventID != EventId) ShownPoints = told.totalPointsCollected;
        (TkCashTreasureTrailModelRef, endsAt_) = (told, Utils.MillisecondsNow() + told.endTime);
        if (!told.isCurrentCycleActive) return;
        ConfigHandler.Take(told.Config);
        Tiers = [.. (Config?.tiers ?? []).Values.OrderBy(tier => tier.Points)];
        Tell();
    }

    /// <summary>Tells the server of the cash in a gift, when the gift's answer hasn't said how far along the trail it leads.</summary>
    public async Task CashPurchased(long cashAmount)
    {
        if (!IsCashTreasureTrailEnabled
            || await Claim.Ask<CashTreasureTrailRewardResponse>("/user/cashTreasureTrail/GrantPointsOnPurchase",
                new GrantTrailPoints { points = cashAmount }) is not { Success: true } answer)
            return;
        if (answer.Granted is { } prizes) Keep(prizes);
        ProcessFinishResponse(answer.Payload!);
    }

    /// <summary>Keeps prizes until they are seen: the purse shows their money then.</summary>
    internal void Keep(DuzuRewards prizes)
    {
        prizes.title = "TREASURE_TRAIL_TITLE";
        prizes.Arrival = UserController.Instance.Purse.HoldBack(prizes.Money);
        rewardsGranted_.Add(prizes);
        StartRoutine(ShowPrizes());
    }

    /// <summary>
    /// Shows the prizes. The open store leads the player to the trail, which shows them. Elsewhere they come right after what has led to them.
    /// </summary>
    private IEnumerator ShowPrizes()
    {
        yield return Wait.Until(static () => SceneController.Instance.IsLobbyLoaded() || SceneController.Instance.IsInGame());
        yield return Wait.Seconds(UntilPrizes);
        yield return Wait.Until(static () => !DuzuRewardController.Instance.IsShowing);
        if (rewardsGranted_.Count > 0 && !Changed.IsHeard && IsCashTreasureTrailEnabled)
            PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)?.GetComponent<BuyPopupnew>()?.ScrollTo(Section);
        do yield return Wait.Seconds(UntilPrizes);
        while (rewardsGranted_.Count > 0 && (Changed.IsHeard || DuzuRewardController.Instance.IsShowing));
        if (rewardsGranted_.Count == 0) yield break;
        // The player has the prizes now: they aren't shown the way to them any more.
        ShownPoints = totalPoints;
        ApplyRewards();
    }

    internal void ApplyRewards()
    {
        if (rewardsGranted_.Count == 0) return;
        TW.StatsController.CountV2("button", nextMileStone - 1, "treasure_trail", "reward_collected", EventId);
        foreach (var prizes in rewardsGranted_) DuzuRewardController.Instance.TriggerRewardFlow(prizes, prizes.Arrival);
        rewardsGranted_.Clear();
    }

    /// <summary>Stores how far a clip's cash has led along the trail. News that comes twice brings its prizes once.</summary>
    internal void Hear(TrailStep? told)
    {
        if (told is { rewards.Count: > 0 } && told.totalPoints > totalPoints && IsCashTreasureTrailEnabled)
        {
            var prizes = DuzuRewards.FromJson(told.rewards);
            UserController.Instance.Purse.Gain(prizes.Money);
            DuzuRewardController.ApplyAllRewards(prizes);
            Keep(prizes);
        }
        ProcessFinishResponse(told);
    }

    public void ProcessFinishResponse(CashTreasureTrailRewardResponse? told)
    {
        if (told == null || !IsCashTreasureTrailEnabled) return;
        TkCashTreasureTrailModelRef.totalPointsCollected = told.totalPoints;
        Tell();
    }

    private void Tell()
    {
        Changed.Tell();
        StoreController.Instance.Tell();
    }
}

public sealed class CashTreasureTrailFeature : Feature
{
    private static CashTreasureTrailController Trails => CashTreasureTrailController.Instance;

    public override void OnExtendedLogin(UserGetExtendedResponse answer) => Trails.OnLogin(answer.Part<TrailLogin>().cashTreasureTrailConfig ?? new());

    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        if (receipt.Part<TrailLogin>().cashTreasureTrailConfig is { } begun) Trails.OnLogin(begun);
    }

    public override void OnGranted(DuzuRewards rewards)
    {
        if (rewards.TrailPrizes is not { } prizes) return;
        DuzuRewardController.ApplyAllRewards(prizes);
        Trails.Keep(prizes);
    }

    public override void OnPurchase(PurchaseResult result)
    {
        if (result.Part<TrailPurchase>().cashTreasureTrailObj is not { } way) return;
        Trails.Bought = result.packId ?? "";
        Trails.ProcessFinishResponse(way);
    }

    public override IEnumerable<object> Rows =>
        [treasureTrailSection_, new Hears<TrailNews>(news => Trails.Hear(news.param9.cashTreasureTrail))];

    public override void AddExtendedParams(Dictionary<string, string> form) => CashTreasureTrailController.Instance.AddParams(form);

    private static readonly StoreSection treasureTrailSection_ = new()
    {
        Name = CashTreasureTrailController.Section, Tab = StoreSectionType.Cash, Order = 1, View = "Widgets/CashTreasureTrail",
        Height = 494, IsAtTheTable = true, CountedAs = "CashTreasureTrail",
        IsThere = () => CashTreasureTrailController.Instance.IsCashTreasureTrailEnabled,
    };
}
