namespace Duzu;

// What the lists of the player's people have in common.
public sealed partial class FriendsCard
{
    private const int DAYS_HIDE_THRESHOLD = 30;

    private static FriendController Controller => FriendController.Instance;
    private static FriendRequestService Service => FriendRequestService.Instance;

    /// <summary>Shows somebody, with the buttons that fit how they and the player stand to each other.</summary>
    /// <param name="person">The person.</param>
    /// <param name="token">The id of the search that has found them.</param>
    public void ShowPerson(InvitableFriend person, string token = "")
    {
        if (Service.AnswerTo(person) is { } isYes) Show(person, TextOf(isYes ? "FRIEND_REQUEST_ACCEPTED" : "FRIEND_REQUEST_REFUSED"));
        else if (FriendController.People.IsBlocked(person.Pid))
            Show(person, TextOf("BLOCKED_TOKEN"), null, ("Unblock", () => Controller.UnblockFriend(person.Pid)));
        else switch (Service.GetFriendRequestUIState(person.Pid))
        {
            case FriendRequestUIState.AlreadyFRiends: ShowFriend(person); break;
            case FriendRequestUIState.RequestRecieved:
                Task Answer(string what, Func<Task> say)
                {
                    FriendRequestListItemView.Count(what, person.Pid);
                    return say();
                }
                Show(person, LevelOf(person), null, ("Reject", () => Answer("reject", () => Service.Reject(person.Pid, FriendRequestSource.FriendSection))),
                    ("Accept", () => Answer("accept", () => Service.Accpet(person.Pid, FriendRequestSource.FriendSection, person.Name))));
                break;
            case FriendRequestUIState.FriendRequestSent: Show(person, TextOf("FRIEND_REQUEST_SENT")); break;
            default: Show(person, LevelOf(person), null,
                ("Add", () => Service.SendFriendRequest(FriendRequestSource.FriendSection, token, person.Pid, person.Name))); break;
        }
    }

    private bool isInInbox_;

    void IInboxCardView.SetData(object data, Action onRemoveComplete)
    {
        isInInbox_ = true;
        ShowPerson((InvitableFriend)data);
    }

    /// <summary>Fills a card in the inbox anew; lists of friends do that by themselves.</summary>
    private void RefreshInInbox()
    {
        if (isInInbox_) ShowPerson(Person);
    }

    private void ShowFriend(InvitableFriend friend)
    {
        var status = StatusController.Instance.StatusOf(friend.Pid);
        // Whoever has left the table waits no longer, though it may still be there.
        if (status.status == PlayerStatus.STATUS_GAME && FriendController.People.InvitationOf(friend.Pid) is { } invitation)
        {
            Task Arrive() => UserController.Instance.ArriveAt(invitation.roomId);
            Show(friend, TextOf("FRIEND_WAITS"), SignOf(status), ("Join", () =>
            {
                SliderNotificationController.OnInviteAccept(new(invitation));
                return Arrive();
            }));
            // What is new of friends draws the card anew while the player is on the way.
            Log.Watch(Wait(Deeds.First(button => button.Object.Name == "Join"), Arrive));
            // The line needs all the room.
            return;
        }
        Show(friend, NoteOf(friend, status), SignOf(status),
            (status.status == PlayerStatus.STAUS_LOBBY ? "Play" : "Invite", At(() => ChallengeFriend(friend.Pid))));
        var (won, lost) = (Controller.getUsersScore(friend.Pid), Controller.getOpponentScore(friend.Pid));
        Score.SetActive(won + lost > 0);
        (YourScore.Text, OpponentScore.Text) = (Utils.GetLocaleNumber(won, compress: true), Utils.GetLocaleNumber(lost, compress: true));
        var coins = status.chipAmount > 0 ? status.chipAmount : friend.Coins;
        CoinIcon.SetActive(coins > 0);
        CoinAmount.Text = Utils.GetLocaleNumber(coins, compress: true);
    }

    /// <param name="isSent">Whether something was already sent to them.</param>
    public void ShowKey(InvitableFriend friend, bool isSent, Func<Task> send)
    {
        Show(friend, LevelOf(friend), null, isSent ? [] : [("Send", send)]);
        Sent.SetActive(isSent);
    }

    /// <param name="isMarked">Whether the friend is marked to be removed.</param>
    /// <param name="mark">Marks them, or takes the mark away.</param>
    public void ShowMarked(InvitableFriend friend, bool isMarked, Action mark) =>
        Show(friend, LevelOf(friend), null, (isMarked ? "Marked" : "Unmarked", At(mark)));

    private static string SignOf(FriendStatus status) => status.status switch
    {
        PlayerStatus.STAUS_LOBBY => "Art/status-online",
        PlayerStatus.STATUS_GAME => "Art/status-playing",
        _ => "Art/status-offline",
    };

    private static string NoteOf(InvitableFriend friend, FriendStatus status) => status.status switch
    {
        PlayerStatus.STAUS_LOBBY => TextOf("FRIEND_STATUS_ACTIVE"),
        PlayerStatus.STATUS_GAME when Enum.IsDefined((RuleType)status.roomType) && status.roomType > 0 =>
            TextOf("FRIEND_PLAYING_RULE", ("RULE", SliderNotificationController.NameOf((RuleType)status.roomType))),
        PlayerStatus.STATUS_GAME => TextOf("FRIEND_STATUS_PLAYING"),
        _ when friend.LastActive < 1 => "",
        _ => (Math.Max(0, Utils.MillisecondsNow() - friend.LastActive) / (TIME_IN_SECONDS.DAY * 1000L)) switch
        {
            0 => TextOf("FRIEND_STATUS_RECENTLY_ACTIVE"),
            < DAYS_HIDE_THRESHOLD and var days => TextOf("FRIEND_STATUS_DAYS_AGO", ("DAYS", Utils.FormatOneTime(days * TIME_IN_SECONDS.DAY))),
            _ => "",
        },
    };

    internal static string LevelOf(InvitableFriend person) => person.Level == 0 ? "" : TextOf("FRIEND_LEVEL", ("NUM", $"{person.Level}"));

    private static string TextOf(string token, params (string Name, string Value)[] values) =>
        LanguageManager.Instance.GetText(token, values.ToDictionary(value => value.Name, value => value.Value));

    /// <summary>Makes an action that is done at once into one that a button can wait for.</summary>
    internal static Func<Task> At(Action act) => () =>
    {
        act();
        return Task.CompletedTask;
    };

    /// <summary>Opens a private table, to which the friend is asked when it's there.</summary>
    private static void ChallengeFriend(string pid)
    {
        TW.StatsController.CountV2("button", 1, "tws_invite", pid);
        TW.StatsController.CountV2("invite", 1, "challenge_invite_click", "lobby", pid);
        ActionShowOnlineGamePopup.CreatePrivate(pid, RuleType.NONE).RunAction();
    }
}
