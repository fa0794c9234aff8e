using SkiaSharp;

namespace Duzu;

// The same table again, and ways to another one.
public sealed partial class GameController : IRoomSwitcher
{
    private const int FewestPlayers = 2;

    Match? IRoomSwitcher.Match => Game;
    void IRoomSwitcher.TryRoomJoin(RuleType rule, GameType gameType, long betAmount, SKColor sideColor, RoomJoinFlow flowId) =>
        TryRoomJoin(rule, gameType, betAmount, sideColor, flowId: flowId);
    void IRoomSwitcher.Disconnect(bool goToLobby) => Disconnect(goToLobby);
    bool IRoomSwitcher.IsJoiningRoom(string roomId) => IsJoiningRoom() && Start.RoomId == roomId;
    string IRoomSwitcher.CurrentRoomId => Game?.RoomId ?? "";
    bool IRoomSwitcher.IsRematchGame => FlowId == RoomJoinFlow.Rematch && (Game != null || IsJoiningRoom());
    bool IRoomSwitcher.IsTournamentRoom => isTournamentRoom();

    private void RegisterRematchHandlers()
    {
        Handle<RejoinPacket>(_ => ProcessRejoinPacket());
        Handle<ReplaceWithBotMessage>(ProcessReplaceWithBot);
    }

    private void ProcessReplaceWithBot(ReplaceWithBotMessage packet)
    {
        if (packet.pid == Pid) Run(ActionShowReplaceWithBotPopup.Create(packet.timer));
    }

    /// <summary>Ends the match when the server doesn't take the player back into its room.</summary>
    private void ProcessRejoinPacket()
    {
        var wantedRematch = FlowId == RoomJoinFlow.Rematch;
        DisconnectInternal(forced: true, goToLobby: false, GameExitType.REJOIN);
        var inLobby = SceneController.Instance.IsInLobby();
        if (inLobby && wantedRematch) RematchPlugin.ShowRematchFailurePopup();
        else InLobby(() => Tell("ERROR_POPUP_TITLE", "GAME_UNAVAILABLE"));
        if (!inLobby) GoBack();
    }

    /// <summary>Tells something in the lobby, at once or as soon as the player is there. Newcomers hear it where they choose their first game.</summary>
    internal static void InLobby(Action tell)
    {
        if (SceneController.Instance.IsInLobby() || StartScreen.IsShown) tell();
        else SceneController.Instance.QueueActionOnSceneLoad(SceneController.LOBBY_SCENE_NAME, tell);
    }

    internal static void Tell(string title, string message) =>
        Run(ActionShowGenericPopup.Create(title, message, primaryButtonText: "PRIVACY_OKAY", showClose: true, secondaryActionOnClose: true));

    public void SendReplaceWithBotPacket(bool replace) => SendPacket(new ReplaceWithBotPacket(Pid, replace), -1);
    public void SendAutoPlayOffRequest() => SendPacket(new AutoPlayOffPacket(), -1);
    /// <summary>
    /// Tells the table that a player is removed. When several people share this device, the removed player's own line says so: the first player's may be gone.
    /// </summary>
    public void SendPlayerKickPacket(string pid) => SendPacket(new PlayerKickPacket(pid), Game?.GetPlayerById(pid)?.Index ?? -1);

    public bool AmIHost() => Game is { } game && game.IsPrivate() && game.AmIHost();
    public long GetBetAmount() => Game?.BetAmount ?? 0;
    public string GetPrivateKey() => Game?.PrivateRoomKey ?? "";

    /// <summary>Whether the host of a private table may start, once enough people sit at it.</summary>
    public bool CanShowStartButton()
    {
        if (Game is not { } game || !game.IsPrivate() || game.IsActive()) return false;
        var kind = (GameType)game.PrivateGameType;
        var fewest = kind == GameType.TYPE_2v2 && GameTypeConfiguration.Packed.Modes.TryGetValue(kind, out var mode) && mode.MinPlayers > 0
            ? mode.MinPlayers
            : FewestPlayers;
        return game.GetSeatedPlayers() >= fewest;
    }

    void IRoomSwitcher.ShowSwitchTablePopup(RoomInvitation invitation)
    {
        // Who can't pay the other table's bet hears it before they leave this table. The seat knows what the player has now.
        var coins = Game is { IsOfflineGame: false } && GetMyPlayer() is { } seat ? seat.Coins : UserController.GetCurrentUser()?.Coins ?? 0;
        if (coins < invitation.BetAmount && !invitation.CanLowerBet)
        {
            Run(ActionShowInsufficientFundsPopup.Create(ItemTypes.Coins, invitation.BetAmount, true, "switch_table"));
            return;
        }
        var isInvited = FriendController.People.IsInvitedTo(invitation.RoomId);
        AskToLeave(() =>
        {
            // While the player was reading what it costs, the friend may have begun, or others have come.
            if (isInvited && !FriendController.People.IsInvitedTo(invitation.RoomId))
            {
                Toast.Show("INVITE_TOO_LATE");
                return;
            }
            if (UserController.GetCurrentUser() is { } user)
                (user.InviteLiveServerAddress, user.InviteSslServerAddress) = (invitation.Address, invitation.SslAddress);
            CheckAndSwitchRooms(invitation.RoomId, "", invitation.BetAmount, invitation.Rule, invitation.Type, RoomJoinFlow.None);
        }, forTable: true);
        TW.StatsController.CountV2("popup", 1, "switch_table", "show");
    }

    void IRoomSwitcher.OnPrivateTableError(bool firePopup, bool isUnanswered) => Run(ActionOnPrivateTableError.Create(firePopup, isUnanswered));
    void IRoomSwitcher.ShowInsufficientCoins(long betAmount, string context) =>
        EarlyPayerIapController.Instance.ShowInsufficientCoins(betAmount, context);

    /// <summary>The text of an invitation, with what a friend needs to find the table.</summary>
    public string GetInviteString() =>
        UserController.GetCurrentUser() == null
            ? ""
            : LanguageManager.Instance.GetText("SHARE_PRIVATE_TABLE",
                ("LINK", PromoController.GenerateReferralLink(UserController.GetCurrentUser()!.PromoCode, GetPrivateKey())), ("CODE", GetPrivateKey()));

    /// <summary>Copies the invitation: there is no share sheet on the desktop.</summary>
    public void StartShare()
    {
        SoundManager.Instance.PlayClickSound();
        Application.Clipboard = GetInviteString();
    }
}
