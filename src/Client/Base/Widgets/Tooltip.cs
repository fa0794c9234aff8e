using System.Numerics;

namespace Duzu;

/// <summary>A bubble with an arrow that is there for a few seconds, whatever it holds.</summary>
public abstract class BaseTooltip : Component
{
    [Bound] protected Frame arrow = null!;

    /// <summary>Called when the tip has gone, also when the popup closed around it.</summary>
    internal event Action<BaseTooltip>? OnHideComplete;

    protected void ShowWithAutoHide(float duration)
    {
        Tweens.Kill(Frame);
        Frame.Scale = Vector2.Zero;
        Frame.Scale(1, .2f).Ease(Ease.OutBack);
        CancelAll();
        Schedule(Hide, duration);
    }

    internal void Hide() => Object.SetActive(false);
    protected override void OnDisabled() => OnHideComplete?.Invoke(this);

    /// <summary>Keeps the arrow growing out of the bubble, also where that has been moved away from the screen's edge.</summary>
    protected void ClampArrowWithinBounds(float padding)
    {
        var (middle, half) = (Frame.Box.Center.X, Math.Max(0, (Frame.Width - arrow.Width) / 2 - padding));
        arrow.LocalPosition = arrow.LocalPosition with { X = Math.Clamp(arrow.LocalPosition.X, middle - half, middle + half) };
    }
}

/// <summary>A speech bubble that points at something for a few seconds.</summary>
public sealed class Tooltip : BaseTooltip
{
    private const float Edge = 24, ArrowHeight = 52, ArrowPadding = 10, Lip = 12, LeastRoom = 260, BesideWidth = 540, Words = 42, RailWords = 28;

    [Bound] private Label tooltipText = null!;
    private float? width_;
    private Side side_;

    internal SceneObject? Anchor { get; private set; }

    /// <param name="anchor">What it points at, from above or, where the screen ends, from below.</param>
    public static void Show(SceneObject anchor, string token, Dictionary<string, string>? args = null, float duration = ConstantsDuzu.ToolTipDefaultDuration) =>
        TooltipPoolHandler.Of(anchor).ShowToolTip(new(token, args), anchor, duration);

    /// <summary>Shows the tip at its anchor's side, so that it covers nothing above or below.</summary>
    public static void ShowBeside(SceneObject anchor, string token) =>
        TooltipPoolHandler.Of(anchor).ShowToolTip(new(token), anchor, ConstantsDuzu.ToolTipDefaultDuration, Side.Beside);

    /// <summary>Shows the tip below or above a tab in the rail of a broad popup, as wide as the tab: beside it there is something to read.</summary>
    public static void ShowInRail(SceneObject tab, string token, float duration) =>
        TooltipPoolHandler.Of(tab).ShowToolTip(new(token), tab, duration, Side.Rail);

    internal enum Side { Above, Beside, Rail }

    /// <summary>Hides the tip at an anchor: whoever has understood needs it no longer.</summary>
    public static void Hide(SceneObject anchor) => TooltipPoolHandler.Of(anchor).HideToolTip(anchor);

    internal void Show(TWLanguageLocalisedMsg message, SceneObject anchor, float duration, Side side)
    {
        (Anchor, side_) = (anchor, side);
        tooltipText.UpdateTokenAndRefresh(message.Token, message.Args);
        Object.SetActive(true);
        Object.MoveToFront();
        PointThere();
        ShowWithAutoHide(duration);
    }

    protected override void OnEnabled() => Follow(Stage.Reshaped, PointThere);

    private void PointThere()
    {
        if (Anchor is not { } anchor) return;
        Frame.Scale = Vector2.One;
        width_ ??= Frame.Width;
        var isNarrow = side_ == Side.Rail;
        var (parent, tab) = (Frame.Parent!, anchor.Frame.WorldBounds);
        Frame.Width = isNarrow ? parent.ToLocal(new(tab.Right, 0)).X - parent.ToLocal(new(tab.X, 0)).X : side_ == Side.Beside ? BesideWidth : width_.Value;
        (tooltipText.FontSize, GetComponent<Column>()!.Padding) = isNarrow ? (RailWords, new Vector4(12, 16, 12, 26)) : (Words, new Vector4(40, 28, 40, 38));
        Object.LayoutRebuild();
        if (isNarrow) PositionInRail(anchor.Frame);
        else if (side_ == Side.Beside) PositionBeside(anchor.Frame);
        else PositionTooltipRelativeToAnchor(anchor.Frame);
        Place = Frame.WorldBounds;
    }

    private void PositionTooltipRelativeToAnchor(Frame anchor)
    {
        var (screen, target) = (Frame.Parent!.Box, anchor.WorldBounds);
        var (low, high) = (Frame.Parent.ToLocal(new(target.Center.X, target.Y)), Frame.Parent.ToLocal(new(target.Center.X, target.Top)));
        var isAbove = screen.Top - high.Y > LeastRoom;
        Frame.Pivot = new(.5f, isAbove ? 0 : 1);
        var room = Math.Max(0, (screen.Width - Frame.Width) / 2 - Edge);
        var middle = Math.Clamp(high.X, screen.Center.X - room, screen.Center.X + room);
        Frame.LocalPosition = new(middle, isAbove ? high.Y + ArrowHeight : low.Y - ArrowHeight);
        arrow.AnchorMin = arrow.AnchorMax = new(.5f, isAbove ? 0 : 1);
        arrow.Scale = new(1, isAbove ? 1 : -1);
        // It grows out of the bubble's lip.
        arrow.Position = Frame.Parent.ToWorld(new(high.X, Frame.LocalPosition.Y + (isAbove ? Lip : 0)));
        arrow.Rotation = 0;
        ClampArrowWithinBounds(ArrowPadding);
    }

    /// <summary>Places the tip beside its anchor: where a line of text would go on, if there is room.</summary>
    private void PositionBeside(Frame anchor)
    {
        var (screen, target) = (Frame.Parent!.Box, anchor.WorldBounds);
        var (left, right) = (Frame.Parent.ToLocal(new(target.X, target.Center.Y)), Frame.Parent.ToLocal(new(target.Right, target.Center.Y)));
        var (forward, room) = (Frame.IsMirrored ? -1 : 1, ArrowHeight + Frame.Width);
        var side = (forward > 0 ? screen.Right - right.X : left.X - screen.X) > room ? forward : -forward;
        var edge = side > 0 ? right : left;
        Frame.Pivot = new(.5f);
        Frame.LocalPosition = new(edge.X + side * (ArrowHeight + Frame.Width / 2), edge.Y);
        arrow.Scale = Vector2.One;
        arrow.Rotation = -90 * side * forward;
        arrow.Position = Frame.Parent.ToWorld(new(edge.X + side * ArrowHeight, edge.Y));
    }

    /// <summary>Places the tip below its tab, or above it where the window ends.</summary>
    private void PositionInRail(Frame tab)
    {
        var (bounds, parent) = (tab.WorldBounds, Frame.Parent!);
        var (low, high) = (parent.ToLocal(new(bounds.Center.X, bounds.Y)), parent.ToLocal(new(bounds.Center.X, bounds.Top)));
        var isBelow = low.Y - ArrowHeight - Frame.Height >= parent.Box.Y;
        var tip = isBelow ? low - new Vector2(0, ArrowHeight) : high + new Vector2(0, ArrowHeight);
        Frame.Pivot = new(.5f, isBelow ? 1 : 0);
        Frame.LocalPosition = tip;
        (arrow.AnchorMin, arrow.AnchorMax) = (new(.5f, isBelow ? 1 : 0), new(.5f, isBelow ? 1 : 0));
        (arrow.Scale, arrow.Rotation) = (new(1, isBelow ? -1 : 1), 0);
        arrow.Position = parent.ToWorld(isBelow ? tip : tip + new Vector2(0, Lip));
    }

    /// <summary>The area that the tip covers when it has grown.</summary>
    internal Box Place { get; private set; }

    protected override void OnFrame()
    {
        if (!Anchor.Exists() || !Anchor.IsActive) Hide();
    }
}

/// <summary>The speech bubbles of a popup: as many as point at different things, used again and again.</summary>
public sealed class TooltipPoolHandler : Component
{
    private const string ViewName = "Tooltip";
    private const float LeastWidth = 700;

    private readonly List<Tooltip> pool = [];
    private readonly HashSet<Tooltip> available = [];

    internal static TooltipPoolHandler Of(SceneObject anchor)
    {
        var root = anchor.GetComponentInParent<PopupComponent>()?.Object ?? anchor.GetComponentInParent<Canvas>()?.Object ?? anchor;
        // A seat has a canvas of its own, too narrow for a bubble.
        while (root.Frame.Box.Width < LeastWidth && root.Parent is { } wider) root = wider;
        return root.GetComponent<TooltipPoolHandler>() ?? root.AddComponent<TooltipPoolHandler>();
    }

    /// <summary>Shows a tip, and hides others that it would cover.</summary>
    internal void ShowToolTip(TWLanguageLocalisedMsg message, SceneObject anchor, float duration, Tooltip.Side side = default)
    {
        HideToolTip(anchor);
        var tooltip = Get();
        tooltip.Show(message, anchor, duration, side);
        foreach (var other in pool)
            if (other != tooltip && !available.Contains(other) && other.Place.Overlaps(tooltip.Place)) other.Hide();
    }

    internal void HideToolTip(SceneObject anchor) => pool.Find(tooltip => tooltip.Anchor == anchor && !available.Contains(tooltip))?.Hide();

    private Tooltip Get()
    {
        if (available.FirstOrDefault() is { } free)
        {
            available.Remove(free);
            return free;
        }
        var view = Views.Create("Widgets/Tooltip", Object);
        view.Name = ViewName;
        pool.Add(view.GetComponent<Tooltip>()!);
        pool[^1].OnHideComplete += TryReturnToPool;
        return pool[^1];
    }

    private void TryReturnToPool(BaseTooltip baseTooltip)
    {
        baseTooltip.Hide();
        if (baseTooltip is Tooltip tooltip) available.Add(tooltip);
    }
}

/// <summary>The keys by which hints are remembered.</summary>
public static class TkToolTips
{
    public const string FRIEND_POPUP_PROFILE_TOOL_TIP = "FPP__TT_V1", LEAGUE_POPUP_PROFILE_TOOL_TIP = "LPP_2TT__V1";
}

/// <summary>Hints that players see until they have done what the hint says.</summary>
public static class ToolTipFtueHandler
{
    private static string GetCacheKey(string tooltipKey) => $"TOOL_TIP_FTUE_{tooltipKey}_{DuzuCache.Pid}";

    public static bool IsCompleted(string tooltipKey) => DuzuCacheReaderWriter.Instance.GetBoolFromCache(GetCacheKey(tooltipKey));

    public static void ShowTooltipOnce(string tooltipKey, SceneObject anchor, string token)
    {
        if (!IsCompleted(tooltipKey)) Tooltip.ShowBeside(anchor, token);
    }

    public static void MarkTooltipComplete(string tooltipKey)
    {
        if (!IsCompleted(tooltipKey)) DuzuCacheReaderWriter.Instance.SaveBoolToCache(GetCacheKey(tooltipKey), true);
    }
}
