namespace Duzu;

/// <summary>
/// Shows banners one after another where the screen has a place for them: in the lobby, over popups and in games. Banners that wait for an answer
/// come first. One that has to make way comes back.
/// </summary>
public sealed partial class SliderNotificationController : AbstractController<SliderNotificationController>
{
    /// <summary>Seconds between two checks whether the next banner can come.</summary>
    private const float Pause = .5f;
    private const long RESOLVE_CAP_MS = 12000;

    /// <summary>Seconds after which a banner that waits for an answer makes way for others. It comes back.</summary>
    internal const float LetsOthersSpeak = 10;
    /// <summary>A banner that had to make way comes back only when it has more than this many seconds left.</summary>
    private const float ShortestLook = 1;

    private readonly List<NotifcationUIInfo> waiting_ = [];
    private readonly INotifMiddleware[] middleware_ = [new BlockFilter(), new ProfileResolver()];
    private readonly HashSet<NotifcationUIInfo> pending_ = [];
    /// <summary>The banner that shows; it may be cleared away with its scene.</summary>
    private InGameNotifBase? card_;
    /// <summary>The popup over which the banner shows.</summary>
    private SceneObject? below_;
    private NotifcationUIInfo? said_;
    private double since_;

    public void Enqueue(NotifcationUIInfo info)
    {
        if (info is FriendNotificationInfo { IsOwn: false } && !DuzuCache.NotificationEnabled) return;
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
        // The banner may be waiting already, when the player comes by the desktop's message.
        if (!waiting_.Contains(info)) waiting_.Add(info);
        Cancel(nameof(TriggerNotification));
        Schedule(TriggerNotification, 0, Pause);
    }

    private static void TellDesktop(FriendNotificationInfo info) =>
        TW.TWSDK.LNInstance.Service.Show("Duzu",
            LanguageManager.Instance.GetText(info.Token, new Dictionary<string, string>(info.Args) { ["NAME"] = info.name }),
            () => TW.TWSDK.Instance.EnqueueOnMainThread(() =>
            {
                Application.ComeForward();
                info.Left = float.MaxValue;
                if (Instance.said_ == info && PopupController.Instance.IsActive(info.Popup)) return;
                Instance.EnqueueReady(info);
                if (NewsPlace.Find() == null && info.CanStillShow()) MakeRoom();
            }));

    /// <summary>Closes what leaves no room for a banner. Behind a result is no game to go back to: it leads to the lobby.</summary>
    private static void MakeRoom()
    {
        if (SceneController.Instance.IsInLobby()) PopupController.Instance.HideAllActivePopups();
        else PopupController.Instance.TryClosingActivePopup();
    }

    /// <summary>
    /// Tells of who waits for the player while the banner has no place, which may be for long: by the desktop when another window is in front, and by a
    /// line over a result.
    /// </summary>
    private void CallPlayer()
    {
        if (!DuzuCache.NotificationEnabled) return;
        foreach (var call in waiting_.OfType<FriendNotificationInfo>())
        {
            if (call is not { CallsPlayer: true, HasSpoken: false, IsOver: false } || !call.CanStillShow()) continue;
            if (!Application.HasFocus && !call.HasCalled)
            {
                call.HasCalled = true;
                TellDesktop(call);
            }
            if (IsAtResult && !call.IsMentioned)
            {
                call.IsMentioned = true;
                Toast.Show(call.Token, new Dictionary<string, string>(call.Args) { ["NAME"] = Label.Quote(call.name) });
            }
        }
    }

    private bool IsAtResult => Stage.IsInUse && SceneController.Instance.IsInGame()
        && PopupController.Instance.Foremost?.GetComponent<PopupBase>() is { IsFull: true };

    private bool IsFree => UserController.GetCurrentUser() != null && SceneController.Instance is { IsSwitching: false } scenes && scenes.isCurrentSceneLoaded()
        && (SceneController.Instance.IsInLobby() || SceneController.Instance.IsInGame())
        && UserController.Instance.RoomSwitcher?.IsJoiningRoom() != true
        && ActionController.Instance.GetLobbyComponentHolder()?.GetLobbyHudComponent() is not { IsAboveAll: true };

    private void TriggerNotification()
    {
        CallPlayer();
        if (!IsFree) return;
        if (said_ is { } said && card_ is { IsSaid: false } card)
        {
            var isThere = PopupController.Instance.IsPopupActive(card.Object);
            // Something has opened over it or in its place, or the scene or the window has changed.
            var isCovered = !isThere || PopupController.Instance.Foremost != below_ || NewsPlace.Find()?.Room.Overlaps(card.Room) != true;
            if (!isCovered && (said.Rank != NewsRank.Waits || waiting_.Count == 0 || Clock.Time - since_ < LetsOthersSpeak)) return;
            if (isThere) card.HideSelf();
            said.Left = card.Left;
            // It comes again in the next free place, if it's still true then, and unless it has been read by now.
            if (said.Left > ShortestLook) waiting_.Add(said);
            said_ = null;
            return;
        }
        if (waiting_.Count == 0) Cancel(nameof(TriggerNotification));
        else if (!NewsPlace.IsTaken && NewsPlace.Find() is { } spot) ProcessNextNotif(spot);
    }

    private void ProcessNextNotif(NewsPlace.Spot spot)
    {
        while (waiting_.Count > 0)
        {
            // Banners that have made way for others go last.
            var info = waiting_.MinBy(info => (waiting_.Count > 1 && info.HasSpoken, info.Rank))!;
            waiting_.Remove(info);
            if (info.IsOver || !info.CanStillShow() || PopupController.Instance.CreateAndGetPopup(info.Popup) is not { } popup) continue;
            var card = popup.GetComponent<InGameNotifBase>()!;
            card.Initialize(info);
            PopupController.Instance.ShowPopup(popup, statOverride: (info as FriendNotificationInfo)?.popupStats);
            card.SlideIn(spot, info.Left);
            info.SpokeAt ??= Clock.Time;
            (card_, below_, said_, since_, NewsPlace.Speaker) = (card, PopupController.Instance.Foremost, info, Clock.Time, popup);
            return;
        }
    }
}
