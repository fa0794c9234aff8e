namespace Duzu;

public enum PrereqStatus { Ready = 0, Pending = 1, Rejected = 2 }

/// <summary>Looks at each banner before it may wait for its turn.</summary>
internal interface INotifMiddleware
{
    bool AppliesTo(NotifcationUIInfo info);
    PrereqStatus Check(NotifcationUIInfo info);
    /// <summary>
    /// Settles a banner that is pending: calls <paramref name="onReady"/> or <paramref name="onDrop"/> within <paramref name="capMs"/>.
    /// </summary>
    void Resolve(NotifcationUIInfo info, Action onReady, Action onDrop, long capMs);
    void Cancel(NotifcationUIInfo info);
}

/// <summary>Drops banners of blocked players.</summary>
internal sealed class BlockFilter : INotifMiddleware
{
    public bool AppliesTo(NotifcationUIInfo info) => info is FriendNotificationInfo;
    public PrereqStatus Check(NotifcationUIInfo info) =>
        UserController.GetCurrentUser()?.MyFriends.IsBlocked(((FriendNotificationInfo)info).pid) == true ? PrereqStatus.Rejected : PrereqStatus.Ready;
    public void Resolve(NotifcationUIInfo info, Action onReady, Action onDrop, long capMs) { }
    public void Cancel(NotifcationUIInfo info) { }
}

/// <summary>Looks up the names and pictures of players of whom a banner has only the id. Without an answer the banner is dropped.</summary>
internal sealed class ProfileResolver : INotifMiddleware
{
    private readonly Dictionary<NotifcationUIInfo, (Action<IReadOnlyCollection<string>> Handler, Tween Timer)> live_ = [];

    private static ProfileServiceController Profiles => ProfileServiceController.Instance;

    public bool AppliesTo(NotifcationUIInfo info) => info is FriendNotificationInfo { HasProfileData: false };
    public PrereqStatus Check(NotifcationUIInfo info) => TryPatchFromCache((FriendNotificationInfo)info) ? PrereqStatus.Ready : PrereqStatus.Pending;

    public void Resolve(NotifcationUIInfo info, Action onReady, Action onDrop, long capMs)
    {
        var about = (FriendNotificationInfo)info;
        if (info is InviteNotificationInfo { ExpireTimeMS: > 0 } invite && invite.ExpireTimeMS - UserController.Instance.ServerNow is > 0 and var remaining)
            capMs = Math.Min(capMs, remaining);
        void OnProfileUpdated(IReadOnlyCollection<string> pids)
        {
            if (!pids.Contains(about.pid) || !TryPatchFromCache(about)) return;
            Cancel(info);
            onReady();
        }
        Profiles.ProfileUpdated.Add(OnProfileUpdated);
        live_[info] = (OnProfileUpdated, Tween.Call(capMs / 1000f, onDrop).Target(Profiles));
    }

    public void Cancel(NotifcationUIInfo info)
    {
        if (!live_.Remove(info, out var search)) return;
        Profiles.ProfileUpdated.Remove(search.Handler);
        search.Timer.Kill();
    }

    private static bool TryPatchFromCache(FriendNotificationInfo info)
    {
        if (Profiles.Get(info.pid).GetValueOrDefault(info.pid) is not { } person) return false;
        (info.name, info.snAvtId) = (person.name, person.avatar);
        return true;
    }
}
