/*
 * Plays the moves of pawns on the board as a chain of steps. ActionPawnMovement turns each path
 * into one ActionPawnJump per pair of neighbouring entries, with an ActionStackPawn for the cell
 * that was left, and puts safe marks, homecomings and a capture behind them. ActionPawnJump gives
 * the pawn its new cell at once and then animates the way; when the tween ends, Arrive ends the
 * step. The pawn's isSafe flag links the two: the move sets it, and the landing uses it up.
 * ActionRefreshPawnPos places pawns without hops.
 */
using System.Numerics;

namespace Duzu;

/// <summary>Shows a move: each pawn hops along its cells; then come captures, cheers and the pawns' new order.</summary>
public sealed class ActionPawnMovement : BoardAction
{
    /// <summary>
    /// One entry for each pawn that moves. MovementArray begins with the cell where the pawn
    /// stands, so a real move has at least two entries.
    /// </summary>
    private List<PawnProgressInfo> PawnProgressList = [];
    private List<PawnIdentifier> KilledPawns = [];
    /// <summary>
    /// Once set it stays set for this step: later events are joined by |= and can't clear it.
    /// </summary>
    private bool skipMovement_;

    public static ActionPawnMovement Create(List<PawnProgressInfo> progress, List<PawnIdentifier> killedPawns) => new()
    {
        PawnProgressList = progress, KilledPawns = killedPawns,
    };

    public override bool IsQueueable() => true;
    public override bool IsExecutable() => HasBoard;

    /// <summary>Leaves out the way when the board is set anew: the pawns are put on their cells without it.</summary>
    public override void OnStateChangeEvent(EventArgs args) => skipMovement_ |= args is ResetBoardEventArgs;

    public override void Start()
    {
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.PawnMove);
        SelfQueue = true;
        PersistentComponent!.PawnNudge.OnPawnsMoved(PawnProgressList, KilledPawns);
        if (PawnProgressList.Find(move => GameController.Instance.IsPlayedHere(move.UserIndex)) is { } own) ShowTurn(own.UserIndex);
        PawnEvent? kill = null;
        foreach (var move in PawnProgressList)
        {
            // The trail is configured before the path is looked at, so a move without hops has to
            // cancel it again below.
            var hasTrail = PrepareTrail(move);
            // A path of fewer than two cells has no pair to hop between and skips only this move;
            // a reset of the board ends the loop for the moves that follow, too.
            if (skipMovement_ || move.MovementArray.Count < 2)
            {
                if (hasTrail) PersistentComponent!.TileTrailView.CancelTrail();
                if (skipMovement_) break;
                continue;
            }
            var path = move.MovementArray;
            if (hasTrail && path[0] >= 0) PersistentComponent!.TileTrailView.ShowMarker(Board!.GetBoardCell(path[0], move.UserIndex, move.PawnId));
            // Each hop goes from path[i - 1] to path[i]: the path 5, 6, 7 gives 5 to 6 and 6 to 7,
            // and only the second is final.
            for (var i = 1; i < path.Count; i++)
            {
                var isFinal = i == path.Count - 1;
                // Pawns are captured where the way ends, so the hops before it still make room on
                // their cells.
                var captures = isFinal && KilledPawns.Count > 0;
                if (captures) kill = new(PawnEventType.KILL, new PawnKillEventData(new(move.UserIndex, move.PawnId), KilledPawns, path[i - 1], path[i]));
                Run(ActionPawnJump.Create(move.UserIndex, move.PawnId, path[i], path[i - 1], isFinal, captures));
                // The pawns that stay behind on the cell close up once this one has left.
                if (path[i - 1] != BoardPosition.InBase) Run(ActionStackPawn.Create(path[i - 1], move.UserIndex, -1, true));
            }
            if (Game?.SafeLocations.Contains(move.FinalPos) == true && Pawns!.GetPawnById(move.UserIndex, move.PawnId) is { } pawn)
            {
                // A signal for the landing: CheckSafe in ActionPawnJump plays its sound only while
                // this is true, and then clears it.
                pawn.isSafe = true;
                // The cell is read when this step runs, not now, because the hops in between
                // change where the pawn stands.
                Run(ActionGeneric.Create(() => { if (pawn.cell_ is { } cell) Board?.LandingMarks.Reassure(cell); }));
            }
            if (move.HasReachedHome)
            {
                Run(ActionGeneric.Create(() =>
                {
                    Seat(move.UserIndex)?.UpdateHomePawns();
                    Pawns?.GetPawnById(move.UserIndex, move.PawnId)?.Rejoice();
                }));
                CheerHome(move);
            }
            // With a capture pending the landing cell isn't arranged here, just as the capturing
            // hop leaves it alone; the kill event follows after the loop.
            if (kill == null) Run(ActionStackPawn.Create(move.FinalPos, move.UserIndex, -1, true));
        }
        if (kill != null) Run(new ActionPawnEvent(Pawns, kill));
        OnComplete();
    }

    /// <summary>
    /// Tells whether the player has a trail effect and sets the view to it, which has to come
    /// before the first marker is shown. The move is counted in either case, with 1 or 0.
    /// </summary>
    private bool PrepareTrail(PawnProgressInfo move)
    {
        var hasTrail = GameController.Instance.GetTrailEffectForUser(move.UserIndex, out var effect);
        if (hasTrail) PersistentComponent!.TileTrailView.ConfigureEffect(effect);
        TW.StatsController.CountV2("game_pawn_move", hasTrail ? 1 : 0, "pawn_trail", "",
            Game?.GetMyPlayer()?.QuestAssetUsed.GetValueOrDefault("trail", "") ?? "", "", Game?.RoomId ?? "");
        return hasTrail;
    }

    private const float LessonCheerDelay = .35f;

    private static void CheerHome(PawnProgressInfo move)
    {
        if (Game is not { } game) return;
        var isMine = move.UserIndex == MyIndex;
        if (isMine) GainXp(game, move);
        var (hasWon, isDash) = (game.HasPlayerWon(move.UserIndex), game.RuleType == RuleType.DASH_DEATH);
        // A homecoming that wins gets no board confetti here. For one's own pawn the scale is 2
        // and the duration .66, for another's both are 1; in DASH_DEATH each is multiplied by its
        // factor.
        if (!hasWon) Run(ActionShowConfetti.Create((isMine ? 2 : 1) * (isDash ? DashDeathModeUIModifiers.ConfettiScaleFactor : 1),
            (isMine ? .66f : 1) * (isDash ? DashDeathModeUIModifiers.ConfettiDurationFactor : 1),
            isDash ? DashDeathModeUIModifiers.ConfettiPositionDelta : Vector2.Zero));
        // What follows is only for one's own pawn in a lesson, which is recognised by LeaveLesson
        // being set.
        if (!isMine || GameController.Instance.LeaveLesson == null) return;
        Run(ActionDelay.Create(LessonCheerDelay));
        Run(ActionShowUIConfetti.Create(new() { IsQueueable = true, VibrateForMilliseconds = hasWon ? 800 : 200 }));
    }

    private static void GainXp(Game game, PawnProgressInfo move)
    {
        var xp = game.RoomInfo.PawnXp;
        if (xp <= 0) return;
        GameController.Instance.GainXp(1);
        Run(ActionXpFlyAnimation.Create(move.UserIndex, ActionController.Instance.componentHolder_!.boardComponent.Frame.Position, xp,
            GameController.Instance.GetBoosterXp(xp)));
    }
}

/// <summary>Lets a pawn hop from one cell to the next.</summary>
public sealed class ActionPawnJump : BoardAction
{
    private const float PawnHomeToCellJumpTime = .3f, TrailFadeDelay = .3f;
    /// <summary>
    /// Arrange gives resting pawns a depth of 0 or more behind the front, so -1 brings the hopping
    /// pawn before them.
    /// </summary>
    private const int JumpDepth = -1;

    private int UserIndex, PawnIndex, CurrentCellIndex, FinalCellIndex;
    private bool isFinalStep_, captures_;
    /// <summary>
    /// Null until Start has found the pawn, and again after ForceStop, so that a late Arrive leaves
    /// the pawn alone.
    /// </summary>
    private Pawn? pawn_;
    private float scale_;
    private Vector2 finalPos_;

    /// <param name="userIndex">The player whose pawn it is.</param>
    /// <param name="pawnIndex">The number of the pawn.</param>
    /// <param name="finalCellIndex">The cell where it lands.</param>
    /// <param name="currentCellIndex">The cell where it stands; -1 is its base.</param>
    /// <param name="isFinalStep">Whether the move ends with this hop.</param>
    /// <param name="captures">Whether the pawn captures those on that cell, and so makes no room for them.</param>
    public static ActionPawnJump Create(int userIndex, int pawnIndex, int finalCellIndex, int currentCellIndex, bool isFinalStep, bool captures = false) =>
        new()
        {
            UserIndex = userIndex, PawnIndex = pawnIndex, FinalCellIndex = finalCellIndex, CurrentCellIndex = currentCellIndex,
            isFinalStep_ = isFinalStep, captures_ = captures,
        };

    public override bool IsQueueable() => true;
    public override bool IsExecutable() => HasBoard;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        Run(ActionDisableAllPawns.Create(UserIndex));
        var from = Board!.GetBoardCell(CurrentCellIndex, UserIndex, PawnIndex);
        var to = Board.GetBoardCell(FinalCellIndex, UserIndex, PawnIndex);
        if (from == null) TWLogger.Log($"ActionPawnJump CurrentCellIndex null {CurrentCellIndex} UserIndex  {UserIndex}");
        if (to == null) TWLogger.Log($"ActionPawnJump FinalCellIndex null {FinalCellIndex} UserIndex  {UserIndex}");
        // Each early way out calls OnComplete, or the queue would wait for a hop that never lands.
        if (from == null || to == null)
        {
            OnComplete();
            return;
        }
        var trail = PersistentComponent!.TileTrailView;
        trail.DisableMarkerForCell(from, TrailFadeDelay);
        if (FinalCellIndex >= 0) trail.ShowMarker(to);
        if (Pawns!.GetPawnById(UserIndex, PawnIndex) is not { } pawn)
        {
            TW.StatsController.CountV2("debug", 0, "leantween", "action_pawn_jump", "start", "pawn", "null");
            OnComplete();
            return;
        }
        // The pawn changes cells before it moves on the screen, so that the arranging below
        // already counts it on the new one.
        pawn.cell_?.RemovePawn(pawn);
        to.AddPawn(pawn);
        pawn.UpdateCellIndex(FinalCellIndex, to);
        if (!captures_) Run(ActionStackPawn.Create(FinalCellIndex, UserIndex, PawnIndex, false));
        (pawn_, scale_, finalPos_) = (pawn, GameController.Instance.IsRush() || GameController.Instance.IsBolt() ? 1.17f : 1, to.Frame.Position);
        // Arranging the new cell covers this pawn as well, so it is set back to its start here.
        // Place and depth must therefore come after the arranging.
        pawn.Place(from.Frame.Position, scale_);
        pawn.Frame.Z = JumpDepth;
        var leavesBase = CurrentCellIndex == BoardPosition.InBase;
        pawn.TakeOff(leavesBase);
        if (leavesBase) LeaveBase(pawn);
        else Hop(pawn, from.Frame.Position);
    }

    /// <summary>
    /// The height is half a board unit, brought to world scale by the parent's vertical factor M22:
    /// with a factor of 2 it is one whole unit.
    /// </summary>
    private void LeaveBase(Pawn pawn) =>
        pawn.Frame.Jump(finalPos_, .5f * Board.Unit * pawn.Frame.Parent!.World.M22, 1, PawnHomeToCellJumpTime).OnKill(Arrive);

    private void Hop(Pawn pawn, Vector2 from)
    {
        Play(GameController.Instance.GetTrailEffectForUser(UserIndex, out var effect) ? effect!.StepSfx : SOUNDS.PAWN_MOVE);
        // CheckSafe is handed to the hop and runs again in Arrive; the run that plays the sound
        // clears isSafe, so it is heard once.
        pawn.Hop(from, finalPos_, scale_, CheckSafe).OnKill(Arrive);
    }

    /// <summary>Plays the sound of a move that ends in safety.</summary>
    private void CheckSafe()
    {
        if (pawn_ is not { isSafe: true } || Game?.SafeLocations.Contains(FinalCellIndex) != true) return;
        Play(SOUNDS.PAWN_SAFE);
        pawn_.isSafe = false;
    }

    /// <summary>Ends the step, also when the pawn has been taken off the board on its way: the queue waits for it.</summary>
    private void Arrive()
    {
        CheckSafe();
        if (pawn_.Exists()) pawn_.Land();
        if (isFinalStep_ && PersistentComponent.Exists()) PersistentComponent.TileTrailView.CompleteTrail();
        OnComplete();
    }

    /// <summary>
    /// Puts the pawn at the end of its hop without the rest of the way. pawn_ is emptied before the
    /// tweens are killed: if that calls Arrive through OnKill, it finds no pawn to land and plays
    /// no sound.
    /// </summary>
    public override void ForceStop()
    {
        if (PersistentComponent.Exists()) PersistentComponent.TileTrailView.CancelTrail();
        var pawn = pawn_;
        pawn_ = null;
        if (!pawn.Exists()) return;
        Tweens.Kill(pawn.Frame);
        pawn.Frame.Scale = new(scale_);
        pawn.Frame.Position = finalPos_;
    }
}

/// <summary>Puts every pawn where the match has it.</summary>
public sealed class ActionRefreshPawnPos : BoardAction
{
    public static ActionRefreshPawnPos Create() => new();

    public override bool IsExecutable() => HasBoard && Game != null;

    public override void Start()
    {
        foreach (var player in Game!.SeatedPlayers)
        {
            Pawns!.TeleportPawnToCell(player);
            Seat(player.Index)?.UpdateHomePawns();
        }
    }
}
