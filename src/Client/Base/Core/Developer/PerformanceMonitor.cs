/*
 * Once a second the monitor stores the frame count of a running game and raises three memory
 * peaks, all through DuzuCacheReaderWriter. A click on the report reads them back, sends them as
 * statistics, shows and logs them, then sets them to -1, so that the next report has peaks of its
 * own. That -1 means "not measured", both as the default of a read and as the value of a reset.
 */
using System.Runtime.InteropServices;

namespace Duzu;

/// <summary>
/// Shows developers what this device is, and the most memory that the game has taken on it. The figures are stored, so that they outlive a crash.
/// </summary>
public sealed class PerformanceMonitor : Component
{
    private const string AVG_FPS = "gameFPS", TOTAL_ALLOCATED_MEMORY = "totalMem", RESERVED_MEMORY = "resMem", HEAP_MEMORY = "heapMem";
    /// <summary>
    /// A shift and not a size: 5,242,880 bytes &gt;&gt; 20 gives 5 MB.
    /// </summary>
    private const int Megabyte = 20;

    [Bound] private Label Report = null!;
    private int avgFrameRate;

    private static DuzuCacheReaderWriter Kept => DuzuCacheReaderWriter.Instance;

    protected override void OnCreated() => Schedule(GetPerformanceReport, 1, 1);

    protected override void OnFrame() => avgFrameRate++;

    private void GetPerformanceReport()
    {
        KeepMost(TOTAL_ALLOCATED_MEMORY, GC.GetTotalMemory(false));
        KeepMost(RESERVED_MEMORY, Environment.WorkingSet);
        KeepMost(HEAP_MEMORY, GC.GetGCMemoryInfo().HeapSizeBytes);
        // Overwrites instead of keeping the most: what is stored is the last full second in a
        // game, and it stays while the player is elsewhere.
        if (SceneController.Instance.IsInGame()) Kept.SaveIntToCache(AVG_FPS, avgFrameRate);
        // Reset outside games too, or the first count in a game would include the frames before
        // it.
        avgFrameRate = 0;
    }

    private static void KeepMost(string key, long bytes)
    {
        var size = (int)(bytes >> Megabyte);
        if (size > Kept.GetIntFromCache(key, -1)) Kept.SaveIntToCache(key, size);
    }

    private static string GetDeviceData()
    {
        var card = Application.GraphicsCard is { Length: > 0 } name ? name : "processor";
        TW.StatsController.CountV2("debug", Environment.ProcessorCount, "device_data", card, $"{Application.MemorySize}", "", RuntimeInformation.OSDescription);
        return $"{RuntimeInformation.OSDescription}, {RuntimeInformation.ProcessArchitecture} [{Environment.ProcessorCount}], "
            + $"{Application.MemorySize} MB, {card}";
    }

    /// <summary>Sends what was measured, and begins anew.</summary>
    private static string SendPerformanceReport()
    {
        string[] keys = [AVG_FPS, TOTAL_ALLOCATED_MEMORY, RESERVED_MEMORY, HEAP_MEMORY];
        // The pattern only names the four values. The report is empty when all three peaks are
        // missing; a missing frame count alone doesn't stop it, and is sent as -1.
        if (keys.Select(key => Kept.GetIntFromCache(key, -1)).ToArray() is not [var frames, var allocated, var reserved, var heap]
            || allocated < 0 && reserved < 0 && heap < 0)
            return "";
        TW.StatsController.CountV2("debug", frames, "performance", $"{allocated}", $"{reserved}", $"{heap}");
        foreach (var key in keys) Kept.SaveIntToCache(key, -1);
        return $"{(frames < 0 ? "" : $"{frames} frames/s in games, ")}{allocated} MB of objects, {reserved} MB in all";
    }

    private void OnReportClicked()
    {
        // The device's data is sent on each click, even when the second half turns out empty.
        Report.Text = $"{GetDeviceData()}\n{SendPerformanceReport()}";
        TWLogger.Log(Report.Text);
    }

    private void OnPicturesClicked() => Report.Text = Texture2DMemoryLogger.Write();
}
