/*
 * Queues player events and posts them in batches to a configurable server. SendEvent makes a line
 * of each event and appends it to the one TWPushToServer, whose timers save the lines and later
 * hand them to the request handler. The handler wraps the text, finds the address and tells by its
 * result whether the batch is finished or must be sent again.
 */
using System.Globalization;
using Duzu;

namespace TW;

/// <summary>Sends what players do, and so how they like the game, to the server that "UserEngagementServerDetails" names.</summary>
public sealed class TWUserEngagmentMgr
{
    internal const string Section = "TW_UserEngagment";
    private static readonly Lock lock_ = new();
    private static TWUserEngagmentMgr? _userEngagmentInstance;

    private readonly TWPushToServer pushToServerInstance;

    /// <summary>
    /// Reads the settings once, when the instance is made. TWPushToServer raises intervals that are
    /// too short: a CTFlushToDisk of 1 becomes 3 seconds, and the server interval is at least 30.
    /// </summary>
    private TWUserEngagmentMgr() => pushToServerInstance = new(new()
    {
        featureName = "userEngagement", pTSReqHandler = new UserEngagementPTSRequestHandler(),
        dispatchTimeToDisk = (float)Setting("CTFlushToDisk", 15), dispatchTimeToServer = (float)Setting("CTFlushStatsToServer", 60),
        maxAgeOfOldSessionFiles = (long)Setting("CTMaxAgeForOldSessionFiles", 864000), maxOldSessionFiles = (int)Setting("CTMaxOldSessionCount", 5),
    });

    private static double Setting(string entry, double otherwise) =>
        double.TryParse(ConfigFile.getInstance().Value(Section, entry, ""), CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    public static TWUserEngagmentMgr GetInstance()
    {
        // The lock keeps two threads from making two queues over the same folder.
        lock (lock_) return _userEngagmentInstance ??= new();
    }

    public void SendEvent(string eventName, IReadOnlyDictionary<string, object>? properties) =>
        pushToServerInstance.AppendToQueue(new UserEngagementPTSEvents(eventName, properties is { Count: > 0 } ? Records.WriteTyped(properties) : ""));

    /// <summary>Forgets everything, as if the process had just started; for tests.</summary>
    internal static void Forget()
    {
        lock (lock_)
        {
            // Disposing stops the old queue's timers and takes it off the list of queues, so it
            // doesn't go on beside the next one.
            _userEngagmentInstance?.pushToServerInstance.Dispose();
            _userEngagmentInstance = null;
        }
    }
}

/// <summary>
/// An event "win" without properties becomes "win~", and AppendToQueue puts the separating bar in
/// front.
/// </summary>
internal sealed class UserEngagementPTSEvents(string eventName, string properties) : IPushToServerEvents
{
    /// <summary>The event as a line. A bar separates events, so bars in the event's JSON are escaped.</summary>
    public string serialize() => $"{eventName}~{properties.Replace("|", "\\u007C")}";
}

public sealed class OstrelUserEngagementEvent
{
    public string pid = "", accessToken = "", method = "", payload = "";
}

internal sealed class UserEngagementPTSRequestHandler : IPushToServerRequestHandler
{
    public object CreateRequestBody(string data, string pid, string accessToken) => new OstrelUserEngagementEvent
    {
        pid = pid, accessToken = accessToken, method = "sendEvents", payload = data,
    };

    public async Task<bool> SendAndReceiveResponse(object requestBody)
    {
        // True means finished, not delivered: after a no, the waiting events are let go instead of
        // being kept for another try.
        if (ConsentManagementController.HasDeclined) return true;
        var address = ConfigFile.getInstance().Value(TWUserEngagmentMgr.Section, "UserEngagementServerDetails", "");
        if (address.Length == 0)
        {
            TWLogger.error("UserEngagement", "Server URL for TWUser is not initialized");
            return true;
        }
        // A mere path belongs to the server that gets the statistics.
        if (address[0] == '/')
        {
            // While the statistics address can't be used, false keeps the events waiting.
            // Otherwise a path such as "/events" replaces that address's path and keeps its host.
            if (!Uri.TryCreate(GlobalVariables.STATS_SERVER_URL, UriKind.Absolute, out var statistics)) return false;
            address = $"{new Uri(statistics, address)}";
        }
        // The server's own "status" field decides whether the batch is finished; a failed request
        // counts as unfinished.
        try { return JSONNode.ParseOrNone(await OstrelApiCalls.ostrelPostGenericRequest((OstrelUserEngagementEvent)requestBody, address))["status"].Bool; }
        catch (TWException exception)
        {
            TWLogger.error("UserEngagement", $"Request Failed {exception.Message}");
            return false;
        }
    }
}
