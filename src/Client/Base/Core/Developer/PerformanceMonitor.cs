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

    /// <summary>Counts both and begins anew.</summary>
    public string Report()
    {
        var card = Application.GraphicsCard is { Length: > 0 } name ? name : "processor";
        var device = $"{RuntimeInformation.OSDescription}, {RuntimeInformation.ProcessArchitecture} [{Environment.ProcessorCount}], {Application.MemorySize} MB, {card}";
        var cost = slowest_ < 0 ? "" : $"{slowest_} frames/s in games, ";
        TW.StatsController.CountV2("debug", Environment.ProcessorCount, "device_data", card, $"{Application.MemorySize}", "", $"{RuntimeInformation.OSDescription}");
        TW.StatsController.CountV2("debug", slowest_, "performance", $"{_mAllocatedRam}", $"{_mReservedRam}");
        var report = $"{device}\n{cost}{_mAllocatedRam} MB of objects, {_mReservedRam} MB in all";
        (_mAllocatedRam, _mReservedRam, slowest_) = (0, 0, -1);
        TWLogger.Log(report);
        return report;
    }
}
