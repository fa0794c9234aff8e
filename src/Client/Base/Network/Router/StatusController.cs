using static Duzu.PacketConstants;

namespace Duzu;

/// <summary>Who of the player's friends is there, and what they are doing.</summary>
public sealed class StatusController : AbstractController<StatusController>
{
    /// <summary>Seconds until a question without an answer is asked again, and until an answered one is.</summary>
    private const float RetryInterval = 10, RefreshInterval = 150;
    /// <summary>Seconds between two words on how the player is.</summary>
    private const long SubmitInterval = 15;

    private readonly Dictionary<string, FriendStatus> friends_ = [];
    private bool routerStatusAcked_;
    private long lastMyStatusSubmit_;

    /// <summary>A friend's status has changed, by player id.</summary>
    public News<string, FriendStatus> onFriendStatusUpdate { get; } = new();
    /// <summary>A friend asks the player to their table.</summary>
    public News<InviteStatus> onInvite { get; } = new();

    public FriendStatus StatusOf(string pid) => friends_.GetValueOrDefault(pid, FriendStatus.Offline);

    /// <summary>Asks and tells anew: the router knows nothing of this player yet.</summary>
    internal void OnReconnect()
    {
        routerStatusAcked_ = false;
        ResetMyStatusUpdateTimer();
        scheduleFunction(0);
    }

    /// <summary>Lets the next status be told at once: a game lies between.</summary>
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

    /// <summary>From now on friends can ask for the player, and see what is in the purse. False when that can't be said yet.</summary>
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
        // Who asks for another game is told by the result.
        foreach (var invite in packet.InviteStatuses.Where(invite => !invite.IsPublicRematch)) onInvite.Tell(invite);
    }
}

public sealed class GrantsFeature : Feature
{
    public override IEnumerable<object> Rows => [new Hears<GrantNews>(_ =>
    {
        if (SceneController.Instance.IsInLobby()) UserController.Instance.FetchPlayerReceipt(false);
    }), new Hears<StatusUpdatePacket>(packet => StatusController.Instance.OnStatusUpdate(packet))];
}
