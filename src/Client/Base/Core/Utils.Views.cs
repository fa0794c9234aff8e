using System.Numerics;

namespace Duzu;

public static partial class Utils
{
    private const string SpinnerName = "ActivitySpinner";
    private const float BusyOpacity = .15f;

    /// <summary>
    /// Covers a control with a spinner while a request is under way, and blocks it. Each control has only one spinner, which all callers share.
    /// </summary>
    public static void ShowSpinner(SceneObject? parentTranform, float size = 1)
    {
        if (!parentTranform.Exists()) return;
        var spinner = parentTranform.Find(SpinnerName);
        if (spinner == null)
        {
            spinner = Views.Create("LoadingGear", parentTranform);
            spinner.Name = SpinnerName;
        }
        spinner.SetActive(true);
        spinner.MoveToFront();
        spinner.Frame.Scale = new(size * Math.Min(1, .9f * parentTranform.Frame.Height / spinner.Frame.Height));
        if (parentTranform.GetComponent<Control>() is not { } control) return;
        (control.Interactable, control.IsWaiting) = (false, true);
        SetFaceOpacity(parentTranform, BusyOpacity);
    }

    /// <summary>Whether a spinner covers the control, which can't be pressed until that has gone.</summary>
    public static bool IsBusy(SceneObject control) => control.Find(SpinnerName) is { ActiveSelf: true };

    /// <summary>Sets the opacity of everything on a control but its spinner.</summary>
    private static void SetFaceOpacity(SceneObject control, float opacity)
    {
        foreach (var part in control.Children)
            if (part.Name != SpinnerName) (part.GetComponent<CanvasGroup>() ?? part.AddComponent<CanvasGroup>()).Opacity = opacity;
    }

    /// <summary>Covers a control with a spinner that hides itself after some seconds, if the element has a component to wait on.</summary>
    public static void ShowSpinner(SceneObject? parentTranform, float deactivateTime, float size)
    {
        ShowSpinner(parentTranform, size);
        if (parentTranform?.Components is [var host, ..]) host.Schedule(() => HideSpinner(parentTranform), deactivateTime);
    }

    public static void HideSpinner(SceneObject? parentTranform, bool changeDisableState = true)
    {
        if (!parentTranform.Exists()) return;
        if (parentTranform.Find(SpinnerName) is { ActiveSelf: true } spinner)
        {
            spinner.SetActive(false);
            if (parentTranform.GetComponent<Control>() != null) SetFaceOpacity(parentTranform, 1);
        }
        if (parentTranform.GetComponent<Control>() is not { } control) return;
        control.IsWaiting = false;
        if (changeDisableState) control.Interactable = true;
    }

    /// <summary>Covers a control with a spinner until something is done.</summary>
    public static async Task SpinUntil(SceneObject? control, Task done)
    {
        ShowSpinner(control);
        try { await done; }
        finally { HideSpinner(control); }
    }

    public static async Task<T> SpinUntil<T>(SceneObject? control, Task<T> done)
    {
        await SpinUntil(control, (Task)done);
        return await done;
    }

    /// <summary>Counts up to a number, with a ticking sound at each multiple of five.</summary>
    public static Tween NumberTickerAction(long from, long to, Action<long> show)
    {
        var shown = from;
        return Tween.To(() => from, now =>
        {
            show(now);
            if (now != shown && now % 5 == 0) SoundManager.Instance.PlaySound(SOUNDS.SINGLE_NUMBER_TICK, SOUNDPOOL.COMMON);
            shown = now;
        }, to, Math.Clamp((to - from) / 30f, .3f, 2)).Ease(Ease.OutQuad);
    }

    /// <summary>When there is no connection, tells the player and returns true.</summary>
    /// <param name="wanted">What the player wanted: done when there is a connection before they have closed the message.</param>
    public static bool CheckAndShowOfflinePopup(Action? wanted = null)
    {
        if (!NetworkController.Instance.IsUserOffline()) return false;
        NetworkController.Instance.TellOffline(OfflineMessage(NetworkController.OfflineTitle), wanted);
        return true;
    }

    internal static ActionShowGenericPopup OfflineMessage(string title) =>
        ActionShowGenericPopup.Create(title, "OFFLINE_MSG_TOKEN", primaryButtonText: "PRIVACY_OKAY", showClose: true, secondaryActionOnClose: true,
            secondaryButtonColor: PopupButtonColor.Red, continueButtonColor: PopupButtonColor.Red);

    public static void PunchScale(SceneObject go, float scaleBy = .1f, float duration = .5f, bool resetScale = true, bool resetAnimation = true)
    {
        if (resetScale) go.Frame.Scale = Vector2.One;
        if (resetAnimation) Tweens.Kill(go.Frame);
        go.Frame.PunchScale(go.Frame.Scale * scaleBy, duration);
    }

    /// <summary>Swings an object from side to side, less each time.</summary>
    public static void AnimateWaveX(SceneObject target, float maxDisplacement = 20, float waveReductionFector = .18f, float duration = 1)
    {
        var step = maxDisplacement * waveReductionFector;
        var swing = duration / (MathF.Ceiling(maxDisplacement / step) + 1);
        var (frame, centre) = (target.Frame, target.Frame.LocalPosition.X);
        var wave = new Sequence().Append(frame.MoveLocalX(centre + maxDisplacement, swing / 2).Ease(Ease.OutSine));
        var side = -1;
        for (var width = maxDisplacement; width > 1; side = -side)
        {
            width -= step;
            wave.Append(frame.MoveLocalX(centre + side * width, swing).Ease(Ease.InOutSine));
        }
        wave.Append(frame.MoveLocalX(centre, swing / 2).Ease(Ease.InSine)).Target(frame);
        // In a window that has changed meanwhile its place in the row is another one.
        if (target.Parent is { } row) wave.OnComplete(() => Stage.Current.Layout.MarkDirty(row));
    }

    public static void DeleteAllChildren(SceneObject parent)
    {
        foreach (var child in parent.Children) child.Destroy();
    }
}
