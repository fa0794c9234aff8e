/*
 * Shows rewards flying across the game scene: experience towards a seat, and coins or cash between
 * two places. A capture is turned from a cell into a world position and handed to the general
 * experience step, which decides whether this player sees it. The coin step works by itself: it
 * makes its icons at once, starts them one after the other on a curve, and calls back when the
 * last one is gone.
 */
using System.Numerics;

namespace Duzu;

/// <summary>Lets the experience that a move has earned fly to the player's seat. The server keeps the account.</summary>
public sealed class ActionXpFlyAnimation : BoardAction
{
    private int killerIndex_;
    private Vector2 killerPos_;
    private long xp_, boosterXp_;

    public static ActionXpFlyAnimation Create(int killerIndex, Vector2 killerPos, long xp, long boosterXp) =>
        new() { killerIndex_ = killerIndex, killerPos_ = killerPos, xp_ = xp, boosterXp_ = boosterXp };

    public override bool IsQueueable() => true;
    public override bool IsExecutable() => HasBoard;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        // Shown just to the player who earned it, in an online game that is not against the
        // computer. In the other cases the step still completes, with nothing to see.
        if (Game is { IsOfflineGame: false } && !GameController.Instance.IsComputerMode() && killerIndex_ == MyIndex)
            Board!.GetPlayerBaseByIndex(killerIndex_)?.XpFlyAnim(killerPos_, xp_, boosterXp_);
        OnComplete();
    }
}

/// <summary>Lets the experience of a capture fly from its cell.</summary>
public sealed class ActionXpAnimationForPawnKill : BoardAction
{
    private int killedCell, killerIndex_;
    private long xpGained, boosterXpGained;

    public static ActionXpAnimationForPawnKill Create(int cell, long xp, long boosterXp, int userindex) =>
        new() { killedCell = cell, xpGained = xp, boosterXpGained = boosterXp, killerIndex_ = userindex };

    public override bool IsExecutable() => HasBoard;
    protected override bool EndsWithReset => true;

    /// <summary>
    /// Needs no check of whose capture it was, since ActionXpFlyAnimation compares the killer with
    /// the own seat. The board is certain here because of IsExecutable.
    /// </summary>
    public override void Start() => Run(ActionXpFlyAnimation.Create(killerIndex_, Board!.GetWorldPositionCell(killedCell, 0, 0), xpGained, boosterXpGained));
}

/// <summary>Which way the path of flying coins bulges.</summary>
public static class FLY_ANIMATION_TYPE
{
    public const string UP = "UP", RIGHT = "RIGHT", DOWN = "DOWN", LEFT = "LEFT";
}

/// <summary>Lets coins or cash fly from one place of the game scene to another.</summary>
public sealed class ActionCoinFlyAnimation : BoardAction
{
    /// <summary>
    /// Stagger is the seconds between the starts of two icons; Bulge is measured in the parent's
    /// local units.
    /// </summary>
    private const float Stagger = .1f, Bulge = 100;

    private Vector2 fromPosition_, toPosition_;
    private SceneObject parentObject_ = null!;
    private string flyType_ = "", flyCurrency = "";
    private float timeDur_;
    private int coinAmount, completedCount_;
    private Action? onComplete_;

    /// <summary>
    /// The duration is that of a single icon, and zero or less becomes 1. The whole flight lasts
    /// longer by the stagger: 10 coins of 1.5 seconds take 1.5 + 9 * .1 = 2.4.
    /// </summary>
    public static ActionCoinFlyAnimation Create(Vector2 fromPosition, Vector2 toPosition, SceneObject parentObject, string type, float timeDur, string currency,
        int coinAmount, Action? onComplete) => new()
        {
            fromPosition_ = fromPosition, toPosition_ = toPosition, parentObject_ = parentObject, flyType_ = type,
            timeDur_ = timeDur > 0 ? timeDur : 1, flyCurrency = currency,
            coinAmount = coinAmount, onComplete_ = onComplete,
        };

    public override void Start()
    {
        if (!PersistentComponent.Exists()) return;
        // With no icons there is no tween whose end could report back, so the callback runs here
        // and the loop does nothing.
        if (coinAmount < 1) onComplete_?.Invoke();
        for (var i = 0; i < coinAmount; i++) Fly(i);
    }

    private void Fly(int i)
    {
        var icon = flyCurrency == "cash" ? PersistentComponent!.GetCashObject() : PersistentComponent!.GetCoinsObject();
        icon.SetParent(parentObject_, keepPlace: false);
        icon.Frame.Position = fromPosition_;
        // Both ends are in the parent's space, because the tween sets LocalPosition. They are read
        // once, before the icon moves.
        var (start, end) = (icon.Frame.LocalPosition,
            icon.Frame.LocalPosition + parentObject_.Frame.ToLocal(toPosition_) - parentObject_.Frame.ToLocal(fromPosition_));
        // Shifts both inner points of the curve, so halfway the path is .75 * 100 = 75 units off
        // the straight line. An unknown type gives no bulge.
        var bulge = flyType_ switch
        {
            FLY_ANIMATION_TYPE.UP => new(0, Bulge),
            FLY_ANIMATION_TYPE.DOWN => new(0, -Bulge),
            FLY_ANIMATION_TYPE.RIGHT => new(Bulge, 0),
            FLY_ANIMATION_TYPE.LEFT => new Vector2(-Bulge, 0),
            _ => default,
        };
        icon.SetActive(false);
        // OutBack runs past 1 before it settles, so an icon overshoots its goal a little and comes
        // back.
        Tween.Number(0f, 1f, timeDur_, way => icon.Frame.LocalPosition = OnCurve(start, start + bulge, end + bulge, end, way)).Delay(i * Stagger)
            .Ease(Ease.OutBack).Target(icon)
            .OnStart(() =>
            {
                icon.SetActive(true);
                // Sounds for every third icon: of ten, numbers 0, 3, 6 and 9.
                if (i % 3 == 0) Play(SOUNDS.PIGGY_BANK_COIN_DROP);
            })
            // An icon that is gone before its time has arrived, too.
            .OnKill(() =>
            {
                if (icon.Exists()) icon.Destroy();
                if (++completedCount_ == coinAmount) onComplete_?.Invoke();
            });
    }

    private static Vector2 OnCurve(Vector2 a, Vector2 b, Vector2 c, Vector2 d, float way)
    {
        // Cubic Bézier curve: way 0 gives a, way 1 gives d, and at .5 the weights are 1/8, 3/8,
        // 3/8 and 1/8.
        var left = 1 - way;
        return left * left * left * a + 3 * left * left * way * b + 3 * left * way * way * c + way * way * way * d;
    }
}
