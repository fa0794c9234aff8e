namespace Duzu;

/// <summary>One-off events of features for the engagement service.</summary>
public sealed class EngagementEventUtils
{
    private static readonly EngagementEventUtils instance_ = new();
    public static EngagementEventUtils GetInstance() => instance_;

    public void SendEngagementEvent(string eventName, Dictionary<string, object> @params) => TW.TWSDK.GetUserEngagementInstance().SendImmediateEvent(eventName, @params);

    /// <summary>Sends an event of one property and returns that.</summary>
    public static Dictionary<string, object> createSimpleUserEngagementParam(string event_name, string key, object value)
    {
        var properties = new Dictionary<string, object> { [key] = value };
        instance_.SendEngagementEvent(event_name, properties);
        return properties;
    }
}
