namespace Duzu;

/// <summary>
/// The wheel on its stand. It only shows what the server has drawn: pulled back, thrown, and slower with every peg, until the field lies
/// below the pointer. Each peg bends the pointer, clicks, and moves the lights on.
/// </summary>
public sealed class SpinnerWheelSystem : Component
{
    private const int SliceCount = 8, Turns = 5;
    private const float FanAngle = 360f / SliceCount;
    private const float PullBack = 14, PullTime = .35f, SpinDuration = 10, HurriedTime = 1.1f, UntilShown = 2.5f;
    /// <summary>Of half a field: it never stops so near to the next one that somebody could feel cheated.</summary>
    private const float Spread = .6f;
    /// <summary>The pointer is a spring, in degrees: each peg lifts it over the last few, and lets it go.</summary>
    private const float MostBent = 20, Reach = 6, Stiffness = 620, Damping = 13;
    /// <summary>Faster ones would be one noise.</summary>
    private const float BetweenTicks = .045f;
    private static readonly Ease spinCurve_ = Ease.Bezier(.16f, .18f, .2f, 1);

    [Bound] private Frame Center = null!, TickHolder = null!, Shade = null!;
    [Bound] private Picture Fields = null!, Rim = null!;
    [Bound] private CanvasGroup Glow = null!;
    [Bound] private WheelPiece Piece = null!;

    private readonly List<WheelPiece> pieces_ = [];
    private Tween? spin_;
    private float stop_, bent_, speed_;
    private int peg_;
    private string look_ = "";
    private bool areOthersLit_;
    private double tickedAt_;

    public bool IsSpinning { get; private set; }

    protected override void OnCreated()
    {
        for (var i = 0; i < SliceCount; i++)
        {
            pieces_.Add(Views.Copy(Piece, Center.Object));
            pieces_[i].Frame.Rotation = -i * FanAngle;
        }
        Shade.Object.MoveToFront();
    }

    public void SetData(WheelReward[] wheel, SpinnerType type)
    {
        look_ = type == SpinnerType.goldSpinner ? "-gold" : "";
        Fields.Art = $"Art/wheel-fields{look_}";
        MoveLamps();
        foreach (var (i, field) in wheel.Take(SliceCount).Index()) pieces_[i].SetWheelData(field, i % 2 == 0);
    }

    /// <summary>All fields alike again.</summary>
    public void PlayIdleLights()
    {
        CancelAll();
        Shade.Object.SetActive(false);
        Schedule(MoveLamps, 1, 1);
    }

    /// <summary>Ends when the player has seen where it stopped.</summary>
    public async Task Spin(int wheelIndex)
    {
        PlayIdleLights();
        CancelAll();
        IsSpinning = true;
        // Only its look is by chance.
        stop_ = wheelIndex * FanAngle + (Random.Shared.NextSingle() * 2 - 1) * Spread * FanAngle / 2 - 360 * Turns;
        Center.Rotation %= 360;
        SoundManager.Instance.PlaySound(SOUNDS.LUCKY_SPINNER_SPIN, SOUNDPOOL.COMMON);
        spin_ = new Sequence().Append(Center.Rotate(Center.Rotation + PullBack, PullTime).Ease(Ease.OutQuad)).Append(Center.Rotate(stop_, SpinDuration).Ease(spinCurve_)).Target(this);
        // Whoever is in a hurry gets another one in its place.
        while (spin_ is { IsDone: false } spin) await spin;
        IsSpinning = false;
        if (!IsRunning) return;
        SoundManager.Instance.PlaySound(SOUNDS.LUCKY_SPINNER_SPIN_WIN, SOUNDPOOL.COMMON);
        Shade.Rotation = -wheelIndex * FanAngle;
        Shade.Object.SetActive(true);
        Utils.PunchScale(pieces_[wheelIndex].Object, .12f, .5f);
        Schedule(MoveLamps, 0, .14f);
        await Tween.Call(UntilShown, static () => { });
    }

    /// <summary>Without the turns that are left.</summary>
    public void Hurry()
    {
        if (spin_ is not { IsDone: false } spin || Center.Rotation - stop_ < FanAngle) return;
        Center.Rotation = stop_ + (Center.Rotation - stop_) % 360;
        peg_ = Peg;
        spin_ = Center.Rotate(stop_, HurriedTime).Ease(Ease.OutCubic);
        spin.Kill();
    }

    private int Peg => (int)MathF.Floor(Center.Rotation / FanAngle + .5f);

    protected override void OnFrame()
    {
        var place = Center.Rotation / FanAngle + .5f;
        var lifted = IsSpinning ? MostBent * (1 - (place - MathF.Floor(place)) * FanAngle / Reach) : 0;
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
        TickHolder.Rotation = bent_;
        Glow.Opacity = Math.Clamp(bent_ / MostBent, 0, 1);
    }

    private void Tick()
    {
        if (Clock.Time - tickedAt_ < BetweenTicks) return;
        tickedAt_ = Clock.Time;
        MoveLamps();
        SoundManager.Instance.PlaySound(SOUNDS.LUCKY_SPINNER_TICK, SOUNDPOOL.COMMON);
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

    /// <summary>Who has no album gets something else for its packs.</summary>
    internal static TokkaraPassReward? PrizeOf(WheelReward field) => TokkaraPassReward.DeserializeBulk(field.Promised).Select(RewardsResolver.ResolveWithFallback).FirstOrDefault();

    public void SetWheelData(WheelReward field, bool isDark)
    {
        if (PrizeOf(field) is not { } reward) return;
        var look = RewardRendererHelper.GetRenderValues(reward);
        (itemImage.Art, Mark.Art, itemValueText.Text) = (look.Art, look.Mark, look.Text);
        Mark.Object.SetActive(look.Mark.Length > 0);
        GetComponent<Looks>()!.Set("dark", isDark);
    }
}
