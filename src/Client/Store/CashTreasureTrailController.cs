namespace Duzu;

public sealed partial class UserGetResponseData
{
    public CashTreasureTrail cashTreasureTrail = new();
}

/// <summary>The way of prizes along which the store's cash leads, while there is one.</summary>
public sealed class CashTreasureTrailController : SaleController<CashTreasureTrailController, CashTreasureTrail>
{
    protected override string Path => "/store/trail";
    protected override IEnumerable<TW.ConfigItem> Products => [];
    protected override IEnumerable<long> Changes => [Trail.timeLeft];

    public CashTreasureTrail Trail => Sales;
    public new long SecondsLeft => SecondsLeft(Trail.timeLeft);
    public bool IsCashTreasureTrailEnabled => SecondsLeft > 0;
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
