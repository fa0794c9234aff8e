/*
 * Checks how ad revenue reports are kept per player between the moment they are earned and the
 * moment they are stored. SavePendingFileValue writes a file named after the player, and Get
 * merges it after a restart once PreloadPendingFileData has read it. Set stores the result and
 * removes the file.
 */
using static Duzu.DuzuCache;

namespace Duzu.Tests;

public sealed class AdWatchRevenueTests : ClientWorld
{
    [Fact]
    public void A_report_survives_a_crash_before_it_is_stored()
    {
        // The slash and the colon cannot stand in a file name everywhere, so they become
        // underscores: a_b_c.
        Pid = "a/b:c";
        AdWatchRevenueCache.SavePendingFileValue("rewarded", 300, AppFolder.Path);
        // A smaller value does not replace the 300, and the kind "Banner" is not taken up at all.
        AdWatchRevenueCache.SavePendingFileValue("rewarded", 200, "");
        AdWatchRevenueCache.SavePendingFileValue("Banner", 900, "");
        Assert.Equal("tw_t_ad_watch_revenues_a_b_c.json", Path.GetFileName(Assert.Single(Directory.GetFiles(AppFolder.Path, "tw_*"))));
        Restart();
        AdWatchRevenueCache.PreloadPendingFileData(AppFolder.Path);
        var data = AdWatchRevenueCache.ApplyRevenueValue(AdWatchRevenueCache.Get(), "interstitial", 5);
        Assert.Equal(300, AdWatchRevenueCache.GetLongValue(data, "rewarded"));
        AdWatchRevenueCache.Set(data);
        Assert.Empty(Directory.GetFiles(AppFolder.Path, "tw_*"));
        AdWatchRevenueCache.SavePendingFileValue("rewarded", 301, "");
        // The new pending record starts from the stored values, so the interstitial 5 is carried
        // along.
        Assert.Equal("""{"rewarded":301,"interstitial":5}""", AdWatchRevenueCache.GetPendingFileData().ToString());
        AdWatchRevenueCache.Reset();
        Assert.True(AdWatchRevenueCache.HasRevenueData(AdWatchRevenueCache.Get()));
        // After a reset the record still exists, but its values read as -1.
        Assert.Equal(-1, AdWatchRevenueCache.GetLongValue(AdWatchRevenueCache.Get(), "rewarded"));
    }

    [Fact]
    public void Players_of_one_device_keep_their_own_record()
    {
        Pid = "a";
        AdWatchRevenueCache.SavePendingFileValue("rewarded", 300, AppFolder.Path);
        Pid = "b";
        // The pending 300 belongs to a and must not show up for b.
        Assert.False(AdWatchRevenueCache.HasRevenueData(AdWatchRevenueCache.Get()));
        AdWatchRevenueCache.SavePendingFileValue("rewarded", 5, AppFolder.Path);
        Assert.Equal(5, AdWatchRevenueCache.GetLongValue(AdWatchRevenueCache.Get(), "rewarded"));
        Pid = "a";
        Assert.Equal(300, AdWatchRevenueCache.GetLongValue(AdWatchRevenueCache.Get(), "rewarded"));
    }
}
