/*
 * Passes player profiles and events to one engagement engine. The engine is given to
 * CreateUserEngagmentInstance and lives in the single static manager, which forwards calls to it,
 * drops null profiles and picks the overload that suits an event with or without properties.
 * EngagementLog is such an engine: it turns profiles, events and charges into analytics events of
 * TWLogger. GetInstance gives null until a manager has been created, so creation has to come
 * first.
 */
using Duzu;
using Engine;

namespace TW;

/// <summary>A service that keeps players' profiles and hears what they do.</summary>
public interface IUserEngagementEngine
{
    /// <summary>The service's own id of this player.</summary>
    string GetID();
    void SendEvent(string eventName);
    void SendEvent(string eventName, IReadOnlyDictionary<string, object> properties);
    void AddOrUpdateUserProps(IReadOnlyDictionary<string, string> playerIdentity);
    void OnUserLoginProps(IReadOnlyDictionary<string, string> playerIdentity);
    void RecordChargedEventWithDetailsAndItems(IReadOnlyDictionary<string, object> chargeDetails, IReadOnlyList<IReadOnlyDictionary<string, object>> items);
}

/// <summary>Brings profiles and events to the service that this build uses.</summary>
public sealed class TWUserEngagmentMgr
{
    private static TWUserEngagmentMgr? _userEngagmentInstance;
    private readonly IUserEngagementEngine engine_;

    private TWUserEngagmentMgr(IUserEngagementEngine engine) => engine_ = engine;

    /// <summary>The first engine stays.</summary>
    public static TWUserEngagmentMgr CreateUserEngagmentInstance(IUserEngagementEngine engine) => _userEngagmentInstance ??= new(engine);
    public static TWUserEngagmentMgr? GetInstance() => _userEngagmentInstance;

    public string GetUserEngagementID() => engine_.GetID();

    public void AddOrUpdateUserProps(IReadOnlyDictionary<string, string>? playerIdentity)
    {
        // The engine's parameter isn't nullable, so a missing profile ends here and what the
        // engine knows stays as it is.
        if (playerIdentity != null) engine_.AddOrUpdateUserProps(playerIdentity);
    }

    public void OnUserLoginProps(IReadOnlyDictionary<string, string>? playerIdentity)
    {
        if (playerIdentity != null) engine_.OnUserLoginProps(playerIdentity);
    }

    public void RecordChargedEventWithDetailsAndItems(IReadOnlyDictionary<string, object> chargeDetails, IReadOnlyList<IReadOnlyDictionary<string, object>> items) =>
        engine_.RecordChargedEventWithDetailsAndItems(chargeDetails, items);

    public void SendImmediateEvent(string eventName, IReadOnlyDictionary<string, object>? properties = null)
    {
        // Null means an event of a name only. An empty dictionary isn't null and still takes the
        // overload with properties.
        if (properties == null) engine_.SendEvent(eventName);
        else engine_.SendEvent(eventName, properties);
    }

    /// <summary>As a fresh process has it; for tests.</summary>
    internal static void Forget() => _userEngagmentInstance = null;
}

/// <summary>The engagement service of a desktop: nothing leaves the machine, all of it is in the log of reports.</summary>
public sealed class EngagementLog : Component, IUserEngagementEngine
{
    public string GetID() => DuzuCache.Duid;
    public void SendEvent(string eventName) => TWLogger.LogAnalyticsEvent(eventName);
    public void SendEvent(string eventName, IReadOnlyDictionary<string, object> properties) => TWLogger.LogAnalyticsEvent(eventName, Parameters(properties));
    /// <summary>
    /// The log has no call for profiles, so they become events with fixed names; "profile" and
    /// "profile_login" keep an update and a login apart.
    /// </summary>
    public void AddOrUpdateUserProps(IReadOnlyDictionary<string, string> playerIdentity) => TWLogger.LogAnalyticsEvent("profile", Parameters(playerIdentity));
    public void OnUserLoginProps(IReadOnlyDictionary<string, string> playerIdentity) => TWLogger.LogAnalyticsEvent("profile_login", Parameters(playerIdentity));

    /// <summary>
    /// Details and items are flattened into one array, details first and then item after item. Keys
    /// aren't made unique: two items that both have "id" and "price" add four parameters, and only
    /// their order shows which belong together.
    /// </summary>
    public void RecordChargedEventWithDetailsAndItems(IReadOnlyDictionary<string, object> chargeDetails, IReadOnlyList<IReadOnlyDictionary<string, object>> items) =>
        TWLogger.LogAnalyticsEvent("charged", [.. Parameters(chargeDetails), .. items.SelectMany(Parameters)]);

    /// <summary>
    /// Generic because profiles hold strings and events hold objects. An empty dictionary gives an
    /// empty array.
    /// </summary>
    private static TWLogger.Parameter[] Parameters<T>(IReadOnlyDictionary<string, T> properties) where T : notnull =>
        [.. properties.Select(property => new TWLogger.Parameter(property.Key, property.Value))];
}
