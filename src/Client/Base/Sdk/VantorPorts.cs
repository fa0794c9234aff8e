using Duzu;

namespace Vantor.ExposedInterface;

/// <summary>How the live-ops library talks to the server.</summary>
public interface INetworkController
{
    void PostRequestAsync<T>(string url, Dictionary<string, string> requestParams, Action<IResponsePayload<T>>? callback, bool validateChecksum,
        bool isJsonNodeParse) where T : class, new();
    bool IsUserOffline();
}

/// <summary>How the live-ops library speaks to its service behind the router.</summary>
public interface IRouterController
{
    void SendPacket<T>(WsRouterMessage<T> msg);
}

public interface IResponsePayload<out T> where T : class
{
    bool Success { get; }
    int ErrorCode { get; }
    string ErrorMsg { get; }
    T? Payload { get; }
}

/// <summary>How the live-ops library shows its popups: by the hash of their names.</summary>
public interface IPopupController
{
    bool ShowPopup(SceneObject? popup, bool backmostPopup, TrackingData? statOverride, Action? upDateAction, bool stopEntryAnimation);
    SceneObject? CreateAndGetPopup(int popupNameHash, bool ensureUnused);
    SceneObject? GetPopup(int popupNameHash, bool onlyIfActive);
    bool HidePopup(SceneObject? popup);
    bool IsPopupActive(SceneObject? popup);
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
    string GetText(string key, bool skipProcess);
}
