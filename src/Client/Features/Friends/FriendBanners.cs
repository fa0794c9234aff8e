/*
 * Turns friend lists, invitations, nudges and status changes into slider banners. The instance
 * remembers whom it has told about and who is online, so that repeated lists and statuses don't
 * repeat a banner; invitations and nudges need no such memory and are static. Most banners carry a
 * CanStillShow test, which asks the current state again, since things may have changed after the
 * banner was requested.
 */
namespace Duzu;

/// <summary>Tells by banners who would like to be a friend, who has become one, who waits at a table, and which friend has come.</summary>
internal sealed class FriendBanners
{
    private const float ComingStays = 4, FriendshipStays = 4;
    /// <summary>Who is there when the player comes is no news.</summary>
    private const long Arriving = 15;
    private const int MostComing = 5;
    private const long ComingPause = 60;
    private const float LongestSearch = 12;

    private readonly long start_ = Utils.SecondsNow();
    /// <summary>
    /// The prefixes "asks " and "friend " keep the two kinds of news apart in told_, so a person
    /// whose request was told can still be announced as a friend.
    /// </summary>
    private readonly HashSet<string> told_ = [], there_ = [];
    private bool hasBegun_;
    private long lastComing_;
    private int comings_;

    private static FriendController Friends => FriendController.Instance;

    public void Tell(FriendList list)
    {
        // Add comes before the test of hasBegun_ on purpose: the first list shows no banners, yet
        // its new people are remembered and aren't announced when the next list repeats them.
        foreach (var person in list.requests)
            // What has come before is told by the badge of the lobby.
            if (person.isNew && told_.Add("asks " + person.pid) && hasBegun_) TellRequest(person);
        foreach (var person in list.friends)
            if (person.isNew && told_.Add("friend " + person.pid) && hasBegun_) TellFriendship(person);
        hasBegun_ = true;
    }

    /// <summary>It stays until it's answered, or the table is no longer there.</summary>
    public static void Tell(InviteStatus invite)
    {
        TW.StatsController.CountV2("invite", 1, "challenge_invite_client_received", "", invite.friendPid);
        var rule = NameOf((RuleType)invite.rule_type);
        // The comparison is with this very invitation, so the banner lapses when it has ended or
        // another from the same friend has taken its place.
        SliderNotificationController.Instance.Show(new FriendNotificationInfo
        {
            Name = "invite_toaster", Pid = invite.friendPid, PlayerName = invite.senderName, Avatar = invite.senderAvatar, Token = "INVITE_TOKEN", Bet = invite.betAmount, Seconds = 0, CallsPlayer = true,
            Game = invite.gameType == (int)GameType.TYPE_2v2 ? $"{rule} · {GameType.TYPE_2v2.GetDescription()}" : rule,
            Accept = () => FriendController.Join(invite), AcceptToken = "FRIEND_JOIN", Decline = () => { },
            CanStillShow = () => FriendController.People.InvitationOf(invite.friendPid) == invite,
        });
    }

    internal static string NameOf(RuleType rule) => LanguageManager.Instance.GetText(rule == RuleType.DASH_DEATH ? "DASH" : $"{rule}");

    private static void TellRequest(FriendInfo person) => SliderNotificationController.Instance.Show(new FriendNotificationInfo
    {
        Name = "friend_request_toaster", Pid = person.pid, PlayerName = person.first_name, Avatar = person.snAvatarId, Token = "FRIEND_REQUEST_BANNER", CallsPlayer = true,
        Accept = () => Log.Watch(Friends.Accept(person.pid, person.first_name)), Decline = () => { },
        // Whoever looks at their friends sees it there.
        CanStillShow = () => FriendController.People.StateOf(person.pid) == FriendRequestUIState.RequestRecieved && !PopupController.Instance.IsActive(POPUPS.FRIENDS_POPUP_V2),
    });

    private static void TellFriendship(FriendInfo person) => SliderNotificationController.Instance.Show(new FriendNotificationInfo
    {
        Name = "friend_accept_toaster", Pid = person.pid, PlayerName = person.first_name, Avatar = person.snAvatarId, Token = "YOU_ARE_FRIENDS_NOW", Args = { ["FRIEND"] = Label.Quote(person.first_name) }, Seconds = FriendshipStays,
    });

    public static void TellNudge(FriendRequestNudgePacket met)
    {
        var (controller, pid) = (GameController.Instance, met.Pid);
        if (controller.Game is not { } game || !game.IsInGame(pid)) return;
        // No suggestion is made when a request is already under way in either direction or the
        // friend limit is reached; that case is just counted.
        var state = FriendController.GetFriendRequestUIState(pid);
        if (state is FriendRequestUIState.FriendRequestSent or FriendRequestUIState.RequestRecieved || FriendController.IsLimitReached)
        {
            TW.StatsController.CountV2("debug", 1, "friendRequestNudgeblock", $"{state}");
            return;
        }
        SliderNotificationController.Instance.Show(new FriendNotificationInfo
        {
            Name = "friend_request_suggestion_toaster", Pid = pid, Token = "ADD_AS_FRIEND_NUDGE", AcceptToken = "FRIEND_ADD", DeclineToken = "FRIEND_LATER",
            Accept = () => Log.Watch(Befriend(pid)), Decline = () => controller.SendPacket(new FriendRequestPacket(pid, game.RoomId, FriendRequestType.FRIEND_REQUEST_NUDGE_DENY), -1),
            CanStillShow = () => FriendController.GetFriendRequestUIState(pid) == FriendRequestUIState.SendFriendRequest,
        });
    }

    /// <summary>
    /// The name is looked up first, with LongestSearch as the limit. If no profile is found, the
    /// request still goes out, with an empty name.
    /// </summary>
    private static async Task Befriend(string pid) =>
        await Friends.SendFriendRequest(pid, (await ProfileServiceController.Instance.Find(pid, LongestSearch))?.name ?? "");

    /// <summary>
    /// A status other than being in a game ends that friend's invitation, as there is no table left
    /// to join. Going offline also removes them from there_, so their next coming is news again.
    /// </summary>
    public void OnStatus(string pid, FriendStatus status)
    {
        if (status.Status != PlayerStatus.STATUS_GAME) FriendController.People.EndInvitation(pid);
        if (status.Status == PlayerStatus.STATUS_OFFLINE)
        {
            if (there_.Remove(pid)) Friends.MarkLeft(pid);
            return;
        }
        var now = Utils.SecondsNow();
        // Add runs before the other tests, so people met during the first 15 seconds or outside
        // the lobby are remembered as present and aren't announced later as if they had just come.
        if (!there_.Add(pid) || now - start_ < Arriving || !SceneController.Instance.IsInLobby() || FriendController.People.Find(pid) is not { } friend) return;
        // Limits a crowd to five banners. Friends coming at seconds 0, 10, 20, 30 and 40 are
        // shown, and one at 50 is the sixth and isn't. Since lastComing_ moves with shown banners
        // alone, it stays at 40, and the count starts again at 1 from second 100.
        comings_ = now - lastComing_ < ComingPause ? comings_ + 1 : 1;
        if (comings_ > MostComing) return;
        lastComing_ = now;
        SliderNotificationController.Instance.Show(new FriendNotificationInfo
        {
            Name = "online_challenge_toaster", Pid = pid, PlayerName = friend.first_name, Avatar = friend.snAvatarId, Token = "FRIEND_HAS_COME", Seconds = ComingStays,
            Accept = () => ActionShowOnlineGamePopup.CreatePrivate(pid, RuleType.NONE).RunAction(), AcceptToken = "FOOTER_PLAY", Decline = () => { }, DeclineToken = "FRIEND_LATER",
            CanStillShow = () => StatusController.Instance.StatusOf(pid).Status == PlayerStatus.STAUS_LOBBY,
        });
    }
}
