/*
 * Turns an announcement's data into a generic popup with a main button and a close button, and
 * counts showing, pressing and closing under the same id. Start decides whether it may appear, and
 * DoAction follows the announcement's address when the main button is pressed.
 */
namespace Duzu;

/// <summary>An announcement of the server's: a text, and a button that may open a page.</summary>
public sealed class PromoData
{
    public string uniqueId = "", id = "", type = "", action = "", mode = "", popupType = "", name = "", sub_name = "", tracking_stat = "", popup_name = "";
    public string title = "", message = "", url = "", image_url = "", button_text = "", continueColor = "";
    public bool cancel, showCross, backButton;
    /// <summary>0 for no limit.</summary>
    public int showCountPerDay, showCount;
}

/// <summary>Shows an announcement in the lobby; a game isn't disturbed.</summary>
public sealed class ActionShowPromoPopup : AbstractAction
{
    private PromoData promoData_ = new();

    /// <summary>
    /// An announcement without an id is counted under a common name, so that the statistics have no
    /// empty entry.
    /// </summary>
    private string PopupId => promoData_.id.Length > 0 ? promoData_.id : "promo_popup";

    public static ActionShowPromoPopup Create(PromoData promoData) => new() { promoData_ = promoData };
    public override bool IsQueueable() => true;
    public override void ForceStop() { }

    public override void Start()
    {
        if (!PersistentComponent.Exists())
        {
            TW.StatsController.CountV2("popup", 1, "promo_popup", PopupId, "show");
            ActionShowGenericPopup.Create(promoData_.title, promoData_.message, DoAction, OnClose, promoData_.button_text.Length > 0 ? promoData_.button_text : "CONTINUE_TOKEN",
                twoButtons: promoData_.cancel, showClose: promoData_.showCross, secondaryActionOnClose: true, backButtonClose: promoData_.backButton,
                trackingData: promoData_.popup_name.Length > 0 ? promoData_.popup_name : "promo_popup").RunAction();
        }
        // Reached whether or not the popup was shown, and without waiting for the player's choice;
        // otherwise a skipped announcement would never complete and could hold up the actions
        // queued behind it.
        OnComplete();
    }

    private void DoAction()
    {
        TW.StatsController.CountV2("button", 1, "promo_popup", PopupId, "primary_button");
        // An address that starts with a slash is a place within the game and goes to the popup
        // helper; any other is opened as a URL. With an empty one the button only counts the
        // press.
        if (promoData_.url.StartsWith('/')) PopupSurfacingHelper.OnPromoUIActionTrigger(promoData_.url);
        else if (promoData_.url.Length > 0) OpenURLWithOptions.Open(promoData_.url);
    }

    private void OnClose() => TW.StatsController.CountV2("button", 1, "promo_popup", PopupId, "close");
}
