using System.Collections;

namespace Duzu;

/// <summary>A line that shows for a moment and goes by itself.</summary>
public class Toast : PopupBase
{
    [Bound] public Label MessageText = null!;
    private float visibleSeconds = 2;
    private Routine? autoHide_;

    public static void Show(string token, Dictionary<string, string>? args = null) => PopupController.Instance.ShowToast(token, -1, args);

    /// <param name="autoHideSeconds">For this and later messages; 0 or less leaves it as it was.</param>
    public void SetMessage(string token, Dictionary<string, string>? args, float autoHideSeconds)
    {
        MessageText.UpdateTokenAndRefresh(token, args);
        if (autoHideSeconds > 0) visibleSeconds = autoHideSeconds;
        RestartAutoHide();
    }

    public void RestartAutoHide()
    {
        autoHide_?.Stop();
        autoHide_ = PopupController.Instance.StartRoutine(AutoHide());
    }

    private IEnumerator AutoHide()
    {
        yield return Wait.Seconds(visibleSeconds);
        autoHide_ = null;
        if (this.Exists()) PopupComponent.HidePopup();
    }

    protected override void OnDestroyed() => autoHide_?.Stop();
}
