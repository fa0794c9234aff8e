namespace Duzu;

/// <summary>The pawns on the loading page's road. They grow with the road, which covers a window of any shape.</summary>
public sealed class RoadWalkers : Component
{
    [Bound] private Frame Road = null!;

    protected override void OnEnabled() => OnRectChanged();
    protected override void OnRectChanged() => Road.Scale = new(Math.Max(Frame.Width / Road.Width, Frame.Height / Road.Height));
}
