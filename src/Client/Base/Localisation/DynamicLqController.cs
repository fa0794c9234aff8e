namespace Duzu;

/// <summary>Which pages of texts there are.</summary>
public sealed class DynamicLqPageConfig
{
    public bool enable;
    public int version;
    /// <summary>The number of the last page that the server has; the first is 1.</summary>
    public int s3PageIndex;
    /// <summary>Texts that come with this record instead of a page.</summary>
    public JSONNode localization = JSONNode.None;
}

/// <summary>
/// Pages of texts that fill gaps in the tables without a new version of the game: some come with the game, some are fetched by number and kept, and some
/// stand in the answer to a login. Of two texts for the same token the later one counts.
/// </summary>
public sealed class DynamicLqController
{
    internal const string ConfigName = "DynamicLocalisationConfiguration";
    private const string PackedFolder = "Localizations/DynamicLq", ServerFolder = "dynamicLqPages", SavedFolder = "dynamicLq";

    private readonly HashSet<string> pagesLoaded = [];

    public static DynamicLqController Instance { get; } = new();

    internal string Server { get; set; } = ConstantsDuzu.RemoteBaseAddress;

    /// <summary>Reads the pages that are on this device.</summary>
    public void Init()
    {
        loadAllLocalLqPages();
        if (DuzuCache.GlobalLqConfigVersion < 1) return;
        ConfigurationController.Instance.LoadConfigurationAsJson(ConfigName, $"{DuzuCache.GlobalLqConfigVersion}", loadDownloadedLqPages);
    }

    private void loadAllLocalLqPages()
    {
        pagesLoaded.Clear();
        foreach (var page in Resources.List(PackedFolder, ".json").Order()) loadJsonToDynamicTable(Resources.ReadText(page, ".json"), page);
    }

    private void loadDownloadedLqPages(JSONNode lqPageConfig)
    {
        try
        {
            var folder = DownloadManager.GeneratePath(SavedFolder);
            if (Directory.Exists(folder))
                // Of two pages with a text for the same token, the one with the higher number counts.
                foreach (var file in Directory.EnumerateFiles(folder, "*.json").OrderBy(f => f.Length).ThenBy(f => f, StringComparer.Ordinal))
                    loadPageFromFilePath(file);
            LanguageManager.AddToDynamicTable(Records.Read<DynamicLqPageConfig>(lqPageConfig).localization);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            TWLogger.LogException(new IOException("DynamicLqController:loadDownloadedLqPages::error", exception));
        }
    }

    private void loadPageFromFilePath(string filePath)
    {
        try { loadJsonToDynamicTable(File.ReadAllText(filePath), filePath); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            var name = Path.GetFileNameWithoutExtension(filePath);
            Count("load", "fileError", name);
            TWLogger.LogException(new IOException("DynamicLqController:loadPageFromFilePath::page load failed for " + name, exception));
        }
    }

    private void loadJsonToDynamicTable(string rawJson, string fileName)
    {
        var name = Path.GetFileNameWithoutExtension(fileName);
        try
        {
            var texts = JSONNode.Parse(rawJson)["localization"];
            if (!texts.IsObject) throw new InvalidDataException("There are no texts in it");
            LanguageManager.AddToDynamicTable(texts);
            pagesLoaded.Add(name);
            TWLogger.Log($"loadJsonToDynamicTable - {name} loaded");
        }
        catch (Exception exception) when (exception is FormatException or InvalidDataException or System.Text.Json.JsonException)
        {
            Count("locLoad", "error", name);
            TWLogger.LogException(new InvalidDataException("DynamicLqController:loadJsonToDynamicTable::download request failed for page " + name, exception));
        }
    }

    /// <summary>Adds the texts in a login's answer, and fetches those of its pages that aren't on this device yet.</summary>
    public void checkAndDownloadLqPages(DynamicLqPageConfig? lqPageConfig)
    {
        if (lqPageConfig == null) return;
        LanguageManager.AddToDynamicTable(lqPageConfig.localization);
        var pages = lqPageConfig.s3PageIndex;
        for (var i = 1; i <= pages; i++)
            if (!pagesLoaded.Contains($"{i}")) Fetch(i, pages);
        TWLanguageManager.Instance.updateAllTextBoxes();
    }

    private void Fetch(int page, int pages)
    {
        TWLogger.Log($"checkAndDownloadLqPages - {page} page downloading");
        var request = DownloadManager.CreateDownloadRequest();
        request.Url = $"{Server}/{ServerFolder}/{page}.json";
        request.FileDestination = DownloadManager.GeneratePath(Path.Combine(SavedFolder, $"{page}.json"));
        request.MetaInfo = $"{page}.json";
        request.Priority = DownloadPriority.OWNED;
        request.Retries = 1;
        request.OnSuccess = done =>
        {
            Count("download", "success", $"{page}", $"{pages}");
            loadPageFromFilePath(done.FileDestination);
            TWLanguageManager.Instance.updateAllTextBoxes();
        };
        request.OnFailure = _ => Count("download", "failure", $"{page}", $"{pages}");
        DownloadManager.Instance.Enqueue(request);
    }

    private static void Count(string phylum, string result, string page, string pages = "") =>
        TW.StatsController.CountV2("debug", 1, "dynamic_lq", phylum, result, page, pages);
}
