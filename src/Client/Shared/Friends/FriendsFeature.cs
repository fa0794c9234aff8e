/*
 * Ties the friends system into the client. Rows hands over links, packet handlers, a setting,
 * inbox tabs, the lobby button and the profile buttons, while the overrides add fields to the
 * login form and take friend data out of the answers. The work itself is passed on to
 * FriendController, FriendRequestService and FriendsSyncController. Several kinds of news end in
 * Friends.Refresh(), which is watched but not awaited. The switch IsFbFriendsPortOn() decides
 * which friends popup opens and whether new requests count in the badge.
 */
namespace Duzu;

public sealed class FriendsFeature : Feature
{
    /// <summary>Players with fewer logins than this see a dot on the friends' button until they have looked at their friends.</summary>
    private const int ShownToNewcomers = 4;

    private static FriendController Friends => FriendController.Instance;

    private static FriendsSyncController Sync => FriendsSyncController.Instance;
    private static FriendRequestService Requests => FriendRequestService.Instance;

    /// <summary>
    /// Each read builds new entries, except for the four profile buttons, which are static and so
    /// stay the same objects. Whoever compares entries by identity has to keep the list from one
    /// read.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        // Somebody's own link, with their code.
        new LinkRoute("r", (code, _) =>
        {
            // The code is stored in both places before the popup is asked for, so it is there
            // whenever the popup reads it.
            SendFriendRequestPopup.Code = DuzuCache.ReferralCode = code;
            ActionShowPopup.Create(POPUPS.SEND_FRIEND_REQUEST_POPUP, source: "link").RunAction();
        }) { NeedsLobby = true, Order = 3 },
        friendButton_, rejectButton_, removeButton_, blockButton_,
        new Vantor.VantorFeatureEntry<Vantor.MailBoxController> { featureId = FEATURE_URI.MailBox, featureName = "mailbox" },
        new Vantor.VantorFeatureEntry<Vantor.FriendRequestHandler> { featureId = FEATURE_URI.FriendRequest, featureName = "friends" },
        new Hears<FriendNews>(_ => Log.Watch(Friends.Refresh())),
        new AtTable<FriendRequestUpdatePacket>(packet =>
        {
            // The packet is taken in before the refresh starts, so the refresh begins with the new
            // state of requests. The handler returns while the refresh may still be running.
            Requests.ProcessFriendRequestUpdate(packet);
            Log.Watch(Friends.Refresh());
        }),
        new AtTable<ReconnectAckPacket>(_ => Log.Watch(Friends.Refresh())),
        new AtTable<FriendRequestNudgePacket>(packet => SliderNotificationController.Instance.ProcessFriendRequestNudge(packet)),
        new AtTable<InGameInvitePacket>(invite => Friends.ProcessInGameInvite(invite)),
        new AtTable<GameEndPacket>(end => Friends.handleScoreBoardUpdate(end.scoreBoardMeta)),
        new AtTable<CloseConnectionAckPacket>(left => Friends.handleScoreBoardUpdate(left.scoreBoardMeta)),
        new SettingSwitch
        {
            Name = "friend_sync", Picture = () => "Art/friend", Token = () => "FRIEND_SYNC_SETTINGS",
            IsThere = () => Sync.CanSwitch && !SceneController.Instance.IsInGame(), IsOn = () => Sync.BannerModel.IsSyncOn, Set = isOn => Sync.SetSync(isOn),
        },
        new InboxFeatureEntry(InboxTabType.Requests, () => new FriendRequestInboxHandler()),
        new InboxFeatureEntry(InboxTabType.Announcements, () => new FriendAcceptInboxNotifInboxHandler()),
        new InboxCardPrefabEntry(InboxDataType.FriendRequest, "Widgets/FriendRequestListItemView"),
        new InboxCardPrefabEntry(InboxDataType.FriendRequestAcceptedNotif, "Widgets/FriendsCard"),
        new LobbyEntry
        {
            Name = "friends", Place = LobbyPlace.Footer, KeptPlace = 3, FeatureSprite = "Art/friend", TitleText = "FOOTER_FRIENDS",
            Badge = () => Friends.CameOnlineCount + (FriendsSyncController.IsFbFriendsPortOn() ? Requests.GetNewFriendRequestCount() : 0),
            CanShowRedDot = HandleRedDotForFriends, Feature = DuzuFeature.FRIENDS, OnCardClick = OnFriendsClicked,
        },
    ];

    private static void OnFriendsClicked()
    {
        TW.StatsController.CountV2("button", 1, "lobby_friends");
        LoginAccountController.Instance.MarkReconnectDeferredIfNeeded();
        // The same switch governs the badge: when it is off, the older popup opens and the badge
        // counts only friends who came online.
        ActionShowPopup.Create(FriendsSyncController.IsFbFriendsPortOn() ? POPUPS.FRIENDS_POPUP_V2 : POPUPS.FRIENDS_POPUP).RunAction();
    }

    /// <summary>Whether the friends' button has a dot: when there is something new, and for newcomers who haven't looked at their friends yet.</summary>
    private static bool HandleRedDotForFriends() =>
        SyncBanner.IsDue && FriendsSyncController.IsFbFriendsPortOn() && DuzuCache.FriendsSeen != SyncBanner.State
            || UserController.GetCurrentUser()?.GetLoginCount() < ShownToNewcomers && DuzuCache.FriendsSeen.Length == 0
            || Requests.HasNewFriendRequests();

    /// <summary>
    /// An offline user gets the list from a file and no scores; otherwise both the friend lists and
    /// the score board come from parts of the answer.
    /// </summary>
    public override void OnLogin(UserGetResponse answer)
    {
        if (answer.OfflineUser) Friends.fetchFriendListFromFile();
        else Friends.OnUserGetResponse(answer.user.Part<FriendLists>(), answer.Part<ScoreBoardLogin>());
    }

    public override void AddExtendedParams(Dictionary<string, string> form)
    {
        form["vantor_mailboxOffSet"] = Vantor.MailBoxController.Instance.Offset;
        // With the switch off the key is left out altogether, while the mailbox offset is sent
        // either way.
        if (FriendsSyncController.IsFbFriendsPortOn()) form["friends"] = "0";
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        Friends.Take(answer.Part<MailboxLogin>().vantor.mailbox);
        // The sync data may lie at two depths: {"friends":{"sync":{}}} and
        // {"friends":{"friends":{"sync":{}}}} are both understood. The outer one wins wherever it
        // is present, and the inner one is then not tried. If what is found isn't an object, the
        // sync data stays as it was.
        var friends = answer.dataNode["friends"];
        if ((friends.Has("sync") ? friends : friends["friends"])["sync"] is { IsObject: true } sync)
            FriendsSyncController.Instance.InitialiseData(Records.Read<FriendSyncPayload>(sync));
    }

    public override void OnLobby(LobbyComponent lobby)
    {
        // This must come before HasSent is read, so that whatever it changes there counts. The
        // list is fetched again only if HasSent is then true.
        Requests.IngameFriendRequest.OnLobbyLoadAfterGame();
        if (Requests.IngameFriendRequest.HasSent) Log.Watch(Friends.Refresh());
    }

    /// <summary>
    /// The buttons ask this anew in each callback instead of keeping the answer, so a press acts on
    /// the state at that moment, even if it has changed since the button was drawn.
    /// </summary>
    private static FriendRequestUIState StateOf(string pid) => FriendRequestService.Instance.GetFriendRequestUIState(pid);

    /// <summary>The button on profiles that asks somebody to be a friend, or invites a friend to a game. At a table friends have none.</summary>
    private static readonly ProfileButton friendButton_ = new()
    {
        Name = "friend", IsThere = pid => StateOf(pid) is var state && state != FriendRequestUIState.None
            && !(state == FriendRequestUIState.AlreadyFRiends && SceneController.Instance.isGameScene()),
        CanPress = pid => StateOf(pid) != FriendRequestUIState.FriendRequestSent,
        Token = pid => StateOf(pid) switch
        {
            FriendRequestUIState.AlreadyFRiends => "FOOTER_PLAY",
            FriendRequestUIState.FriendRequestSent => "FRIEND_REQUEST_SENT",
            FriendRequestUIState.RequestRecieved => "ACCEPT_TOKEN",
            _ => "FRIEND_ADD",
        },
        Press = (person, button) =>
        {
            // Both are read once, before any work starts. A friend leads to a private table, a
            // received request is accepted, and any other state sends a request. A request already
            // sent isn't checked for here: CanPress is what rules it out.
            var (state, source) = (StateOf(person.pid), SourceOf(person));
            if (state == FriendRequestUIState.AlreadyFRiends) ActionShowOnlineGamePopup.CreatePrivate(person.pid, RuleType.NONE).RunAction();
            else
                Log.Watch(Utils.SpinUntil(button.Object, state == FriendRequestUIState.RequestRecieved
                    ? FriendRequestService.Instance.Accpet(person.pid, source, person.name)
                    : FriendRequestService.Instance.SendFriendRequest(source, person.metInLeague, person.pid, person.name)));
        },
    };

    /// <summary>
    /// The order matters. Somebody met in a league counts as GameProfile when their profile is
    /// opened in the game scene, and as League elsewhere; without a league it is FriendSection.
    /// </summary>
    private static FriendRequestSource SourceOf(PlayerProfileModel person) => SceneController.Instance.isGameScene() ? FriendRequestSource.GameProfile
        : person.metInLeague.Length > 0 ? FriendRequestSource.League
        : FriendRequestSource.FriendSection;

    /// <summary>
    /// Stands beside the friend button, which reads ACCEPT_TOKEN in this same state, so together
    /// they offer both answers to a request.
    /// </summary>
    private static readonly ProfileButton rejectButton_ = new()
    {
        Name = "reject", Order = 1, IsQuiet = true, Token = _ => "FRIEND_REQUEST_REFUSE", IsThere = pid => StateOf(pid) == FriendRequestUIState.RequestRecieved,
        Press = (person, button) => Log.Watch(Utils.SpinUntil(button.Object, FriendRequestService.Instance.Reject(person.pid, SourceOf(person)))),
    };

    /// <summary>
    /// Unlike the friend button, this one stays for friends in the game scene too.
    /// </summary>
    private static readonly ProfileButton removeButton_ = new()
    {
        Name = "remove", Counted = _ => "OnRemoveFriendClicked", Order = 8, IsQuiet = true, Token = _ => "REMOVE_TEXT",
        IsThere = pid => StateOf(pid) == FriendRequestUIState.AlreadyFRiends,
        Press = (person, button) => FriendController.Instance.AskToRemove(person.pid, person.name, button.Object),
    };

    /// <summary>
    /// Has no IsThere of its own, so being friends or not plays no part here. Name for counting and
    /// label are worked out from the block list at each call, and so turn round once somebody is
    /// blocked.
    /// </summary>
    private static readonly ProfileButton blockButton_ = new()
    {
        Name = "block", Counted = pid => FriendController.People.IsBlocked(pid) ? "unBlockPressed" : "blockPressed", Order = 9, IsQuiet = true,
        Token = pid => FriendController.People.IsBlocked(pid) ? "UNBLOCK_TEXT" : "BLOCK_TEXT",
        Press = (person, button) =>
        {
            // Read once, so that what is counted and what is done agree. The count comes before
            // the action, so it tells of presses, not of finished blocks.
            var isBlocked = FriendController.People.IsBlocked(person.pid);
            // Without a current match the last value is "game_null"; within one it is the match's
            // id, with "ii_empty" as the fallback.
            TW.StatsController.CountV2("gameplay", 1, isBlocked ? "chat_unblock" : "chat_block", person.pid, "", "",
                Match.Current?.InstanceId.SanitizeOrFallback("ii_empty") ?? "game_null");
            if (isBlocked) Log.Watch(Utils.SpinUntil(button.Object, FriendController.Instance.UnblockFriend(person.pid)));
            else FriendController.Instance.AskToBlock(person.pid, person.name, button.Object);
        },
    };
}
