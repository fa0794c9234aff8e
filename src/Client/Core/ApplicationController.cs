namespace Duzu;

/// <summary>The process: its start, its trips to the background, and the reload that starts the session afresh.</summary>
public sealed partial class ApplicationController : AbstractController<ApplicationController>
{
    private bool isAppInForground_ = true;

    /// <summary>An older id of this device that differs from the present one; reported once.</summary>
    public static string UniqueDeviceIdForStats { get; set; } = "";

    public bool IsAppInForeground() => isAppInForground_;
}
