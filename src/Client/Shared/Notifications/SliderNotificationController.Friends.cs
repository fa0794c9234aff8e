namespace Duzu;

// Banners about friends: who has come online, who asks to be one or has said yes, and who waits at a table.
public sealed partial class SliderNotificationController
{
    private const int MostComing = 5;
    private const long ComingPause = 60;
    private const float LongestLook = 12;

    private long lastOnlineNotifShownTimer_;
    private int onlineNotifShownCount_;

    private static FriendRequestService Requests => FriendRequestService.Instance;

    /// <summary>
    /// Says that a friend has come online, and offers to ask them to a table. Not during a game, and only for the first few when many come one after
    /// the other.
    /// </summary>
    public void QueueFriendComingOnline(string pid)
    {
        var now = Utils.SteadyNow() / 1000;
        var isSoon = now - lastOnlineNotifShownTimer_ < ComingPause;
        if (isSoon && onlineNotifShownCount_ >= MostComing) return;
        (onlineNotifShownCount_, lastOnlineNotifShownTimer_) = (isSoon ? onlineNotifShownCount_ + 1 : 1, now);
        if (SceneController.Instance.isGameScene() || FriendController.People.getFriendByPid(pid) is not { } friend) return;
        Enqueue(new FriendOnlineNotificationInfo(pid)
        {
            primaryCallback = () =>
            {
                TW.StatsController.CountV2("button", 1, "online_challenge_toaster", pid, "challenged");
                TW.StatsController.CountV2("invite", 1, "challenge", pid, friend.Snuid);
                ActionShowOnlineGamePopup.CreatePrivate(pid, RuleType.NONE).RunAction();
            },
            secondaryCallback = () => TW.StatsController.CountV2("button", 1, "online_challenge_toaster", pid, "declined"),
        });
    }

    /// <summary>Shows an invitation to a table. The same one may come by several ways, and shows once.</summary>
    /// <param name="st">Who asks, and where to.</param>
    /// <param name="autoAccept">Whether the player has accepted the invitation already, by pressing its message.</param>
    public void QueueInGameNotification(InviteStatus st, bool autoAccept = false)
    {
        var info = new InviteNotificationInfo(st) { secondaryCallback = () => { } };
        info.primaryCallback = () => OnInviteAccept(info);
        if (autoAccept && FriendController.People.IsFriend(st.friendPid))
        {
            OnInviteAccept(info);
            return;
        }
        if (st.timeInMs > 0 && DuzuCache.HasSeenInvite(st.friendPid, st.timeInMs)) return;
        TW.StatsController.CountV2("debug", 1, "invite_client", "notif_start", st.roomId, st.friendPid);
        Enqueue(info);
    }

    internal static string NameOf(RuleType rule) => LanguageManager.Instance.GetText(rule == RuleType.DASH_DEATH ? "DASH" : $"{rule}");

    /// <summary>Accepts an invitation. Whoever plays is asked first whether to leave, and whoever has too little is told.</summary>
    public static void OnInviteAccept(InviteNotificationInfo info)
    {
        TW.StatsController.CountV2("button", 1, "invite_toaster", "accept", info.pid);
        if (UserController.GetCurrentUser() is not { } user) return;
        if (info.ShowUpdate && (info.canLowerPrivateBet || !UserController.Instance.IsInsufficientCurrency(ItemTypes.Coins, info.betAmount)))
        {
            PromoController.ShowUpdatePromoPopup();
            return;
        }
        // An invitation without an address is for the player's own server.
        var (address, secure) = info is { serverAddress: "", sslServerAddress: "" }
            ? (user.GlobalAddress, user.GlobalSslAddress)
            : (info.serverAddress, info.sslServerAddress);
        UserController.Instance.ProcessPrivateTableJoin(info.roomId, address, secure, info.ruleType, info.betAmount, UserController.ThroughInvite,
            info.isPrivateTable ? GameType.TYPE_PRIVATE : info.gameType, info.canLowerPrivateBet);
    }

    /// <param name="sender">Who asks to be a friend, or has said yes.</param>
    /// <param name="isInvite">Whether the sender asks; otherwise they have said yes.</param>
    public void ShowFriendRequestNotification(InvitableFriend sender, bool isInvite) => Enqueue(new FriendRequestInfo(sender, isInvite)
    {
        primaryCallback = isInvite ? () => Log.Watch(Requests.Accpet(sender.Pid, FriendRequestSource.Legacy, sender.Name)) : null,
        secondaryCallback = isInvite ? () => Log.Watch(Requests.Reject(sender.Pid, FriendRequestSource.Legacy)) : null,
    });

    /// <summary>Says that the player has met somebody at the table before.</summary>
    public void ProcessFriendRequestNudge(FriendRequestNudgePacket met)
    {
        var pid = met.Pid;
        if (Match.Current?.IsInGame(pid) != true) return;
        var state = Requests.GetFriendRequestUIState(pid);
        if (state != FriendRequestUIState.SendFriendRequest || FriendController.Instance.IsFriendLimitReached())
        {
            TW.StatsController.CountV2("debug", 1, "friendRequestNudgeblock", $"{state}");
            return;
        }
        ShowAddFriendNudgeNotification(pid);
    }

    private void ShowAddFriendNudgeNotification(string pid) => Enqueue(new AddFriendNudgeNotifiacitonInfo(pid)
    {
        primaryCallback = () => Log.Watch(Befriend(pid)), secondaryCallback = () => IngameFriendRequest.SendFriendNudgeDeny(pid),
    });

    private static async Task Befriend(string pid) =>
        await Requests.SendFriendRequest(FriendRequestSource.GameProfile, "", pid,
            (await ProfileServiceController.Instance.Find(pid, LongestLook))?.name ?? "");
}

public static partial class DuzuCache
{
    private static readonly PerSession<Dictionary<string, long>> inviteSeenList_ = new(() => []);

    /// <summary>Whether this invitation of a friend, or a later one of theirs, has come before. Remembers that it has come now.</summary>
    public static bool HasSeenInvite(string pid, long timeMs)
    {
        if (inviteSeenList_.Value.GetValueOrDefault(pid) >= timeMs) return true;
        inviteSeenList_.Value[pid] = timeMs;
        return false;
    }
}
