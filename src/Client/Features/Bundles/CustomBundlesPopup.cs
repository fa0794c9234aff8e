/*
 * Lets the player pick a set number of options from a bundle, previews the picks and sells the
 * pack with them. Init builds one card per option and hands the buy button a function that reads
 * the picks; OnPopupEnable then subscribes to purchases and starts the clock and the intro, so
 * Init has to come first. A tap goes from the card to Choose, which changes chosen_ and leaves the
 * display to Refresh. OnPopupDisable undoes the subscription, the timer and the tweens.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

public static partial class POPUPS
{
    public static readonly int CUSTOM_BUNDLES_POPUP = Add("Popups/Lobby/CustomBundles");
}

/// <summary>A bundle of which the player chooses a part. What was chosen last is seen in play.</summary>
public sealed class CustomBundlesPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const string PurchaseSource = "customBundlePopup";
    private const float PreviewTime = 4, GrowTime = .35f, HoldTime = .5f, FlyTime = .6f, GrownScale = 1.2f, Fan = 90;

    [Bound] private Label Plate = null!, SelectionText = null!;
    [Bound] private BundleScene Scene = null!;
    [Bound] private ItemPreviewComponent Preview = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private SceneObject Items = null!;
    [Bound] private BundleItemCard Item = null!;
    [Bound] private Grid Options = null!;
    [Bound] private CustomBundleItemCard Option = null!;
    [Bound] private OfferButton BuyButton = null!;
    /// <summary>Through what was chosen.</summary>
    [Bound] private SceneObject PrevButton = null!, NextButton = null!;
    /// <summary>
    /// chosen_ holds cards out of options_ in the order they were picked: its first is the one to
    /// give way, its last the one previewed after a change.
    /// </summary>
    private readonly List<CustomBundleItemCard> options_ = [], chosen_ = [];
    private BundlePackData pack_ = new();
    /// <summary>
    /// previewed_ is an index into chosen_, and -1 while nothing is chosen.
    /// </summary>
    private int previewed_, requiredSelectionCount;
    /// <summary>The things fly from the pack to their places.</summary>
    private bool isIntroPlaying;

    public static SceneObject? Create(BundlePackData pack)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.CUSTOM_BUNDLES_POPUP);
        popup?.GetComponent<CustomBundlesPopup>()!.Init(pack);
        return popup;
    }

    public void Init(BundlePackData pack)
    {
        (pack_, requiredSelectionCount) = (pack, pack.SelectableItems?.RequiredCount ?? 0);
        foreach (var old in options_) old.Object.Destroy();
        options_.Clear();
        chosen_.Clear();
        Plate.UpdateTokenAndRefresh(pack.TitleText);
        BundleItemCard.Fill(Item, Items, pack.Items.Shown());
        BundleItem[] options = [.. CustomBundleController.OptionsOf(pack)];
        foreach (var option in options)
        {
            var card = Views.Copy(Option, Options.Object);
            card.Show(option, Choose);
            options_.Add(card);
        }
        Scene.Show(options.Select(TokkaraPassReward.Of));
        // The picks are read when the function is called, not here, where chosen_ is still empty.
        BuyButton.Set(pack.PackageId, BundleController.PricesOf(pack), PurchaseSource, () => new() { SelectedItems = [.. chosen_.Select(card => new CustomBundleSelectedItem { Type = card.Item.SelectionType, ItemId = card.Item.SelectionId })] });
        BuyButton.Pressed = () => CustomBundleController.TrackButton("purchase", "popup");
        Refresh();
    }

    public void OnPopupEnable()
    {
        PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;
        Clock.Count(() => BundleController.Instance.SecondsLeft(pack_), Hide);
        // Set before the routine's first wait, so that taps are refused from the start. The cards'
        // own sequences clear it, so without options it has to stay false.
        isIntroPlaying = options_.Count > 0;
        StartRoutine(PlayOptionalItemsIntro());
    }

    private IEnumerator PlayOptionalItemsIntro()
    {
        foreach (var option in options_) option.Frame.Scale = default;
        // By then they have their places.
        yield return Wait.EndOfFrame;
        foreach (var (i, option) in options_.Index())
        {
            var (card, home) = (option.Frame, option.Frame.Position);
            // Spreads the cards evenly about the scene's position: three start at -90, 0 and 90
            // from it, two at -45 and 45.
            card.Position = Scene.Frame.Position + new Vector2((i - (options_.Count - 1) / 2f) * Fan, 0);
            new Sequence().Append(card.Scale(GrownScale, GrowTime).Ease(Ease.OutBack)).Wait(HoldTime).Append(card.Move(home, FlyTime).Ease(Ease.InOutQuad)).Join(card.Scale(1, FlyTime).Ease(Ease.InOutQuad)).Append(() => isIntroPlaying = false).Target(card);
        }
    }

    public void OnPopupDisable()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        Cancel(nameof(ShowNext));
        foreach (var option in options_) Tweens.Kill(option.Frame);
        Preview.Stop();
        CustomBundleController.TrackButton("close", "popup");
        CustomBundleController.TrackPopupClose(pack_);
    }

    /// <summary>
    /// A failed purchase refreshes, so that the buy button follows IsPaid again; purchases of other
    /// packs are ignored.
    /// </summary>
    private void OnPurchase(string pack, bool isBought)
    {
        if (pack != pack_.PackageId) return;
        if (isBought) Hide();
        else Refresh();
    }

    /// <summary>Whoever takes one more than there may be gives back the first.</summary>
    private void Choose(CustomBundleItemCard card)
    {
        if (isIntroPlaying || PaymentController.Instance.IsPaid(pack_.PackageId)) return;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        // A second tap takes a pick back. With two required and A, B chosen, a tap on C drops A
        // and leaves B, C; a tap on B instead leaves only A.
        if (!chosen_.Remove(card))
        {
            if (chosen_.Count == requiredSelectionCount) chosen_.RemoveAt(0);
            chosen_.Add(card);
            if (chosen_.Count == requiredSelectionCount) Utils.PunchScale(BuyButton.Object, .08f, .4f);
            CustomBundleController.TrackItemSelected(card.Item);
        }
        Refresh();
    }

    private void Refresh()
    {
        foreach (var option in options_) option.SetSelected(chosen_.Contains(option));
        var missing = requiredSelectionCount - chosen_.Count;
        SelectionText.UpdateTokenAndRefresh(missing == 0 ? "CUSTOM_BUNDLE_ALL_SET" : chosen_.Count == 0 ? "CUSTOM_BUNDLE_PICK_ITEMS" : "CUSTOM_BUNDLE_PICK_MORE", new Dictionary<string, string> { ["COUNT"] = $"{missing}" });
        BuyButton.GetComponent<Button>()!.Interactable = missing == 0 && !PaymentController.Instance.IsPaid(pack_.PackageId);
        // Stops the running rotation, so that the newest pick gets its full PreviewTime, and
        // nothing rotates with fewer than two picks.
        Cancel(nameof(ShowNext));
        previewed_ = chosen_.Count - 1;
        Show(chosen_.LastOrDefault());
        PrevButton.SetActive(chosen_.Count > 1);
        NextButton.SetActive(chosen_.Count > 1);
        if (chosen_.Count > 1) Schedule(ShowNext, PreviewTime, PreviewTime);
    }

    private void ShowNext() => Step(1);

    /// <summary>
    /// Adding Count keeps the index from going negative, as % keeps the sign in C#: back from 0
    /// among three gives (0 - 1 + 3) % 3 = 2. It needs at least one pick, or it divides by zero;
    /// Refresh turns on the timer and the arrows only with two or more.
    /// </summary>
    private void Step(int by) => Show(chosen_[previewed_ = (previewed_ + by + chosen_.Count) % chosen_.Count]);

    private void OnPrev() => Turn(-1);
    private void OnNext() => Turn(1);

    /// <summary>Whoever looks for themselves has all the time they want.</summary>
    private void Turn(int by)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        Cancel(nameof(ShowNext));
        Step(by);
    }

    /// <summary>
    /// Falls back to the bundle's scene when there is no card, or when its reward has no preview.
    /// </summary>
    private void Show(CustomBundleItemCard? card)
    {
        var shown = card != null ? RewardPreviewHandler.CardOf(TokkaraPassReward.Of(card.Item)) : null;
        Scene.Object.SetActive(shown == null);
        Preview.Object.SetActive(shown != null);
        if (shown != null) Preview.Play(shown);
    }
}

/// <summary>Something that can be chosen.</summary>
public sealed class CustomBundleItemCard : Component
{
    private const float OwnedOpacity = .59f;

    [Bound] private Picture Icon = null!;
    [Bound] private Label Title = null!;
    [Bound] private SceneObject Tick = null!, Owned = null!;

    public BundleItem Item { get; private set; } = null!;

    /// <summary>
    /// Call it once for each card: Clicked gathers handlers, and two of them would pick and take
    /// back with one tap. An owned item gets no handler, so it can't enter chosen_.
    /// </summary>
    public void Show(BundleItem item, Action<CustomBundleItemCard> chosen)
    {
        Item = item;
        var (look, isOwned) = (RewardRendererHelper.GetRenderValues(TokkaraPassReward.Of(item)), item.IsOwned());
        Icon.Art = look.Art;
        Title.UpdateTokenAndRefresh(look.Token);
        // What was bought here stays in its place.
        Icon.GetComponent<CanvasGroup>()!.Opacity = isOwned ? OwnedOpacity : 1;
        Owned.SetActive(isOwned);
        if (isOwned) GetComponent<Button>()!.Interactable = false;
        else GetComponent<Button>()!.Clicked += () => chosen(this);
    }

    public void SetSelected(bool selected)
    {
        // Refresh calls this on all cards after each change, so only a card whose tick was off may
        // bounce.
        if (selected && !Tick.ActiveSelf) Utils.PunchScale(Object, .08f, .25f);
        Tick.SetActive(selected);
        GetComponent<Looks>()!.Set("selected", selected);
    }
}
