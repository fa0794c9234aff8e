/*
 * Celebrates pawns that are home and players who have won, with confetti, sounds and crowns. The
 * confetti steps share ActionShowConfetti.Throw, which makes one burst at a place counted from the
 * middle of the board. The larger celebration throws one burst at once and leaves the rest to a
 * routine that it keeps, so that ForceStop can reach it. OnComplete ends a step, and when it is
 * called decides how long the celebration holds up what waits for it.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>Lets confetti fall for a pawn that is home.</summary>
public sealed class ActionShowConfetti : BoardAction
{
    private float scale_, duration_;
    private Vector2 position_;

    /// <param name="scale">How much there is of it.</param>
    /// <param name="duration">How fast it plays.</param>
    /// <param name="position">The place from the middle of the board, in its units.</param>
    public static ActionShowConfetti Create(float scale, float duration, Vector2 position = default) => new()
    {
        scale_ = scale, duration_ = duration, position_ = position,
    };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (Board is { } board)
        {
            Play(SOUNDS.HOME);
            Throw(board, position_, scale_, duration_);
            Play(SOUNDS.WIN);
        }
        OnComplete();
    }

    /// <summary>
    /// Scales the burst's own piece count, with the scale held between .5 and 3 and the fraction
    /// cut off: a Count of 40 gives 20 pieces at scale .2 and 120 at scale 5.
    /// </summary>
    internal static void Throw(Board board, Vector2 position, float scale, float speed)
    {
        var confetti = board.SpawnConfetti();
        confetti.Frame.Position = board.PlaceOf(position);
        confetti.Pace = speed;
        confetti.Burst((int)(confetti.Count * Math.Clamp(scale, .5f, 3)));
    }
}

/// <summary>Shows a burst over the whole board, for somebody who has finished. The step can wait for the last of it.</summary>
public class ActionShowConfettiBurst(float scale, float duration, Vector2 positionDelta, bool waitToComplete, float finalWaitTime) : BoardAction
{
    /// <summary>
    /// Offsets for the later bursts, to which positionDelta is added. DelayedBurst takes them from
    /// the front, so two bursts use the pair with y 2.5, and a burst count above four would run
    /// past the end.
    /// </summary>
    private static readonly Vector2[] delayedBurstPosition = [new(-2.5f, 2.5f), new(2.5f, 2.5f), new(2.5f, -2.5f), new(-2.5f, -2.5f)];

    private Routine? burst_;

    public static ActionShowConfettiBurst Create(float scale, float duration, Vector2 offset, bool waitToComplete, float finalWaitTime) =>
        new(scale, duration, offset, waitToComplete, finalWaitTime);

    public override bool IsQueueable() => true;
    public override bool IsExecutable() => PersistentComponent.Exists() && Game != null;
    public override void ForceStop() => burst_?.Stop();

    public override void Start()
    {
        if (waitToComplete)
        {
            // An index of -1 means that no seat here is the own one, so there is nothing to reset.
            if (MyIndex != -1) Seat(MyIndex)?.ResetPlayer();
            PersistentComponent!.InGameHudComponent.ClearHint();
            Run(ActionDisableAllPlayers.Create());
        }
        Play(SOUNDS.WIN);
        ActionShowConfetti.Throw(Board!, positionDelta, scale, duration);
        Play(SOUNDS.CONFITI);
        burst_ = ActionController.Instance.StartRoutine(DelayedBurst(GameController.Instance.RuleType == RuleType.DASH_DEATH
            || GameController.Instance.LeaveLesson != null
            ? 4
            : 2));
        // Without waiting the step ends here, while the later bursts still play. With waiting it
        // stays open until the routine is through.
        if (!waitToComplete) OnComplete();
    }

    private IEnumerator DelayedBurst(int burstCount)
    {
        yield return Wait.Seconds(.6f);
        if (waitToComplete) Run(ActionDisableAllPlayers.Create());
        // The board is looked up again for each burst, as it may go during a wait. The loop then
        // stops early, and OnComplete still ends the step.
        for (var i = 0; i < burstCount && Board is { } board; i++)
        {
            ActionShowConfetti.Throw(board, delayedBurstPosition[i] + positionDelta, scale, duration);
            Play(SOUNDS.CONFITI);
            foreach (var pawn in Pawns!.GetAllPawns()) pawn.Jolt();
            yield return Wait.Seconds(i == burstCount - 1 ? finalWaitTime : GetWaitTimeForNextConfetti(i, burstCount));
        }
        OnComplete();
    }

    /// <summary>
    /// Seconds until the next burst; the last one uses finalWaitTime instead. Two bursts are .2
    /// apart. With four, the wait after i = 1 is .5 / 4 = .125, and after i = 0 or 2 it is .125
    /// divided by a random number.
    /// </summary>
    private static float GetWaitTimeForNextConfetti(int i, int burstCount) =>
        burstCount == 2 ? .2f : i % 2 == 1 ? .5f / burstCount : .5f / burstCount / Utils.GetRandomNumber(1, 3);
}

/// <summary>Ends a Rush game. Its clock, which may have time left, gives no more warnings.</summary>
public sealed class ActionRushWin(float scale, float duration, float finalWaitTime)
    : ActionShowConfettiBurst(scale, duration, Vector2.Zero, true, finalWaitTime)
{
    public override void Start()
    {
        PersistentComponent!.RushTimer.DisableTimer();
        // Sounds must stop before base.Start, which plays the winning ones; the other way round
        // they would be cut off.
        SoundManager.Instance.StopAllSounds();
        base.Start();
    }
}

/// <summary>Puts a crown on everybody in first place.</summary>
public sealed class ActionShowCrown : BoardAction
{
    private WinMeta winMeta_ = new();
    public static ActionShowCrown Create(WinMeta winMeta) => new() { winMeta_ = winMeta };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        foreach (var result in winMeta_.RewardsMeta)
        {
            // Players who share rank 1 each get a crown. A result whose seat is not at the table
            // is passed over.
            if (result.Rank != 1 || Seat(result.Index) is not { } seat) continue;
            seat.ProfilePicComponent.SetCrown();
            if (result.Index == MyIndex) seat.ResetPlayer();
        }
        OnComplete();
    }
}
