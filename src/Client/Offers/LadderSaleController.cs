namespace Duzu;

/// <summary>Rewards that are taken one after the other; the server knows where the player stands.</summary>
public sealed class LadderSaleController : AbstractController<LadderSaleController>
{
    private const float UntilItHasChanged = 1;

    private List<LadderSale> ladders_ = [];
    private long takenAt_;
    private Tween? asking_;

    public event Action? LaddersChanged;

    protected override void Initialize() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;

    protected override void OnDestroyed()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        base.OnDestroyed();
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (isBought && ladders_.Exists(ladder => ladder.tiers.Exists(tier => tier.packId == pack))) Log.Watch(Refresh());
    }

    public void Take(LadderSales sales)
    {
        (ladders_, takenAt_) = (sales.ladders, Utils.MillisecondsNow());
        PaymentController.Instance.AddNewProduct(new()
        {
            packs = [.. from ladder in ladders_ from tier in ladder.tiers where tier.price > 0
                        select new TW.ConfigItem { pkg_id = tier.packId, price = [tier.price], image = "Art/ladder-sale", description_text = LanguageManager.Instance.GetText(ladder.title) }],
        });
        asking_?.Kill();
        if (ladders_.Count > 0) asking_ = Tween.Call(ladders_.Min(ladder => ladder.timeLeft) / 1000f + UntilItHasChanged, () => Log.Watch(Refresh())).Target(this);
        Log.Tell(LaddersChanged);
    }

    public async Task Refresh()
    {
        if (await Server.Call<LadderSales>("/ladders") is { Success: true } answer) Take(answer.Payload!);
    }

    /// <summary>Null when it isn't on.</summary>
    public LadderSale? Find(string id) => ladders_.Find(ladder => ladder.id == id && SecondsLeft(ladder) > 0);

    /// <summary>Something of it is left to take.</summary>
    public LadderSale? Climbable(string id) => Find(id) is { } ladder && ladder.progressPointer < ladder.tiers.Count ? ladder : null;

    public long SecondsLeft(LadderSale ladder) => Math.Max(0, ladder.timeLeft - (Utils.MillisecondsNow() - takenAt_)) / 1000;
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
