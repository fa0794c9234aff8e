/*
 * Stores when the starter pack may appear again, separately for each player, and the version of
 * its asset configuration. The time is kept as local text but read and set as seconds since 1970,
 * so callers don't deal with the text form.
 */
using System.Globalization;

namespace Duzu;

public static partial class DuzuCache
{
    private const string ScheduleForm = "MM/dd/yyyy HH:mm:ss";

    /// <summary>From when the starter pack may show itself again, in seconds since 1970; 0 at first.</summary>
    public static long StarterPackPopupSchedule
    {
        // Text that is empty or has another form gives 0. AssumeLocal matches the setter, which
        // writes local time.
        get => DateTime.TryParseExact(starterPackPopupSchedule_.Value, ScheduleForm, CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal, out var time)
            ? Utils.ConvertToUnixTimestamp(time)
            : 0;
        set => starterPackPopupSchedule_.Value = DateTimeOffset.FromUnixTimeSeconds(value).LocalDateTime.ToString(ScheduleForm, CultureInfo.InvariantCulture);
    }
    private static readonly CacheValue<string> starterPackPopupSchedule_ = Text(PerPlayer("tw:t:starterPackPopupSchedule"));

    /// <summary>Version of the starter-pack asset configuration.</summary>
    internal static readonly CacheValue<string> CurrentStarterPackAssetConfigVersion = Text("duzu:current_starterpack_asset_config_version",
        PackedConfigurationVersions.StarterPackAssetConfig, When.Changed);
}
