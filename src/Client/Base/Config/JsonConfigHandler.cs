namespace Duzu;

public interface IConfigParser<out T>
{
    T? ParseConfig(JSONNode node);
}

/// <summary>A configuration that comes as a document within a server's answer, and says its version itself.</summary>
public sealed class JsonConfigHandler<T> : AbstractConfigurationHandler<T> where T : class
{
    private static readonly Dictionary<string, JsonConfigHandler<T>> instances_ = [];
    private readonly IConfigParser<T> parser_;

    private JsonConfigHandler(ConfigurationHandlerConfig handlerConfig, IConfigParser<T> parser, Action? onNewConfigLoad) : base(handlerConfig,
        onNewConfigLoad) => parser_ = parser;

    /// <summary>Returns the handler of a configuration, which the first call makes. The parser and the callback of later calls are ignored.</summary>
    public static JsonConfigHandler<T> CreateSingleton(ConfigurationHandlerConfig handlerConfig, IConfigParser<T> parser, Action? onNewConfigLoad = null)
    {
        if (!instances_.TryGetValue(handlerConfig.ConfigName, out var handler))
            instances_[handlerConfig.ConfigName] = handler = new(handlerConfig, parser, onNewConfigLoad);
        return handler;
    }

    protected override T? LoadFromFile(string path) => parser_.ParseConfig(JSONNode.Parse(File.ReadAllText(path)));

    /// <summary>Loads the configuration that an answer brings. The server leaves it out when the device has it: then the kept one is loaded.</summary>
    public void Take(JSONNode document)
    {
        if (document.IsObject) ReplaceAndSaveNewConfig(document);
        else PreLoad();
    }

    /// <summary>Loads the last document; without it, the server is told that there is none.</summary>
    public void PreLoad()
    {
        if (!LoadConfigurationFromDownloadedFile(LastLoadedVersion())) UpdateCurrentLoadedVersion("");
    }

    /// <param name="configData">The whole document. One without a version changes nothing.</param>
    public void ReplaceAndSaveNewConfig(JSONNode configData)
    {
        if (configData["version"].Text is not { Length: > 0 } version) return;
        var step = "parsing";
        void Fail(Exception exception) => Count(exception.Message, version, $"_replace_{step}_fail");
        try
        {
            var config = parser_.ParseConfig(configData);
            step = "writingFile";
            ConfigurationController.Instance.SaveConfigurationFile(GetLocalConfigurationPath(version), configData.ToString(), () =>
            {
                step = "settingConfig";
                SetConfiguration(config, version);
            }, Fail);
        }
        catch (Exception exception)
        {
            Fail(exception);
            TWLogger.LogException(new InvalidDataException($"Configuration Controller: file error: {exception.Message}", exception));
        }
    }
}
