namespace Duzu;

public static partial class POPUPS
{
    public static readonly int NEWPLAYER_IAP_POPUP = Add("Popups/Lobby/NewPlayerIapPopup");
}

/// <summary>Several bundles that are offered for the same reason, beside each other.</summary>
public sealed class NewPlayerIapPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Plate = null!, Note = null!;
    [Bound] private SceneObject Packs = null!;
    [Bound] private NewIAPPopupCards Pack = null!;
    [Bound] private OfferClock Clock = null!;
    private readonly List<NewIAPPopupCards> cards_ = [];
    private BundlePackData[] packs_ = [];

    public void Init(BundlePackData[] packs, string source)
    {
        packs_ = packs;
        foreach (var old in cards_) old.Object.Destroy();
        cards_.Clear();
        Plate.UpdateTokenAndRefresh(packs[0].title);
        var hasLost = LastGame.Load()?.Players.Exists(player => player is { IsMe: true, Place: not 1 }) == true;
        Note.UpdateTokenAndRefresh(packs[0].place switch { "season" => "BUNDLE_SEASON_NOTE", "cash" => "BUNDLE_CASH_NOTE", _ => hasLost ? "BUNDLE_LOST_NOTE" : "BUNDLE_RESCUE_NOTE" });
        foreach (var pack in packs)
        {
            var card = Views.Copy(Pack, Packs);
            card.Show(pack, source, packs[0]);
            cards_.Add(card);
        }
    }

    public void OnPopupEnable()
    {
        PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;
        Clock.Count(() => packs_.Min(BundleController.Instance.SecondsLeft), Hide);
    }

    public void OnPopupDisable()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
    }

    private void OnPurchase(string id, bool isBought)
    {
        if (isBought && Array.Exists(packs_, pack => pack.id == id)) Hide();
    }
}

/// <summary>One of them: what is in it, and its price.</summary>
public sealed class NewIAPPopupCards : Component
{
    [Bound] private Picture Heap = null!;
    [Bound] private Label Contents = null!, Percent = null!;
    [Bound] private SceneObject Extra = null!;
    [Bound] private OfferButton BuyButton = null!;

    /// <param name="smallest">Larger ones say how much more they hold for the money.</param>
    public void Show(BundlePackData pack, string source, BundlePackData smallest)
    {
        var more = smallest.worth > 0 ? (int)(100 * (pack.worth / pack.price / (smallest.worth / smallest.price) - 1)) : 0;
        Extra.SetActive(more > 0);
        Percent.Text = $"+{more}%";
        var rewards = BundleItemCard.Read(pack.items);
        Heap.Art = BundleItemCard.Heap(rewards[0]) ?? RewardRendererHelper.GetRenderValues(rewards[0]).Art;
        Contents.Text = string.Join('\n', rewards.Select(BundleItemCard.Describe));
        BuyButton.Set(pack.id, [pack.price], source);
    }
}
