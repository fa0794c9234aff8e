/*
 * Shows up to three bundles for one feature side by side and reports to the statistics what
 * becomes of them. The action's Start asks for the feature's packs, makes the popup, calls Init to
 * build the cards and then shows it; OnPopupEnable works on those cards and packs_. Each card's
 * buy button reports the attempt and sets purchaseStarted_ through a callback, which
 * OnPopupDisable reads to tell a dismissal from an attempt to buy.
 */
using System.Collections;

namespace Duzu;

public static partial class POPUPS
{
    public static readonly int META_OFFERS_POPUP = Add("Popups/Lobby/MetaOfferBundlePopup");
}

public sealed class ActionShowMetaOffersPopup : PopupAction
{
    private string featureName_ = "";

    public static ActionShowMetaOffersPopup Create(string featureName) => new() { featureName_ = featureName };

    public override void Start()
    {
        // The popup is asked for last, so none is made without a lobby or when the list of packs
        // is null or empty. Init relies on this, as it reads packs[0].
        if (!PersistentLobbyComponent.Exists() || MetaOffersController.Instance.GetActiveFeaturePacks(featureName_) is not { Count: > 0 } packs || PopupController.Instance.CreateAndGetPopup(POPUPS.META_OFFERS_POPUP) is not { } popup) return;
        popup.GetComponent<MetaOfferPopup>()!.Init(featureName_, packs);
        PopupController.Instance.ShowPopup(popup);
    }
}

/// <summary>Bundles that help with one event, beside each other.</summary>
public sealed class MetaOfferPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int MostCards = 3;
    private const float StartDelay = .32f, SlideTime = .25f;

    [Bound] private Label Plate = null!, Note = null!;
    [Bound] private SceneObject Packs = null!;
    [Bound] private MetaOfferBundle Pack = null!;
    [Bound] private OfferClock timerText = null!;
    private readonly List<MetaOfferBundle> bundles = [];
    private string featureName_ = "";
    private List<BundlePackData> packs_ = [];
    /// <summary>
    /// Stays true after a failed purchase too, until the popup is enabled again.
    /// </summary>
    private bool purchaseStarted_;

    /// <summary>
    /// Lower Priority numbers come first, and packs beyond the third are left out: 30, 10, 40, 20
    /// gives cards for 10, 20 and 30.
    /// </summary>
    public void Init(string featureName, List<BundlePackData> packs)
    {
        (featureName_, packs_) = (featureName, [.. packs.OrderBy(pack => pack.Priority).Take(MostCards)]);
        foreach (var old in bundles) old.Object.Destroy();
        bundles.Clear();
        Plate.UpdateTokenAndRefresh(packs[0].TitleText);
        Note.UpdateTokenAndRefresh(packs[0].OfferText);
        foreach (var pack in packs_)
        {
            var card = Views.Copy(Pack, Packs);
            card.Init(featureName, pack, () => purchaseStarted_ = true);
            bundles.Add(card);
        }
    }

    public void OnPopupEnable()
    {
        purchaseStarted_ = false;
        PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;
        // Follows the first card that still has time: with 0, 300 and 900 left it gives 300, and 0
        // once all have run out.
        timerText.Count(() => packs_.Select(BundleController.Instance.SecondsLeft).FirstOrDefault(left => left > 0), Hide);
        StartRoutine(AnimateBundlesFromCenter());
    }

    /// <summary>Three come apart from the one in the middle.</summary>
    private IEnumerator AnimateBundlesFromCenter()
    {
        // By then they have their places.
        yield return Wait.EndOfFrame;
        if (bundles.Count != MostCards) yield break;
        // Read for all cards before the first is moved, since the middle one's X is where each
        // starts. With homes at -300, 0 and 300 all start at 0 and slide out after .32.
        var homes = bundles.ConvertAll(card => card.Frame.AnchoredPosition);
        foreach (var (card, home) in bundles.Zip(homes))
        {
            card.Frame.AnchoredPosition = home with { X = homes[1].X };
            card.Frame.MoveAnchoredX(home.X, SlideTime).Ease(Ease.OutBack).Delay(StartDelay).CompleteWhenStopped();
        }
    }

    public void OnPopupDisable()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        foreach (var card in bundles) Tweens.Kill(card.Frame);
        // Closing counts as a dismissal only if no buy button was pressed since the popup was
        // enabled.
        if (!purchaseStarted_) MetaOffersController.TrackOfferStat("button", "offer_dismiss", featureName_, "all");
    }

    private void OnPurchase(string packageId, bool isBought)
    {
        if (!packs_.Exists(pack => pack.PackageId == packageId)) return;
        // Both outcomes are counted, but a failed purchase leaves the popup open.
        MetaOffersController.TrackPurchaseStat(isBought ? "success" : "fail", featureName_, packageId);
        if (isBought) Hide();
    }
}

/// <summary>One of them: what is in it, and its price.</summary>
public sealed class MetaOfferBundle : Component
{
    /// <summary>For what helps with no event.</summary>
    [Bound] private Picture Heap = null!;
    [Bound] private BundleMetaOfferItem ObjectLayer = null!;
    [Bound] private Label Contents = null!, discountPriceText = null!;
    [Bound] private SceneObject Strike = null!;
    [Bound] private OfferButton purchaseButton = null!;

    public void Init(string featureName, BundlePackData pack, Action onPurchaseStarted)
    {
        var rewards = pack.Items.Shown();
        // The first progress item, or null. If there is one, it gets its own layer and the heap is
        // hidden, otherwise the other way round.
        var progress = pack.Items.Find(MetaOffersController.IsProgress);
        ObjectLayer.Object.SetActive(progress != null);
        if (progress != null) ObjectLayer.Init(progress);
        Heap.Object.SetActive(progress == null);
        Heap.Art = BundleItemCard.Heap(rewards[0]) ?? RewardRendererHelper.GetRenderValues(rewards[0]).Art;
        // Leaves out the item that ObjectLayer shows; with progress null nothing is left out.
        Contents.Text = string.Join('\n', pack.Items.Where(item => item != progress).Shown().Select(BundleItemCard.Describe));
        discountPriceText.Text = BundleController.PriceBefore(pack);
        Strike.SetActive(discountPriceText.Text.Length > 0);
        purchaseButton.Set(pack.PackageId, BundleController.PricesOf(pack), "MetaOfferPopup");
        purchaseButton.Pressed = () =>
        {
            MetaOffersController.TrackOfferStat("button", "offer_open", featureName, pack.PackageId);
            MetaOffersController.TrackPurchaseStat("initiate", featureName, pack.PackageId);
            onPurchaseStarted();
        };
    }
}
