/*
 * Holds the state of the cash trail: the player's points, the sorted tiers and the time at which
 * the cycle ends. OnLogin fills it from the login answer, with a configuration that came along or
 * one kept from before. A bought cash pack goes through OnPurchase to CashPurchased, which reports
 * the amount to the server and takes over the total it answers with. Both ways end in Tell, which
 * informs the trail's own listeners and then the store.
 */
namespace Duzu;

/// <summary>The way of prizes along which the store's cash leads, while there is one.</summary>
public sealed class CashTreasureTrailController : AbstractController<CashTreasureTrailController>
{
    private sealed class Parser : IConfigParser<TkCashTreasureTrailConfig>
    {
        public TkCashTreasureTrailConfig ParseConfig(JSONNode node) => Records.Read<TkCashTreasureTrailConfig>(node);
    }

    private TkCashTreasureTrailModel model_ = new();
    /// <summary>
    /// In milliseconds on the clock of Utils.MillisecondsNow.
    /// </summary>
    private long endsAt_;

    private JsonConfigHandler<TkCashTreasureTrailConfig> ConfigHandler { get; } = JsonConfigHandler<TkCashTreasureTrailConfig>.CreateSingleton(new("cash_treasure_trail"), new Parser());

    public event Action? Changed;

    public long totalPoints => model_.totalPointsCollected;
    /// <summary>
    /// Cut to whole seconds and not below zero: 1500 milliseconds left are 1, and the last 999
    /// count as 0, which already ends the trail.
    /// </summary>
    public long SecondsLeft => Math.Max(0, endsAt_ - Utils.MillisecondsNow()) / 1000;
    public bool IsCashTreasureTrailEnabled => model_.isCurrentCycleActive && SecondsLeft > 0 && Tiers.Length > 0;
    /// <summary>On the way, whatever order they are written in.</summary>
    public CashTreasureTrailTierData[] Tiers { get; private set; } = [];

    /// <summary>A prize that isn't described is empty.</summary>
    public TokkaraPassReward RewardOf(CashTreasureTrailTierData tier) =>
        tier.rewards.Select(id => ConfigHandler.Config?.rewards.GetValueOrDefault($"{id}")).FirstOrDefault(reward => reward != null) is { } found ? TokkaraPassReward.Read(found) : new();

    protected override void Initialize() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;

    protected override void OnDestroyed()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        base.OnDestroyed();
    }

    private void OnPurchase(string pack, bool isBought)
    {
        // The event tells of packs of other kinds as well; those not found among the cash packs
        // bring no points.
        if (isBought && StoreController.Instance.Cash.Find(offer => offer.id == pack) is { } cash) Log.Watch(CashPurchased(cash.amount));
    }

    public void AddParams(Dictionary<string, string> form) => form["cashTreasureTrailVersion"] = ConfigHandler.LastLoadedVersion();

    public void OnLogin(TkCashTreasureTrailModel told)
    {
        (model_, endsAt_) = (told, Utils.MillisecondsNow() + told.endTime);
        if (!told.isCurrentCycleActive) return;
        // AddParams has told the server which version is here. If the answer holds a
        // configuration, it replaces that one and is saved; otherwise the handler loads its own.
        if (told.Config.IsObject) ConfigHandler.ReplaceAndSaveNewConfig(told.Config);
        else ConfigHandler.PreLoad();
        // Sorted because the view takes the tier before as the start of each stretch, and the
        // first one above the points as the next prize.
        Tiers = [.. (ConfigHandler.Config?.tiers ?? []).Values.OrderBy(tier => tier.Points)];
        Tell();
    }

    /// <summary>Cash has come from the store.</summary>
    public async Task CashPurchased(long cashAmount)
    {
        // Without a running trail the server isn't asked. If the call fails, the points stay as
        // they were and nobody is told.
        if (!IsCashTreasureTrailEnabled || await Server.Call<CashTreasureTrailRewardResponse>("/user/cashTreasureTrail/GrantPointsOnPurchase", new GrantTrailPoints { points = cashAmount }) is not { Success: true } answer) return;
        // The server's total replaces the local one instead of the amount being added here, so the
        // two can't drift apart.
        model_.totalPointsCollected = answer.Payload!.totalPoints;
        Tell();
    }

    private void Tell()
    {
        Log.Tell(Changed);
        StoreController.Instance.Tell();
    }
}

public static partial class LoginSteps
{
    public static readonly bool AskForTreasureTrail = ExtendedParams.Add(form => CashTreasureTrailController.Instance.AddParams(form));
    public static readonly bool TreasureTrail = Extended.Add(answer => CashTreasureTrailController.Instance.OnLogin(Records.Read<TkCashTreasureTrailModel>(answer.dataNode["cashTreasureTrailConfig"])));
}

public static partial class StoreSections
{
    public static readonly StoreSection TreasureTrail = new()
    {
        Name = "treasure_trail", Tab = StoreTab.Cash, Order = 1, View = "Widgets/CashTreasureTrail", Height = 440, IsAtTheTable = true,
        IsThere = () => CashTreasureTrailController.Instance.IsCashTreasureTrailEnabled,
    };
}
