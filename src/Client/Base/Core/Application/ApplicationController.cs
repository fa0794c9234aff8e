namespace Duzu;

/// <summary>
/// The process: its start, its trips to the background, and the reload that ends a session so that login can begin anew.
/// </summary>
public sealed partial class ApplicationController : AbstractController<ApplicationController>
{
    protected override bool BelongsToDevice => true;

    private const int JustOpenedMs = 10001;

    private long appStartTime_;
    private long forgroundTime_;

    /// <summary>An older id of this device that differs from the present one; reported once.</summary>
    public static string UniqueDeviceIdForStats { get; set; } = "";

    /// <summary>Whether this is the first launch after installation.</summary>
    public bool isFirstLaunch { get; internal set; }
    /// <summary>Whether a configuration couldn't be saved because the disk is full; the lobby tells the player.</summary>
    public bool DiskFullAlert { get; set; }
    public int ReloadCount { get; private set; }

    /// <summary>Seconds since the loading scene last began: at the game's start, after a reload or after a logout.</summary>
    public long TimeSinceAppLoad => Utils.SecondsNow() - appStartTime_;
    /// <summary>Seconds since the game came to the foreground.</summary>
    public long TimeSinceResume => (Utils.MillisecondsNow() - forgroundTime_) / 1000;
    public bool HasApplicationJustOpened() => Utils.MillisecondsNow() - forgroundTime_ < JustOpenedMs;

    public void UpdateUserCredentials(string pid, int snid, string snuid) => TWLogger.SetCustomKey("userId", pid);
}
