namespace Duzu;

public static partial class POPUPS
{
    public static readonly int BUNDLE_POPUP = Add("Popups/Lobby/BundlePopup");
}

/// <summary>One bundle: all that is in it, its plain price, and a way out as wide as the way in.</summary>
public sealed class BundlePopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Plate = null!, Note = null!, Percent = null!;
    [Bound] private SceneObject Saving = null!;
    [Bound] private BundleScene Scene = null!;
    [Bound] private BundleSpotlight Spotlight = null!;
    [Bound] private SceneObject Items = null!;
    [Bound] private BundleItemCard Item = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private OfferButton BuyButton = null!;
    private BundlePackData pack_ = new();

    public void Init(BundlePackData pack, string source)
    {
        pack_ = pack;
        var rewards = BundleItemCard.Read(pack.items);
        Plate.UpdateTokenAndRefresh(pack.title);
        var text = LanguageManager.Instance;
        Percent.Text = BundleController.SavingOf(pack.price, pack.worth);
        Saving.SetActive(Percent.Text.Length > 0);
        string[] notes =
        [
            pack.place == "season" ? text.GetText("BUNDLE_SEASON_NOTE") : pack.place == "quest" ? text.GetText("BUNDLE_QUEST_NOTE") : pack.timeLeft > 0 ? text.GetText("BUNDLE_ONCE") : pack.place == BundleShelf.Place ? text.GetText("BUNDLE_ALWAYS") : "",
            Percent.Text.Length > 0 ? text.GetText("BUNDLE_WORTH").Replace("%PRICE%", BundleController.PriceOf("", Math.Floor(pack.worth * 100) / 100)) : "",
        ];
        Note.UpdateTextAndRefresh(string.Join('\n', notes.Where(note => note.Length > 0)));
        Note.Object.SetActive(Note.Text.Length > 0);
        Scene.Show(rewards);
        BundleItemCard.Fill(Item, Items, rewards);
        BuyButton.Set(pack.id, [pack.price], source);
    }

    public void OnPopupEnable()
    {
        PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;
        Clock.Count(() => BundleController.Instance.SecondsLeft(pack_), Hide);
        Spotlight.Show(BundleItemCard.Read(pack_.items));
    }

    public void OnPopupDisable()
    {
        Spotlight.Stop();
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (isBought && pack == pack_.id) Hide();
    }

    /// <summary>Ready to be shown.</summary>
    public static SceneObject? Create(BundlePackData pack, string source)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.BUNDLE_POPUP);
        popup?.GetComponent<BundlePopup>()!.Init(pack, source);
        return popup;
    }

    public static void Show(BundlePackData pack, string source)
    {
        if (Create(pack, source) is { } popup) PopupController.Instance.ShowPopup(popup);
    }
}
