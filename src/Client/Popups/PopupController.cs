/*
 * Adds three calls to the popup controller that return at once without effect.
 */
namespace Duzu;

public sealed partial class PopupController : AbstractController<PopupController>
{
    /// <summary>A scene load begins.</summary>
    public void HandleAllPopupDestroy() { }
    public void HideAllActivePopups() { }
    public void ClearQueuedPopUpsNotShown() { }
}
