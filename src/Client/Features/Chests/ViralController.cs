using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Duzu;

public static partial class ConstantsDuzu
{
    /// <summary>The kind of a request that is a lucky key.</summary>
    public const string LUCKY_VIRAL_ID = "4";
    /// <summary>The prefix of a friend's player id, which is used for friends without an id on the social network.</summary>
    public const string GUEST_LUCKY_KEY_PREFIX = "pid_";
}

/// <summary>Keeps the lucky keys that friends send each other, and the chest that they open.</summary>
public sealed class ViralController : AbstractController<ViralController>
{
    private const string Open = "1";
    private const int Locks = 3;
    private static readonly int LuckyKey = int.Parse(ConstantsDuzu.LUCKY_VIRAL_ID, CultureInfo.InvariantCulture);

    /// <summary>The keys that were used, by lock from 1, and of which the server hasn't been told.</summary>
    private readonly SortedDictionary<int, (string Vid, string Sender)> used_ = [];
    /// <summary>Whether keys are on their way to the server, and whether others are to follow them.</summary>
    private bool isClaiming_, claimsMore_;

    /// <summary>Whether guests have lucky keys, too.</summary>
    public bool EnableGuestLuckyKeys { get; private set; }
    public News KeysChanged { get; } = new();

    private static UserModel? User => UserController.GetCurrentUser();

    internal void Tell() => KeysChanged.Tell();

    public void SetViralData(LuckyChestLogin told)
    {
        EnableGuestLuckyKeys = told.guestParityConfig?.enableGuestLuckyKeys ?? false;
        used_.Clear();
        User?.TakeLuckyChest(told);
        Tell();
    }

    /// <summary>The keys that the player can still use.</summary>
    public IReadOnlyList<InboxViralData> Keys =>
        [.. (User?.GetInboxVirals() ?? []).Select(text => new InboxViralData(text)).Where(key => used_.Values.All(used => used.Vid != key.Vid))];
    public bool IsOpened(int slot) => User?.GetLuckyCardsAt(slot - 1) == 1 || used_.ContainsKey(slot);
    /// <summary>Whether a chest can be opened today, and the player has a key for each of its locks.</summary>
    public bool CanOpen => CanUseKeys && Keys.Count >= Enumerable.Range(1, Locks).Count(slot => !IsOpened(slot));
    /// <summary>Whether keys have come since the player last looked at the chest.</summary>
    public bool HasNewKeys => CanUseKeys && Keys.Count > DuzuCache.LuckyCardSeenCount;
    private static bool CanUseKeys => User is { LuckyMetaData.OpensLeft: not 0 };

    // Sending

    /// <summary>The id by which a friend is sent something.</summary>
    public static string GetViralUserId(InvitableFriend friend) => friend.Snuid.Length > 0 ? friend.Snuid : ConstantsDuzu.GUEST_LUCKY_KEY_PREFIX + friend.Pid;

    /// <summary>Whether a friend can be sent a key today.</summary>
    public static bool HasViralSendCooldownExpired(InvitableFriend friend) =>
        DuzuCache.CheckViralInviteCoolDownOver(ConstantsDuzu.GUEST_LUCKY_KEY_PREFIX + friend.Pid)
            && (friend.Snuid.Length == 0 || DuzuCache.CheckViralInviteCoolDownOver(friend.Snuid));

    /// <summary>Sends friends a key.</summary>
    /// <returns>False without a connection.</returns>
    public async Task<bool> SendViral(params IReadOnlyList<InvitableFriend> friends)
    {
        if (Utils.CheckAndShowOfflinePopup()) return false;
        // The others can be sent theirs next.
        string[] sent = [.. friends.Take(ConfigurationController.Instance.ViralConfiguration.GetViralConfiguration(LuckyKey).maxSends).Select(GetViralUserId)];
        if (sent.Length == 0 || !await SendViralRequestToSn(ConstantsDuzu.LUCKY_VIRAL_ID, sent)) return true;
        foreach (var id in sent) DuzuCache.SetCoolDownById(id, DuzuCache.ServerTime);
        DuzuCache.UpdateLuckyKeyCoolDownCache();
        Tell();
        return true;
    }

    private static async Task<bool> SendViralRequestToSn(string viralId, string[] toList)
    {
        if (toList.Length > 1)
            foreach (var id in toList) TW.StatsController.CountV2("chest", 1, "popup_send_all", id);
        TW.StatsController.CountV2("chest", toList.Length, "send_all");
        return ViralCreateCallback(await Server.Call<ViralCreateResponse>("/viral/create/request", Create(viralId, toList)));
    }

    private static bool ViralCreateCallback(ResponsePayload<ViralCreateResponse> answer)
    {
        if (answer is { Success: true, Payload: { } told }) TellTasks(told);
        if (answer.Success) TW.StatsController.CountV2("debug", 1, "chest", "viral", "success");
        else
        {
            TW.StatsController.CountV2("debug", 1, "viral", "create", "failed");
            Claim.Explain(answer);
        }
        return answer.Success;
    }

    /// <summary>Updates tasks from an answer: keys that are sent and used may count for them.</summary>
    private static void TellTasks(SharedAnswer answer)
    {
        var task = answer.Node["questNotifData"];
        TaskProgressionController.ProcessTaskProgress(new()
        {
            Answer = answer, QuestTasks = task["taskId"].Text is { Length: > 0 } id ? [(id, task["value"].Int)] : [],
        });
    }

    private static CreateViral Create(string viralId, string[] toList)
    {
        var (user, now) = (User!, Utils.MillisecondsNow());
        var timeStamp = (now / 1000m).ToString(CultureInfo.InvariantCulture);
        var digest = SHA1.HashData(Encoding.Unicode.GetBytes($"{(user.Snuid.Length > 0 ? user.Snuid : user.Pid)}|{viralId}|{timeStamp}"));
        return new()
        {
            vid = $"{viralId}_{Convert.ToHexStringLower(digest)}", snuid = user.Snuid, ts = timeStamp, toList = string.Join(',', toList),
            senderPid = user.Pid, luckyRefCode = user.GetLuckyRefCode,
        };
    }

    // Using

    /// <summary>Notes that a key has opened a lock; the server hears of it when the chest opens, or is left.</summary>
    public void ProcessLuckyCardViral(string vId, int cardOffset, string senderPId) => used_[cardOffset] = (vId, senderPId);

    public async Task ProcessViral()
    {
        if (used_.Count == 0 || User is not { } user || NetworkController.Instance.IsUserOffline()) return;
        claimsMore_ = isClaiming_;
        if (isClaiming_) return;
        isClaiming_ = true;
        var (keys, arrival) = (used_.ToArray(), UserController.Instance.Purse.Expect());
        var isShown = false;
        try
        {
            var answer = await Server.Call<ProcessViralResponse>("/viral/claim", new ProcessViral
            {
                vid = string.Join(',', keys.Select(key => key.Value.Vid)), card_offset = string.Join(',', keys.Select(key => key.Key)),
                value = string.Join(',', keys.Select(_ => Open)),
                senderPid = string.Join(',', keys.Select(key => key.Value.Sender)), luckyRefCode = user.GetLuckyRefCode,
                snuid = user.Snid == SNUID.FACEBOOK ? user.Snuid : null,
            });
            foreach (var key in keys) used_.Remove(key.Key);
            // The popup may only have been closed or opened, without new keys.
            claimsMore_ &= used_.Count > 0;
            arrival.Complete();
            isShown = ProcessViralCallback(answer, keys.Select(key => key.Value.Vid), arrival);
        }
        finally
        {
            isClaiming_ = false;
            if (!isShown) arrival.Dispose();
        }
        if (claimsMore_) await ProcessViral();
    }

    /// <param name="sent">The keys that were sent, by their ids: answers may say only that keys were taken.</param>
    /// <returns>Whether what was won is still shown.</returns>
    private bool ProcessViralCallback(ResponsePayload<ProcessViralResponse> answer, IEnumerable<string> sent, Purse.Arrival arrival)
    {
        if (answer.Payload is { luckyCards.Length: > 0 } told) User?.TakeLuckyChest(told);
        if (!answer.Success)
        {
            TW.StatsController.CountV2("debug", 1, "viral", "claim", "failed");
            Claim.Explain(answer);
        }
        if (answer is not { Success: true, Payload: { vid.Length: > 0 } taken })
        {
            if (!claimsMore_) ActionResetLuckyChestUI.Create(true).RunAction();
            Tell();
            return false;
        }
        TellTasks(taken);
        if (taken.vid.Split('_')[0] is not ConstantsDuzu.LUCKY_VIRAL_ID and var kind) ApplyRecieverBonus(kind);
        else foreach (var vid in sent) User?.RemoveInboxUsingVId(vid);
        Tell();
        if (taken is { chipsToGrant: 0, gemsToGrant: 0 })
        {
            if (!claimsMore_) ActionResetLuckyChestUI.Create(false).RunAction();
            return false;
        }
        var claim = ActionOnLuckyChestClaim.Create(taken.chipsToGrant, taken.gemsToGrant, arrival);
        claim.RunAction();
        return claim.IsShown;
    }

    /// <summary>Gives the player the coins for a request that isn't a lucky key.</summary>
    private static void ApplyRecieverBonus(string kind)
    {
        var bonus = ConfigurationController.Instance.ViralConfiguration.ViralConfigurations.Find(viral => $"{viral.viralId}" == kind)?.ReciverBonus.chips ?? 0;
        UserController.Instance.Purse.Gain(new((long)bonus, 0, 0));
    }

    /// <summary>Tells the player who has sent them a lucky key, and offers to send one back.</summary>
    internal void OnKey(LuckyKeyNews news)
    {
        UserController.Instance.FetchPlayerReceipt(false);
        var friend = FriendController.People.getFriendByPid(news.pid);
        var canAnswer = friend != null && HasViralSendCooldownExpired(friend);
        SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
        {
            popupName = "lucky_key_toaster", pid = news.pid, name = news.name, snAvtId = news.avatar, Token = "LUCKY_KEY_CAME", AcceptToken = "LUCKY_SEND_BACK",
            DeclineToken = "LUCKY_LATER",
            primaryCallback = canAnswer ? () => Log.Watch(SendViral(friend!)) : null, secondaryCallback = canAnswer ? () => { } : null,
        });
    }
}

public sealed class ViralFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new LobbyEntry
        {
            Name = "lucky_chest", Place = LobbyPlace.Event, Colour = "teal", FeatureSprite = "Art/chest-lucky", TitleText = "CHEST_LUCKY_TEXT_TOKEN",
            IsThere = () => UserController.GetCurrentUser() is { } user && user.GetLuckyChestName.Length > 0,
            Badge = () => !IsClosedToGuests && ViralController.Instance.CanOpen ? 1 : 0,
            CanShowRedDot = () => !IsClosedToGuests && ViralController.Instance.HasNewKeys,
            Feature = DuzuFeature.LUCKY_CHEST, OnCardClick = ShowLuckyChestPopup,
        },
        new Hears<LuckyKeyNews>(news => ViralController.Instance.OnKey(news)),
    ];

    /// <summary>Whether the player is a guest, and the server gives guests no lucky keys.</summary>
    private static bool IsClosedToGuests => UserController.GetCurrentUser()?.Snid == SNUID.GUEST && !ViralController.Instance.EnableGuestLuckyKeys;

    private static void ShowLuckyChestPopup()
    {
        TW.StatsController.CountV2("button", 1, "lucky_chest");
        if (IsClosedToGuests)
            ActionShowGenericPopup.Create("CHEST_LUCKY_TEXT_TOKEN", "GET_MORE_FRIENDS_TEXT", LoginAccountController.OpenLinkProgressPopup,
                primaryButtonText: "LOGIN_ACCOUNT_LINK_BUTTON", showClose: true).RunAction();
        else ActionShowPopup.Create(POPUPS.LUCKY_CHEST_POPUP).RunAction();
    }

    /// <summary>On the first login of a day, lets the lucky chest invite guests to sign in once more.</summary>
    public override void OnLobbyLoaded()
    {
        if (UserController.GetCurrentUser() is { IsFirstLoginOfTheDay: true }) DuzuCache.FbLoginPopupOnDailyLuckyChestShown = false;
    }

    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) ViralController.Instance.SetViralData(answer.user.Part<LuckyChestLogin>());
    }

    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        if (receipt.inbox_virals is { } keys) UserController.GetCurrentUser()?.UpdateInboxVirals(keys);
        if (receipt.Part<LuckyChestLogin>() is { luckyCards: not null } told) UserController.GetCurrentUser()?.TakeLuckyChest(told);
        ViralController.Instance.Tell();
    }
}
