using System.Collections;
using SkiaSharp;

namespace Duzu;

/// <summary>The game that the player has asked for last: how its table is found, and what it takes to ask for it again.</summary>
public sealed class GameStart(GameController match, GameConnectionHandler link)
{
    /// <summary>
    /// With any server: without an end whoever waits for a receipt that can't be had would see the table being set up for ever. Each asks for it
    /// several times.
    /// </summary>
    private const int MAX_JOIN_RETRIES = 2;
    private const float RetryPause = 2;
    private static readonly SKColor noColor_ = new(255, 0, 0);

    private long began_;
    /// <summary>Starts that waited for a receipt in vain.</summary>
    private int retries_;
    private Routine? retry_;

    public GameStartValues Values { get; private set; } = new();
    /// <summary>An online table is being looked for.</summary>
    public bool IsJoining { get; private set; }
    /// <summary>The game was chosen before it was known where it is played.</summary>
    public bool HasNoServer => IsJoining && link.GetAddressToCurrentConnection().Length == 0;
    /// <summary>The player has left before it was answered, and nothing can have been paid for it: an answer counts, but silence ends it.</summary>
    public bool IsUnwanted { get; private set; }
    /// <summary>Milliseconds since the player has asked for it.</summary>
    public long Age => Utils.MillisecondsNow() - began_;

    public SKColor Color { get; private set; } = noColor_;
    /// <summary>As in this game, or as the player has chosen since.</summary>
    public SKColor NextColor { get; set; } = noColor_;

    /// <summary>The game that the server has ready for new players is offered until they have begun one, or until they have finished it.</summary>
    public static bool IsFirstGameToBeFinished => ExperimentController.Variant(ExperimentNames.DUZU_RADICAL_ACTIVE_GF) > 1;

    /// <summary>Game servers let nobody in without the server's word for what the player owns.</summary>
    public static bool HasReceipt => UserController.GetCurrentUser() is { Receipt.Length: > 0 };

    /// <summary>At a private table the seats have their colours, and everybody sees the same ones.</summary>
    internal void TakeColorOf(int seat)
    {
        if (match.Game is { HostPid.Length: > 0 } game && game.IsPrivate() && seat >= 0) Color = ConstantsDuzu.GameColorOrder[seat];
    }

    internal void Reset()
    {
        (Values, Color, began_, IsJoining, IsUnwanted) = (new(), noColor_, 0, false, false);
        UserController.Instance.ReceiptFetched.Remove(RetryJoin);
    }

    /// <summary>A table has let the player in, or nobody looks for one any more.</summary>
    internal void End() => IsJoining = IsUnwanted = false;

    private void Begin(GameStartValues values, SKColor color)
    {
        match.ResetOldGame();
        (Values, Color, NextColor) = (values, color, color);
    }

    internal void BeginHere(GameStartValues values, SKColor color)
    {
        Begin(values, color);
        link.ConnectToOfflineServer();
    }

    internal void BeginOnline(GameStartValues values, SKColor color)
    {
        retries_ = 0;
        Join(values, color);
    }

    private void Join(GameStartValues values, SKColor color)
    {
        // A receipt that a start had to wait for may bring the block.
        if (UserController.Instance.IsGameBlocked())
        {
            End();
            ActionShowJailingPopup.Create((JailingPopupType)UserController.Instance.GetJailingPopupType()).RunAction();
            return;
        }
        link.ResetWaitForReconnectPrompt();
        Begin(values, color);
        (IsJoining, began_) = (true, Utils.MillisecondsNow());
        if (HasReceipt)
        {
            link.ConnectToGameServer(match.Servers.GetLiveServerAddressForGame(0));
            return;
        }
        // Meanwhile the last table could still say something, which isn't of this game.
        link.Disconnect();
        link.Close();
        FetchReceiptAndRetry();
    }

    internal void FetchReceiptAndRetry()
    {
        Count("receipt_error", retries_);
        if (retries_ < MAX_JOIN_RETRIES)
        {
            retries_++;
            retry_ = match.StartRoutine(RetryJoinWithCooldown());
            return;
        }
        var hasDeclined = match.HasDeclined;
        ClearLastTryRoomJoin();
        match.TryRoomJoinMaxRetryReached.Tell();
        if (!hasDeclined) Claim.ExplainSilence();
    }

    private static void Count(string phylum, int count = 1) => TW.StatsController.CountV2("debug", count, "game_start_error", phylum);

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
        UserController.Instance.ReceiptFetched.Add(RetryJoin);
        UserController.Instance.FetchPlayerReceipt(false);
    }

    /// <summary>Also when a new record of the player's may say where to play.</summary>
    internal void RetryJoin(bool failed)
    {
        retry_?.Stop();
        UserController.Instance.ReceiptFetched.Remove(RetryJoin);
        // The player may have started or left something else meanwhile.
        if (!IsJoining) return;
        Count("retry_join");
        Join(Values, Color);
    }

    /// <summary>
    /// The player doesn't want the game any more that is being looked for. A server that has been asked may have taken the bet: its table
    /// is joined all the same.
    /// </summary>
    public void GiveUpJoin()
    {
        if (!IsJoining) return;
        if (link.IsSocketOpen()) IsUnwanted = Values.IsOpeningPrivateTable;
        else match.Disconnect(false);
    }

    public void ClearLastTryRoomJoin()
    {
        retries_ = 0;
        match.ResetOldGame();
    }
}
