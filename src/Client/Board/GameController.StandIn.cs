/*
 * Plays a match against the local server. TryLocalRoomJoin opens the connection and asks for a
 * room; the acknowledgement makes the Game and its rule handler and loads the board scene; Begin
 * waits for that scene and then asks for the start. From then on OnMessage decodes each text and
 * Process hands the packet to the rule handler, which changes the match. The queries read through
 * currentRule, so before a join and after Disconnect they give their defaults.
 */
using System.Collections;
using SkiaSharp;

namespace Duzu;

/// <summary>Stands in for the match controller, with what the board asks of it. Delete this file when that one is there.</summary>
public sealed class GameController : AbstractController<GameController>, IGameControllerToBoard, IGamePacketHandler
{
    private BaseDuzuGameHandler? currentRule;
    private SKColor myColor_ = new(255, 0, 0);
    private int bots_;
    private RuleType rule_;
    private readonly List<string> early_ = [];
    private bool isReady_;

    public Game? Game => currentRule?.Model;
    public BaseDuzuGameHandler? CurrentGameHandler => currentRule;
    public GameInputDispatcher InputDispatcher { get; } = new();
    public int ShiftIndex { get; private set; }
    /// <summary>
    /// Until the Game exists this is the rule that was asked for in TryLocalRoomJoin, so the board
    /// can tell the rule while it still loads.
    /// </summary>
    public RuleType RuleType => Game?.RuleType ?? rule_;
    /// <summary>
    /// -1 stands for no match as well as for a match without a seat for this player; AmISeated
    /// rests on it.
    /// </summary>
    public int MyIndex => Game?.MyIndex ?? -1;
    public int DiceProcessCounter { get; private set; }
    public List<CellIdentifier> HighlightingCells { get; set; } = [];

    public bool IsActive() => Game?.IsActive() ?? false;
    public bool IsOffline() => Game?.IsOfflineGame ?? false;
    public bool IsComputerMode() => IsOffline() && bots_ > 0;
    public bool IsPrivate() => Game?.IsPrivate() ?? false;
    public bool IsTeamGame() => Game?.IsTeamGame() ?? false;
    public bool AmISeated() => MyIndex != -1;
    public bool IsRush() => RuleType == RuleType.RUSH;
    public bool IsBolt() => RuleType == RuleType.BOLT;
    public bool IsReconnecting() => false;
    public void OnGameLoaded() { }
    public void OnPlayerUITimerEnd(int index) { }
    public void SendAutoPlayOffRequest() { }
    public void SendViewProfilePacket(int index) { }
    public void QuittingGame(bool quitting) { }

    /// <summary>
    /// Turns the table so that the player at ShiftIndex gets seat 0. With ShiftIndex 2, player 2
    /// gets 0, player 3 gets 1 and player 0 gets (0 - 2 + 4) % 4 = 2. Adding 4 keeps the remainder
    /// from going negative, and -1 stays -1.
    /// </summary>
    public int getSeatIndex(int playerIndex) => playerIndex == -1 ? -1 : (playerIndex - ShiftIndex + 4) % 4;

    /// <summary>
    /// The seat where a player's parts are drawn. It differs from getSeatIndex only in a 1v1 of
    /// DASH_DEATH.
    /// </summary>
    public int getModifiedComponentIndex(int playerIndex)
    {
        if (playerIndex >= 0 && Game is { RuleType: RuleType.DASH_DEATH, GameType: GameType.TYPE_1v1 })
        {
            // Distance from this player round the table; 2 and 3 change places. With MyIndex and
            // ShiftIndex both 1, player 3 is 2 away, is treated as 3 away, becomes player (1 + 3)
            // % 4 = 0 and so gets seat 3 instead of 2.
            var away = (playerIndex - MyIndex + 4) % 4;
            playerIndex = (MyIndex + (away switch { 2 => 3, 3 => 2, _ => away })) % 4;
        }
        return getSeatIndex(playerIndex);
    }

    public SKColor GetColorOfPlayer(int index, bool useSeatIndex)
    {
        var order = ConstantsDuzu.GameColorOrder;
        // A colour that isn't in the order gives -1 from IndexOf and counts as the first.
        var mine = Math.Max(0, order.ToList().IndexOf(myColor_));
        // Goes on from this player's colour and wraps round. If it is third of four, seat 0 gets
        // the third, seat 1 the fourth and seat 2 the first. Expects an index of 0 or more.
        return order[((useSeatIndex ? getModifiedComponentIndex(index) : index) + mine) % order.Count];
    }

    public void TryLocalRoomJoin(RuleType ruleType, GameType gameType, int noOfPlayers, int noOfBots, SKColor sideColor, List<string> playerNames)
    {
        (rule_, bots_, myColor_, isReady_) = (ruleType, noOfBots, sideColor, false);
        early_.Clear();
        // A delegate and not a value: it is read anew each time, and so follows the Game once
        // there is one.
        RunningMatch.RuleType = () => RuleType;
        // The callback is handed over before the join request goes out, so that the answer has
        // somewhere to arrive.
        LocalGameServer.Instance.OnConnectionCreated(this, OnMessage);
        // The id "me" must match the one given to the Game in OnMessage. Of the names only the
        // first is sent, and an empty list gives "You".
        LocalGameServer.Instance.OnMessage(this, new RoomJoinPacket("me", playerNames.FirstOrDefault("You"), "receipt", (int)ruleType, (int)gameType, "", "", 0, 0, "", 0, null, 0, null, "").ToText());
    }

    private void OnMessage(string text)
    {
        if (GameInMessagesFactory.Decode(text) is not { } packet) return;
        if (packet is RoomJoinAckPacket join)
        {
            var game = new Game(join, true, "me");
            currentRule = GameRuleFactory.createGameRulehandler(game, this, InputDispatcher);
            // MyIndex reads the Game through currentRule, so this has to come after the handler is
            // made. Without a seat, -1 becomes 0 and the table isn't turned.
            ShiftIndex = Math.Max(0, MyIndex);
            SceneController.Instance.loadGameScene();
            StartRoutine(Begin());
        }
        else if (!isReady_) early_.Add(text);
        else Process(packet);
    }

    private IEnumerator Begin()
    {
        yield return Wait.Until(() => ActionController.Instance.componentHolder_.Exists());
        yield return null;
        // Set before the start request, so that the packets which answer it go to Process.
        isReady_ = true;
        currentRule!.Initialize(false);
        SendPacket(new GameStartActionPacket(false, bots_), -1);
    }

    private void Process(InGamePacket packet)
    {
        switch (packet)
        {
            // A wrapper is opened and its content goes through the same switch. One with nothing
            // inside falls to the last case and is only logged.
            case RoomUpdatePacket { HackyPacket: { } inner }: Process(inner); break;
            case UserLeavePacket leave: currentRule!.ProcessUserLeave(leave); break;
            case JoinTablePacket sit: currentRule!.ProcessSitOnTablePacket(sit); break;
            case RoomJoinUpdatePacket enter: currentRule!.ProcessRoomJoinUpdate(enter); break;
            case BootCollectPacket start: currentRule!.ProcessGameStartPacket(start); break;
            // Counts up after the handler has run, so code called by the handler still sees the
            // old number.
            case DiceRollAckPacket roll: currentRule!.ProcessDiceRollAck(roll); DiceProcessCounter++; break;
            case PawnMoveAckPacket move: currentRule!.ProcessPawnMoveAck(move); break;
            case SelfRollAckPacket self: currentRule!.ProcessSelfRollAck(self); break;
            case GameEndPacket end: currentRule!.ProcessGameEnd(end, true); break;
            case var other: TWLogger.Log($"Stand-in: {other.GetType().Name}"); break;
        }
    }

    /// <summary>
    /// The connection tells the server who is sending; userIdx isn't read.
    /// </summary>
    public void SendPacket(WsGameMessage message, int userIdx) => LocalGameServer.Instance.OnMessage(this, message.ToText());

    public void Disconnect(bool goToLobby)
    {
        LocalGameServer.Instance.CloseConnection(this);
        // From here on Game is null: MyIndex gives -1 and RuleType falls back to the rule last
        // asked for.
        currentRule = null;
        if (goToLobby) SceneController.Instance.loadLobbyScene();
    }
}
