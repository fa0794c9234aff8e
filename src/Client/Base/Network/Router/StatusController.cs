using static Duzu.PacketConstants;

namespace Duzu;

/// <summary>Knows which of the player's friends are online, and what they are doing.</summary>
public sealed class StatusController : AbstractController<StatusController>
{
    /// <summary>Seconds until the friends' status is asked for again: while there is no answer, and after one.</summary>
    private const float RetryInterval = 10, RefreshInterval = 150;
    /// <summary>The least number of seconds between two reports of the player's own status.</summary>
    private const long SubmitInterval = 15;

    private readonly Dictionary<string, FriendStatus> friends_ = [];
    private bool routerStatusAcked_;
    private long lastMyStatusSubmit_;

    /// <summary>Told, with the friend's player id, when a friend's status has changed.</summary>
    public News<string, FriendStatus> onFriendStatusUpdate { get; } = new();
    /// <summary>Told when a friend asks the player to their table.</summary>
    public News<InviteStatus> onInvite { get; } = new();

    public FriendStatus StatusOf(string pid) => friends_.GetValueOrDefault(pid, FriendStatus.Offline);

    /// <summary>Asks for the friends' status and reports the player's own again, as the router needs after each new connection.</summary>
    internal void OnReconnect()
    {
        routerStatusAcked_ = false;
        ResetMyStatusUpdateTimer();
        scheduleFunction(0);
    }

    /// <summary>Lets the player's status be reported again at once, for their return from a game.</summary>
    public void ResetMyStatusUpdateTimer() => lastMyStatusSubmit_ = 0;

    private void scheduleFunction(float secsAfter)
    {
        Cancel(nameof(OnRouterJoin));
        Schedule(OnRouterJoin, secsAfter, RetryInterval);
    }

    private static void OnRouterJoin() =>
        RouterController.Instance.SendMessage(ROUTER_SERVICE.STATUS, ROUTER_URI.SERVICE_CONNECT, new DummyPayload(), managed: true);

    internal void onStatusGetAck()
    {
        routerStatusAcked_ = true;
        scheduleFunction(RefreshInterval);
        MarkStatusEnteredLobby();
    }

    /// <summary>
    /// Reports that the player is in the lobby, and how many coins they have: from now on friends can invite them. False while that can't be reported.
    /// </summary>
    public bool MarkStatusEnteredLobby()
    {
        if (!routerStatusAcked_ || !SceneController.Instance.IsInLobby()) return false;
        UpdateCurrentStatus();
        return true;
    }

    private void UpdateCurrentStatus()
    {
        if (Utils.SteadyNow() / 1000 - lastMyStatusSubmit_ < SubmitInterval) return;
        lastMyStatusSubmit_ = Utils.SteadyNow() / 1000;
        var status = new StatusSendPayload { status = (int)PlayerStatus.STAUS_LOBBY, param1 = $"{UserController.GetCurrentUser()?.Coins}" };
        RouterController.Instance.SendMessage(ROUTER_SERVICE.STATUS, ROUTER_URI.SUBMIT_STATUS, status, managed: false);
    }

    public void OnStatusUpdate(StatusUpdatePacket packet)
    {
        foreach (var (pid, status) in packet.FriendStatusCache)
        {
            friends_[pid] = status;
            onFriendStatusUpdate.Tell(pid, status);
        }
        // The game's result tells who would like a public rematch.
        foreach (var invite in packet.InviteStatuses.Where(invite => !invite.IsPublicRematch)) onInvite.Tell(invite);
    }
}

public sealed class GrantsFeature : Feature
{
    public override IEnumerable<object> Rows => [new Hears<GrantNews>(_ => AskAgain()),
        new Hears<StatusUpdatePacket>(packet => StatusController.Instance.OnStatusUpdate(packet))];

    /// <summary>Asks for the receipt in the lobby. One that is on its way may have been written before the news, and is asked for again.</summary>
    internal static void AskAgain()
    {
        UserController.Instance.ChangeCount++;
        if (SceneController.Instance.IsInLobby()) UserController.Instance.FetchPlayerReceipt(false);
    }
}
