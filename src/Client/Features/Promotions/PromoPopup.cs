namespace Duzu;

public static partial class POPUPS
{
    /// <summary>The popup of a promotion, by the name of its view.</summary>
    internal static int Promotion(string view) => Add("Popups/Promotions/" + view);
}

/// <summary>A part of a view that shows more than texts and a picture.</summary>
public interface IPromoPart
{
    void Show(PromoData promo);
}

/// <summary>One promotion. Its view can have a title, a sentence, a picture, a button that leads somewhere, and parts that fill themselves.</summary>
public sealed class PromoPopup : PopupBase, IPopupEnable
{
    [Bound] private Label Plate = null!;
    [Bound(Optional = true)] private Label? Message = null;
    [Bound(Optional = true)] private SceneObject? Scene = null, TitleLayer = null, CloseButton = null;
    [Bound(Optional = true)] private Picture? Image = null, PromoImage = null;
    [Bound(Optional = true)] private Button? ActionButton = null, NoButton = null;
    private const float SceneHeight = 560, PictureHeight = 820;
    private PromoData promo_ = new();

    public static SceneObject? Create(PromoData promo)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.Promotion(promo.view));
        popup?.GetComponent<PromoPopup>()!.Init(promo);
        return popup;
    }

    public void Init(PromoData promo)
    {
        promo_ = promo;
        Count("popup", "show");
        var texts = TWLanguageManager.Instance;
        Plate.UpdateTokenAndRefresh(texts.KnownOr(promo.title, "INBOX_NEWS"));
        // It may say what power-ups cost.
        Message?.UpdateTokenAndRefresh(texts.KnownOr(promo.message, ""), ("NUM", Utils.GetLocaleNumber(PowerUpsFeature.Told.powerUpPrice)));
        PopupComponent.popupName = promo.popup_name.Length > 0 ? promo.popup_name : "promo_popup";
        Scene?.SetActive(promo.image.Length > 0 || promo.type != PromoData.TextAlone && promo.image_url.Length > 0);
        if (PromoImage != null) PromoImage.Image = Promotions.PictureOf(promo);
        if (Image != null) Image.Art = promo.image;
        if (promo.button_text.Length > 0) ActionButton?.Label!.UpdateTokenAndRefresh(texts.KnownOr(promo.button_text, "CONTINUE_TOKEN"));
        else if (promo.type > 0) ActionButton?.Label!.UpdateTokenAndRefresh("CONTINUE_TOKEN");
        FollowServer(promo);
        foreach (var part in Object.GetComponentsInChildren<IPromoPart>(true)) part.Show(promo);
    }

    /// <summary>
    /// Adapts the view to an announcement of another server, which says how the popup can be closed. One that is a picture has neither title nor message.
    /// </summary>
    private void FollowServer(PromoData promo)
    {
        var (isOurs, isPicture) = (promo.type == 0, promo.type == PromoData.Picture);
        TitleLayer?.SetActive(!isPicture);
        Message?.Object.SetActive(!isPicture);
        if (Scene != null) Scene.Frame.Height = isPicture ? PictureHeight : SceneHeight;
        NoButton?.Object.SetActive(isOurs || promo.cancel);
        NoButton?.Label!.UpdateTokenAndRefresh(isOurs ? "BUNDLE_NO" : "CANCEL_TOKEN");
        CloseButton?.SetActive(isOurs || promo.showCross);
        PopupComponent.HideOnBackButton = isOurs || promo.backButton;
    }

    public void OnPopupEnable()
    {
        if (promo_.type > 0) Promotions.CountShown(promo_);
    }

    private void DoAction()
    {
        Count("button", "primary_button");
        Hide();
        if (promo_.action == PromoData.OpenScreen || promo_.url.StartsWith('/')) PopupSurfacingHelper.OnPromoUIActionTrigger(promo_.url);
        else if (promo_.url.Length > 0) OpenURLWithOptions.Open(promo_.url);
        else if (promo_.action == PromoData.ChooseLanguage) ActionShowPopup.Create(POPUPS.LANGUAGE_SELECT_MENU).RunAction();
    }

    private void OnClose()
    {
        Count("button", "close");
        Hide();
    }

    private void Count(string counter, string what) =>
        TW.StatsController.CountV2(counter, 1, "promo_popup", promo_.id.Length > 0 ? promo_.id : "promo_popup", what);
}

/// <summary>Shows what the server has to say, in the lobby; a game isn't disturbed.</summary>
public sealed class ActionShowPromoPopup : AbstractAction
{
    private PromoData promoData_ = new();

    public static ActionShowPromoPopup Create(PromoData promoData) => new() { promoData_ = promoData };
    public override bool IsQueueable() => true;
    public override void ForceStop() { }

    public override void Start()
    {
        if (!PersistentComponent.Exists() && PromoPopup.Create(promoData_) is { } popup) PopupController.Instance.ShowPopup(popup);
        OnComplete();
    }
}
