namespace Duzu;

/// <summary>Explains what a clip brings in a game against the computer, before it's watched, until the player doesn't want to be asked any more.</summary>
public sealed class LocalAdsIntroPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Header = null!, AdsLefttext = null!, Description = null!;
    [Bound] private Toggle ToggleBtn = null!;
    private Action? watch_;
    private int adsLeftCount_;
    private bool isWatched_;

    protected override void OnCreated() => ToggleBtn.Changed += OnToggleClicked;

    private static void OnToggleClicked(bool isOn) => LocalAdsContainer.Count("button", isOn ? 1 : 0, "dont_show_again", "ad_confirm_popup");

    /// <param name="adsLeft">How many clips there are still in this game.</param>
    /// <param name="title">The name of a text.</param>
    /// <param name="description">The name of a text that says what a clip brings.</param>
    /// <param name="watch">Called when the player wants to watch the clip.</param>
    public static void Show(int adsLeft, string title, string description, Action watch)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.LOCAL_INFO_POPUP) is not { } popup) return;
        var question = popup.GetComponent<LocalAdsIntroPopup>()!;
        (question.watch_, question.adsLeftCount_) = (watch, adsLeft);
        question.Header.UpdateTokenAndRefresh(title);
        question.Description.UpdateTokenAndRefresh(description);
        question.AdsLefttext.UpdateTokenAndRefresh("WATCH_AD_POPUP_TXT02", ("NUM", $"{adsLeft}"));
        PopupController.Instance.ShowPopup(popup);
    }

    public void OnPopupEnable()
    {
        isWatched_ = false;
        ToggleBtn.SetSilently(true);
        LocalAdsContainer.Count("popup", 1, "ad_confirm_popup", "open", $"{adsLeftCount_}");
    }

    public void OnPopupDisable()
    {
        if (!isWatched_) LocalAdsContainer.Count("button", 1, "cancel", "ad_confirm_popup");
    }

    private void OnWatchAdsClicked()
    {
        if (ToggleBtn.IsOn) DuzuCache.BotAdsFtueShown = 0;
        isWatched_ = true;
        LocalAdsContainer.Count("button", 1, "initiate", "ad_confirm_popup", LocalAdsContainer.Tag);
        Hide();
        watch_?.Invoke();
    }
}

/// <summary>Says that the next roll is a six.</summary>
public sealed class LocalAdsCongratsPopup : PopupBase, IPopupDisable
{
    private Action? roll_;

    public static void Show(Action roll)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.LOCAL_ADS_CONGRATS) is not { } popup) return;
        popup.GetComponent<LocalAdsCongratsPopup>()!.roll_ = roll;
        LocalAdsContainer.Count("popup", 1, "ad_congratulations_popup", "6");
        PopupController.Instance.ShowPopup(popup);
    }

    private void OnRollClicked()
    {
        LocalAdsContainer.Count("button", 1, "ad_congratulations_popup", "6");
        Hide();
    }

    /// <summary>Goes on, however it's closed: the clip was watched.</summary>
    public void OnPopupDisable()
    {
        var roll = roll_;
        roll_ = null;
        roll?.Invoke();
    }
}

public static partial class POPUPS
{
    public static readonly int LOCAL_INFO_POPUP = Add("Popups/Game/LocalAdRewardPopup");
    public static readonly int LOCAL_ADS_CONGRATS = Add("Popups/Game/LocalAdRewardPopupCongrats");
}
