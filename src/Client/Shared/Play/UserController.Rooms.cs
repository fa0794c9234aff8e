using System.Collections;
using System.Globalization;

namespace Duzu;

public sealed class RoomFeature : Feature
{
    public override void AddLoginParams(Dictionary<string, string> form) => UserController.AskForRoom(form);
    public override void OnLogin(UserGetResponse answer) => UserController.Instance.TakeRooms(answer);
}

/// <summary>Ways back into a game: the code of a private table, an invitation, a game that was interrupted.</summary>
public sealed partial class UserController
{
    private const string ThroughCode = ConstantsDuzu.JOIN_THROUGH_CODE, ThroughLink = ConstantsDuzu.JOIN_THROUGH_LINK, FromServer = "server_sent";

    /// <summary>The name of the way into a table by a friend's invitation.</summary>
    internal const string ThroughInvite = "game_invite";

    private const int LoadingTime = 10, LookAgain = 1;

    private UserGetRoomInfo? m_OldRoomInfo;

    /// <summary>The code of a private table that a login has asked about.</summary>
    private static string codeSent_ = "";

    /// <summary>The way to tables and to the present match; null until the game has set it up.</summary>
    public IRoomSwitcher? RoomSwitcher { get; set; }

    internal static void AskForRoom(Dictionary<string, string> form)
    {
        if (DuzuCache.PrivateRoomCode.Length > 0) form["privateRoomKey"] = codeSent_ = DuzuCache.PrivateRoomCode;
        DuzuCache.PrivateRoomCode = "";
    }

    public bool canProcessInviteInLoadingScene() => ExperimentController.Variant(ExperimentNames.DUZU_FTUE_V3_START_SCREEN) > 1;

    /// <summary>Follows a link with the code of a private table. On the very first start the code waits for the login.</summary>
    public void OnPrivateInvite(string code)
    {
        if (!DuzuCache.FirstLaunch || canProcessInviteInLoadingScene()) GetPrivateTableInfo(code);
        else DuzuCache.PrivateRoomCode = code;
    }

    public void CheckAndInitiatePrivateJoin()
    {
        if (DuzuCache.PrivateRoomCode.Length == 0) return;
        GetPrivateTableInfo(DuzuCache.PrivateRoomCode);
        DuzuCache.PrivateRoomCode = "";
    }

    /// <param name="code">The code of a private table.</param>
    /// <param name="isWanted">Asked when the answer comes: false when the player has given up by then. Null where they can't give up.</param>
    public void GetPrivateTableInfo(string code, Func<bool>? isWanted = null)
    {
        if (user_ != null) Log.Watch(Ask());

        async Task Ask()
        {
            var answer = await Server.Call<PrivateTableInfoResponse>("/user/getPrivateTableInfo", new { code, client_version = DuzuCache.ClientVersion },
                validateChecksum: false);
            OnPrivateTableInfoComplete(answer, isWanted?.Invoke() != false);
        }
    }

    private void OnPrivateTableInfoComplete(ResponsePayload<PrivateTableInfoResponse> answer, bool isWanted)
    {
        TW.StatsController.CountV2("popup", 1, "getPrivateTableInfoCallback", answer.Success ? "success" : "failed");
        if (user_ == null || !IsCurrent || !isWanted) return;
        if (answer.Success && answer.Payload is { Error: false } table)
        {
            ProcessPrivateTableJoin(table.roomId, table.inviteLiveServerAddress, table.inviteSslServerAddress, (RuleType)table.ruleType, table.betAmount,
                ThroughCode, (GameType)table.gameType, table.canLowerPrivateBet);
            return;
        }
        var announcement = answer is { Success: false, ResponseCode: 500, Payload: { } refused } ? Records.Read<PromoData>(refused.popupData) : null;
        // Our own message says more than an announcement whose texts aren't known.
        var isSaid = announcement != null && TWLanguageManager.Instance.KnownOr(announcement.title, "").Length > 0;
        if (isSaid) FeatureList.Tell(feature => feature.OnRefused(announcement!));
        RoomSwitcher?.OnPrivateTableError(!isSaid, answer.ErrorCode == NetworkController.RETURN_CODE_HOST_UNREACHABLE);
        if (!answer.Success) TW.StatsController.CountV2("popup", 1, "join_private_popup", "error");
    }

    public void ProcessPrivateTableJoin(string roomId, string address, string sslAddress, RuleType type, long betAmount, string joiningVia,
        GameType gameType, bool bypassCoinAmtCheck)
    {
        if (user_ is not { } model || RoomSwitcher is not { } rooms) return;
        if (roomId.Length == 0 || betAmount == -1 || type == RuleType.NONE || address.Length == 0 && sslAddress.Length == 0)
        {
            // Whoever entered a code waits for an answer.
            rooms.OnPrivateTableError(true);
            return;
        }
        // On a slow line, whoever presses again would begin anew each time, and never arrive.
        if (rooms.IsJoiningRoom(roomId)) return;
        var isBetTooHigh = !bypassCoinAmtCheck && checkMaxBetLimitGameType(betAmount, type, gameType);

        // Whoever plays is asked first.
        if (SceneController.Instance.isGameScene() || !SceneController.Instance.IsInLobby() && !canProcessInviteInLoadingScene())
        {
            if (!CanLeaveGameFor(rooms, roomId)) return;
            if (isBetTooHigh) ShowLevelPopup(roomId);
            else rooms.ShowSwitchTablePopup(new(roomId, type, gameType, betAmount, address, sslAddress, bypassCoinAmtCheck));
            return;
        }
        if (!bypassCoinAmtCheck && IsInsufficientCurrency(ItemTypes.Coins, betAmount))
        {
            TW.StatsController.CountV2("popup", 1, "join_private_popup", "error");
            if (joiningVia == ThroughLink) StartRoutine(RefuseInLobby(rooms, betAmount));
            else Refuse(rooms, betAmount, joiningVia);
            return;
        }
        if (isBetTooHigh)
        {
            rooms.OnPrivateTableError(false);
            ShowLevelPopup(roomId);
            return;
        }
        // Set only now: the next game, whichever it is, tries these addresses first.
        (model.InviteLiveServerAddress, model.InviteSslServerAddress) = (address, sslAddress);
        rooms.CheckAndSwitchRooms(roomId, ThroughCode, betAmount, type, joiningVia == ThroughInvite ? gameType : GameType.TYPE_PRIVATE, RoomJoinFlow.None);
        Log.Watch(CoverLobby(rooms, roomId));
    }

    private bool IsOnTheWayTo(string roomId) => IsCurrent && RoomSwitcher?.IsJoiningRoom(roomId) == true;

    private async Task CoverLobby(IRoomSwitcher rooms, string roomId)
    {
        for (; IsOnTheWayTo(roomId); await Tween.Call(LookAgain, static () => { }))
            // While a popup asks the player something they aren't waiting yet.
            if (!PopupController.Instance.IsAnyPopupActive()) ActionShowInviteLoadingLayer.Create(2 * LookAgain).RunAction();
        if (!IsCurrent || rooms.Match != null) return;
        // However it ended, without a table the lobby is free, and the player can type another code.
        ActionShowInviteLoadingLayer.Create(0).RunAction();
        rooms.OnPrivateTableError(false);
        // The computer may have ended the interrupted game in the player's place, which has changed their purse.
        FetchPlayerReceipt(fromLobby: true);
    }

    /// <summary>Waits until the table has let the player in, or there is no way to it.</summary>
    internal async Task ArriveAt(string roomId)
    {
        while (IsOnTheWayTo(roomId)) await Tween.Call(LookAgain, static () => { });
    }

    private static void Refuse(IRoomSwitcher rooms, long betAmount, string joiningVia)
    {
        rooms.OnPrivateTableError(false);
        rooms.ShowInsufficientCoins(betAmount, joiningVia == ThroughInvite ? ThroughInvite : "bet_screen");
    }

    /// <summary>Says in the lobby that the player can't pay a table's bet: a link can be followed before the lobby is there.</summary>
    private static IEnumerator RefuseInLobby(IRoomSwitcher rooms, long betAmount)
    {
        yield return Wait.Until(SceneController.Instance.IsLobbyLoaded);
        Refuse(rooms, betAmount, ThroughLink);
    }

    private static bool CanLeaveGameFor(IRoomSwitcher rooms, string roomId) =>
        SceneController.Instance.IsInGame() && rooms.CurrentRoomId != roomId && !rooms.IsTournamentRoom;

    private static void ShowLevelPopup(string roomId)
    {
        if (SceneController.Instance.IsInGame()) TW.StatsController.CountV2("popup", 1, "private_table_restricted", "show", roomId, "your level is too low");
        ActionController.Instance.RunAction(ActionShowGenericPopup.Create("PB_INFO_TOKEN", "LEVEL_LOW", primaryButtonText: "PRIVACY_OKAY", showClose: true,
            secondaryActionOnClose: true));
    }

    /// <summary>Whether the bet of a private table is none of those that the player's level opens.</summary>
    public bool checkMaxBetLimitGameType(long betAmount, RuleType ruleType, GameType gameType) =>
        gameType == GameType.TYPE_PRIVATE && checkMaxBetLimit(betAmount, ruleType);

    public bool checkMaxBetLimit(long betAmount, RuleType ruleType) =>
        ExperimentController.Variant(ExperimentNames.MAX_BET_PRIVATE_TABLE) == 2
        && user_?.BetConfigs.GetValueOrDefault($"{(int)ruleType}_{(int)GameType.TYPE_PRIVATE}") is { } bets && !bets.BetAmount.Contains(betAmount);

    /// <summary>The rooms that a login names: one the player was invited to, and one whose game was interrupted.</summary>
    internal void TakeRooms(UserGetResponse data)
    {
        CheckRoomJoinInfo(data);
        m_OldRoomInfo = data.OldRoomInfo;
        if (data.OfflineUser) return;
        // The server has said nothing of the code: the lobby asks once more, and tells the player what comes of it.
        if (data.RoomInfo == null && codeSent_.Length > 0) DuzuCache.PrivateRoomCode = codeSent_;
        codeSent_ = "";
    }

    private void CheckRoomJoinInfo(UserGetResponse data)
    {
        if (data.RoomInfo is { RoomId.Length: > 0 } room && HasAddress(room)) StartRoutine(JoinWhenPossible(room));
    }

    private IEnumerator JoinWhenPossible(UserGetRoomInfo room)
    {
        yield return Wait.Until(() => SceneController.Instance.IsInLobby() || canProcessInviteInLoadingScene());
        ProcessPrivateTableJoin(room.RoomId, room.LiveServerAddress, room.SslLiveServerAddress, room.RType, room.BetAmount, ThroughLink, room.GType, false);
    }

    private static bool HasAddress(UserGetRoomInfo room) => room.LiveServerAddress.Length > 0 || room.SslLiveServerAddress.Length > 0;

    public void CheckAndShowOldRoomJoinPopUp()
    {
        if (m_OldRoomInfo is not { } room) return;
        m_OldRoomInfo = null;
        CheckOldRoomJoinInfo(room);
    }

    /// <summary>Asks for an interrupted game. The lobby counts as entered once there is an answer, whatever it is.</summary>
    public async Task TryGetRoomData()
    {
        var isLate = false;
        var answer = await Server.Insist(() =>
            Server.Call<UserGetRoomInfo>("/user/getOldRoomInfo", new { client_version = DuzuCache.ClientVersion }, validateChecksum: false), unheard: () =>
        {
            isLate = true;
            ActionMarkLobbyStatus.Create().RunAction();
        });
        // Who plays again by then is asked when they're back in the lobby.
        if (answer.Success && IsCurrent && SceneController.Instance.IsInLobby()) CheckOldRoomJoinInfo(answer.Payload, isLate);
        ActionMarkLobbyStatus.Create().RunAction();
    }

    /// <summary>Offers to go back to an interrupted game; each room once.</summary>
    /// <param name="isLate">Whether the answer has come late: the offer shows at once, and doesn't wait for its turn.</param>
    public void CheckOldRoomJoinInfo(UserGetRoomInfo? roomInfo, bool isLate = false)
    {
        if (RoomSwitcher is not { IsRematchGame: false } || roomInfo is not { RoomId.Length: > 0 } || roomInfo.RoomId == DuzuCache.LastGameRoom
            || !HasAddress(roomInfo))
            return;
        TW.StatsController.CountV2("debug", 1, "old_room_rejoin", "open");
        DuzuCache.LastGameRoom = roomInfo.RoomId;
        var offer = ActionShowGenericPopup.Create("REJOIN_TITLE", "REJOIN_MESSAGE", () => JoinRoom(roomInfo, RoomJoinFlow.None),
            () => TW.StatsController.CountV2("debug", 1, "old_room_rejoin", "close"), "BACK_TO_GAME", showClose: true, secondaryActionOnClose: true);
        offer.UpdatePopUpProps("REJOIN_POPUP", (int)QueueShowPriority.HIGH, 88, shouldQForShow: !isLate);
        ActionController.Instance.RunActionInNextFrame(offer);
    }

    public void JoinRoom(UserGetRoomInfo roomInfo, RoomJoinFlow flowId)
    {
        ActionController.Instance.RunAction(ActionShowInviteLoadingLayer.Create(LoadingTime));
        DuzuCache.LastGameRoom = "";
        if (user_ is not { } model || RoomSwitcher is not { } rooms || !HasAddress(roomInfo) || roomInfo.RoomId.Length == 0) return;
        if (SceneController.Instance.IsInLobby())
        {
            if (roomInfo.RType == RuleType.NONE || roomInfo.BetAmount == -1) return;
            (model.InviteLiveServerAddress, model.InviteSslServerAddress) = (roomInfo.LiveServerAddress, roomInfo.SslLiveServerAddress);
            rooms.CheckAndSwitchRooms(roomInfo.RoomId, FromServer, roomInfo.BetAmount, roomInfo.RType, roomInfo.GType, flowId);
            Log.Watch(CoverLobby(rooms, roomInfo.RoomId));
            TW.StatsController.CountV2("debug", 1, "old_room_rejoin", roomInfo.RoomId, roomInfo.BetAmount.ToString(CultureInfo.InvariantCulture));
        }
        else if (CanLeaveGameFor(rooms, roomInfo.RoomId))
            rooms.ShowSwitchTablePopup(new(roomInfo.RoomId, roomInfo.RType, GameType.TYPE_PRIVATE, roomInfo.BetAmount, roomInfo.LiveServerAddress,
                roomInfo.SslLiveServerAddress));
    }
}
