using System.Collections;

namespace Duzu;

public delegate void NetworkChangeDelegate();

public sealed partial class NetworkController
{
    private Reachability currentNetworkState;
    private (ActionShowGenericPopup Message, Action? Wanted)? told_;

    /// <summary>Told when the network has come, has gone, or has become another kind.</summary>
    public NewsOf<NetworkChangeDelegate> OnNetworkTypeChange { get; } = new();

    protected override void Initialize() => currentNetworkState = GetNetworkReachability();
    protected override void OnStarted() => StartRoutine(Watch());

    public Reachability GetNetworkReachability() => Network.Reachability;

    /// <summary>Whether there is no network, or nobody is signed in and no login runs that has a chance.</summary>
    public bool IsUserOffline() => GetNetworkReachability() == Reachability.NotReachable
        || !SessionController.Instance.HasPlayer && (!SessionController.Instance.OnlineLoginInProgress || SessionController.Instance.IsServerSilent);

    /// <summary>Whether there is a connection; otherwise it tells the player.</summary>
    /// <param name="actionStr">What the player tried.</param>
    public bool CheckForOnlineAndShowPopup(string actionStr)
    {
        if (!IsUserOffline()) return true;
        TW.StatsController.CountV2("debug", 1, "user_offline", actionStr);
        return !Utils.CheckAndShowOfflinePopup();
    }

    /// <summary>
    /// The title of the message that there is no connection. While a login runs, it says that the game is connecting: this machine's own server may still
    /// be starting.
    /// </summary>
    public static string OfflineTitle => SessionController.Instance.OnlineLoginInProgress ? "CONNECTING_TOKEN" : "OFFLINE_TOKEN";

    /// <summary>Says that something needs a connection.</summary>
    /// <param name="wanted">What the player wanted: done when there is a connection before they have closed the message.</param>
    public void TellOffline(ActionShowGenericPopup message, Action? wanted)
    {
        told_ = (message, wanted);
        message.Say(MachineFault.Server);
        message.RunAction();
    }

    /// <summary>Closes the message that there is no connection once there is one, and does what the player wanted.</summary>
    public void EndOffline()
    {
        if (told_ is not { } told || IsUserOffline()) return;
        told_ = null;
        if (told.Message.Withdraw()) told.Wanted?.Invoke();
    }

    private IEnumerator Watch()
    {
        TW.StatsController.CountV2("debug", 1, "network_start", GetNetworkReachability().ToString());
        currentNetworkState = GetNetworkReachability();
        while (true)
        {
            yield return ConstantsDuzu.kWaitForHalfSec;
            var state = GetNetworkReachability();
            if (state == currentNetworkState) continue;
            currentNetworkState = state;
            TWLogger.Log($"ConnectionTypeChangeListener: {state}");
            OnNetworkTypeChange.Tell(static heard => heard());
            // Whoever isn't signed in yet does that first.
            if (SessionController.Instance.HasPlayer) EndOffline();
            TW.StatsController.CountV2("debug", 1, "network_change", state.ToString());
        }
    }
}
