using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Duzu;

public static partial class Utils
{
    private const string SpinnerName = "ActivitySpinner";
    private const float BusyOpacity = .15f;

    /// <summary>Covers a control while a request is under way, and blocks it. Callers share the one spinner of an element.</summary>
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
        control.Interactable = false;
        SetFaceOpacity(parentTranform, BusyOpacity);
    }

    /// <summary>What is written on a control steps back behind the spinner.</summary>
    private static void SetFaceOpacity(SceneObject control, float opacity)
    {
        foreach (var part in control.Children)
            if (part.Name != SpinnerName) (part.GetComponent<CanvasGroup>() ?? part.AddComponent<CanvasGroup>()).Opacity = opacity;
    }

    /// <summary>Hides itself after that many seconds, if the element has a component to wait on.</summary>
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
        if (changeDisableState && parentTranform.GetComponent<Control>() is { } control) control.Interactable = true;
    }

    /// <summary>Says so when there is no connection.</summary>
    public static bool CheckAndShowOfflinePopup()
    {
        if (!NetworkController.Instance.IsUserOffline()) return false;
        ActionShowGenericPopup.Create("OFFLINE_TOKEN", "OFFLINE_MSG_TOKEN", primaryButtonText: "PRIVACY_OKAY", showClose: true, secondaryActionOnClose: true,
            secondaryButtonColor: PopupButtonColor.Red, continueButtonColor: PopupButtonColor.Red).RunAction();
        return true;
    }

    public static void PunchScale(SceneObject go, float scaleBy = .1f, float duration = .5f, bool resetScale = true, bool resetAnimation = true)
    {
        if (resetScale) go.Frame.Scale = Vector2.One;
        if (resetAnimation) Tweens.Kill(go.Frame);
        go.Frame.PunchScale(go.Frame.Scale * scaleBy, duration);
    }

    /// <summary>Turns a switch over without telling anybody.</summary>
    public static void ToggleButton(Toggle button) => SetButton(button, !button.IsOn);
    public static void SetButton(Toggle button, bool value) => button.SetSilently(value);

    /// <summary>Comes in, stays for a while, and leaves as it came.</summary>
    public static void PlayNudgeAnimation(SceneObject target, float startScale, float endScale, Vector2 startPos, Vector2 endPos, float totalShowTime, float animDuration,
        Ease? inEase = null, Ease? outEase = null)
    {
        var (frame, into, away) = (target.Frame, inEase ?? Ease.InCubic, outEase ?? Ease.OutCubic);
        target.SetActive(true);
        frame.Position = startPos;
        frame.Scale = new(startScale);
        new Sequence()
            .Append(frame.Move(endPos, animDuration).Ease(into)).Join(frame.Scale(endScale, animDuration).Ease(into))
            .Wait(Math.Max(0, totalShowTime))
            .Append(frame.Move(startPos, animDuration).Ease(away)).Join(frame.Scale(startScale, animDuration).Ease(into))
            .Append(() => target.SetActive(false)).Target(target);
    }

    /// <summary>Swings from side to side, less each time.</summary>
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
    }

    public static Tween DOTopPadding(Frame rectTransform, float topPadding, float duration) =>
        Tween.To(() => rectTransform.OffsetMax.Y, y => rectTransform.OffsetMax = new(rectTransform.OffsetMax.X, y), -topPadding, duration).Target(rectTransform);

    /// <summary>Calls back when that clip has been started and is over.</summary>
    public static IEnumerator WaitForAnimation(Animator animator, string animationName, Action? callback)
    {
        yield return Wait.Until(() => animator.State == animationName && animator.Time < 1);
        yield return Wait.Until(() => animator.State != animationName || animator.Time >= 1);
        callback?.Invoke();
    }

    /// <summary>What a part of the screen shows, as a picture of its own.</summary>
    public static SKImage CaptureScreenshot(Frame rectTransform) => Stage.Current.Capture((int)MathF.Round(rectTransform.WorldBounds.Width), rectTransform.Object);

    /// <summary>The middle of an element, in the world that all elements share.</summary>
    public static Vector2 UIElementCenterToWorldPosInRect(Frame? sourceElement) => sourceElement == null ? default : sourceElement.ToWorld(sourceElement.Box.Center);

    /// <summary>A place of the world as a place on that canvas.</summary>
    public static Vector2 WorldPosToCanvasPos(Vector2 worldObjectPos, Frame canvas) => canvas.ToLocal(worldObjectPos);

    /// <summary>Makes a frame as large as a picture is on the screen.</summary>
    public static void FitRectToSprite(Frame? rect, Graphic? sprite)
    {
        if (rect == null || !sprite.Exists()) return;
        var bounds = sprite.Frame.WorldBounds;
        var (from, to) = (WorldPosToCanvasPos(new(bounds.X, bounds.Y), rect), WorldPosToCanvasPos(new(bounds.Right, bounds.Top), rect));
        rect.Size = Vector2.Abs(to - from);
    }

    /// <summary>Arranges an element anew when all of this frame's changes are made.</summary>
    public static IEnumerator RebuildCanvas(SceneObject rebuildTransform)
    {
        yield return Wait.EndOfFrame;
        Stage.Current.Layout.Rebuild(rebuildTransform);
    }

    private const float PixelsPerInch = 160, WideScreen = 720, WideBanner = 90, Banner = 50;

    /// <summary>In pixels.</summary>
    public static float CalculateBannerHeight()
    {
        var density = Application.Dpi / PixelsPerInch;
        return MathF.Round(density * (MathF.Round(density * WideScreen) < Application.ScreenPixels.X ? WideBanner : Banner));
    }

    private static float HeightForWidth => Round(Stage.Current.ScreenSize.Y / Stage.Current.ScreenSize.X, 2);
    public static bool IsDeviceSupportedForGameBanner() => HeightForWidth > 1.76f;
    /// <summary>Too low for the chest popup's usual place.</summary>
    public static bool CheckDeviceResoForChestPopup() => HeightForWidth <= 2;

    public static void SetY(SceneObject t, float y, bool isRect = true)
    {
        if (isRect) t.Frame.AnchoredPosition = new(t.Frame.AnchoredPosition.X, y);
        else t.Frame.LocalPosition = new(t.Frame.LocalPosition.X, y);
    }

    public static float GetContentHeight(SceneObject obj) => obj.Frame.Height * obj.Frame.Scale.Y;
    public static float GetContentWidth(SceneObject obj) => obj.Frame.Width * obj.Frame.Scale.X;

    public static void DeleteAllChildren(SceneObject parent)
    {
        foreach (var child in parent.Children) child.Destroy();
    }

    public static void FocusInputField(TextField tmpInputField) => tmpInputField.Focus();

    /// <summary>0xAARRGGBB.</summary>
    public static int ToInt(SKColor color) => unchecked((int)(uint)color);
    public static SKColor ToColor(int value) => new(unchecked((uint)value));
}
