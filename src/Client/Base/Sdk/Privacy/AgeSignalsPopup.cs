namespace Duzu;

public static partial class POPUPS
{
    public static readonly int AGE_SIGNAL_POPUP = Add("Popups/Common/AgeSignalsPopup");
}

/// <summary>Why the player can't play yet, and nothing else but the way out.</summary>
public sealed class AgeSignalsPopup : PopupBase
{
    [Bound] private Label subHeaderText = null!, bodyText = null!;
    [Bound] private SceneObject loaderObject = null!;

    public void Init(AgeSignalStatus status)
    {
        var isPending = status == AgeSignalStatus.StatusApprovalPending;
        subHeaderText.UpdateTokenAndRefresh(isPending ? "WAITING_FOR_APPROVAL" : "PERMISSION_NOT_GRANTED");
        bodyText.UpdateTokenAndRefresh(isPending ? "APPROVAL_DESCRIPTION" : status == AgeSignalStatus.StatusApprovalDenied ? "PERMISSION_DENIED_DESCRIPTION" : "PERMISSION_UNKNOWN_DESCRIPTION");
        loaderObject.SetActive(isPending);
    }

    private void OnExit() => SceneController.Instance.QuitApplication();
}
