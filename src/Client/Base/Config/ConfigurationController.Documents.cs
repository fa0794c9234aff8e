namespace Duzu;

// JSON documents that servers send within their answers. Each feature remembers the version it has; here the document is
// kept on disk by its name and version, and in memory by its name.
public sealed partial class ConfigurationController
{
    public sealed record ConfigCacheEntry(string Version, JSONNode JsonData);

    private readonly Dictionary<string, ConfigCacheEntry> m_configsInMemory = [];
    private readonly List<string> m_configsAsyncLoadInProgress = [];
    /// <summary>The documents being written, one after the other: an older one of the same version mustn't come last.</summary>
    private Task writing_ = Task.CompletedTask;

    private static string FileOf(string configName, string version) => $"Configurations/{configName}/{Folder(version)}/{configName}";
    internal static string PathOf(string configName, string version) => DownloadManager.GeneratePath(FileOf(configName, version));

    /// <summary>The folder of a version, which comes from a server and must be the name of one folder.</summary>
    internal static string Folder(string version) =>
        version is "." or ".." || version.AsSpan().ContainsAny('/', '\\') ? throw new UnauthorizedAccessException($"'{version}' is no version") : version;

    /// <summary>
    /// Hands on a document that an answer brings, and keeps it on the disk. The server leaves out a document that the device has: then the kept one
    /// is handed on.
    /// </summary>
    /// <param name="known">The version that the device has; empty or 0 without one.</param>
    /// <param name="saveVersionAction">Remembers the new version, when the file is there.</param>
    /// <param name="take">Takes the document; not called while there is none. What it can't use isn't kept, and the next login asks for it again.</param>
    public void TakeConfiguration(string configName, JSONNode document, string version, string known, Action<string> saveVersionAction, Action<JSONNode> take)
    {
        if (document.IsObject || document.IsArray)
        {
            UpdateConfigCacheEntry(configName, version, document);
            take(document);
            SaveConfigurationFile(known, version, document, configName, saveVersionAction);
        }
        else if (known is not ("" or "0")) LoadConfigurationAsJson(configName, known, kept =>
        {
            var isTaken = false;
            try
            {
                // An empty document is of no use.
                if (kept.Count == 0) return;
                take(kept);
                isTaken = true;
            }
            finally { if (!isTaken) DuzuCache.ForgetConfigurationVersion(configName); }
        });
    }

    /// <param name="known">The version that the device has.</param>
    internal void TakeConfiguration(string configName, JSONNode document, string version, CacheValue<string> known, Action<JSONNode> take) =>
        TakeConfiguration(configName, document, version, known.Value, saved => known.Value = saved, take);

    /// <summary>
    /// Whether this version of a document is on the disk, so that the server needn't send it. Where each player has a document of their own, another
    /// player's may have taken the file's place.
    /// </summary>
    internal bool IsAtHand(string configName, string version) => version.Length > 0 && IsConfigDownloaded(FileOf(configName, version));

    /// <summary>Puts a new document to use at once, and writes it to the disk.</summary>
    /// <param name="cachedVersion">The version that the feature has had until now; its file is deleted.</param>
    /// <param name="saveVersionAction">Remembers the new version, when the file is there.</param>
    public void SaveConfigurationFile(string? cachedVersion, string? latestVersion, JSONNode jsonData, string configName, Action<string>? saveVersionAction,
        Action<Exception>? failAction = null) =>
        Log.Watch(SaveDocument(cachedVersion, latestVersion, jsonData, configName, saveVersionAction, failAction));

    private async Task SaveDocument(string? cachedVersion, string? latestVersion, JSONNode jsonData, string configName, Action<string>? saveVersionAction,
        Action<Exception>? failAction)
    {
        if (string.IsNullOrEmpty(latestVersion) || !jsonData.Exists) return;
        UpdateConfigCacheEntry(configName, latestVersion, jsonData);
        var session = PlayerSession.Current;
        try
        {
            var path = PathOf(configName, latestVersion);
            var text = jsonData.ToString();
            await (writing_ = writing_.ContinueWith(_ => SafeFile.WriteAllText(path, text), TaskScheduler.Default));
            // A later document may have overtaken this one, and the next player has versions of their own.
            if (session.HasEnded || m_configsInMemory[configName].Version != latestVersion) return;
            TWLogger.Log($"Configuration Controller: ${configName} config version saved is  {latestVersion}");
            if (!string.IsNullOrEmpty(cachedVersion) && cachedVersion != latestVersion) SafeFile.Delete(PathOf(configName, cachedVersion));
            saveVersionAction?.Invoke(latestVersion);
        }
        catch (Exception exception)
        {
            if (configName == "EventsConfiguration")
                TW.StatsController.CountV2("debug", 1, "quest_debug", "event_invisible", "config_not_saved", $"_{latestVersion}_");
            ReportNotSaved(configName, exception, failAction);
        }
    }

    /// <summary>Writes a short document before anything else happens.</summary>
    /// <param name="path">The file's path below the data folder.</param>
    /// <param name="jsonData">The document's text.</param>
    /// <param name="saveVersionAction">Called when the file is written.</param>
    /// <param name="failAction">Called with the error when the file can't be written.</param>
    public void SaveConfigurationFile(string path, string jsonData, Action? saveVersionAction = null, Action<Exception>? failAction = null)
    {
        try
        {
            SafeFile.WriteAllText(DownloadManager.GeneratePath(path), jsonData);
            saveVersionAction?.Invoke();
        }
        catch (Exception exception) { ReportNotSaved(path, exception, failAction); }
    }

    /// <summary>Reads a document; none when it's missing or can't be read.</summary>
    public JSONNode LoadConfigurationFile(string path)
    {
        var found = JSONNode.None;
        Log.Guard(() => found = JSONNode.ParseOrNone(SafeFile.ReadAllText(DownloadManager.GeneratePath(path)) ?? ""));
        return found;
    }

    private static void ReportNotSaved(string what, Exception exception, Action<Exception>? failAction)
    {
        TWLogger.Log($"Configuration Controller: {what} config not saved: {exception}");
        failAction?.Invoke(exception);
        // A full disk is told once; the lobby tells the player.
        if (Utils.IsDiskfullException(exception))
        {
            if (ApplicationController.Instance.DiskFullAlert) return;
            ApplicationController.Instance.DiskFullAlert = true;
        }
        TWLogger.LogException(new IOException($"ConfigurationController: {what} config not saved: {exception.Message}", exception));
    }

    /// <summary>Calls back with a document's text; not at all when there is none.</summary>
    public void LoadConfigurationAsString(string configName, string? version, Action<string> loadConfigAction)
    {
        if (string.IsNullOrEmpty(version))
        {
            TWLogger.Log($"Configuration Controller:{version}");
            return;
        }
        if (TryGetCachedConfig(configName, out var entry))
        {
            loadConfigAction(entry.JsonData.ToString());
            return;
        }
        try
        {
            var path = PathOf(configName, version);
            if (File.Exists(path))
            {
                loadConfigAction(File.ReadAllText(path));
                return;
            }
        }
        catch (Exception exception)
        {
            TWLogger.LogException(new InvalidDataException($"Configuration Controller: file error: {exception.Message}", exception));
            return;
        }
        TW.StatsController.CountV2("debug", 1, "file_not_found", configName, version, "LoadConfigurationFromDownloadedFile");
        Forget(configName, configName switch
        {
            "NoAdsConfiguration" => "file error: NOADSConfiguration",
            "NewStoreConfiguration" => "file error: NewStoreConfiguration not found",
            _ => $"file not found error : {configName}",
        });
    }

    /// <summary>Forgets a version: the server sends the document again once the feature no longer claims to have it.</summary>
    private static void Forget(string configName, string reason)
    {
        DuzuCache.ForgetConfigurationVersion(configName);
        TWLogger.LogException($"Configuration Controller: {reason}");
    }

    /// <summary>Calls back with the document; with none when the file is empty or damaged.</summary>
    public void LoadConfigurationAsJson(string configName, string? version, Action<JSONNode> loadConfigAction)
    {
        if (TryGetCachedConfig(configName, out var entry))
        {
            loadConfigAction(entry.JsonData);
            return;
        }
        LoadConfigurationAsString(configName, version, text =>
        {
            TW.StatsController.CountV2("debug", 1, "config_sync_load", configName, version!, $"{text.Length}");
            loadConfigAction(Take(configName, version!, JSONNode.ParseOrNone(text)));
        });
    }

    /// <summary>Reads a long document while the game goes on.</summary>
    public async Task<JSONNode> LoadConfigurationAsync(string configName, string? version)
    {
        if (TryGetCachedConfig(configName, out var entry)) return entry.JsonData;
        m_configsAsyncLoadInProgress.Add(configName);
        try
        {
            var text = "";
            LoadConfigurationAsString(configName, version, loaded => text = loaded);
            if (text.Length == 0) return JSONNode.None;
            TW.StatsController.CountV2("debug", 1, "config_async_load", configName, version!, $"{text.Length}");
            var node = await Task.Run(() => JSONNode.ParseOrNone(text));
            if (!TryGetCachedConfig(configName, out var newer) || newer.Version == version) return Take(configName, version!, node);
            TWLogger.LogException($"Configuration Controller: new config saved, while async load in progress for "
                + $"{configName}:{version}, cached version: {newer.Version}");
            return JSONNode.None;
        }
        finally { m_configsAsyncLoadInProgress.Remove(configName); }
    }

    private JSONNode Take(string configName, string version, JSONNode node)
    {
        if (node.Exists) UpdateConfigCacheEntry(configName, version, node);
        else Forget(configName, $"{configName}:{version} can't be read");
        return node;
    }

    public bool TryGetCachedConfig(string configName, out ConfigCacheEntry entry) => m_configsInMemory.TryGetValue(configName, out entry!);

    public void UpdateConfigCacheEntry(string? configName, string? version, JSONNode jsonData)
    {
        if (!string.IsNullOrEmpty(configName) && !string.IsNullOrEmpty(version)) m_configsInMemory[configName] = new(version, jsonData);
    }

    public bool IsConfigDownloaded(string path) => path.Length > 0 && File.Exists(DownloadManager.GeneratePath(path));
}
