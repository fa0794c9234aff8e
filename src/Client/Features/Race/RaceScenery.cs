namespace Duzu;

/// <summary>The sky that the balloons rise into; it fills whatever room there is.</summary>
public sealed class RaceScenery : Component
{
    private const float LandHeight = 620f / 1280, StarsHeight = 700f / 1280, MoonHeight = .45f, LargestMoon = 640;

    [Bound] private Frame Land = null!, Stars = null!, Moon = null!;

    protected override void OnEnabled() => Arrange();
    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        Land.Size = new(Frame.Width, Frame.Width * LandHeight);
        Stars.Size = new(Frame.Width, Frame.Width * StarsHeight);
        Moon.Size = new(Math.Min(LargestMoon, Frame.Height * MoonHeight));
    }
}
