namespace Duzu;

/// <summary>The sky that the balloons rise into; it fills whatever room there is.</summary>
public sealed class RaceScenery : Component
{
    private const float LandHeight = .484f, StarsHeight = .547f, MoonHeight = .45f, LargestMoon = 640;

    [Bound] private Picture Land = null!;
    [Bound] private Frame Stars = null!, Moon = null!;

    /// <summary>What lies below is the event's.</summary>
    public void Refresh() => Land.Image = RaceEventController.Instance.Assets.GetSprite("mainPopupBg");

    protected override void OnEnabled() => Arrange();
    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        Land.Frame.Size = new(Frame.Width, Frame.Width * LandHeight);
        Stars.Size = new(Frame.Width, Frame.Width * StarsHeight);
        Moon.Size = new(Math.Min(LargestMoon, Frame.Height * MoonHeight));
    }
}
