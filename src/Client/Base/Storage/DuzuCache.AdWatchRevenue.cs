/*
 * Keeps, for each player, a record of the highest ad revenue by format in two places: a JSON file
 * for fresh reports and the settings for the lasting copy. SavePendingFileValue raises a value in
 * memory and writes the file; Get prefers that pending record to the stored one; Set stores a
 * record, drops the pending one and deletes the file once the settings are flushed. The in-memory
 * records belong to the player in pid_, so FollowPlayer must run under the lock before they are
 * used.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>
    /// The highest revenue of each full-screen ad format, by player. A report comes on the ads service's thread and goes to a
    /// file at once; the main thread then moves it to the settings.
    /// </summary>
    public static class AdWatchRevenueCache
    {
        private static readonly string[] formats_ = ["rewarded", "interstitial"];
        /// <summary>
        /// Guards the fields below. It can be taken again by the thread that holds it, which Get
        /// relies on when it calls GetCachedData.
        /// </summary>
        private static readonly Lock lock_ = new();
        /// <summary>
        /// What was reported but not yet passed to Set; None when nothing waits.
        /// </summary>
        private static JSONNode pendingFileData = JSONNode.None;
        /// <summary>
        /// The record as last read from or written to the settings; None until then. It gives
        /// SavePendingFileValue a starting point without a read of the settings.
        /// </summary>
        private static JSONNode cachedDataSnapshot = JSONNode.None;
        private static string pendingFileDirectory = "";
        /// <summary>The player whose record <see cref="Get"/> gives.</summary>
        private static string? pid_;

        private static string StoreKey => $"{CacheKeys.AD_WATCH_REVENUE_VALUES}:{Pid}";

        public static void PreloadPendingFileData(string persistentDataPath)
        {
            lock (lock_)
            {
                if (!string.IsNullOrEmpty(persistentDataPath)) pendingFileDirectory = persistentDataPath;
                // Without this, FollowPlayer would return early for the same player and not read
                // the file from the new directory.
                pid_ = null;
                FollowPlayer();
            }
        }

        /// <summary>Changes to another player's record, of which a part may still wait in the file.</summary>
        private static void FollowPlayer()
        {
            if (pid_ == Pid) return;
            pid_ = Pid;
            cachedDataSnapshot = JSONNode.None;
            // GetPendingFileData gives an empty object when there is no usable file; that becomes
            // None here, so Get falls through to the settings.
            pendingFileData = GetPendingFileData() is var data && HasRevenueData(data) ? data : JSONNode.None;
        }

        public static string GetPendingFilePath()
        {
            // The id becomes part of a file name, so separators are replaced: "a/b:c" gives
            // "a_b_c".
            var player = Pid == "" ? "unknown" : Pid.Replace('/', '_').Replace('\\', '_').Replace(':', '_');
            return Path.Combine(pendingFileDirectory == "" ? AppFolder.Path : pendingFileDirectory,
                $"{CacheKeys.AD_WATCH_REVENUE_VALUES.Replace(':', '_')}_{player}.json");
        }

        public static JSONNode GetPendingFileData() => GetPendingFileData(GetPendingFilePath());

        /// <summary>
        /// Never gives null: a missing file, broken JSON or a root that isn't an object all end in
        /// a new empty object.
        /// </summary>
        public static JSONNode GetPendingFileData(string path)
        {
            try
            {
                if (SafeFile.ReadAllText(path) is { } text && JSONNode.ParseOrNone(text) is { IsObject: true } data) return data;
            }
            catch (Exception exception) { Report($"AdWatchRevenueCache pending file read failed path: {path} error: {exception.Message}", exception); }
            return JSONNode.Object();
        }

        /// <summary>The record with what was reported last, stored or not.</summary>
        public static JSONNode Get()
        {
            lock (lock_)
            {
                FollowPlayer();
                return HasRevenueData(pendingFileData) ? pendingFileData : GetCachedData();
            }
        }

        public static JSONNode GetCachedData()
        {
            lock (lock_) return cachedDataSnapshot = Node(StoreKey) is { IsObject: true } data ? data : JSONNode.Object();
        }

        /// <summary>
        /// Replaces the whole record without comparing values, so the caller passes the result of
        /// ApplyRevenueValue on what Get gave.
        /// </summary>
        public static void Set(JSONNode node)
        {
            lock (lock_)
            {
                FollowPlayer();
                Store.SaveStringToCache(StoreKey, node.ToString());
                pendingFileData = JSONNode.None;
                cachedDataSnapshot = node;
                // The file goes only after the flush succeeds. Otherwise it stays, and the next
                // start finds the revenue in it again.
                if (StoredSettings.Current.Flush()) DeletePendingFile();
            }
        }

        public static void Reset()
        {
            var none = JSONNode.Object();
            // -1 is also what GetLongValue gives for a missing format, so a later revenue of 0
            // already counts as higher.
            foreach (var format in formats_) none[format] = -1L;
            Set(none);
        }

        /// <summary>Puts a revenue into the record, if it's the highest of its format.</summary>
        public static JSONNode ApplyRevenueValue(JSONNode? data, string adformat, long revenue)
        {
            if (data is not { IsObject: true }) data = JSONNode.Object();
            // Changes the given object in place. With 500 stored, 300 and 500 leave it alone and
            // 700 replaces it.
            if (GetLongValue(data, adformat) < revenue) data[adformat] = revenue;
            return data;
        }

        public static long GetLongValue(JSONNode? data, string key) => data != null && data[key].Exists ? data[key].Long : -1;
        /// <summary>
        /// One known format is enough, even at -1 after a Reset; an empty object has none.
        /// </summary>
        public static bool HasRevenueData(JSONNode? data) => data is { Exists: true } && formats_.Any(data.Has);

        /// <summary>Writes a revenue into the file; any thread may.</summary>
        public static void SavePendingFileValue(string adformat, long revenue, string persistentDataPath)
        {
            if (adformat.Equals("BANNER", StringComparison.OrdinalIgnoreCase)) return;
            lock (lock_)
            {
                // An empty path keeps the directory from an earlier call.
                if (!string.IsNullOrEmpty(persistentDataPath)) pendingFileDirectory = persistentDataPath;
                if (pendingFileDirectory == "")
                {
                    Report($"SavePendingFileValue missing persistentDataPath {adformat} revenue: {revenue}");
                    return;
                }
                var path = GetPendingFilePath();
                try
                {
                    FollowPlayer();
                    // The snapshot is copied because ApplyRevenueValue would otherwise change it
                    // too.
                    var data = HasRevenueData(pendingFileData) ? pendingFileData : HasRevenueData(cachedDataSnapshot) ? cachedDataSnapshot.Copy() : null;
                    // Set before the write, so if the disk fails, Get still gives the new value
                    // and the next report writes the whole record again.
                    pendingFileData = ApplyRevenueValue(data, adformat, revenue);
                    SafeFile.WriteAllText(path, pendingFileData.ToString());
                    TW.StatsController.CountV2("debug", 1, "ad_revenue_cache", "file_saved", adformat, $"{revenue}");
                }
                catch (Exception exception)
                {
                    Report($"SavePendingFileValue failed {adformat} revenue: {revenue} path: {path} error: {exception.Message}", exception);
                }
            }
        }

        public static void DeletePendingFile()
        {
            try
            {
                var path = GetPendingFilePath();
                var existed = File.Exists(path);
                if (existed) File.Delete(path);
                TW.StatsController.CountV2("debug", 1, "ad_revenue_cache", "file_deleted", $"{existed}", $"{File.Exists(path)}");
            }
            catch (Exception exception) { Report($"AdWatchRevenueCache pending file delete failed error: {exception.Message}", exception); }
        }

        private static void Report(string detail, Exception? cause = null) =>
            TWLogger.LogException(new InvalidOperationException("Revenue log Max : " + detail, cause));

        /// <summary>Forgets everything, as if the process had just started; for tests.</summary>
        internal static void Forget() => (pid_, pendingFileDirectory) = (null, "");
    }
}
