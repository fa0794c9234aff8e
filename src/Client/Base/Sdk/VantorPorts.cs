using Duzu;

namespace Vantor.ExposedInterface;

/// <summary>How the live-ops library speaks to its service behind the router.</summary>
public interface IRouterController
{
    void SendPacket<T>(WsRouterMessage<T> msg);
}

/// <summary>How the live-ops library counts.</summary>
public interface IStatsController
{
    void CountV2(string counter, int count, string kingdom, string phylum, string classs, string family, string genus,
        bool dispatchImmediate, bool ignoreOptions);
}

/// <summary>How the live-ops library gets its texts into the game's languages.</summary>
public interface ILanguageManager
{
    /// <param name="language">The name of a language; any other adds nothing.</param>
    void AddLocalizationForLanguage(IEnumerable<LocalizationInfo> localization, string language);
}
