/*
 * Joins friendship to the rest of the game. Rows registers the mailbox, the packet handlers, two
 * inbox sections and the lobby entry, while the login overrides hand FriendController what the
 * server's answers hold. Items, badges and button states are lambdas, so they are read anew
 * whenever they are asked for and no count is stored here. The profile buttons derive from the
 * state between the two players whether they show, what they say and what a press does, and leave
 * the change itself to FriendController.
 */
namespace Duzu;

public sealed class FriendsFeature : Feature
{
    private static FriendController Friends => FriendController.Instance;
    /// <summary>
    /// Lazy: each use walks People.All again, so the section's badge and its cards follow the same
    /// current list.
    /// </summary>
    private static IEnumerable<FriendInfo> NewOnes => FriendController.People.All.Where(person => person.isNew);

    /// <summary>
    /// Variants from 2 up count as ported. The popup to open and the extra login field hang on this
    /// one test, so they switch together.
    /// </summary>
    private static bool ArePorted => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.TK_FB_FRIENDS_PORT) > 1;

    public override IEnumerable<object> Rows =>
    [
        new Vantor.VantorFeatureEntry<Vantor.MailBoxController> { featureId = FEATURE_URI.MailBox, featureName = "mailbox" },
        new Vantor.VantorFeatureEntry<Vantor.FriendRequestHandler> { featureId = FEATURE_URI.FriendRequest, featureName = "friends" },
        new Hears<FriendNews>(_ => Log.Watch(Friends.Refresh())),
        new AtTable<FriendRequestUpdatePacket>(_ => Log.Watch(Friends.Refresh())),
        new AtTable<FriendRequestNudgePacket>(FriendBanners.TellNudge),
        new AtTable<InGameInvitePacket>(Friends.OnInGameInvite),
        new InboxSection
        {
            Name = "friend_requests", Tab = InboxTabType.Requests, Token = "FRIEND_REQUESTS_HEADING", Card = "Widgets/FriendsCard",
            Items = () => FriendController.People.Requests.Select(person => new InboxListItem(person.pid, person)), Badge = () => FriendController.NewRequests, Seen = () => Friends.MarkFriendRequestsSeen(),
        },
        new InboxSection
        {
            Name = "new_friends", Tab = InboxTabType.Announcements, Token = "NEW_FRIENDS_HEADING", Card = "Widgets/FriendsCard",
            Items = () => NewOnes.Select(person => new InboxListItem(person.pid, person)), Badge = () => NewOnes.Count(), Seen = () => Friends.MarkFriendRequestsSeen(),
        },
        new LobbyEntry
        {
            Name = "friends", Place = LobbyPlace.Footer, KeptPlace = 3, Picture = "Art/friend", Token = "FOOTER_FRIENDS",
            Badge = () => FriendController.NewRequests + FriendController.OnlineCount, Open = () => ActionShowPopup.Create(ArePorted ? POPUPS.FRIENDS_POPUP_V2 : POPUPS.FRIENDS_POPUP).RunAction(),
        },
    ];

    /// <summary>
    /// The lists come with this answer and the mailbox with the extended one, so each override
    /// passes null or an empty object for the half it lacks. An answer marked offline is passed
    /// over and replaces nothing.
    /// </summary>
    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) Friends.Take(answer.user.Part<FriendLists>(), null);
    }

    public override void AddExtendedParams(Dictionary<string, string> form)
    {
        // Goes out with the request whose answer OnExtendedLogin takes the mailbox from. The
        // friends field below is left out of the form altogether when the variant is 1 or less.
        form["vantor_mailboxOffSet"] = Vantor.MailBoxController.Instance.Offset;
        if (ArePorted) form["friends"] = "0";
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer) => Friends.Take(new(), answer.Part<MailboxLogin>().vantor.mailbox);
}

public static partial class ProfileButtons
{
    private static FriendRequestUIState StateOf(string pid) => FriendController.GetFriendRequestUIState(pid);

    /// <summary>Who sits at a table has a game.</summary>
    public static readonly ProfileButton Friend = new()
    {
        Name = "friend", IsThere = pid => StateOf(pid) is var state && state != FriendRequestUIState.None && !(state == FriendRequestUIState.AlreadyFRiends && SceneController.Instance.isGameScene()),
        CanPress = pid => StateOf(pid) != FriendRequestUIState.FriendRequestSent,
        Token = pid => StateOf(pid) switch
        {
            FriendRequestUIState.AlreadyFRiends => "FOOTER_PLAY",
            FriendRequestUIState.FriendRequestSent => "FRIEND_REQUEST_SENT",
            FriendRequestUIState.RequestRecieved => "ACCEPT_TOKEN",
            _ => "FRIEND_ADD",
        },
        Press = person =>
        {
            // Read again at the press, so the deed follows the state of that moment: if their
            // request came in meanwhile, the press accepts it instead of sending one. A request
            // already sent never gets here by a press, as CanPress is false for it.
            var state = StateOf(person.pid);
            if (state == FriendRequestUIState.AlreadyFRiends) ActionShowOnlineGamePopup.CreatePrivate(person.pid, RuleType.NONE).RunAction();
            else Log.Watch(state == FriendRequestUIState.RequestRecieved ? FriendController.Instance.Accept(person.pid, person.name) : FriendController.Instance.SendFriendRequest(person.pid, person.name));
        },
    };

    /// <summary>
    /// There only between friends, so it goes away once StateOf says otherwise. The press goes
    /// through AskToRemove and starts no removal itself.
    /// </summary>
    public static readonly ProfileButton Remove = new()
    {
        Name = "remove", Order = 8, IsQuiet = true, Token = _ => "REMOVE_TEXT", IsThere = pid => StateOf(pid) == FriendRequestUIState.AlreadyFRiends,
        Press = person => FriendController.Instance.AskToRemove(person.pid, person.name),
    };

    /// <summary>
    /// Without an IsThere of its own, as blocking doesn't depend on friendship. Label and press
    /// both ask IsBlocked afresh: unblocking starts at once as a watched task, blocking goes
    /// through AskToBlock.
    /// </summary>
    public static readonly ProfileButton Block = new()
    {
        Name = "block", Order = 9, IsQuiet = true, Token = pid => FriendController.People.IsBlocked(pid) ? "UNBLOCK_TEXT" : "BLOCK_TEXT",
        Press = person =>
        {
            if (FriendController.People.IsBlocked(person.pid)) Log.Watch(FriendController.Instance.UnblockFriend(person.pid));
            else FriendController.Instance.AskToBlock(person.pid, person.name);
        },
    };
}
