/*
 * Adapts the shared match handler to each rule type. GameRuleFactory picks the subclass, and the
 * base class then drives the match and calls the overridden hooks for captures, wins, leaving
 * players and finished seats. Most overrides add actions around the base call, and their place
 * before or after it sets the order in which the actions are queued.
 */
namespace Duzu;

public sealed class ClassicDuzuGameHandler(Game game, IGamePacketHandler packetHandler, GameInputDispatcher inputDispatcher)
    : BaseDuzuGameHandler(game, packetHandler, inputDispatcher);

/// <summary>A Bolt match: a seat's home lane opens with its first capture.</summary>
public sealed class BoltDuzuGameHandler(Game game, IGamePacketHandler packetHandler, GameInputDispatcher inputDispatcher)
    : BaseDuzuGameHandler(game, packetHandler, inputDispatcher)
{
    /// <summary>
    /// The base call comes first because it updates the model and queues the moves; the lanes are
    /// confirmed after them.
    /// </summary>
    public override void ProcessDiceRollAck(DiceRollAckPacket packet)
    {
        base.ProcessDiceRollAck(packet);
        ConfirmLanes(packet);
    }

    public override void ProcessPawnMoveAck(PawnMoveAckPacket packet)
    {
        base.ProcessPawnMoveAck(packet);
        ConfirmLanes(packet);
    }

    /// <summary>Shows the lanes as the server has them, in a turn without a capture: a client may have missed one.</summary>
    private static void ConfirmLanes(TurnAckPacket packet)
    {
        // With a capture, OnPawnCapture has already queued the unlocking.
        if (packet.CaptureInfoArray.Count > 0) return;
        foreach (var (seat, open) in packet.HouseUnlockStats) Run(ActionUnlockBoltHomeLaneHackyFix.Create(seat, false, open, true));
    }

    /// <summary>
    /// For two captures the base call queues one kill action holding an unlock step for each, from
    /// SingleCaptureAction; this adds one more unlock after it.
    /// </summary>
    protected override void OnPawnCapture(int seat, List<CaptureMetaInfo> captures)
    {
        base.OnPawnCapture(seat, captures);
        Run(ActionUnlockBoltHomeLane.Create(seat, false, true, true));
    }

    protected override List<IAction> SingleCaptureAction(int seat, CaptureMetaInfo capture) =>
        [ActionUnlockBoltHomeLane.Create(seat, true, true, false), .. base.SingleCaptureAction(seat, capture)];

    protected override void OnSelfGameCompleted(int seat) => Run(ActionHidePlayer.Create(seat));
}

/// <summary>A Rush match, which is played for points: everybody's score and rank are always on the board.</summary>
public sealed class RushDuzuGameHandler(Game game, IGamePacketHandler packetHandler, GameInputDispatcher inputDispatcher)
    : BaseDuzuGameHandler(game, packetHandler, inputDispatcher)
{
    public override bool isRushMode() => true;

    /// <summary>
    /// The base call clears the scene and lays the board, so scores and ranks must be queued after
    /// it.
    /// </summary>
    public override void Initialize(bool reset)
    {
        base.Initialize(reset);
        Run(ActionUpdateAllScores.Create(false));
        Run(ActionUpdateAllRanks.Create());
    }

    protected override void OnUserLeave(string pid, int seat)
    {
        base.OnUserLeave(pid, seat);
        Run(ActionUpdateAllRanks.Create());
    }

    /// <summary>
    /// The sword is shown for a capture by any seat, while the base adds XP steps only for the
    /// player's own. Without a movement cell the list is empty, and CaptureAction drops it.
    /// </summary>
    protected override List<IAction> SingleCaptureAction(int seat, CaptureMetaInfo capture) =>
        capture.MovementArray is [var from, ..] ? [ActionPlaySwordAnimation.Create(seat, from), .. base.SingleCaptureAction(seat, capture)] : [];

    /// <summary>
    /// Runs both when somebody finishes while others play on and before the final result, so it has
    /// to tell the two apart.
    /// </summary>
    protected override void ShowConfettiForPlayerWin()
    {
        if (Model.IsGameOver) Run(new ActionRushWin(2, .66f, 1.2f));
        else ShowConfetti(2, .66f, default);
    }
}

public sealed class DashDuzuGameHandler(Game game, IGamePacketHandler packetHandler, GameInputDispatcher inputDispatcher)
    : BaseDuzuGameHandler(game, packetHandler, inputDispatcher)
{
    protected override void ShowConfettiForPlayerWin() =>
        ShowConfetti(DashDeathModeUIModifiers.ConfettiScaleFactor, DashDeathModeUIModifiers.ConfettiDurationFactor,
            DashDeathModeUIModifiers.ConfettiBurstPositionDelta);
}

public static class GameRuleFactory
{
    /// <summary>
    /// The base constructor registers the new handler with the dispatcher, so creating one already
    /// makes it the receiver of input. A rule type without a case throws instead of falling back to
    /// classic play.
    /// </summary>
    public static BaseDuzuGameHandler createGameRulehandler(Game game, IGamePacketHandler packetHandler, GameInputDispatcher inputDispatcher) =>
        game.RuleType switch
        {
            RuleType.CLASSIC => new ClassicDuzuGameHandler(game, packetHandler, inputDispatcher),
            RuleType.BOLT => new BoltDuzuGameHandler(game, packetHandler, inputDispatcher),
            RuleType.RUSH => new RushDuzuGameHandler(game, packetHandler, inputDispatcher),
            RuleType.DASH_DEATH => new DashDuzuGameHandler(game, packetHandler, inputDispatcher),
            var rule => throw new NotSupportedException($"Unknown game rule {rule}"),
        };
}
