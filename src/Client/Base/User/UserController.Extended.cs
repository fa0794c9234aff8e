using System.Collections;

namespace Duzu;

/// <summary>What follows a login: the data of the features around the game, once each time.</summary>
public sealed partial class UserController
{
    /// <summary>
    /// Seconds after which the extended data is asked for at the latest: a player who is still on the way to the lobby needs the connection for that.
    /// </summary>
    private const float ExtendedDelay = 3;

    private Routine? extended_;

    /// <summary>How often the features have got the extended data.</summary>
    internal int ExtendedCount { get; private set; }

    /// <param name="toldConversion">The login said how the player came; it needn't be said again.</param>
    private void ExtendedAndRefresh(bool toldConversion)
    {
        if (ApplicationController.Instance.isFirstLaunch) TW.StatsController.OpenV2("af_init_us_rs_fl", 1);
        TW.StatsController.OpenV2("ug_success_", 0);
        if (toldConversion) DuzuCache.AttributionConversionData = "";
        extended_?.Stop();
        extended_ = StartRoutine(FetchExtended());
    }

    private IEnumerator FetchExtended()
    {
        var patience = Clock.RealTime + ExtendedDelay;
        yield return Wait.Until(() => SceneController.Instance.IsLobbyLoaded() || Clock.RealTime > patience);
        StartExtendedUserDataGet();
        FeatureList.Tell(feature => feature.AfterLogin(this));
    }

    public void StartExtendedUserDataGet() => Log.Watch(GetExtendedUserData());

    /// <summary>The day by the server's clock, counted from 1970.</summary>
    private long Today => ServerNow / 1000 / TIME_IN_SECONDS.DAY;
    /// <summary>The day on which the server last gave the extended data.</summary>
    private long toldDay_;
    /// <summary>Whether the server didn't give the extended data when it was last asked. Without it there are no events, and the inbox waits.</summary>
    private bool isUntold_;

    /// <summary>Asks for all that a new day brings. Other things are sold, and other events come: whoever is in the lobby sees them, too.</summary>
    private Task AskForNewDay()
    {
        FetchPlayerReceipt(fromLobby: false);
        return GetExtendedUserData();
    }

    internal async Task GetExtendedUserData()
    {
        var form = new Dictionary<string, string>();
        AddUnreadExtended(form);
        LoginSteps.ExtendedParams.Run(form);
        var answer = await Server.Learn<UserGetExtendedResponse>("/user/getUserExtendedInfo", form);
        if (!IsCurrent)
        {
            TWLogger.Log("UserController is null, call back is UserGetExtendedResponse");
            TW.StatsController.CountV2("debug", 1, "200 exception", "UserController", "UserGetExtendedResponse");
            return;
        }
        isUntold_ = !answer.Success;
        if (isUntold_ || answer.Payload is not { } extended) return;
        toldDay_ = Today;
        LoginSteps.Extended.Run(extended);
        ExtendedCount++;
        ExtendedUserDataFetchComplete = true;
    }

    /// <summary>Whether this controller is still in use. After a reload there is another one, whose login asks for everything itself.</summary>
    private bool IsCurrent => NullableInstance == this;

    /// <summary>Whether the player is still the one who was signed in when the request was sent; otherwise that is counted.</summary>
    public static bool IsStill(string? pidBefore, string request)
    {
        var pid = GetCurrentUser()?.Pid;
        if (pid == pidBefore) return true;
        TW.StatsController.CountV2("debug", 1, "http_request", "diffPid", pidBefore ?? "", pid ?? "", request);
        return false;
    }
}
