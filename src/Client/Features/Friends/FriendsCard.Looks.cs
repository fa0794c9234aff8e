namespace Duzu;

// What the lists of the player's people have in common.
public sealed partial class FriendsCard
{
    private const long Month = 30 * 86_400;

    private static FriendController Controller => FriendController.Instance;

    /// <summary>With what can be done as the two stand to each other.</summary>
    /// <param name="person">Anybody.</param>
    /// <param name="token">Of the search that has found them.</param>
    public void ShowPerson(FriendInfo person, string token = "")
    {
        if (Controller.AnswerTo(person.pid) is { } isYes && FriendController.People.Requests.Contains(person)) Show(person, TextOf(isYes ? "FRIEND_REQUEST_ACCEPTED" : "FRIEND_REQUEST_REFUSED"));
        else if (FriendController.People.IsBlocked(person.pid)) Show(person, TextOf("BLOCKED_TOKEN"), null, ("Unblock", () => Controller.UnblockFriend(person.pid)));
        else switch (FriendController.People.StateOf(person.pid))
        {
            case FriendRequestUIState.AlreadyFRiends: ShowFriend(person); break;
            case FriendRequestUIState.RequestRecieved:
                Show(person, LevelOf(person), null, ("Reject", () => Controller.Reject(person.pid)), ("Accept", () => Controller.Accept(person.pid, person.first_name)));
                break;
            case FriendRequestUIState.FriendRequestSent: Show(person, TextOf("FRIEND_REQUEST_SENT")); break;
            default: Show(person, LevelOf(person), null, ("Add", () => Controller.SendFriendRequest(person.pid, person.first_name, token))); break;
        }
    }

    void IInboxCardView.SetData(object data) => ShowPerson((FriendInfo)data);

    private void ShowFriend(FriendInfo friend)
    {
        var status = StatusController.Instance.StatusOf(friend.pid);
        // Whoever has left the table waits no longer, though it may still be there.
        if (status.Status == PlayerStatus.STATUS_GAME && FriendController.People.InvitationOf(friend.pid) is { } invitation) Show(friend, TextOf("FRIEND_WAITS"), SignOf(status), ("Join", At(() => FriendController.Join(invitation))));
        else Show(friend, NoteOf(friend, status), SignOf(status), (status.Status == PlayerStatus.STAUS_LOBBY ? "Play" : "Invite", At(() => Challenge(friend.pid))));
        // Who is free has it in words.
        Score.Object.SetActive(status.Status != PlayerStatus.STAUS_LOBBY && friend.wins + friend.losses > 0);
        Score.Text = $"{friend.wins} : {friend.losses}";
        var coins = status.ChipAmount > 0 ? status.ChipAmount : friend.coins;
        Purse.SetActive(coins > 0);
        Coins.Text = Utils.GetLocaleNumber(coins, compress: true);
    }

    /// <param name="friend">Who could come to the player's table.</param>
    /// <param name="isAsked">Or sits there already.</param>
    /// <param name="invite">Asks them.</param>
    public void ShowGuest(FriendInfo friend, bool isAsked, Func<Task> invite)
    {
        var status = StatusController.Instance.StatusOf(friend.pid);
        // Who isn't there can't come.
        (string, Func<Task>)[] deeds = isAsked || status.Status == PlayerStatus.STATUS_OFFLINE ? [] : [("Invite", invite)];
        Show(friend, NoteOf(friend, status), SignOf(status), deeds);
        Sent.SetActive(isAsked);
    }

    /// <param name="isSent">They have had one today.</param>
    public void ShowKey(FriendInfo friend, bool isSent, Func<Task> send)
    {
        Show(friend, LevelOf(friend), null, isSent ? [] : [("Send", send)]);
        Sent.SetActive(isSent);
    }

    /// <param name="isMarked">The player is about to part with them.</param>
    /// <param name="mark">Or not.</param>
    public void ShowMarked(FriendInfo friend, bool isMarked, Action mark) => Show(friend, LevelOf(friend), null, (isMarked ? "Marked" : "Unmarked", At(mark)));

    private static string SignOf(FriendStatus status) => status.Status switch
    {
        PlayerStatus.STAUS_LOBBY => "Art/status-online",
        PlayerStatus.STATUS_GAME => "Art/status-playing",
        _ => "Art/status-offline",
    };

    private static string NoteOf(FriendInfo friend, FriendStatus status) => status.Status switch
    {
        PlayerStatus.STAUS_LOBBY => ScoreOf(friend),
        PlayerStatus.STATUS_GAME when Enum.IsDefined((RuleType)status.RoomType) && status.RoomType > 0 =>
            TextOf("FRIEND_PLAYING_RULE", ("RULE", FriendBanners.NameOf((RuleType)status.RoomType))),
        PlayerStatus.STATUS_GAME => TextOf("FRIEND_STATUS_PLAYING"),
        _ => Utils.SecondsNow() - friend.lastActive / 1000 is > 0 and < Month and var seconds ? TextOf("FRIEND_SEEN", ("TIME", Utils.FormatOneTime(seconds))) : "",
    };

    private static string ScoreOf(FriendInfo friend) => (friend.wins, friend.losses) switch
    {
        (0, 0) => TextOf("FRIEND_FIRST_GAME"),
        var (won, lost) => TextOf(won > lost ? "FRIEND_SCORE_AHEAD" : won < lost ? "FRIEND_SCORE_BEHIND" : "FRIEND_SCORE_EVEN",
            ("MORE", $"{Math.Max(won, lost)}"), ("LESS", $"{Math.Min(won, lost)}"), ("FRIEND", Label.Quote(friend.first_name))),
    };

    internal static string LevelOf(FriendInfo person) => TextOf("FRIEND_LEVEL", ("NUM", $"{person.level}"));

    private static string TextOf(string token, params (string Name, string Value)[] values) => LanguageManager.Instance.GetText(token, values.ToDictionary(value => value.Name, value => value.Value));

    /// <summary>For what nobody has to wait for.</summary>
    internal static Func<Task> At(Action act) => () =>
    {
        act();
        return Task.CompletedTask;
    };

    /// <summary>To a private table, to which the friend is asked when it's there.</summary>
    private static void Challenge(string pid)
    {
        TW.StatsController.CountV2("invite", 1, "challenge_invite_click", "lobby", pid);
        ActionShowOnlineGamePopup.CreatePrivate(pid, RuleType.NONE).RunAction();
    }
}
