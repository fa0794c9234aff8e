using System.Collections;
using SkiaSharp;

namespace Duzu;

public sealed partial class GameController
{
    /// <summary>With any server: without an end whoever waits for a receipt that can't be had would see the table being set up for ever.</summary>
    private const int MAX_JOIN_RETRIES = 5;
    private const float RetryPause = 2;

    /// <summary>Starts that waited for a receipt in vain.</summary>
    private int CurrentRetryCount { get; set; }
    private bool CanRetryJoin() => CurrentRetryCount < MAX_JOIN_RETRIES;

    /// <summary>For who started a join: it has been given up.</summary>
    public Action? TryRoomJoinMaxRetryReached { get; set; }

    /// <summary>Joins an online table: that room, or any that fits.</summary>
    public void TryRoomJoin(RuleType ruleType, GameType gameType, long betAmount, SKColor sideColor, string roomId = "", string skipRoomId = "",
        TeamPartnerType partnerType = TeamPartnerType.NONE, RoomJoinFlow flowId = RoomJoinFlow.None, TournamentGameMetaInfo? tournamentGameMetaInfo = null) =>
        StartOnline(new()
        {
            RuleType = ruleType, GameType = gameType, BetAmount = betAmount, RoomId = roomId, SkipRoomId = skipRoomId,
            TeamPartnerType = partnerType, flowId = flowId,
            TournamentMetaInfo = tournamentGameMetaInfo ?? new(),
        }, sideColor);

    /// <summary>Opens a private table.</summary>
    /// <param name="pid">A player to challenge; empty for none.</param>
    public void CreatePrivateRoom(RuleType ruleType, GameType gameType, long betAmount, SKColor sideColor, string pid = "",
        RoomJoinFlow flowId = RoomJoinFlow.None) =>
        StartOnline(new()
        {
            RuleType = ruleType, GameType = GameType.TYPE_PRIVATE, PrivateGameType = gameType, BetAmount = betAmount, ChallengePid = pid, flowId = flowId,
        }, sideColor);

    /// <summary>The game that the server has ready for new players is offered until they have begun one, or until they have finished it.</summary>
    public static bool IsFirstGameToBeFinished => ExperimentController.Variant(ExperimentNames.DUZU_RADICAL_ACTIVE_GF) > 1;

    /// <summary>A game on this device.</summary>
    /// <param name="noOfPlayers">People who share it.</param>
    /// <param name="noOfBots">Computer players beside them.</param>
    public void TryLocalRoomJoin(RuleType ruleType, GameType gameType, int noOfPlayers, int noOfBots, SKColor sideColor,
        IReadOnlyList<string>? playerNames = null)
    {
        TWLogger.Log($"GameController::TryLocalRoomJoin game reset:{Game?.InstanceId}");
        TWLogger.Log($"GameController::TryLocalRoomJoin noOfPlayers: {noOfPlayers} noOfBots: {noOfBots}");
        ResetOldGame();
        DuzuCache.FirstGameLoadDone |= !IsFirstGameToBeFinished;
        tempCacheValues_ = new()
        {
            RuleType = ruleType, GameType = gameType, OfflineGame = true, NoOfPlayers = noOfPlayers, NoOfBots = noOfBots,
            PlayerNames = playerNames ?? [],
        };
        myColor_ = nextColor_ = sideColor;
        serverConnHandler_.ConnectToOfflineServer();
    }

    private void StartOnline(GameStartValues values, SKColor sideColor)
    {
        TWLogger.Log($"GameController::{(values.IsOpeningPrivateTable ? "CreatePrivateRoom" : "TryRoomJoin")} game reset:{Game?.InstanceId}");
        CurrentRetryCount = 0;
        Join(values, sideColor);
    }

    private void Join(GameStartValues values, SKColor sideColor)
    {
        // A receipt that a start had to wait for may bring the block.
        if (UserController.Instance.IsGameBlocked())
        {
            joiningRoom = false;
            Run(ActionShowJailingPopup.Create((JailingPopupType)UserController.Instance.GetJailingPopupType()));
            return;
        }
        serverConnHandler_.ResetWaitForReconnectPrompt();
        ResetOldGame();
        DuzuCache.FirstGameLoadDone |= !IsFirstGameToBeFinished;
        tempCacheValues_ = values;
        myColor_ = nextColor_ = sideColor;
        joiningRoom = true;
        joinStartTime_ = Utils.MillisecondsNow();
        if (!HasReceipt)
        {
            FetchReceiptAndRetry();
            return;
        }
        serverConnHandler_.ConnectToGameServer(Servers.GetLiveServerAddressForGame(0));
    }

    /// <summary>Game servers let nobody in without the server's word for what the player owns.</summary>
    private static bool HasReceipt => UserController.GetCurrentUser() is { Receipt.Length: > 0 };

    private Routine? retry_;

    private void FetchReceiptAndRetry()
    {
        CountDebug("game_start_error", "receipt_error", count: CurrentRetryCount);
        if (CanRetryJoin())
        {
            CurrentRetryCount++;
            retry_ = StartRoutine(RetryJoinWithCooldown());
            return;
        }
        var hasDeclined = HasDeclined;
        ClearLastTryRoomJoin();
        TryRoomJoinMaxRetryReached?.Invoke();
        if (!hasDeclined) Run(ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "LIVESERVER_CONNECTION_ISSUE_TEXT", primaryButtonText: "PRIVACY_OKAY"));
    }

    private IEnumerator RetryJoinWithCooldown()
    {
        yield return Wait.RealSeconds(RetryPause);
        // A login that still runs brings a receipt, and none is given out beside it.
        yield return Wait.Until(() => !SessionController.Instance.OnlineLoginInProgress);
        if (HasReceipt)
        {
            RetryJoin(false);
            yield break;
        }
        UserController.Instance.AddReceiptFetchListener(RetryJoin);
        UserController.Instance.FetchPlayerReceipt(false);
    }

    /// <summary>Also when a new record of the player's may say where to play.</summary>
    internal void RetryJoin(bool failed)
    {
        retry_?.Stop();
        UserController.Instance.RemoveReceiptFetchListener(RetryJoin);
        // The player may have started or left something else meanwhile.
        if (!joiningRoom) return;
        CountDebug("game_start_error", "retry_join");
        Join(tempCacheValues_, myColor_);
    }

    /// <summary>
    /// The player doesn't want the game any more that is being looked for. A server that has been asked may have taken the bet: its table
    /// is joined all the same.
    /// </summary>
    public void GiveUpJoin()
    {
        if (joiningRoom && !serverConnHandler_.IsSocketOpen()) Disconnect(false);
    }

    public void ClearLastTryRoomJoin()
    {
        CurrentRetryCount = 0;
        ResetOldGame();
    }
}
