using System.Collections;
using SkiaSharp;

namespace Duzu;

/// <summary>The game that the player has asked for last: how its table is found, and what it takes to ask for it again.</summary>
public sealed class GameStart(GameController match, GameConnectionHandler link) : IGameFeatureDataHandler
{
    /// <summary>
    /// How often a start is tried again when no receipt came for it. Without a limit the player would see the table being set up for ever. Each try asks for
    /// the receipt several times.
    /// </summary>
    private const int MAX_JOIN_RETRIES = 2;
    private const float RetryPause = 2;
    private static readonly SKColor noColor_ = new(255, 0, 0);

    private long began_;
    /// <summary>The number of starts that waited for a receipt in vain.</summary>
    private int retries_;
    private Routine? retry_;

    /// <summary>The game that the player has asked for, and may not want after all.</summary>
    private GameStartValues? wish_;

    public GameStartValues Values { get; private set; } = new();
    /// <summary>Whether the player is being asked if they want the game. Until they say yes, the game before it stays as it is.</summary>
    public bool IsAsking => wish_ != null;
    /// <summary>The room that the player wants to go to; empty for any.</summary>
    public string RoomId => (wish_ ?? Values).RoomId;
    /// <summary>Whether a table is being looked for.</summary>
    public bool IsJoining { get; private set; }
    /// <summary>Whether the game was chosen before it was known where it is played.</summary>
    public bool HasNoServer => IsJoining && link.GetAddressToCurrentConnection().Length == 0;
    /// <summary>
    /// Whether the player has given up opening a private table before the server answered. If the answer still comes, they sit at the table; if the line fails,
    /// the search ends.
    /// </summary>
    public bool IsUnwanted { get; private set; }
    /// <summary>Milliseconds since the player has asked for the game.</summary>
    public long Age => Utils.MillisecondsNow() - began_;

    public SKColor Color { get; private set; } = noColor_;
    /// <summary>The colour for the next game: that of this one, or what the player has chosen since.</summary>
    public SKColor NextColor { get; set; } = noColor_;

    /// <summary>Whether new players are offered their first game until they have finished one, and not only until they have begun one.</summary>
    public static bool IsFirstGameToBeFinished => ExperimentController.Variant(ExperimentNames.DUZU_RADICAL_ACTIVE_GF) > 1;

    /// <summary>Whether the player has a receipt, the server's word for what they own: game servers let nobody in without it.</summary>
    public static bool HasReceipt => UserController.GetCurrentUser() is { Receipt.Length: > 0 };

    /// <summary>Sets the player's colour to that of their seat at a private table, where everybody sees the same colours.</summary>
    internal void TakeColorOf(int seat)
    {
        if (match.Game is { HostPid.Length: > 0 } game && game.IsPrivate() && seat >= 0) Color = ConstantsDuzu.GameColorOrder[seat];
    }

    internal void Reset()
    {
        (Values, Color, began_, IsJoining, IsUnwanted) = (new(), noColor_, 0, false, false);
        UserController.Instance.RemoveReceiptFetchListener(RetryJoin);
    }

    /// <summary>Ends the search: a table has let the player in, or nobody looks for one any more.</summary>
    internal void End()
    {
        wish_ = null;
        IsJoining = IsUnwanted = false;
    }

    /// <summary>
    /// Begins the game that the player wants. If they would miss something by it, features ask them first; a player who then declines finds everything as it
    /// was.
    /// </summary>
    /// <param name="game">The game that the player wants.</param>
    /// <param name="color">The colour of their pawns.</param>
    /// <param name="before">Shows what comes between the player's yes and the game.</param>
    /// <param name="leavesTable">Whether the player sits at another table, which they leave.</param>
    internal void Begin(GameStartValues game, SKColor color, Func<Task>? before = null, bool leavesTable = false)
    {
        // Before a receipt brings other prizes.
        wish_ = game = game with { Prize = new BetTiers(UserController.GetCurrentUser(), game.RuleType, game.GameType).Read(game.BetAmount) };
        // Whoever was being asked about another game has decided.
        BeforeGame.IsOver.Tell();
        Log.Watch(Decide());

        async Task Decide()
        {
            // Who wants to play again was asked before they said so.
            var plays = game.flowId == RoomJoinFlow.Rematch || game.TournamentMetaInfo.IsTournament
                || await BeforeGame.Ask(game.RuleType, game.GameType, game.BetAmount);
            if (plays && before != null) await before();
            // They have left meanwhile, or want something else.
            if (!ReferenceEquals(wish_, game)) return;
            wish_ = null;
            if (!plays)
            {
                // The next game isn't that of a friend who has called in vain.
                if (UserController.GetCurrentUser() is { } user) user.InviteLiveServerAddress = user.InviteSslServerAddress = "";
                return;
            }
            if (leavesTable && SceneController.Instance.IsInGame()) match.Disconnect(false);
            BeginAtOnce(game, color);
        }
    }

    /// <summary>Begins a game at once, for a player who has been asked.</summary>
    internal void BeginAtOnce(GameStartValues game, SKColor color)
    {
        retries_ = 0;
        if (!game.OfflineGame)
        {
            Join(game, color);
            return;
        }
        Take(game, color);
        IsJoining = true;
        link.ConnectToOfflineServer();
    }

    string IGameFeatureDataHandler.FeatureKey => ReadPrize.FeatureKey;
    void IGameFeatureDataHandler.HandleServerFeatureData(JSONNode featureData, Type sourcePacketType) { }
    string IGameFeatureDataHandler.GetRoomJoinFeaturePayloadData(Type sourcePayloadType) =>
        sourcePayloadType == typeof(RoomJoinPacket) && Values is { RoomId: "", Prize.first: not null } ? Records.Write(Values.Prize) : "";

    private void Take(GameStartValues values, SKColor color)
    {
        match.ResetOldGame();
        (Values, Color, NextColor) = (values, color, color);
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
        Take(values, color);
        (IsJoining, began_) = (true, Utils.MillisecondsNow());
        // The last table could still say something, which isn't of this game.
        link.Disconnect();
        link.Close();
        if (HasReceipt) link.ConnectToGameServer(match.Servers.GetLiveServerAddressForGame(0));
        else FetchReceiptAndRetry();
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
        UserController.Instance.AddReceiptFetchListener(RetryJoin);
        UserController.Instance.FetchPlayerReceipt(false);
    }

    /// <summary>Goes on with a start that waited for a receipt, or for a new record of the player's, which may say where to play.</summary>
    internal void RetryJoin(bool failed)
    {
        retry_?.Stop();
        UserController.Instance.RemoveReceiptFetchListener(RetryJoin);
        // The player may have started or left something else meanwhile.
        if (!IsJoining) return;
        Count("retry_join");
        Join(Values, Color);
    }

    /// <summary>Gives up the game that is being looked for. A server that has been asked may have taken the bet: its table is joined all the same.</summary>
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
