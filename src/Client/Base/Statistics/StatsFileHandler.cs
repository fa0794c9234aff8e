using Duzu;

namespace TW;

/// <summary>
/// Rows that wait on disk: a counter file for every five batches of a session, and one file of opens.
/// What an earlier session left is sent at the start of the next.
/// </summary>
public sealed class StatsFileHandler(string sessionID, HttpCounterStatsUtil httpCounterStatsUtil, HttpOpenStatsUtil httpOpenStatsUtil)
{
    private const string OpenName = "open", CounterPart = "counter";
    /// <summary>A session's time lacks the first two digits, so it starts over after so many seconds.</summary>
    private const long SessionTimeSpan = 100_000_000;

    private readonly Lock lock_ = new();
    private readonly string fileDirPath = AppFolder.Inside("statsDir");

    private static long Setting(string entry, long otherwise) =>
        long.TryParse(ConfigFile.getInstance().Value("TW_Stats", entry, ""), out var value) ? value : otherwise;

    private string openFilePath => Path.Combine(fileDirPath, OpenName);

    /// <summary>The file that the batch was appended to; null when that failed.</summary>
    public string? FlushCounterStatsToDisk(string serializedStats, string prefix, int listIndex)
    {
        var path = Path.Combine(fileDirPath, $"{sessionID}_{CounterPart}_{listIndex / StatsController.BatchesInGroup}");
        return serializedStats.Length == 0 || Append(path, serializedStats, prefix) ? path : null;
    }

    public bool FlushOpenStatsToDisk(string data) => Append(openFilePath, data, "");

    private bool Append(string path, string text, string head)
    {
        try
        {
            lock (lock_)
            {
                Directory.CreateDirectory(fileDirPath);
                File.AppendAllText(path, File.Exists(path) ? text : head + text);
            }
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            TWLogger.error("Stats", $"Error while saving to file {exception}");
            return false;
        }
    }

    /// <summary>Sends what earlier sessions left. The newest ones are kept for that, the older and the outdated are dropped.</summary>
    public async Task SendOldSessions()
    {
        if (!Directory.Exists(fileDirPath)) return;
        // Under a name of its own, so that lines which come meanwhile don't go with it.
        var sending = $"{openFilePath}_{sessionID}";
        lock (lock_)
            if (File.Exists(openFilePath) && !File.Exists(sending)) File.Move(openFilePath, sending);
        // One more than the maximum stays: it counts the old sessions beside the last one.
        var kept = (int)Setting("MaxOldSessionCount", 5) + 1;
        var files = Directory.GetFiles(fileDirPath);
        var openFiles = files.Where(f => Path.GetFileName(f).StartsWith(OpenName + "_", StringComparison.Ordinal))
            .OrderByDescending(File.GetLastWriteTimeUtc).ToArray();
        foreach (var path in openFiles.Skip(kept)) SafeFile.Delete(path);
        await UploadData(openFiles.Take(kept), OpenName);

        var now = SessionTime(sessionID);
        var sessions = files.Select(f => (Path: f, Parts: Path.GetFileName(f).Split('_')))
            .Where(f => f.Parts.Length == 4 && f.Parts[2] == CounterPart && SessionTime(f.Parts[0]) >= 0
                && !Path.GetFileName(f.Path).StartsWith(sessionID, StringComparison.Ordinal))
            .GroupBy(f => (now - SessionTime(f.Parts[0]) + SessionTimeSpan) % SessionTimeSpan, f => f.Path)
            .OrderBy(session => session.Key).ToArray();
        var oldest = Setting("MaxAgeForOldSessionFiles", 864000);
        for (var i = 0; i < sessions.Length; i++)
        {
            if (i < kept && sessions[i].Key <= oldest) await UploadData(sessions[i], CounterPart);
            else foreach (var path in sessions[i]) SafeFile.Delete(path);
        }
    }

    private static long SessionTime(string id) => long.TryParse(id.Split('_')[0], out var time) ? time : -1;

    /// <summary>Deletes what was delivered, and what is empty.</summary>
    public async Task UploadData(IEnumerable<string> statsFilePathList, string type)
    {
        foreach (var path in statsFilePathList)
        {
            try
            {
                var text = await File.ReadAllTextAsync(path);
                if (text.Length == 0 || (type == OpenName
                    ? await httpOpenStatsUtil.HttpPostOpenStats(GlobalVariables.STATS_SERVER_URL, text)
                    : await httpCounterStatsUtil.HttpPostCounterStatsAsync(text)))
                    SafeFile.Delete(path);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                TWLogger.error("Stats", $"Error while reading old stats files {exception}");
            }
        }
    }
}
