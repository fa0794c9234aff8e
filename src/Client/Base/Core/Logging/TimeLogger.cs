namespace Duzu;

/// <summary>Writes down how long new players take on their way to the first table, and how long the game makes them wait.</summary>
public sealed class TimeLogger : Vantor.Singleton<TimeLogger>
{
    public enum NewUserJourney
    {
        APP_LAUNCH = 0,
        USER_LETS_BEGIN_IN_LANGUAGE_SELECTION = 1,
        ROOM_JOIN_ACK_RECEIVED = 2,
    }

    private long m_lastUserActionTime;
    private NewUserJourney m_lastUserAction;

    private long TimeSinceUserAction => Utils.MillisecondsNow() - m_lastUserActionTime;

    public void OnAppLaunch() => m_lastUserActionTime = Utils.MillisecondsNow();

    public void LogUserAction(NewUserJourney journey)
    {
        TWLogger.Log($"debug_time: {journey}, user was inactive for {TimeSinceUserAction} ms before this action");
        m_lastUserActionTime = Utils.MillisecondsNow();
        m_lastUserAction = journey;
    }

    public void LogNonUserAction(NewUserJourney journey) =>
        TWLogger.Log($"debug_time: {journey}, time taken by system to process this action: "
            + $"{TimeSinceUserAction} ms since last user action: {m_lastUserAction}");
}
