namespace Duzu;

public static partial class POPUPS
{
    public static readonly int CONSENT_POPUP = Add("Popups/Common/ConsentPopup");
}

/// <summary>Asks whether the game may learn from how the player plays. Both answers are as easy, and the present one is marked.</summary>
public sealed class ConsentPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Button AgreeButton = null!, DisagreeButton = null!;

    public void OnPopupEnable()
    {
        var now = ConsentManagementController.Instance.CurrentConsentGrantStatus;
        AgreeButton.IsSelected = now == ConsentGrantStatus.Accepted;
        DisagreeButton.IsSelected = now == ConsentGrantStatus.Declined;
    }

    /// <summary>Who closes it without an answer hasn't agreed, and isn't asked again.</summary>
    public void OnPopupDisable()
    {
        if (ConsentManagementController.Instance.ShouldRequestConsent) ConsentManagementController.Instance.UpdateCurrentConsents(ConsentGrantStatus.Declined);
    }

    private void OnPressAgree() => Answer(ConsentGrantStatus.Accepted);
    private void OnPressDisagree() => Answer(ConsentGrantStatus.Declined);

    private void Answer(ConsentGrantStatus status)
    {
        SoundManager.Instance.PlayClickSound();
        ConsentManagementController.Instance.UpdateCurrentConsents(status);
        Hide();
    }
}

/// <summary>Players from before the first start asked.</summary>
public sealed class ConsentAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.CONSENT_POPUP;
    public int GetPriority() => (int)QueueShowPriority.HIGH;
    public bool CanShow() => ConsentManagementController.Instance.ShouldRequestConsent;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    public void OnShowComplete(bool shown) { }
}
