namespace Duzu;

/// <summary>
/// Shows banners at the top edge one after another, in the lobby and in games. News of progress has a line of its own, below who waits for
/// an answer.
/// </summary>
public sealed partial class SliderNotificationController : AbstractController<SliderNotificationController>
{
    /// <summary>Between two looks whether the next one can come.</summary>
    private const float Pause = .5f;
    private const long RESOLVE_CAP_MS = 12000;

    private readonly Queue<NotifcationUIInfo> notificationQueue = new(), progress_ = new();
    private readonly INotifMiddleware[] middleware_ = [new BlockFilter(), new ProfileResolver()];
    private readonly HashSet<NotifcationUIInfo> pending_ = [];
    private SceneObject? shown_, shownProgress_;

    public void Enqueue(NotifcationUIInfo info)
    {
        if (info is FriendNotificationInfo && !DuzuCache.NotificationEnabled) return;
        var waitsFor = new List<INotifMiddleware>();
        foreach (var filter in middleware_)
        {
            var status = filter.AppliesTo(info) ? filter.Check(info) : PrereqStatus.Ready;
            if (status == PrereqStatus.Rejected) return;
            if (status == PrereqStatus.Pending) waitsFor.Add(filter);
        }
        if (waitsFor.Count == 0)
        {
            EnqueueReady(info);
            return;
        }
        pending_.Add(info);
        foreach (var filter in waitsFor)
            filter.Resolve(info, () => { if (waitsFor.Remove(filter) && waitsFor.Count == 0) Promote(info); }, () => Abandon(info), RESOLVE_CAP_MS);
    }

    private void Promote(NotifcationUIInfo info)
    {
        if (pending_.Remove(info)) EnqueueReady(info);
    }

    private void Abandon(NotifcationUIInfo info)
    {
        pending_.Remove(info);
        foreach (var filter in middleware_) filter.Cancel(info);
    }

    private void EnqueueReady(NotifcationUIInfo info)
    {
        (info.IsProgress ? progress_ : notificationQueue).Enqueue(info);
        Cancel(nameof(TriggerNotification));
        Schedule(TriggerNotification, 0, Pause);
    }

    private static void TellDesktop(FriendNotificationInfo info) =>
        TW.TWSDK.LNInstance.Service.Show("Duzu",
            LanguageManager.Instance.GetText(info.Token, new Dictionary<string, string>(info.Args) { ["NAME"] = info.name }),
            () => TW.TWSDK.Instance.EnqueueOnMainThread(() =>
            {
                Application.ComeForward();
                if (!PopupController.Instance.IsActive(info.Popup)) Instance.EnqueueReady(info);
            }));

    private bool IsFree => UserController.GetCurrentUser() != null && SceneController.Instance is { IsSwitching: false } scenes && scenes.isCurrentSceneLoaded()
        && (SceneController.Instance.IsInLobby() || SceneController.Instance.IsInGame())
        && UserController.Instance.RoomSwitcher?.IsJoiningRoom() != true
        && ActionController.Instance.GetLobbyComponentHolder()?.GetLobbyHudComponent() is not { IsAboveAll: true };

    private void TriggerNotification()
    {
        if (!IsFree || PopupController.Instance.IsPopupActive(shownProgress_)) return;
        var isAnswered = !PopupController.Instance.IsPopupActive(shown_);
        if (ProcessNextNotif(progress_, isAnswered ? 0 : shown_!.Frame.Height) is { } news) shownProgress_ = news;
        else if (isAnswered && (shown_ = ProcessNextNotif(notificationQueue, 0)) == null) Cancel(nameof(TriggerNotification));
    }

    /// <returns>Null when there is none.</returns>
    private static SceneObject? ProcessNextNotif(Queue<NotifcationUIInfo> queue, float below)
    {
        while (queue.TryDequeue(out var info))
        {
            if (!info.CanStillShow() || PopupController.Instance.CreateAndGetPopup(info.Popup) is not { } popup) continue;
            var banner = popup.GetComponent<InGameNotifBase>()!;
            banner.Initialize(info);
            PopupController.Instance.ShowPopup(popup, statOverride: (info as FriendNotificationInfo)?.popupStats);
            banner.SlideIn(below);
            if (info is FriendNotificationInfo { CallsPlayer: true } call && !Application.HasFocus) TellDesktop(call);
            return popup;
        }
        return null;
    }
}
