/*
 * Opens a popup with up to three bundles for one event and lets the player buy one at a time. The
 * action finds the packs, fills the popup through Init and only then shows it, as OnPopupEnable
 * works on the cards and packs that Init stored. A press on a card calls back into the popup,
 * which locks its cards until PaymentController reports a result for one of its packages.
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
        // The popup is created last, so none is made when the lobby is missing or the event has no
        // active packs.
        if (!PersistentLobbyComponent.Exists() || MetaOffersController.Instance.GetActiveFeaturePacks(featureName_) is not { Count: > 0 } packs
            || PopupController.Instance.CreateAndGetPopup(POPUPS.META_OFFERS_POPUP) is not { } popup)
            return;
        popup.GetComponent<MetaOfferPopup>()!.Init(featureName_, packs);
        PopupController.Instance.ShowPopup(popup, statOverride: MetaOffersController.GetPopupTrackingData(featureName_));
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
    /// Set by a press and cleared only when the popup is enabled again, so closing after a failed
    /// purchase isn't counted as a dismissal.
    /// </summary>
    private bool purchaseStarted_;

    /// <summary>
    /// Needs at least one pack, because title and note come from the first; the action ensures this
    /// with its check of the count.
    /// </summary>
    public void Init(string featureName, List<BundlePackData> packs)
    {
        (featureName_, packs_) = (featureName, [.. packs.Take(MostCards)]);
        // Cards of an earlier call are removed first, or a second call would add its cards to the
        // old ones.
        foreach (var old in bundles) old.Object.Destroy();
        bundles.Clear();
        Plate.UpdateTokenAndRefresh(BundleController.TitleOf(packs[0]));
        Note.UpdateTextAndRefresh(BundleController.NoteOf(packs[0]));
        foreach (var pack in packs_)
        {
            var card = Views.Copy(Pack, Packs);
            card.Init(featureName, pack, OnBundlePurchaseStarted);
            bundles.Add(card);
        }
    }

    private bool ContainsPackage(string packageId) => packs_.Exists(pack => pack.PackageId == packageId);

    /// <summary>Locks all buttons: one is bought at a time.</summary>
    private void OnBundlePurchaseStarted()
    {
        purchaseStarted_ = true;
        SetPurchaseInteractable(false);
    }

    private void SetPurchaseInteractable(bool interactable)
    {
        foreach (var card in bundles) card.SetPurchaseInteractable(interactable);
    }

    public void OnPopupEnable()
    {
        purchaseStarted_ = false;
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);
        // Takes the first pack in list order that still has time, not the shortest time: 0, 90 and
        // 40 seconds give 90. When all have run out the result is 0.
        timerText.Count(() => packs_.Select(BundleController.Instance.SecondsLeft).FirstOrDefault(left => left > 0), Hide);
        StartRoutine(AnimateBundlesFromCenter());
    }

    /// <summary>Moves three bundles apart from the one in the middle.</summary>
    private IEnumerator AnimateBundlesFromCenter()
    {
        // By then they have their places.
        yield return Wait.EndOfFrame;
        // One or two cards stay where they are; the code below needs a middle card at index 1.
        if (bundles.Count != MostCards) yield break;
        var homes = bundles.ConvertAll(card => card.Frame.AnchoredPosition);
        foreach (var (card, home) in bundles.Zip(homes))
        {
            // Only X changes: cards with homes at -300, 0 and 300 all start at 0, and the outer
            // two slide out to their own homes.
            card.Frame.AnchoredPosition = home with { X = homes[1].X };
            card.Frame.MoveAnchoredX(home.X, SlideTime).Ease(Ease.OutBack).Delay(StartDelay).CompleteWhenStopped();
        }
    }

    public void OnPopupDisable()
    {
        // A popup closed early may still have slides running or waiting for their delay.
        foreach (var card in bundles) Tweens.Kill(card.Frame);
        if (!purchaseStarted_) MetaOffersController.TrackOfferStat("button", "offer_dismiss", featureName_, "all");
    }

    private void OnPurchase(string packageId, bool isBought)
    {
        // The event reports purchases made elsewhere too; those must neither unlock these cards
        // nor be counted for this event.
        if (!ContainsPackage(packageId)) return;
        MetaOffersController.TrackPurchaseStat(isBought ? "success" : "fail", featureName_, packageId);
        // A failed purchase leaves the popup open, so the buttons have to work again for another
        // try.
        SetPurchaseInteractable(true);
        if (isBought) Hide();
    }
}

/// <summary>One of the bundles: what is in it, and its price.</summary>
public sealed class MetaOfferBundle : Component
{
    private const string PurchaseSource = "MetaOfferPopup";
    private const int MostItems = 3;

    [Bound] private SceneObject ItemParent = null!;
    [Bound] private BundlePopupCard Item = null!;
    [Bound] private Label discountPriceText = null!;
    [Bound] private OfferButton purchaseButton = null!;
    [Bound] private CanvasGroup purchaseInteractionGroup = null!;

    public void Init(string featureName, BundlePackData pack, Action onPurchaseStarted)
    {
        BundlePopupCard.Fill(Item, ItemParent, pack.Items.Take(MostItems));
        discountPriceText.Text = $"<s>{BundleController.PriceBefore(pack)}</s>";
        purchaseButton.Set(pack.PackageId, BundleController.PricesOf(pack), PurchaseSource);
        // The card reports the press upwards because the lock has to cover its neighbours, which
        // it doesn't know.
        purchaseButton.Pressed = () =>
        {
            MetaOffersController.TrackOfferStat("button", "offer_open", featureName, pack.PackageId);
            MetaOffersController.TrackPurchaseStat("initiate", featureName, pack.PackageId);
            onPurchaseStarted();
        };
    }

    public void SetPurchaseInteractable(bool interactable) => purchaseInteractionGroup.Interactable = interactable;
}
