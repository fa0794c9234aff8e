namespace Duzu;

/// <summary>The passes of the season that the player can still buy, in the store.</summary>
public sealed class PassStoreCards : Component
{
    [Bound] private BuyPopupPassLayer Pass = null!;
    private readonly List<BuyPopupPassLayer> cards_ = [];

    internal static IReadOnlyList<SEASONREWARDS> Offered => TokkaraPassController.Instance is { IsOpen: true, TokkaraPassData: { } season } ? season.Offered : [];

    protected override void OnEnabled()
    {
        TokkaraPassController.Instance.OnProgressPointsUpdate += Refresh;
        UserController.Instance.OnPlayerProfileUpdated += Refresh;
        Refresh();
    }

    protected override void OnDisabled()
    {
        if (TokkaraPassController.NullableInstance is { } pass) pass.OnProgressPointsUpdate -= Refresh;
        if (UserController.NullableInstance is { } user) user.OnPlayerProfileUpdated -= Refresh;
    }

    private void Refresh()
    {
        var offered = Offered;
        while (cards_.Count < offered.Count) cards_.Add(Views.Copy(Pass, Object));
        for (var i = 0; i < cards_.Count; i++)
        {
            cards_[i].Object.SetActive(i < offered.Count);
            if (i < offered.Count) cards_[i].Show(TokkaraPassController.Instance.TokkaraPassData!, offered[i]);
        }
    }
}

/// <summary>One of them, with the player's name as everybody would see it.</summary>
public sealed class BuyPopupPassLayer : Component
{
    [Bound] private Label PassName = null!, PlayerName = null!, CutPriceText = null!;
    [Bound] private SceneObject DiscountLayer = null!;
    [Bound] private SeasonPassDiscountLayer OfferPercent = null!;
    [Bound] private Button BuyButton = null!;
    private SEASONREWARDS track_;

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += OnBuyClicked;

    public void Show(TokkaraPassData season, SEASONREWARDS track)
    {
        track_ = track;
        var (price, before) = TokkaraPassController.Instance.getPriceForPass(track);
        PassName.UpdateTokenAndRefresh(track == SEASONREWARDS.GOLD ? "PASS_GOLD_NAME" : "PASS_DIAMOND_NAME");
        PlayerName.Text = Utils.TruncateString(UserController.GetCurrentUser()?.Name ?? "", 13);
        PlayerName.GetComponent<Looks>()!.Set("diamond", track == SEASONREWARDS.DIAMOND);
        BuyButton.Label!.UpdateTextAndRefresh(price);
        DiscountLayer.SetActive(before.Length > 0);
        CutPriceText.Text = before;
        OfferPercent.Init(season.PriceOf(track).offerPercent);
    }

    private void OnBuyClicked()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "tokkara_pass", "store_card", TokkaraPassController.Instance.TokkaraPassData!.eventId, track_ == SEASONREWARDS.GOLD ? "gold_card" : "diamond_card");
        ActionShowTokkaraPassPurchasePopup.Create("store", track_ == SEASONREWARDS.DIAMOND).RunAction();
    }
}

public sealed class PassStoreFeature : Feature
{
    public override IEnumerable<object> Rows => [seasonPassSection_];

    private static readonly StoreSection seasonPassSection_ = new()
    {
        Name = "season_pass", Tab = StoreTab.Coins, Order = 1, View = "Widgets/PassStoreCards", Height = 300, IsAtTheTable = true, IsThere = () => PassStoreCards.Offered.Count > 0,
    };
}
