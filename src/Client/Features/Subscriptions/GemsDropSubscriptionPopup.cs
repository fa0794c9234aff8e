namespace Duzu;

/// <summary>What each subscription brings and costs; for one that runs, until when, and the switch that ends it.</summary>
public sealed class GemsDropSubscriptionPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private SceneObject Packs = null!;
    [Bound] private Toggle Pack = null!;
    [Bound] private Label instantRewardText = null!, dailyRewardText = null!, footerText1 = null!;
    [Bound] private Button buyButton = null!;
    [Bound] private SceneObject Running = null!;
    [Bound] private Label TimeText = null!;
    [Bound] private Toggle Renews = null!;
    private readonly List<Toggle> cards_ = [];
    private string chosen_ = "";

    private static GemsDropController Drops => GemsDropController.Instance;
    private GemsDropViewData? Chosen => Drops.Data.configs.Find(pack => pack.pkgId == chosen_);

    public static void Show(string pkgId)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP) is not { } popup) return;
        popup.GetComponent<GemsDropSubscriptionPopup>()!.chosen_ = pkgId;
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>The one in the middle.</summary>
    public void ChooseSecond() => chosen_ = Drops.Data.configs.OrderBy(pack => pack.Duration).Take(2).Last().pkgId;

    protected override void OnCreated() => Renews.Changed += renews => Log.Watch(Drops.SetRenewal(Chosen!, renews));

    public void OnPopupEnable()
    {
        Drops.Changed += Rebuild;
        Rebuild();
        Schedule(ShowTime, 1, 1);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        if (GemsDropController.NullableInstance is { } drops) drops.Changed -= Rebuild;
    }

    private void Rebuild()
    {
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
        foreach (var pack in Drops.Data.configs.OrderBy(pack => pack.Duration))
        {
            var card = Views.Copy(Pack, Packs);
            card.Object.FindDeep("Label")!.GetComponent<Label>()!.UpdateTokenAndRefresh("SUBSCRIPTION_DAYS", Number((int)pack.Duration));
            card.Object.FindDeep("Note")!.GetComponent<Label>()!.Text = PriceOf(pack);
            card.Object.FindDeep("Mark")!.SetActive(pack.timeLeft > 0);
            card.SetSilently(pack.pkgId == chosen_);
            card.Changed += isOn => { if (isOn) Choose(pack.pkgId); };
            cards_.Add(card);
        }
        ShowChosen();
    }

    public void Choose(string pkgId)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        chosen_ = pkgId;
        ShowChosen();
    }

    private void ShowChosen()
    {
        if (Chosen is not { } pack) return;
        instantRewardText.Text = Utils.GetLocaleNumber(pack.OneTimeReward);
        dailyRewardText.Text = Utils.GetLocaleNumber(pack.DailyReward);
        var isRunning = pack.timeLeft > 0;
        Running.SetActive(isRunning);
        buyButton.Object.SetActive(!isRunning);
        buyButton.Label!.Text = PriceOf(pack);
        Renews.SetSilently(pack.renews);
        footerText1.UpdateTokenAndRefresh(isRunning ? "SUBSCRIPTION_RUNS_NOTE" : "SUBSCRIPTION_TERMS", new Dictionary<string, string>
        {
            ["TOTAL"] = Utils.GetLocaleNumber(pack.totalRewardValue), ["NUM"] = $"{(int)pack.Duration}", ["PRICE"] = PriceOf(pack),
        });
        ShowTime();
    }

    private void ShowTime()
    {
        if (Chosen is { timeLeft: > 0 } pack) TimeText.UpdateTokenAndRefresh(pack.renews ? "SUBSCRIPTION_RENEWS_IN" : "SUBSCRIPTION_ENDS_IN", new Dictionary<string, string> { ["TIME"] = Utils.FormatTwoTime(Drops.SecondsLeft(pack.timeLeft)).Trim() });
    }

    private void OnBuyButtonClick() => PaymentController.Instance.Purchase(chosen_, "subscription_purchase_popup");

    private static string PriceOf(GemsDropViewData pack) => BundleController.PriceOf(pack.pkgId, pack.price.LastOrDefault());
    private static Dictionary<string, string> Number(long number) => new() { ["NUM"] = $"{number}" };
}

public static partial class POPUPS
{
    public static readonly int GEMS_DROP_SUBSCRIPTION_POPUP = Add("Popups/Lobby/GemsDropSubscriptionPopup");
}
