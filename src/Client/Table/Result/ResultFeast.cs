namespace Duzu;

/// <summary>Lets confetti fall around a winner, across the whole window. It ends after a while: a result that stays open has nothing to draw.</summary>
public sealed class ResultFeast : Component
{
    /// <summary>The number of pieces for each unit of the window's width: at once, and every second.</summary>
    private const float Density = .08f, Rate = .011f;
    private const float Lasts = 40;

    [Bound] private ParticleEmitter InTheAir = null!;
    [Bound] private ParticleEmitter FromAbove = null!;

    // The first frame brings the width.
    protected override void OnEnabled() => Schedule(Begin, 0);

    protected override void OnDisabled()
    {
        CancelAll();
        End();
    }

    private void Begin()
    {
        InTheAir.Burst((int)(InTheAir.Frame.Width * Density));
        FromAbove.Rate = FromAbove.Frame.Width * Rate;
        Schedule(End, Lasts);
    }

    private void End() => FromAbove.Rate = 0;
}
