/*
 * Two dialogs around a clip that helps in a game against the computer. Each static Show creates
 * its popup, stores the caller's callback on it and only then shows it; when no popup can be
 * created, nothing is shown and the callback is never run. The first runs its callback from the
 * watch button alone, so closing it otherwise drops the request. The second runs its callback
 * whenever it is disabled.
 */
namespace Duzu;

/// <summary>What a clip brings against the computer, before the first.</summary>
public sealed class LocalAdsIntroPopup : PopupBase, IPopupEnable
{
    [Bound] private Label AdsLeft = null!, Description = null!;
    [Bound] private Toggle ToggleBtn = null!;
    private Action? watch_;

    public static void Show(int adsLeft, bool bringsSix, Action watch)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.LOCAL_INFO_POPUP) is not { } popup) return;
        var question = popup.GetComponent<LocalAdsIntroPopup>()!;
        question.watch_ = watch;
        question.Description.UpdateTokenAndRefresh(bringsSix ? "WATCH_AD_6" : "WATCH_AD_ROLL");
        question.AdsLeft.UpdateTokenAndRefresh("WATCH_AD_POPUP_TXT02", new Dictionary<string, string> { ["NUM"] = $"{adsLeft}" });
        PopupController.Instance.ShowPopup(popup);
    }

    public void OnPopupEnable() => ToggleBtn.IsOn = true;

    private void OnWatchAdsClicked()
    {
        if (ToggleBtn.IsOn) DuzuCache.BotAdsFtueShown = 0;
        // Closed before the callback runs, so that whatever the callback opens doesn't come up
        // while this popup is still showing.
        Hide();
        watch_?.Invoke();
    }
}

/// <summary>The next throw is a six.</summary>
public sealed class LocalAdsCongratsPopup : PopupBase
{
    private Action? roll_;

    public static void Show(Action roll)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.LOCAL_ADS_CONGRATS) is not { } popup) return;
        popup.GetComponent<LocalAdsCongratsPopup>()!.roll_ = roll;
        PopupController.Instance.ShowPopup(popup);
    }

    private void OnRollClicked() => Hide();

    /// <summary>However it's closed: the clip was watched.</summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        // Taken out and cleared before the call, so that one Show leads to one throw, even if the
        // popup is disabled again or shown anew from within the callback.
        var roll = roll_;
        roll_ = null;
        roll?.Invoke();
    }
}

public static partial class POPUPS
{
    public static readonly int LOCAL_INFO_POPUP = Add("Popups/Game/LocalAdsIntroPopup", "LocalAdRewardPopup");
    public static readonly int LOCAL_ADS_CONGRATS = Add("Popups/Game/LocalAdsCongratsPopup", "LocalAdRewardPopupCongrats");
}
