namespace Duzu;

/// <summary>Rewards that are taken one after the other; the server knows where the player stands.</summary>
public sealed class LadderSaleController : SaleController<LadderSaleController, LadderSales>
{
    protected override string Path => "/ladders";
    protected override IEnumerable<TW.ConfigItem> Products =>
        from ladder in Sales.ladders from tier in ladder.tiers where tier.price > 0 select Product(tier.packId, tier.price, "Art/ladder-sale", ladder.title);
    protected override IEnumerable<long> Changes => Sales.ladders.Select(ladder => ladder.timeLeft);

    /// <summary>Null when it isn't on.</summary>
    public LadderSale? Find(string id) => Sales.ladders.Find(ladder => ladder.id == id && SecondsLeft(ladder) > 0);

    /// <summary>Something of it is left to take.</summary>
    public LadderSale? Climbable(string id) => Find(id) is { } ladder && ladder.progressPointer < ladder.tiers.Count ? ladder : null;

    public long SecondsLeft(LadderSale ladder) => SecondsLeft(ladder.timeLeft);
}

public sealed partial class UserGetResponseData
{
    public LadderSales ladders = new();
}

public static partial class LoginSteps
{
    public static readonly bool Ladders = Login.Add(answer =>
    {
        if (!answer.OfflineUser) LadderSaleController.Instance.Take(answer.user.ladders);
    });
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry LadderSale = new()
    {
        Name = "ladder_sale", Place = LobbyPlace.Offer, Picture = "Art/ladder-sale", Token = "LADDER_SALE", Colour = "teal",
        IsThere = () => LadderSaleController.Instance.Climbable("ladder_sale") != null,
        SecondsLeft = () => LadderSaleController.Instance.Find("ladder_sale") is { } ladder ? LadderSaleController.Instance.SecondsLeft(ladder) : 0,
        Badge = () => LadderSaleController.Instance.Climbable("ladder_sale") is { } ladder && ladder.tiers[ladder.progressPointer].price == 0 ? 1 : 0,
        Open = () => LadderSalesPopup.Show("ladder_sale"),
    };
}

public static partial class Offers
{
    public static readonly Offer Ladder = new()
    {
        Name = "ladder", Priority = 400, Now = () => LadderSaleController.Instance.Climbable("ladder_sale")?.id ?? "", Open = LadderSalesPopup.Create,
    };
}
