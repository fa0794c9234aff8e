using System.Runtime.InteropServices;

namespace Duzu;

/// <summary>For developers: what this device is, and what the game has cost on it at most.</summary>
internal sealed class PerformanceMonitor
{
    private const int Megabyte = 20;
    private long _mAllocatedRam, _mReservedRam;
    private int slowest_ = -1;

    /// <summary>Once a second.</summary>
    public void Add(int frames)
    {
        _mAllocatedRam = Math.Max(_mAllocatedRam, GC.GetTotalMemory(false) >> Megabyte);
        _mReservedRam = Math.Max(_mReservedRam, Environment.WorkingSet >> Megabyte);
        if (SceneController.Instance.IsInGame()) slowest_ = slowest_ < 0 ? frames : Math.Min(slowest_, frames);
    }

    public static string GetDeviceData()
    {
        var card = Application.GraphicsCard is { Length: > 0 } name ? name : "processor";
        TW.StatsController.CountV2("debug", Environment.ProcessorCount, "device_data", card, $"{Application.MemorySize}", "", RuntimeInformation.OSDescription);
        return $"{RuntimeInformation.OSDescription}, {RuntimeInformation.ProcessArchitecture} [{Environment.ProcessorCount}], {Application.MemorySize} MB, {card}";
    }

    /// <summary>What it was at most until now; then it begins anew.</summary>
    public string SendPerformanceReport()
    {
        TW.StatsController.CountV2("debug", slowest_, "performance", $"{_mAllocatedRam}", $"{_mReservedRam}");
        var report = $"{(slowest_ < 0 ? "" : $"{slowest_} frames/s in games, ")}{_mAllocatedRam} MB of objects, {_mReservedRam} MB in all";
        (_mAllocatedRam, _mReservedRam, slowest_) = (0, 0, -1);
        return report;
    }
}
