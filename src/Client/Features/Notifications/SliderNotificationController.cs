/*
 * Lets banners wait in a queue and shows them singly. Show drops unwanted messages about players
 * and looks up missing names, then Enqueue starts a look every half second. TriggerNotification
 * shows the next valid banner when IsFree allows it, and stops looking once the queue is empty. A
 * call that comes while another window is in front is also told to the desktop.
 */
namespace Duzu;

/// <summary>Shows banners at the top edge one after another, in the lobby and in games.</summary>
public sealed partial class SliderNotificationController : AbstractController<SliderNotificationController>
{
    /// <summary>Between two looks whether the next one can come.</summary>
    private const float Pause = .5f;
    /// <summary>Whose name isn't known by then isn't worth a banner.</summary>
    private const float LongestSearch = 12;

    private readonly Queue<NotifcationUIInfo> notificationQueue = new();
    /// <summary>
    /// The latest banner; IsFree is false as long as it's still active.
    /// </summary>
    private SceneObject? shown_;

    public void Show(NotifcationUIInfo info)
    {
        if (info is FriendNotificationInfo about)
        {
            // Applies to messages about players only; other kinds go straight to the queue.
            if (!DuzuCache.NotificationEnabled || UserController.GetCurrentUser()?.MyFriends.IsBlocked(about.pid) == true) return;
            if (about.name.Length == 0)
            {
                // Show doesn't wait for the search, so a later message can overtake this one.
                Log.Watch(ShowWhenKnown(about));
                return;
            }
        }
        Enqueue(info);
    }

    private async Task ShowWhenKnown(FriendNotificationInfo about)
    {
        // Dropped when nobody is found in time, or when the controller has stopped during the
        // wait.
        if (await ProfileServiceController.Instance.Find(about.pid, LongestSearch) is not { } person || !IsRunning) return;
        (about.name, about.snAvtId) = (person.name, person.avatar);
        Enqueue(about);
    }

    private void Enqueue(NotifcationUIInfo info)
    {
        notificationQueue.Enqueue(info);
        // Replaces a running repetition, so there is one at a time, and looks at once.
        Cancel(nameof(TriggerNotification));
        Schedule(TriggerNotification, 0, Pause);
    }

    private static void TellDesktop(FriendNotificationInfo info) =>
        TW.TWSDK.LNInstance.Service.Show("Duzu", LanguageManager.Instance.GetText(info.Token, new Dictionary<string, string>(info.Args) { ["NAME"] = info.name }),
            () => TW.TWSDK.Instance.EnqueueOnMainThread(() =>
            {
                Application.ComeForward();
                // Puts the message straight into the queue, past the checks in Show, unless its
                // popup is still open.
                if (!PopupController.Instance.IsActive(info.Popup)) Instance.Enqueue(info);
            }));

    private bool IsFree => UserController.GetCurrentUser() != null && SceneController.Instance is { IsSwitching: false } scenes && scenes.isCurrentSceneLoaded() && (SceneController.Instance.IsInLobby() || SceneController.Instance.IsInGame())
        && !GameController.Instance.IsJoiningRoom() && !PopupController.Instance.IsPopupActive(shown_);

    private void TriggerNotification()
    {
        if (!IsFree) return;
        // Messages that are over, or whose popup can't be made, are skipped within the same look.
        // After one banner is shown the rest wait.
        while (notificationQueue.TryDequeue(out var info))
        {
            if (!info.CanStillShow() || PopupController.Instance.CreateAndGetPopup(info.Popup) is not { } popup) continue;
            var banner = popup.GetComponent<InGameNotifBase>()!;
            // Comes before showing and sliding, as the banner takes its length of stay from the
            // info.
            banner.Initialize(info);
            PopupController.Instance.ShowPopup(shown_ = popup);
            banner.SlideIn();
            if (info is FriendNotificationInfo { CallsPlayer: true } call && !Application.HasFocus) TellDesktop(call);
            return;
        }
        Cancel(nameof(TriggerNotification));
    }
}
