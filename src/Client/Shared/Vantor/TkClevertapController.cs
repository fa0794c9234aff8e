using Vantor;
using Vantor.ExposedInterface;

namespace Duzu;

/// <summary>Tells friends through the server, and the player through the desktop.</summary>
public sealed class TkClevertapController : ICleverTapController
{
    public void SendServerClevertapEventToFriends(string eventName, Dictionary<string, string> meta)
    {
        if (GetFriendsForEvent() is { Length: > 0 } friends)
            Log.Watch(Server.Insist<VantorActionResponse>(SendClevertapEvent.Path, new SendClevertapEvent
            {
                eventName = eventName, meta = meta, triggerPids = string.Join(',', friends),
            }));
    }

    private static string[] GetFriendsForEvent() => [.. FriendController.People.GetAllFriends().Select(friend => friend.Pid)];

    /// <summary>Reminds the player, but not at night: events name days, not hours.</summary>
    public void QueueLN(EventLNPayload payload) => _TWSDK.NotificationHelper.QueueGenericEventNotification(payload.TitleToken, payload.MessageToken,
        payload.TriggerMs > 0 ? _TWSDK.NotificationHelper.UntilPolite(payload.TriggerMs / 1000) : 0, payload.NotificationName, payload.EventId,
        payload.Place, payload.MessageArgMap);
}
