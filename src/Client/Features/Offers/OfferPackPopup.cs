namespace Duzu;

public static partial class POPUPS
{
    public static readonly int OFFER_PACK_BUNDLE_POPUP = Add("Popups/Lobby/OfferPackBundlePopup");
}

/// <summary>
/// Bundles with presents on top, one on each page. Once one is bought, the player opens its presents one by one. What is left unopened
/// comes all the same.
/// </summary>
public sealed class OfferPackPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const string Place = "pack";
    private const float UntilItCloses = .6f;

    [Bound] private Label Plate = null!, OnePlus = null!, GiftsText = null!;
    [Bound] private Pager Packs = null!;
    [Bound] private SceneObject Back = null!, On = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private SceneObject Items = null!, Gifts = null!, Choice = null!;
    [Bound] private BundleItemCard Item = null!;
    [Bound] private OfferPackCard Gift = null!;
    [Bound] private OfferButton BuyButton = null!;
    private readonly List<OfferPackCard> gifts_ = [];
    private BundlePackData[] packs_ = [];
    private BundlePackData pack_ = new();
    private bool isBought_;

    private static string Unopened => $"{CacheKeys.OFFER_PACK_AUTO_GRANT_REWARDS_KEY}_{DuzuCache.Pid}";

    internal static BundlePackData? Current => BundleController.Instance.At(Place).FirstOrDefault();

    /// <param name="id">The one that is seen first.</param>
    public static SceneObject? Create(string id)
    {
        if (BundleController.Instance.Find(id) is not { } first || PopupController.Instance.CreateAndGetPopup(POPUPS.OFFER_PACK_BUNDLE_POPUP) is not { } popup) return null;
        popup.GetComponent<OfferPackPopup>()!.Init([first, .. BundleController.Instance.At(Place).Where(pack => pack != first)]);
        return popup;
    }

    public static void Show(string id)
    {
        if (Create(id) is { } popup) PopupController.Instance.ShowPopup(popup);
    }

    protected override void OnCreated()
    {
        Packs.Fill = (page, cell) =>
        {
            cell.GetComponentInChildren<BundleScene>(true)!.Show(BundleItemCard.Read(packs_[page].items));
            Light(page, cell);
        };
        Packs.PageChanged += page =>
        {
            foreach (var (shown, cell) in Packs.Visible) Light(shown, cell);
            Show(packs_[page]);
        };
    }

    /// <summary>What is on the page in front has its turns.</summary>
    private void Light(int page, SceneObject cell)
    {
        var spotlight = cell.GetComponentInChildren<BundleSpotlight>(true)!;
        if (page == Packs.Page) spotlight.Show(BundleItemCard.Read(packs_[page].items));
        else spotlight.Stop();
    }

    public void Init(BundlePackData[] packs)
    {
        Offer(packs);
        Packs.GoTo(0, atOnce: true);
        Show(packs[0]);
    }

    private void Offer(BundlePackData[] packs)
    {
        packs_ = packs;
        Packs.Count = packs.Length;
        Packs.Dots!.Object.SetActive(packs.Length > 1);
    }

    private void Show(BundlePackData pack)
    {
        // The page of the one that was bought has become the first, and the only one.
        if (pack == pack_ && isBought_) return;
        (pack_, isBought_) = (pack, false);
        foreach (var old in gifts_) old.Object.Destroy();
        gifts_.Clear();
        Plate.UpdateTokenAndRefresh(pack.title);
        OnePlus.Text = $"1 + {pack.gifts.Count}";
        GiftsText.UpdateTokenAndRefresh("OFFER_PACK_GIFTS", new Dictionary<string, string> { ["NUM"] = $"{pack.gifts.Count}" });
        BundleItemCard.Fill(Item, Items, BundleItemCard.Read(pack.items));
        foreach (var (i, gift) in BundleItemCard.Read(pack.gifts).Index())
        {
            var card = Views.Copy(Gift, Gifts);
            card.Show(gift, () => Open(card, i));
            gifts_.Add(card);
        }
        Choice.SetActive(true);
        ShowArrows();
        BuyButton.Set(pack.id, [pack.price], Place);
        Clock.Count(() => BundleController.Instance.SecondsLeft(pack), () =>
        {
            if (!isBought_) Hide();
        });
    }

    private void ShowArrows()
    {
        Back.SetActive(Packs.Page > 0);
        On.SetActive(Packs.Page < packs_.Length - 1);
    }

    private void OnPrevious() => Turn(-1);
    private void OnNext() => Turn(1);

    private void Turn(int by)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        Packs.GoTo(Packs.Page + by);
    }

    public void OnPopupEnable() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;

    public void OnPopupDisable()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        if (gifts_.Exists(gift => gift.IsReady)) Log.Watch(OpenRest());
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (pack != pack_.id || !isBought) return;
        isBought_ = true;
        // Its presents come first; the others are there the next time.
        Offer([pack_]);
        ShowArrows();
        // Should the game end now, the lobby tells of them the next time.
        DuzuCacheReaderWriter.Instance.SaveIntToCache(Unopened, gifts_.Count);
        Choice.SetActive(false);
        GiftsText.UpdateTokenAndRefresh("OFFER_PACK_OPEN");
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK, SOUNDPOOL.COMMON);
        foreach (var gift in gifts_) gift.Unlock();
    }

    /// <summary>Before it's paid for, a present shows the way to it.</summary>
    private void Open(OfferPackCard card, int place)
    {
        if (isBought_) Log.Watch(Open());
        else Utils.PunchScale(BuyButton.Object, .08f, .3f);

        async Task Open()
        {
            if (!card.IsReady || await Claim.Take<EmptyResponse>(card.Button, "/bundles/gift", new OpenGift { pack = pack_.id, place = place }, closes: false) == null) return;
            card.Take();
            if (gifts_.Exists(gift => gift.IsReady)) return;
            DuzuCacheReaderWriter.Instance.SaveIntToCache(Unopened, 0);
            Schedule(Hide, UntilItCloses);
        }
    }

    private async Task OpenRest()
    {
        var left = gifts_.Count(gift => gift.IsReady);
        foreach (var gift in gifts_) gift.Take();
        // Without an answer the server gives them at the next login.
        if (!(await Server.Call<EmptyResponse>("/bundles/gift", new OpenGift { pack = pack_.id, place = -1 })).Success) return;
        ActionShowGenericPopupAndSaveToCache.Create(Unopened, 0, "CONFIRM_TOKEN", "OFFER_PACK_REWARD_TEXT", true, new() { ["NUM"] = $"{left}" }).RunAction();
    }
}

/// <summary>A present: locked, ready to be opened, or taken.</summary>
public sealed class OfferPackCard : Component
{
    [Bound] private BundleItemCard Content = null!;
    [Bound] private SceneObject Lock = null!, Tick = null!, Mark = null!;
    /// <summary>Above the thing, which would show itself.</summary>
    [Bound] private SceneObject Ready = null!;

    internal Button Button => GetComponent<Button>()!;
    public bool IsReady { get; private set; }

    public void Show(TokkaraPassReward reward, Action pressed)
    {
        Content.Show(reward);
        Button.Clicked += pressed;
    }

    public void Unlock()
    {
        IsReady = true;
        Ready.SetActive(true);
        Lock.SetActive(false);
        Mark.SetActive(true);
        Utils.PunchScale(Object, .1f, .4f);
    }

    public void Take()
    {
        IsReady = false;
        Ready.SetActive(false);
        Mark.SetActive(false);
        Tick.SetActive(true);
        Button.Interactable = false;
    }
}

public static partial class Offers
{
    public static readonly Offer Pack = new() { Name = "pack", Priority = 404, Now = () => OfferPackPopup.Current?.id ?? "", Open = OfferPackPopup.Create };
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry OfferPack = new()
    {
        Name = "offer_pack", Place = LobbyPlace.Offer, Picture = "Art/gift", Token = "OFFER_PACK", Colour = "berry",
        IsThere = () => OfferPackPopup.Current != null,
        SecondsLeft = () => OfferPackPopup.Current is { } pack ? BundleController.Instance.SecondsLeft(pack) : 0,
        Open = () => OfferPackPopup.Show(OfferPackPopup.Current?.id ?? ""),
    };
}
