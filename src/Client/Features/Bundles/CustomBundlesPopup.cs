namespace Duzu;

public static partial class POPUPS
{
    public static readonly int CUSTOM_BUNDLES_POPUP = Add("Popups/Lobby/CustomBundles");
}

/// <summary>A bundle of which the player chooses a part. What was chosen last is seen in play.</summary>
public sealed class CustomBundlesPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float PreviewTime = 4;

    private const string Place = "choice";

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
    private readonly List<CustomBundleItemCard> options_ = [], chosen_ = [];
    private BundlePackData pack_ = new();
    private int previewed_;

    internal static BundlePackData? Current => BundleController.Instance.At(Place).FirstOrDefault();

    public static SceneObject? Create(string id)
    {
        if (BundleController.Instance.Find(id) is not { } pack || PopupController.Instance.CreateAndGetPopup(POPUPS.CUSTOM_BUNDLES_POPUP) is not { } popup) return null;
        popup.GetComponent<CustomBundlesPopup>()!.Init(pack);
        DuzuCache.CustomBundleInteractedId = id;
        return popup;
    }

    public void Init(BundlePackData pack)
    {
        pack_ = pack;
        foreach (var old in options_) old.Object.Destroy();
        options_.Clear();
        chosen_.Clear();
        Plate.UpdateTokenAndRefresh(pack.title);
        var (items, options) = (BundleItemCard.Read(pack.items), BundleItemCard.Read(pack.options));
        BundleItemCard.Fill(Item, Items, items);
        foreach (var option in options)
        {
            var card = Views.Copy(Option, Options.Object);
            card.Show(option, Choose);
            options_.Add(card);
        }
        Scene.Show(options);
        BuyButton.Set(pack.id, [pack.price], Place, () => new() { SelectedItems = [.. chosen_.Select(card => new CustomBundleSelectedItem { Type = $"{card.Reward.type}", ItemId = card.Reward.GetId() })] });
        Refresh();
    }

    public void OnPopupEnable()
    {
        PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;
        Clock.Count(() => BundleController.Instance.SecondsLeft(pack_), Hide);
    }

    public void OnPopupDisable()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        Cancel(nameof(ShowNext));
        Preview.Stop();
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (pack != pack_.id) return;
        if (isBought) Hide();
        else Refresh();
    }

    /// <summary>Whoever takes one more than there may be gives back the first.</summary>
    private void Choose(CustomBundleItemCard card)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        if (!chosen_.Remove(card))
        {
            if (chosen_.Count == pack_.required) chosen_.RemoveAt(0);
            chosen_.Add(card);
            if (chosen_.Count == pack_.required) Utils.PunchScale(BuyButton.Object, .08f, .4f);
            TW.StatsController.CountV2("button", 1, "custom_bundle", "item_select", $"{card.Reward.type}_{card.Reward.GetId()}");
        }
        Refresh();
    }

    private void Refresh()
    {
        foreach (var option in options_) option.SetSelected(chosen_.Contains(option));
        var missing = pack_.required - chosen_.Count;
        SelectionText.UpdateTokenAndRefresh(missing == 0 ? "CUSTOM_BUNDLE_ALL_SET" : chosen_.Count == 0 ? "CUSTOM_BUNDLE_PICK_ITEMS" : "CUSTOM_BUNDLE_PICK_MORE", new Dictionary<string, string> { ["COUNT"] = $"{missing}" });
        BuyButton.GetComponent<Button>()!.Interactable = missing == 0 && !PaymentController.Instance.IsPaid(pack_.id);
        Cancel(nameof(ShowNext));
        previewed_ = chosen_.Count - 1;
        Show(chosen_.LastOrDefault());
        PrevButton.SetActive(chosen_.Count > 1);
        NextButton.SetActive(chosen_.Count > 1);
        if (chosen_.Count > 1) Schedule(ShowNext, PreviewTime, PreviewTime);
    }

    private void ShowNext() => Step(1);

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

    private void Show(CustomBundleItemCard? card)
    {
        var shown = card != null ? RewardPreviewHandler.CardOf(card.Reward) : null;
        Scene.Object.SetActive(shown == null);
        Preview.Object.SetActive(shown != null);
        if (shown != null) Preview.Play(shown);
    }
}

/// <summary>Something that can be chosen.</summary>
public sealed class CustomBundleItemCard : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Title = null!;
    [Bound] private SceneObject Tick = null!;

    public TokkaraPassReward Reward { get; private set; } = null!;

    public void Show(TokkaraPassReward reward, Action<CustomBundleItemCard> chosen)
    {
        Reward = reward;
        var look = RewardRendererHelper.GetRenderValues(reward);
        Icon.Art = look.Art;
        Title.UpdateTokenAndRefresh(look.Token);
        GetComponent<Button>()!.Clicked += () => chosen(this);
    }

    public void SetSelected(bool selected)
    {
        if (selected && !Tick.ActiveSelf) Utils.PunchScale(Object, .08f, .25f);
        Tick.SetActive(selected);
        GetComponent<Looks>()!.Set("selected", selected);
    }
}

public static partial class Offers
{
    /// <summary>Once, unless the player has found it before.</summary>
    public static readonly Offer Choice = new()
    {
        Name = "choice", Priority = 350, Now = () => CustomBundlesPopup.Current?.id ?? "", May = static (id, _) => id != DuzuCache.CustomBundleInteractedId, Open = CustomBundlesPopup.Create,
    };
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry CustomBundle = new()
    {
        Name = "custom_bundle", Place = LobbyPlace.Offer, Picture = "Art/bundle", Token = "CUSTOM_BUNDLE", Colour = "berry",
        News = () => CustomBundlesPopup.Current is { } pack ? new(pack.id, "CUSTOM_BUNDLE_NEWS") : null,
        IsThere = () => CustomBundlesPopup.Current != null,
        SecondsLeft = () => CustomBundlesPopup.Current is { } pack ? BundleController.Instance.SecondsLeft(pack) : 0,
        Open = () =>
        {
            if (CustomBundlesPopup.Current is { } pack && CustomBundlesPopup.Create(pack.id) is { } popup) PopupController.Instance.ShowPopup(popup);
        },
    };
}
