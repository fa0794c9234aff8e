using System.Numerics;

namespace Duzu;

/// <summary>A speech bubble that points at something for a few seconds. Each popup has one.</summary>
public sealed class Tooltip : Component
{
    private const string ViewName = "Tooltip";
    private const float Stay = 3, Edge = 24, ArrowHeight = 52, Lip = 12, LeastRoom = 260, LeastWidth = 700;

    [Bound] private Label tooltipText = null!;
    [Bound] private Frame arrow = null!;
    private SceneObject anchor_ = null!;

    /// <param name="anchor">It points there from above, or from below where the screen ends.</param>
    public static void Show(SceneObject anchor, string token, Dictionary<string, string>? args = null, float duration = Stay)
    {
        var root = RootFor(anchor);
        var tip = root.Find(ViewName) ?? Views.Create("Widgets/Tooltip", root);
        tip.Name = ViewName;
        tip.GetComponent<Tooltip>()!.Show(token, args, anchor.Frame, duration);
    }

    private static SceneObject RootFor(SceneObject anchor)
    {
        var root = anchor.GetComponentInParent<PopupComponent>()?.Object ?? anchor.GetComponentInParent<Canvas>()?.Object ?? anchor;
        // A seat has a canvas of its own, too narrow for a bubble.
        while (root.Frame.Box.Width < LeastWidth && root.Parent is { } wider) root = wider;
        return root;
    }

    /// <summary>Whoever has understood needs it no longer.</summary>
    public static void Hide(SceneObject anchor)
    {
        if (RootFor(anchor).Find(ViewName)?.GetComponent<Tooltip>() is { } tip && tip.anchor_ == anchor) tip.Hide();
    }

    private void Show(string token, Dictionary<string, string>? args, Frame anchor, float duration)
    {
        anchor_ = anchor.Object;
        tooltipText.UpdateTokenAndRefresh(token, args);
        Object.SetActive(true);
        Object.MoveToFront();
        PositionTooltipRelativeToAnchor(anchor);
        ShowWithAutoHide(duration);
    }

    private void PositionTooltipRelativeToAnchor(Frame anchor)
    {
        var (screen, target) = (Frame.Parent!.Box, anchor.WorldBounds);
        var (low, high) = (Frame.Parent.ToLocal(new(target.Center.X, target.Y)), Frame.Parent.ToLocal(new(target.Center.X, target.Top)));
        var isAbove = screen.Top - high.Y > LeastRoom;
        Frame.Pivot = new(.5f, isAbove ? 0 : 1);
        var room = (screen.Width - Frame.Width) / 2 - Edge;
        var middle = Math.Clamp(high.X, screen.Center.X - room, screen.Center.X + room);
        Frame.LocalPosition = new(middle, isAbove ? high.Y + ArrowHeight : low.Y - ArrowHeight);
        arrow.AnchorMin = arrow.AnchorMax = new(.5f, isAbove ? 0 : 1);
        arrow.Scale = new(1, isAbove ? 1 : -1);
        // It grows out of the bubble's lip.
        arrow.Position = Frame.Parent.ToWorld(new(high.X, Frame.LocalPosition.Y + (isAbove ? Lip : 0)));
    }

    private void ShowWithAutoHide(float duration)
    {
        Tweens.Kill(Frame);
        Frame.Scale = Vector2.Zero;
        Frame.Scale(1, .2f).Ease(Ease.OutBack);
        CancelAll();
        Schedule(Hide, duration);
    }

    protected override void OnFrame()
    {
        if (!anchor_.Exists() || !anchor_.IsActive) Hide();
    }

    private void Hide() => Object.SetActive(false);
}

/// <summary>What hints are remembered by.</summary>
public static class TkToolTips
{
    public const string FRIEND_POPUP_PROFILE_TOOL_TIP = "FPP__TT_V1", LEAGUE_POPUP_PROFILE_TOOL_TIP = "LPP_2TT__V1";
}

/// <summary>Hints that somebody sees until they have done what they tell.</summary>
public static class ToolTipFtueHandler
{
    private static string GetCacheKey(string tooltipKey) => $"TOOL_TIP_FTUE_{tooltipKey}_{DuzuCache.Pid}";

    public static bool IsCompleted(string tooltipKey) => DuzuCacheReaderWriter.Instance.GetBoolFromCache(GetCacheKey(tooltipKey));

    public static void ShowTooltipOnce(string tooltipKey, SceneObject anchor, string token)
    {
        if (!IsCompleted(tooltipKey)) Tooltip.Show(anchor, token);
    }

    public static void MarkTooltipComplete(string tooltipKey)
    {
        if (!IsCompleted(tooltipKey)) DuzuCacheReaderWriter.Instance.SaveBoolToCache(GetCacheKey(tooltipKey), true);
    }
}
