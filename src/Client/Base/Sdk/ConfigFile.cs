using System.Text.Json;
using Duzu;

namespace TW;

/// <summary>The SDK's settings, as they ship: sections of named texts. Any thread may read.</summary>
public sealed class ConfigFile
{
    private const string Resource = "twsdk/twsdkconfig/config";
    private static readonly Lock lock_ = new();
    private static ConfigFile? instance;
    private readonly JSONNode configObj;

    private ConfigFile()
    {
        string text;
        try { text = Resources.ReadText(Resource, ".json"); }
        catch (IOException exception)
        {
            TWLogger.fatal("ConfigReader", "Unable to find/load config file as text asset");
            throw new TWException("At ConfigFile Unable to locate config file as test asset", exception);
        }
        try { configObj = JSONNode.Parse(text); }
        catch (JsonException exception) { throw new TWException("Unable to configure TWSDK. Error while reading config file.", exception); }
    }

    public static ConfigFile getInstance()
    {
        lock (lock_) return instance ??= new();
    }

    public string Value(string section, string entry)
    {
        lock (lock_)
        {
            if (!configObj.Has(section)) throw new TWException($"Key{section} not found");
            return configObj[section].Has(entry) ? configObj[section][entry].Text : throw new TWException($"Key {entry} not found");
        }
    }

    /// <summary>The value of an entry. A missing one has the given value from then on; its section must be there.</summary>
    public string Value(string section, string entry, string otherwise)
    {
        lock (lock_)
        {
            if (!configObj.Has(section)) throw new TWException($"Key {section} is not found");
            if (!configObj[section].Has(entry)) configObj[section][entry] = otherwise;
            return configObj[section][entry].Text;
        }
    }
}
