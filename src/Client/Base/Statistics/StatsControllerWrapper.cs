/*
 * Passes the live-ops library's calls to the static StatsController and keeps no state of its own.
 */
using Vantor.ExposedInterface;

namespace TW;

/// <summary>The statistics, as the live-ops library knows them.</summary>
public sealed class StatsControllerWrapper : IStatsController
{
    /// <summary>
    /// The caller's dispatchImmediate goes no further: false is passed on.
    /// </summary>
    public void CountV2(string counter, int count, string kingdom, string phylum, string classs, string family, string genus,
        bool dispatchImmediate, bool ignoreOptions) =>
        StatsController.CountV2(counter, count, kingdom, phylum, classs, family, genus, false, ignoreOptions);
}
