using System.Collections;

namespace Duzu;

/// <summary>Opens the event's popup, after waiting a moment for its pictures.</summary>
/// <param name="m_source">Where the player comes from.</param>
/// <param name="m_rectTransform">The button that was pressed: it shows a spinner meanwhile.</param>
public sealed class CoOpEventPopupOpener(string m_source, SceneObject? m_rectTransform = null)
{
    /// <summary>The most seconds to wait for the event's pictures. The event can be played without them, and not every server has them.</summary>
    private const float LongestWait = 1;

    private static CoOpController CoOp => CoOpController.Instance;

    /// <summary>Called once the popup is open.</summary>
    public Action OnPopupDisplayed { private get; init; } = static () => { };

    public void OnButtonClick()
    {
        SoundManager.Instance.PlayClickSound();
        LoadAndOpenPopup();
    }

    public void LoadAndOpenPopup()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        if (!CoOp.IsThere) Toast.Show("OFFER_IS_OVER");
        else if (CoOp.Theme.AssetBundleLoaded) OpenPopup();
        else CoOp.StartRoutine(CheckAssetAndOpenPopup());
    }

    private IEnumerator CheckAssetAndOpenPopup()
    {
        var until = Clock.Time + LongestWait;
        Utils.ShowSpinner(m_rectTransform);
        yield return Wait.Until(() => CoOp.Theme.AssetBundleLoaded || Clock.Time > until);
        Utils.HideSpinner(m_rectTransform);
        // The player may have gone to a table meanwhile.
        if (SceneController.Instance.IsInLobby()) OpenPopup();
    }

    private void OpenPopup()
    {
        if (!CoOp.IsThere || PopupController.Instance.IsActive(POPUPS.CO_OP_EVENT_POPUP)
            || PopupController.Instance.CreateAndGetPopup(POPUPS.CO_OP_EVENT_POPUP) is not { } popup)
            return;
        popup.GetComponent<CoOpEventPopup>()!.Init(m_source);
        PopupController.Instance.ShowPopup(popup);
        OnPopupDisplayed();
    }
}
