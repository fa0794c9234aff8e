/*
 * Puts the passes that can still be bought into the store. PassStoreFeature declares a section
 * that is there while PassStoreCards.Offered has entries; PassStoreCards shows a card for each of
 * them and refreshes when points or the profile change. A card takes its price and discount from
 * TokkaraPassController, and a click opens the purchase popup.
 */
namespace Duzu;

/// <summary>Shows in the store the passes of the season that the player can still buy.</summary>
public sealed class PassStoreCards : Component
{
    [Bound] private BuyPopupDiamondPassLayer Pass = null!;
    private readonly List<BuyPopupDiamondPassLayer> cards_ = [];

    /// <summary>
    /// Gives an empty list while the season is closed or has no data, so callers needn't test for
    /// either.
    /// </summary>
    internal static IReadOnlyList<SEASONREWARDS> Offered =>
        TokkaraPassController.Instance is { IsOpen: true, TokkaraPassData: { } season } ? season.Offered : [];

    protected override void OnEnabled()
    {
        Follow(TokkaraPassController.Instance.OnProgressPointsUpdate, Refresh);
        // The cards carry the player's name, so a changed profile must redraw them.
        Follow(UserController.Instance.OnPlayerProfileUpdated, Refresh);
        Refresh();
    }

    private void Refresh()
    {
        // Cards made earlier stay in cards_ for the next refresh; the last argument makes a
        // further one by copying the template.
        Views.ShowEach(Offered, cards_, (pass, card) => card.Init(pass), () => Views.Copy(Pass, Object));
    }
}

/// <summary>The card of a pass in the store, with the player's name as everybody would see it.</summary>
public sealed class BuyPopupDiamondPassLayer : Component
{
    [Bound] private Label PassName = null!, CutPriceText = null!;
    [Bound] private NameInGold GoldPassName = null!;
    [Bound] private SceneObject DiscountLayer = null!;
    [Bound] private SeasonPassDiscountLayer OfferPercent = null!;
    [Bound] private Button BuyButton = null!;
    [Bound] private Picture PlaceHolderForBg = null!;
    /// <summary>
    /// Kept from Init, so that a click offers the pass the card shows at that time.
    /// </summary>
    private bool _Isdiamond;

    /// <summary>
    /// Bound once at creation, not in Init, which runs at each refresh and would add another
    /// handler every time.
    /// </summary>
    protected override void OnCreated() => GetComponent<Button>()!.Clicked += purchaseGoldPass;

    public void Init(SEASONREWARDS track)
    {
        _Isdiamond = track == SEASONREWARDS.DIAMOND;
        TokkaraPassController.Instance.ShowScene(PlaceHolderForBg);
        var (price, before, percent) = _Isdiamond
            ? TokkaraPassController.Instance.GetPriceForDiamondPass()
            : TokkaraPassController.Instance.GetPriceForTokkaraPass();
        PassName.UpdateTokenAndRefresh(_Isdiamond ? "PASS_DIAMOND_NAME" : "PASS_GOLD_NAME");
        GoldPassName.Activate(Utils.TruncateString(UserController.GetCurrentUser()?.Name ?? "", 13), _Isdiamond ? "diamond" : "gold");
        BuyButton.Label!.UpdateTextAndRefresh(price);
        // An empty former price means there is no reduction to show. The percent mark decides for
        // itself: "20%" shows it, while text that is no number hides it.
        DiscountLayer.SetActive(before.Length > 0);
        CutPriceText.Text = before;
        OfferPercent.Init(percent);
    }

    private void purchaseGoldPass()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "tokkara_pass", "store_card", TokkaraPassController.Instance.TokkaraPassData!.eventId,
            _Isdiamond ? "diamond_card" : "gold_card");
        ActionShowTokkaraPassPurchasePopup.Create("store_card_info", _Isdiamond).RunAction();
    }
}

public sealed class PassStoreFeature : Feature
{
    public override IEnumerable<object> Rows => [seasonPassSection_];

    private static readonly StoreSection seasonPassSection_ = new()
    {
        Name = "season_pass", Tab = StoreSectionType.Coins, Order = 1, View = "Widgets/PassStoreCards", Height = 300, IsAtTheTable = true,
        IsThere = () => PassStoreCards.Offered.Count > 0,
    };
}
