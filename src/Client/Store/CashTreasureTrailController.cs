namespace Duzu;

public sealed partial class UserGetResponseData
{
    public CashTreasureTrail cashTreasureTrail = new();
}

/// <summary>The way of prizes along which bought cash leads, while there is one.</summary>
public sealed class CashTreasureTrailController : AbstractController<CashTreasureTrailController>
{
    private long endsAt_;

    public CashTreasureTrail Trail { get; private set; } = new();
    public event Action? Changed;

    public long SecondsLeft => Math.Max(0, endsAt_ - Utils.MillisecondsNow()) / 1000;
    public bool IsCashTreasureTrailEnabled => SecondsLeft > 0;

    public void Take(CashTreasureTrail trail)
    {
        (Trail, endsAt_) = (trail, Utils.MillisecondsNow() + trail.timeLeft);
        Log.Tell(Changed);
        StoreController.Instance.Tell();
    }

    protected override void Initialize() => PaymentController.Instance.OnPackPurchaseComplete += FollowPurchase;

    protected override void OnDestroyed()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= FollowPurchase;
        base.OnDestroyed();
    }

    private void FollowPurchase(string pack, bool isGiven)
    {
        if (isGiven) Log.Watch(Refresh());
    }

    private async Task Refresh()
    {
        if (await Server.Call<CashTreasureTrail>("/store/trail") is { Success: true } answer) Take(answer.Payload!);
    }
}

public static partial class LoginSteps
{
    public static readonly bool TreasureTrail = Login.Add(answer => { if (!answer.OfflineUser) CashTreasureTrailController.Instance.Take(answer.user.cashTreasureTrail); });
}

public static partial class StoreSections
{
    public static readonly StoreSection TreasureTrail = new()
    {
        Name = "treasure_trail", Tab = StoreTab.Cash, Order = 1, View = "Widgets/CashTreasureTrail", Height = 440,
        IsThere = () => CashTreasureTrailController.Instance.IsCashTreasureTrailEnabled,
    };
}
