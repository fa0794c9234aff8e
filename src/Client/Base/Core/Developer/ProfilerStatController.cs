/*
 * Once a second the panel turns the frames counted since the last time into a mean frame time, and
 * shows it beside the memory in use. A separate path leads from the drop-down to
 * Application.Sharpness. Both are set up in OnCreated, and share no state.
 */
using System.Globalization;

namespace Duzu;

/// <summary>Shows developers what the game costs, and how it looks with fewer pixels.</summary>
public sealed class ProfilerStatController : Component
{
    /// <summary>Which part of the window's pixels is drawn, along each side.</summary>
    private static readonly (string Name, float Sharpness)[] qualities_ = [("DEFAULT_QUALITY", 1), ("HALF_RES_QUALITY", .5f), ("QUARTER_RES_QUALITY", .25f)];

    [Bound] private Label statsTextGUI = null!;
    [Bound] private DropDown qualityDropDown = null!;
    private int frames_;
    private long TopMemoryReported;

    protected override void OnCreated()
    {
        // The options keep the order of qualities_, since OnQualityChange uses the chosen index on
        // that array.
        qualityDropDown.Options = [.. qualities_.Select(quality => quality.Name)];
        qualityDropDown.Changed += OnQualityChange;
        Schedule(ShowStats, 1, 1);
    }

    protected override void OnFrame() => frames_++;

    private void ShowStats()
    {
        var used = Environment.WorkingSet >> 20;
        TopMemoryReported = Math.Max(TopMemoryReported, used);
        // 50 frames in the second give 1000 / 50 = 20.0 ms. Without a frame, Math.Max avoids a
        // division by zero and 1000.0 is shown.
        statsTextGUI.Text = string.Create(CultureInfo.InvariantCulture,
            $"Frame Time: {1000f / Math.Max(1, frames_):F1} ms\nGC Memory: {GC.GetTotalMemory(false) >> 20} MB\nRAM: {used} MB\n"
                + $"Top Mem: {TopMemoryReported} MB\nSMemSize: {Application.MemorySize} MB");
        frames_ = 0;
    }

    private void OnQualityChange(int index)
    {
        Application.Sharpness = qualities_[index].Sharpness;
        Stage.Redraw();
    }
}
