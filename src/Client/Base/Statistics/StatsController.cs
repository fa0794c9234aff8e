using Duzu;

namespace TW;

/// <summary>
/// Counts what the player sees and does. Counters wait in batches, which go to disk and to the server from time to time;
/// opens are sent at once. Any thread may call.
/// </summary>
public sealed partial class StatsController
{
    public enum SEND_OPTION { ALLOW_ALL, BLOCK_ALL, BLOCK_OPEN, BLOCK_COUNT }

    private const int counterCacheSizeLimit = 100, openCacheSizeLimit = 100;
    private static readonly Lock cacheLock_ = new();
    private static readonly List<StatsCounter> counterCache = [];
    private static readonly List<StatsOpen> openCache = [];
    private static volatile HashSet<string> blackListkingdomMap = [];
    private static volatile StatsController? m_controller;

    public static SEND_OPTION option { get; set; }

    /// <summary>Told of every counter that isn't dropped: counter, kingdom, phylum, class, family, genus.</summary>
    public static News<string[]> OnCountV2 { get; } = new();

    public static StatsController? GetInstance() => m_controller;

    /// <param name="kingdom">The taxonomy narrows down from here to the genus.</param>
    /// <param name="dispatchImmediate">Changes nothing: these all wait for their batch. <see cref="Count"/> can send at once.</param>
    public static void CountV2(string counter, int count, string kingdom = "", string phylum = "", string classs = "", string family = "", string genus = "",
        bool dispatchImmediate = false, bool ignoreOptions = false)
    {
        if (counter == "debug" && blackListkingdomMap.Contains(kingdom)) return;
        if (!ignoreOptions && BlocksCounters) return;
        OnCountV2.Tell([counter, kingdom, phylum, classs, family, genus]);
        lock (cacheLock_)
        {
            if (m_controller == null)
            {
                if (counterCache.Count < counterCacheSizeLimit)
                    counterCache.Add(new()
                    {
                        counter = counter, count = count, kingdom = kingdom, phylum = phylum, classs = classs, family = family,
                        genus = genus,
                    });
                return;
            }
        }
        m_controller?.Count(counter, count, kingdom, phylum, classs, family, genus, false, ignoreOptions);
    }

    public static void OpenV2(string eevent, int duration, int shortDuration = 0, bool sample = false, bool ignoreOptions = false)
    {
        if (!ignoreOptions && BlocksOpens) return;
        lock (cacheLock_)
        {
            if (m_controller == null)
            {
                if (openCache.Count <= openCacheSizeLimit) openCache.Add(new(eevent, duration, shortDuration, sample));
                return;
            }
        }
        m_controller?.Open(eevent, duration, shortDuration, sample, ignoreOptions);
    }

    private static bool BlocksCounters => option is SEND_OPTION.BLOCK_ALL or SEND_OPTION.BLOCK_COUNT;
    private static bool BlocksOpens => option is SEND_OPTION.BLOCK_ALL or SEND_OPTION.BLOCK_OPEN;

    /// <summary>Drops "debug" counters of these kingdoms. Null leaves things as they are.</summary>
    public static void disableDebugCountStat(IEnumerable<string>? kingdoms)
    {
        if (kingdoms != null) blackListkingdomMap = [.. kingdoms];
    }

    /// <summary>Makes the controller once; what was counted before then follows.</summary>
    public static StatsController GetSharedController(string pid, string duid, string gameId, float dispatchTimeToDisk = 15, float dispatchTimeToServer = 60)
    {
        lock (cacheLock_)
        {
            if (m_controller != null) return m_controller;
            var controller = new StatsController(pid, duid, gameId, dispatchTimeToDisk, dispatchTimeToServer);
            foreach (var row in counterCache) controller.Add(row, false);
            foreach (var open in openCache) controller.Open(open.eevent, open.duration);
            counterCache.Clear();
            openCache.Clear();
            return m_controller = controller;
        }
    }

    /// <param name="dispatchImmediate">Whether it's sent at once: for what is worth money.</param>
    public void Count(string counter, int count, string kingdom, string phylum, string classs, string family, string genus, bool dispatchImmediate = false,
        bool ignoreOptions = false)
    {
        var row = new StatsCounter { counter = counter, count = count, kingdom = kingdom, phylum = phylum, classs = classs, family = family, genus = genus };
        Add(row, ignoreOptions, dispatchImmediate);
    }

    private void Add(StatsCounter row, bool ignoreOptions, bool atOnce = false)
    {
        if (ConsentManagementController.HasDeclined || !ignoreOptions && BlocksCounters) return;
        static string Clean(string? value) => GlobalVariables.Sanitize(GlobalVariables.Cut(value));
        (row.counter, row.kingdom, row.phylum) = (Clean(row.counter), Clean(row.kingdom), Clean(row.phylum));
        (row.classs, row.family, row.genus) = (Clean(row.classs), Clean(row.family), Clean(row.genus));
        (row.clientversion, row.sessionid) = (Clean(clientVersion), Clean(sessionId));
        (row.country, row.city, row.isp) = (GlobalVariables.Sanitize(country), city, isp);
        if (atOnce)
        {
            immediateCounters_.Add(Head, "|" + row.serialize());
            Task.Run(immediateCounters_.Send);
        }
        else counters_.Add("|" + row.serialize());
    }

    public void Open(string eevent, int duration, int shortDuration = 0, bool sample = false, bool ignoreOptions = false)
    {
        if (ConsentManagementController.HasDeclined || !ignoreOptions && BlocksOpens) return;
        var line = $"{duid},{os}|{model},{os},{osVersion},{language},{locale},"
            + $"{clientVersion},{networkState},{carrier},{GlobalVariables.Sanitize(eevent)},{duration},{sessionId}";
        opens_.Add("", line);
        Task.Run(opens_.Send);
    }

    /// <summary>Forgets everything, as if the process had just started; for tests.</summary>
    internal static void Forget()
    {
        m_controller?.ReleaseReference();
        counterCache.Clear();
        openCache.Clear();
        blackListkingdomMap = [];
        option = SEND_OPTION.ALLOW_ALL;
        GlobalVariables.STATS_SERVER_URL = Locale = Language = "";
        HeartBeatStat.Forget();
    }
}
