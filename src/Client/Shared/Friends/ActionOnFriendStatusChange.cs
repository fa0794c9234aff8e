/*
 * Queues a notice when a friend goes from offline to another status; changes between two online
 * statuses bring none.
 */
namespace Duzu;

/// <summary>Tells the player that a friend has just come online.</summary>
public sealed class ActionOnFriendStatusChange : AbstractAction
{
    private string pid_ = "";
    private PlayerStatus newStatus_, oldStatus_;

    public static ActionOnFriendStatusChange Create(string pid, PlayerStatus newStatus, PlayerStatus oldStatus) => new()
    {
        pid_ = pid, newStatus_ = newStatus, oldStatus_ = oldStatus,
    };
    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        // Friendship is checked on start, not in Create, so somebody removed in between isn't
        // announced.
        if (newStatus_ != PlayerStatus.STATUS_OFFLINE && oldStatus_ == PlayerStatus.STATUS_OFFLINE && FriendController.People.IsFriend(pid_))
            SliderNotificationController.Instance.QueueFriendComingOnline(pid_);
    }
}
