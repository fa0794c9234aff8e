using System.Collections;
using Engine;

namespace Duzu;

/// <summary>A line that shows for a moment and goes by itself.</summary>
public class Toast : PopupBase
{
    [Bound] public Label MessageText = null!;
    private const float UsualSeconds = 2;
    private float visibleSeconds = UsualSeconds;
    private Routine? autoHide_;

    public static void Show(string token, Dictionary<string, string>? args = null) => PopupController.Instance.ShowToast(token, -1, args);

    public void SetMessage(string token, Dictionary<string, string>? args, float autoHideSeconds)
    {
        MessageText.UpdateTokenAndRefresh(token, args);
        visibleSeconds = autoHideSeconds > 0 ? autoHideSeconds : UsualSeconds;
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
        if (this.Exists()) Hide();
    }

    protected override void OnDestroyed() => autoHide_?.Stop();
}
