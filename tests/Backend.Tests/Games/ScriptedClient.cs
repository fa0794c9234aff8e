namespace Duzu.Backend.Tests;

/// <summary>A player who hears and sees what the game's own client does, and plays the first pawn that can move.</summary>
/// <param name="think">Runs the player's turn after a while.</param>
public sealed class ScriptedClient(string pid, string receipt, Action<string> say, Action<Action> think)
{
    private int thoughts_;

    public string Pid => pid;
    public string Receipt => receipt;
    public List<InGamePacket> Heard { get; } = [];
    /// <summary>What features were told, by their keys.</summary>
    public List<JSONNode> Features { get; } = [];
    public Game? Game { get; private set; }
    /// <summary>Whether the player does nothing by itself, and leaves its turns to the test.</summary>
    public bool IsIdle { get; set; }

    public T Last<T>() where T : InGamePacket => Heard.OfType<T>().Last();
    public IEnumerable<T> Updates<T>() where T : InGamePacket => Heard.OfType<RoomUpdatePacket>().Select(update => update.HackyPacket).OfType<T>();
    public GamePlayer Me => Game!.GetMyPlayer()!;
    public bool HasTurn => Game is { } game && game.IsActive() && game.CurrentIndex == game.MyIndex;

    public void Say(WsGameMessage message) => say(message.ToText());

    public void Join(RuleType rule, GameType type, long bet, string roomId = "", TeamPartnerType partner = TeamPartnerType.NONE,
        RoomJoinFlow flow = RoomJoinFlow.None) =>
        Say(new RoomJoinPacket(pid, "", receipt, (int)rule, (int)type, roomId, betAmount: bet, partnerType: (int)partner, flowId: (int)flow));

    public void OpenPrivateTable(RuleType rule, GameType mode, long bet)
    {
        var join = new RoomJoinPacket(pid, "", receipt, (int)rule, (int)GameType.TYPE_PRIVATE, betAmount: bet);
        join.InitPrivateOptions(bet, (int)rule, (int)mode);
        Say(join);
    }

    public void ComeBack(Game game) => Say(new ReconnectPacket(pid, game.InstanceId, game.RoomId, game.SessionKey, "-1", ""));
    public void Leave() => Say(new ClosePacket(pid, "", Game?.RoomId ?? "", (int)GameExitType.USER_SELECTION, ""));

    public void Hear(string text)
    {
        var packet = GameInMessagesFactory.Decode(text, out var parameters) ?? throw new InvalidOperationException("The game has no packet for " + text);
        Heard.Add(packet);
        if (parameters!["GFD"] is { Exists: true } features) Features.Add(features);
        if (!Apply(packet) || IsIdle || !HasTurn) return;
        var thought = ++thoughts_;
        think(() => { if (thought == thoughts_ && HasTurn && !IsIdle) TakeTurn(); });
    }

    public void TakeTurn()
    {
        if (Me.IsInDiceRoll) Say(new DiceRollActionPacket(Me.Index, "0"));
        else
        {
            var pawn = Me.PawnHighlightMap[Me.DiceDealt][0];
            Say(new PawnMoveActionPacket(pawn.UserIndex, pawn.PawnId, 0));
        }
    }

    /// <returns>Whether it can have become somebody's turn.</returns>
    private bool Apply(InGamePacket packet)
    {
        switch (packet)
        {
            case ReconnectAckPacket { Success: false }: return false;
            case RoomJoinAckPacket join: Game = new(join, false, pid); return true;
            case ReinitializeAckPacket state: Game!.ProcessReinitializeAck(state); return false;
            case RoomJoinUpdatePacket join:
                Game!.ProcessNewUserJoin(join);
                if (join.BetAmount >= 0) Game.ChangeBet(join.BetAmount);
                return false;
            case RoomUpdatePacket { HackyPacket: JoinTablePacket seat }: Game!.SetIndexOfNewPlayer(seat); return false;
            case RoomUpdatePacket { HackyPacket: CountdownStartPacket countdown }: Game!.SetCountDownStart(countdown); return false;
            case RoomUpdatePacket { HackyPacket: UserLeavePacket leave }: Game!.ProcessUserLeave(leave); return leave.NextIndex >= 0;
            case BootCollectPacket start: Game!.ProcessGameStartPacket(start); return true;
            case DiceRollAckPacket roll: Game!.ProcessDiceRollAck(roll); return true;
            case PawnMoveAckPacket move: Game!.ProcessPawnProgress(move); return true;
            case AutoplayPacket autoplay: Game!.ProcessAutoplayUpdate(autoplay); return false;
            case GameEndPacket end: Game!.ProcessGameEndPacket(end); return false;
            case RematchAckPacket rematch: Game!.StartRematch(rematch); return false;
            case ForceKickPacket kick when kick.RoomId == Game?.RoomId: Game = null; return false;
            default: return false;
        }
    }

    /// <summary>What the player sees of the board.</summary>
    public string Board => string.Join(" ",
        Game!.SeatedPlayers.Select(player => $"{player.Index}:{string.Join(',', player.PawnPos.Select(pawn => pawn.Value))}")) + $" turn {Game.CurrentIndex}";
}
