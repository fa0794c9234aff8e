namespace Duzu;

/// <summary>
/// The wheel on its stand. It only shows what the server has drawn: pulled back, thrown, and slower with every peg, until the field lies
/// below the pointer. Each peg bends the pointer, clicks, and moves the lights on.
/// </summary>
public sealed class SpinnerWheelSystem : Component
{
    private const int sliceCount = 8, Turns = 5;
    private const float fanAngle = 360f / sliceCount;
    private const float PullBack = 14, PullTime = .35f, spinDuration = 10, HurriedTime = 1.1f, UntilShown = 2.5f;
    /// <summary>The part of half a field in which the wheel stops: never so near to the next one that somebody could feel cheated.</summary>
    private const float Spread = .6f;
    /// <summary>
    /// The pointer's motion as a spring: by how many degrees a peg bends it at most, over how many degrees of the wheel, and how it swings back.
    /// </summary>
    private const float MostBent = 20, Reach = 6, Stiffness = 620, Damping = 13;
    /// <summary>The least seconds between two clicks: faster ones would be one noise.</summary>
    private const float BetweenTicks = .045f;
    private static readonly Ease spinCurve = Ease.Bezier(.16f, .18f, .2f, 1);

    [Bound] private Frame center = null!, tickHolder = null!, Shade = null!;
    [Bound] private Picture Fields = null!, Rim = null!;
    [Bound] private CanvasGroup Glow = null!;
    [Bound] private WheelPiece Piece = null!;

    private readonly List<WheelPiece> spinnerPieces = [];
    private Tween? spinTween;
    private float stop_, bent_, speed_;
    private int peg_;
    private string look_ = "";
    private bool areOthersLit_;
    private double tickedAt_;

    public bool isSpinning { get; private set; }

    protected override void OnCreated()
    {
        for (var i = 0; i < sliceCount; i++)
        {
            spinnerPieces.Add(Views.Copy(Piece, center.Object));
            spinnerPieces[i].Frame.Rotation = -i * fanAngle;
        }
        Shade.Object.MoveToFront();
    }

    public void SetData(WheelReward[] wheel, SpinnerType type)
    {
        look_ = type == SpinnerType.goldSpinner ? "-gold" : "";
        Fields.Art = $"Art/wheel-fields{look_}";
        MoveLamps();
        // Every other field is dark, but for the orange one.
        var orange = type == SpinnerType.goldSpinner ? 0 : 6;
        foreach (var (i, field) in wheel.Take(sliceCount).Index()) spinnerPieces[i].SetWheelData(field, i % 2 == 0 && i != orange);
    }

    /// <summary>Shows no field as won any more, and lets the lamps blink.</summary>
    public void playIdelAnim()
    {
        CancelAll();
        Shade.Object.SetActive(false);
        Schedule(BlinkLamps, 1, 1);
    }

    /// <summary>Turns the wheel; ends when the player has seen where it stopped.</summary>
    public async Task Spin(int wheelIndex)
    {
        playIdelAnim();
        CancelAll();
        isSpinning = true;
        // Chance decides only where within its field the wheel stops.
        stop_ = wheelIndex * fanAngle + (Random.Shared.NextSingle() * 2 - 1) * Spread * fanAngle / 2 - 360 * Turns;
        center.Rotation %= 360;
        SoundManager.Instance.PlaySound(SOUNDS.LUCKY_SPINNER_SPIN, SOUNDPOOL.COMMON);
        spinTween = new Sequence().Append(center.Rotate(center.Rotation + PullBack, PullTime).Ease(Ease.OutQuad))
            .Append(center.Rotate(stop_, spinDuration).Ease(spinCurve)).Target(this);
        // A player in a hurry gets a shorter turn in its place.
        while (spinTween is { IsDone: false } spin) await spin;
        isSpinning = false;
        if (!IsRunning) return;
        OnSpinComplete(wheelIndex);
        await Tween.Call(UntilShown, static () => { });
    }

    private void OnSpinComplete(int wheelIndex)
    {
        SoundManager.Instance.PlaySound(SOUNDS.LUCKY_SPINNER_SPIN_WIN, SOUNDPOOL.COMMON);
        Shade.Rotation = -wheelIndex * fanAngle;
        Shade.Object.SetActive(true);
        Utils.PunchScale(spinnerPieces[wheelIndex].Object, .12f, .5f);
        playJacpotLightsAnim();
    }

    private void playJacpotLightsAnim() => Schedule(MoveLamps, 0, .14f);

    /// <summary>Brings the wheel to its place without the turns that are left.</summary>
    public void Hurry()
    {
        if (spinTween is not { IsDone: false } spin || center.Rotation - stop_ < fanAngle) return;
        center.Rotation = stop_ + (center.Rotation - stop_) % 360;
        peg_ = Peg;
        spinTween = center.Rotate(stop_, HurriedTime).Ease(Ease.OutCubic);
        spin.Kill();
    }

    private int Peg => (int)MathF.Floor(center.Rotation / fanAngle + .5f);

    protected override void OnFrame()
    {
        var place = center.Rotation / fanAngle + .5f;
        var lifted = isSpinning ? MostBent * (1 - (place - MathF.Floor(place)) * fanAngle / Reach) : 0;
        if (Peg != peg_)
        {
            (peg_, lifted) = (Peg, MostBent);
            Tick();
        }
        if (lifted > bent_) (bent_, speed_) = (lifted, 0);
        else if (bent_ == 0 && speed_ == 0) return;
        else
        {
            speed_ -= (Stiffness * bent_ + Damping * speed_) * Clock.Delta;
            bent_ += speed_ * Clock.Delta;
            if (MathF.Abs(bent_) < .1f && MathF.Abs(speed_) < 1) bent_ = speed_ = 0;
        }
        tickHolder.Rotation = bent_;
        Glow.Opacity = Math.Clamp(bent_ / MostBent, 0, 1);
    }

    private void Tick()
    {
        if (Clock.Time - tickedAt_ < BetweenTicks) return;
        tickedAt_ = Clock.Time;
        MoveLamps();
        SoundManager.Instance.PlaySound(SOUNDS.LUCKY_SPINNER_TICK, SOUNDPOOL.COMMON);
    }

    private void BlinkLamps()
    {
        if (!Stage.IsStill) MoveLamps();
    }

    private void MoveLamps()
    {
        areOthersLit_ = !areOthersLit_;
        Rim.Art = $"Art/wheel-rim{look_}{(areOthersLit_ ? "-2" : "")}";
    }
}

/// <summary>What one field brings.</summary>
public sealed class WheelPiece : Component
{
    [Bound] private Picture itemImage = null!, Mark = null!;
    [Bound] private Label itemValueText = null!;

    /// <summary>What a field brings. Whoever has no album gets something else for its packs.</summary>
    internal static TokkaraPassReward? PrizeOf(WheelReward field) =>
        TokkaraPassReward.DeserializeBulk(field.Promised).Select(RewardsResolver.ResolveWithFallback).FirstOrDefault();

    public void SetWheelData(WheelReward field, bool isDark)
    {
        if (PrizeOf(field) is not { } reward) return;
        var look = RewardRendererHelper.GetRenderValues(reward);
        (itemImage.Art, Mark.Art, itemValueText.Text) = (look.Art, look.Mark, look.Text);
        Mark.Object.SetActive(look.Mark.Length > 0);
        GetComponent<Looks>()!.Set("dark", isDark);
    }
}
