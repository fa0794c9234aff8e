using System.Globalization;

namespace Duzu;

/// <summary>How much of the table a screen shows. Sizes the camera on its object; without one the canvas does the same by itself.</summary>
public sealed class CamResluHandler : Component
{
    /// <summary>The least and the most that half the seen height can be, in units of the table.</summary>
    private const float Least = 11, Most = 20;

    public float targetWidth { get; set; } = Stage.CanvasWidth;
    public float pixelsToUnits { get; set; } = 100;

    protected override void OnStarted()
    {
        Application.StayAwake(true);
        TW.StatsController.CountV2("debug", 0, "gameCamSize", ComputeResolution().ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Half the height that is seen.</summary>
    public float ComputeResolution()
    {
        var height = MathF.Round(targetWidth * Stage.ScreenRatio, MidpointRounding.ToEven);
        var size = Math.Clamp(height / pixelsToUnits * .5f, Least, Most);
        if (GetComponent<CanvasCamera>() is { } camera) camera.Size = size;
        return size;
    }
}

/// <summary>Lets a preview camera see more on a broader screen.</summary>
public sealed class CameraProjectionHandler : Component
{
    /// <summary>Half the height that is seen, as a part of the screen's width.</summary>
    public float units_ { get; set; } = .32f;

    protected override void OnStarted() => UpdateProjectionSize();

    public void UpdateProjectionSize()
    {
        if (GetComponent<Camera>() is { } camera) camera.Frame.Size = new(2 * units_ * Stage.ScreenSize.X);
    }
}
