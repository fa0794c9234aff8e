/*
 * Keeps the latest state of the prize trail and ties it to login and to the store's cash tab. The
 * login step hands the trail to Take, the remaining time is counted from its timeLeft, and the
 * section is there only while that is above zero.
 */
namespace Duzu;

/// <summary>The way of prizes along which the store's cash leads, while there is one.</summary>
public sealed class CashTreasureTrailController : SaleController<CashTreasureTrailController, CashTreasureTrail>
{
    protected override string Path => "/store/trail";
    protected override IEnumerable<TW.ConfigItem> Products => [];
    protected override IEnumerable<long> Changes => [Trail.timeLeft];

    public CashTreasureTrail Trail => Sales;
    /// <summary>
    /// Hides the inherited method of the same name. The call with an argument still reaches that
    /// method, because a long can't be invoked.
    /// </summary>
    public new long SecondsLeft => SecondsLeft(Trail.timeLeft);
    public bool IsCashTreasureTrailEnabled => SecondsLeft > 0;
}

public static partial class LoginSteps
{
    public static readonly bool TreasureTrail = Told<CashTreasureTrail>("cashTreasureTrail", trail => CashTreasureTrailController.Instance.Take(trail));
}

public static partial class StoreSections
{
    public static readonly StoreSection TreasureTrail = new()
    {
        Name = "treasure_trail", Tab = StoreTab.Cash, Order = 1, View = "Widgets/CashTreasureTrail", Height = 440,
        IsThere = () => CashTreasureTrailController.Instance.IsCashTreasureTrailEnabled,
    };
}
