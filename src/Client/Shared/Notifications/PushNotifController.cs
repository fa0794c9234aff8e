/*
 * Takes each push that the row at the end hears through OnMessage, which drops a repeat, counts
 * the push and gives its data to HandleNotif before any text is shown. HandleNotif finds the type,
 * then either tells the table rows of quest progress or counts the message and passes it on as a
 * gift, an invitation, an inventory popup or a room link. A push shown on the desktop goes through
 * HandleNotif a second time when pressed, so whatever acts on arrival must bear being repeated.
 */
namespace Duzu;

/// <summary>
/// Messages from the game's makers, which come while the game is open. They show in the game or, when another window is in front, on the desktop.
/// Some show nothing and only tell the game something. A message's link is followed when the message is pressed.
/// </summary>
public sealed class PushNotifController : AbstractController<PushNotifController>
{
    private const float Stays = 6;
    private const string Device = "desktop";
    /// <summary>
    /// Transactions of the gifts passed on so far. Coins and cash share the set, and nothing is
    /// taken out of it.
    /// </summary>
    private readonly HashSet<string> granted_ = [];

    public void OnMessage(PushMessage push)
    {
        // Only the latest name is kept: A, A is handled once, but A, B, A handles A twice.
        if (DuzuCache.LastPush == push.name) return;
        DuzuCache.LastPush = push.name;
        TW.StatsController.CountV2("push_notif", 1, "received", push.name, Application.HasFocus ? "in_front" : "behind");
        // Stands before the checks below, so a push without text, or one that comes while
        // notifications are off, still takes effect.
        HandleNotif(push.data, clicked: false);
        if (push.text.Length == 0 || !DuzuCache.NotificationEnabled) return;
        if (Application.HasFocus) PopupController.Instance.ShowToast(push.text, Stays);
        else
            TW.TWSDK.LNInstance.Service.Show(LanguageManager.Instance.GetText(push.title), LanguageManager.Instance.GetText(push.text),
                () => TW.TWSDK.Instance.EnqueueOnMainThread(() =>
                {
                    Application.ComeForward();
                    // The same data ran on arrival with clicked false; only this pass follows the
                    // link and reaches the cases that ask for a press.
                    HandleNotif(push.data, clicked: true);
                }));
    }

    /// <param name="data">Texts by the keys of <see cref="PushKeys"/>; what can't be read is passed over.</param>
    /// <param name="clicked">Whether the player has pressed it.</param>
    public void HandleNotif(IReadOnlyDictionary<string, string> data, bool clicked)
    {
        string Of(string key) => data.GetValueOrDefault(key, "");
        // An empty value counts as a missing one: an empty NewType with Type "7" gives "7", and
        // neither gives "0".
        var type = Of(PushKeys.NewType) is { Length: > 0 } newer ? newer : Of(PushKeys.Type) is { Length: > 0 } plain ? plain : "0";
        if (type == PushNotifType.QUEST_PROGRESS)
        {
            OnQuestProgress(Of(PushKeys.QuestTaskId), Of(PushKeys.QuestTaskProgress));
            return;
        }
        sendPNInteractStat(data, type);
        if (clicked)
        {
            DeviceInfoController.Instance.SetDauSource("push_notif", type);
            if (Of(PushKeys.Link) is { Length: > 0 } link) ApplicationController.Instance.setAppLaunchURI(link);
        }
        // A message of the new form ends here: it has been counted and its link handed over, but
        // no lapser mark, gift or invitation is read from it.
        if (Of(PushKeys.IsNewForm).Equals("true", StringComparison.OrdinalIgnoreCase)) return;
        var param1 = Of(PushKeys.Param1);
        // Goes by the ending, so the start of the mark may vary. It depends on neither type nor
        // press, so arrival alone can offer the gift.
        if (param1.EndsWith(PushKeys.Lapser, StringComparison.Ordinal)) LapserNotifRewardController.Instance.OnLapserPushNotifInteract(param1);
        switch (type)
        {
            // A clip that was counted: the ladder and the treasure trail hear of it as if the router had said so.
            case PushNotifType.PUSH_NOTIF_CHIPS_GIFT when IsOfClip(param1, Of(PushKeys.Param9)): RouterMessages.Tell("PN", "DATA", Records.ToNode(data)); break;
            // Must stay below the clip case, as it matches every gift of chips.
            case PushNotifType.PUSH_NOTIF_CHIPS_GIFT or PushNotifType.GEMS_GRANT: OnGrant(type, param1); break;
            case PushNotifType.PUSH_NOTIF_INVITE:
                TW.StatsController.CountV2("push_notif_interact", 1, "success", "invite_notification");
                processInvite(param1, Of(PushKeys.Param2), Of(PushKeys.Param9), Of(PushKeys.Param3), Of(PushKeys.Param5), clicked);
                break;
            case PushNotifType.EMOJI_REVAMP when clicked:
                // Outside the lobby only this flag is set, and no inventory is opened here.
                InventoryController.Instance.CanAutoPopupEmoji = true;
                if (SceneController.Instance.IsInLobby()) InventoryController.Instance.CheckAndShowInventory();
                break;
            // The guard covers both types, so arrival alone opens no room.
            case PushNotifType.PUSH_NOTIF_VCR_ONLINE_ROOM or PushNotifType.PUSH_NOTIF_VCR_SPEAKING_ROOM when clicked:
                LinkRoutes.Follow(new Dictionary<string, string> { ["vc_url"] = "roomId-v-" + param1 });
                break;
        }
    }

    /// <summary>Tells that a friend has helped with a quest's task. It shows as at a table.</summary>
    private static void OnQuestProgress(string taskId, string progress)
    {
        if (taskId.Length == 0 || !int.TryParse(progress, System.Globalization.CultureInfo.InvariantCulture, out var reached)) return;
        TellQuestProgress(taskId, reached);
    }

    internal static void TellQuestProgress(string taskId, int reached)
    {
        foreach (var row in FeatureList.Rows<ITableRow>())
            row.Hear(new QuestNotificationPacket { Pid = DuzuCache.Pid, TaskId = taskId, TaskProgress = reached });
    }

    /// <summary>
    /// Param9 must have text, and then either test is enough. "gift;ann|t7|0|x" passes the first,
    /// as its third field, where OnGrant finds the amount, is "0"; with only three fields it would
    /// not.
    /// </summary>
    private static bool IsOfClip(string param1, string param9) =>
        param9.Length > 0 && (param1.Split('|') is [_, _, "0", _, ..] || JSONNode.ParseOrNone(param9).Has("cashTreasureTrail"));

    /// <summary>
    /// Shows a gift of coins or cash, told as "gift;sender|transaction|amount|...". The same gift may be told several times, and shows once.
    /// </summary>
    private void OnGrant(string type, string param1)
    {
        // "1;ann|t7|500|x" gives sender "ann", transaction "t7" and amount "500". Add comes last,
        // so a malformed text marks nothing; it returns false when the press repeats what arrival
        // has told.
        if (param1.Split(';') is not [_, var details, ..] || details.Split('|') is not [var sender, var transaction, var told, _, ..]
            || !granted_.Add(transaction))
            return;
        TW.StatsController.CountV2("debug", 1, "push_notif", transaction, $"{Utils.MillisecondsNow()}");
        // An unreadable amount becomes 0, and the gift is still passed on.
        var amount = long.TryParse(told, System.Globalization.CultureInfo.InvariantCulture, out var number) ? number : 0;
        ActionController.Instance.RunActionOnCondition(ActionShowCoinsCashUpdate.Create(type == PushNotifType.PUSH_NOTIF_CHIPS_GIFT
            ? new CoinsUpdateInfo(type, amount, transaction, sender)
            : new CashUpdateInfo(type, amount, transaction, sender)), SceneController.Instance.IsLobbyLoaded);
    }

    /// <param name="param3">"|time|bet||rule||needs an update|add-on|private".</param>
    /// <param name="param5">Who invites.</param>
    private static void processInvite(string roomId, string liveServerAddress, string sslLiveServerAddress, string param3, string param5, bool clicked)
    {
        // "|1000|50||2||true|0|false" gives time 1000, bet 50, rule 2, an update needed, add-on 0
        // and a table that isn't private. Fewer than nine fields, or no inviter, drops the
        // invitation.
        if (param3.Split('|') is not [_, var time, var bet, _, var rule, _, var needsUpdate, var addOn, var isPrivate, ..] || param5.Length == 0) return;
        TW.StatsController.CountV2("invite", 1, "challenge_invite_pn_received", param5, roomId, time);
        // What can't be read becomes 0. A time of 0 also skips the check for invitations seen
        // before.
        static long Number(string text) => long.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, out var number) ? number : 0;
        var friend = FriendController.People.getFriendByPid(param5);
        var invite = new InviteStatus
        {
            friendPid = param5, senderName = friend?.Name ?? "", senderAvatar = friend?.SnAvatarId ?? 0, roomId = roomId, serverAddr = liveServerAddress,
            sslAddr = sslLiveServerAddress, timeInMs = Number(time),
            rule_type = (int)Number(rule), gameType = (int)GameType.TYPE_1v1, betAmount = Number(bet), showUpdate_ = needsUpdate == "true",
            communicationAddOn = (int)Number(addOn), isPrivateTable = isPrivate == "true",
        };
        FriendController.People.Invite(invite);
        // A pressed invitation from a friend goes straight to joining, past the seen check, where
        // its arrival may already have left its time.
        SliderNotificationController.Instance.QueueInGameNotification(invite, autoAccept: clicked);
        var coins = UserController.GetCurrentUser()?.Coins ?? 0;
        // Only counts how the invitation stands, and holds nothing back: 300 coins against a bet
        // of 500 count as "not_enough_chips".
        TW.StatsController.CountV2("game_join", 1, "push_notif_invite",
            invite.betAmount < 1 ? "invalid_bet" : coins < invite.betAmount ? "not_enough_chips" : "success", bet);
    }

    private static void sendPNInteractStat(IReadOnlyDictionary<string, string> data, string type)
    {
        // Bars and commas separate the fields of statistics.
        static string Clean(string text) => text.Replace(',', '-').Replace('|', '-');
        string Of(string key) => Clean(data.GetValueOrDefault(key, ""));
        if (JSONNode.ParseOrNone(data.GetValueOrDefault(PushKeys.ExtraData, "")) is { IsObject: true } extra)
            TW.StatsController.CountV2("push_notif_interact", 1, Clean(extra["type"].Text), Clean(extra["path"].Text), Clean(extra["trackingData"].Text));
        TW.StatsController.CountV2("push_notif_interact", 1, data.GetValueOrDefault(PushKeys.Path, ""), Of(PushKeys.Param1), Of(PushKeys.Param3),
            Of(PushKeys.Param4), Of(PushKeys.Param5));
        var (param1, param5) = (data.GetValueOrDefault(PushKeys.Param1, ""), data.GetValueOrDefault(PushKeys.Param5, ""));
        if (type == PushNotifType.PUSH_NOTIF_INVITE) TW.StatsController.CountV2("push_notif_interact", 1, "success", "invite_notification");
        // A win message with at least three fields is counted here and ends; with fewer it goes on
        // under the name "win_notification".
        if (type == PushNotifType.PUSH_NOTIF_WIN && data.GetValueOrDefault(PushKeys.Param3, "").Split('|') is [_, var what, var whose, ..])
        {
            TW.StatsController.CountV2("push_notif_interact", 1, "join", what, Device, "", whose);
            return;
        }
        // Gifts go by the text before the first "&", so "7&x" gives "bank_gift". A type without a
        // name here ends at the check below.
        var name = type switch
        {
            PushNotifType.PUSH_NOTIF_INVITE => "invite_notification",
            PushNotifType.PUSH_NOTIF_WIN => "win_notification",
            PushNotifType.PUSH_NOTIF_INSTALL => "install_notification",
            PushNotifType.PUSH_NOTIF_ONLINE => "online_notification",
            PushNotifType.PUSH_NOTIF_CHIPS_GIFT or PushNotifType.GEMS_GRANT => param1.Split('&')[0] switch
            {
                "1" => "offerwall_ironSource",
                "2" => "offerwall_tapjoy",
                _ => "bank_gift",
            },
            PushNotifType.PUSH_NOTIF_VCR_ONLINE_ROOM => "vcr_speaking_notif",
            PushNotifType.PUSH_NOTIF_VCR_SPEAKING_ROOM => "vcr_online_notif",
            _ => "",
        };
        if (name.Length == 0) return;
        TW.StatsController.CountV2("push_notif_interact", 1, "join", name, Device, name.StartsWith("vcr_", StringComparison.Ordinal) ? param1 : param5);
        // Gifts and rooms have names with other endings, so they miss this second count.
        if (name.EndsWith("_notification", StringComparison.Ordinal)) TW.StatsController.CountV2("push_notif", 1, "interact", name, "success", Device, param5);
    }
}

public static partial class DuzuCache
{
    internal static string LastPush { get => lastPush_.Value; set => lastPush_.Value = value; }
    private static readonly CacheValue<string> lastPush_ = Text(PerPlayer("tw:t:lastPush", wasShared: true));
}

public sealed class PushesFeature : Feature
{
    /// <summary>
    /// The controller is looked up when a push comes, not when the rows are listed.
    /// </summary>
    public override IEnumerable<object> Rows => [new Hears<PushMessage>(push => PushNotifController.Instance.OnMessage(push))];
}
