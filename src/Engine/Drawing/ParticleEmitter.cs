using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Throws pictures or paper about: sparks, coins, confetti.</summary>
public class ParticleEmitter : Graphic
{
    private struct Particle
    {
        public Vector2 Place, Speed;
        public float Age, Life, Size, Turn, Spin, Flip;
        public SKColor Color;
        public int Art;
    }

    // Shared, so that two emitters don't throw the same; seeded, so that a test sees the same every time.
    private static readonly Random random_ = new(1);

    [Derived] private readonly List<Particle> particles_ = [];
    [Derived] private float due_, reach_;

    /// <summary>Pictures to choose from; without any it throws bits of coloured paper.</summary>
    public string[] Arts { get; set; } = [];
    public SKColor[] Colors { get; set; } =
    [
        new(0xFF, 0x92, 0x36), new(0xE2, 0x3E, 0x4E), new(0xFF, 0xCB, 0x3B), new(0x2F, 0xA3, 0x60), new(0x37, 0x83, 0xDE),
        new(0xFF, 0xF9, 0xEC),
    ];
    /// <summary>How many particles one burst throws.</summary>
    public int Count { get; set; } = 60;
    /// <summary>How many particles are thrown each second, without any burst.</summary>
    public float Rate { get; set; }
    /// <summary>Whether it bursts when it's shown.</summary>
    public bool BurstsWhenShown { get; set; }
    /// <summary>The least and the greatest speed of a particle, in units a second.</summary>
    public Vector2 Speed { get; set; } = new(600, 1500);
    /// <summary>Degrees: 90 is upwards.</summary>
    public float Direction { get; set; } = 90;
    /// <summary>The angle over which particles fly apart, in degrees, both sides of the direction together.</summary>
    public float Spread { get; set; } = 80;
    /// <summary>Downwards, in units a second, a second.</summary>
    public float Gravity { get; set; } = 1600;
    /// <summary>Share of the speed that the air takes in a second.</summary>
    public float Drag { get; set; } = .9f;
    /// <summary>The shortest and the longest life of a particle, in seconds.</summary>
    public Vector2 Lifetime { get; set; } = new(1.6f, 2.8f);
    /// <summary>The least and the greatest size of a particle, in units.</summary>
    public Vector2 Size { get; set; } = new(18, 34);
    /// <summary>How fast particles turn at most, in degrees a second.</summary>
    public float Spin { get; set; } = 360;
    /// <summary>How many times as fast as usual the particles live and move.</summary>
    public float Pace { get; set; } = 1;

    public bool IsAlive => particles_.Count > 0;
    /// <summary>The last particle is gone.</summary>
    public event Action? Finished;

    public ParticleEmitter() => CatchesPointer = false;

    protected internal override float Overflow => reach_;

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        if (BurstsWhenShown) Burst();
    }

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        Clear();
    }

    /// <summary>Throws <see cref="Count"/> particles, or that many, from anywhere in the frame.</summary>
    public void Burst(int? count = null)
    {
        for (var i = count ?? Count; i > 0; i--) Add();
        Changed();
    }

    public void Clear()
    {
        particles_.Clear();
        reach_ = 0;
        Changed();
    }

    private static float Between(Vector2 range) => range.X + (range.Y - range.X) * random_.NextSingle();

    private void Add()
    {
        var box = Frame.Box;
        var angle = (Direction + (random_.NextSingle() - .5f) * Spread) * MathF.PI / 180;
        particles_.Add(new Particle
        {
            Place = new(box.X + box.Width * random_.NextSingle(), box.Y + box.Height * random_.NextSingle()),
            Speed = new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * Between(Speed),
            Life = Between(Lifetime), Size = Between(Size), Turn = random_.Next(360), Spin = (random_.NextSingle() * 2 - 1) * Spin,
            Flip = random_.NextSingle() * 6,
            Color = Colors.Length > 0 ? Colors[random_.Next(Colors.Length)] : SKColors.White, Art = Arts.Length > 0 ? random_.Next(Arts.Length) : -1,
        });
    }

    protected internal override void OnFrame()
    {
        var delta = Clock.Delta * Pace;
        // It stops snowing while nothing happens.
        for (due_ += Rate > 0 ? Rate * delta * Stage.PaceOf(Stage.IsLarge(Object)) : 0; due_ >= 1; due_--) Add();
        if (particles_.Count == 0) return;
        var (box, slower) = (Frame.Box, MathF.Pow(1 - Math.Clamp(Drag, 0, .999f), delta));
        reach_ = 0;
        for (var i = particles_.Count - 1; i >= 0; i--)
        {
            var p = particles_[i];
            p.Age += delta;
            if (p.Age >= p.Life)
            {
                particles_[i] = particles_[^1];
                particles_.RemoveAt(particles_.Count - 1);
                continue;
            }
            p.Speed = p.Speed * slower - new Vector2(0, Gravity * delta);
            p.Place += p.Speed * delta;
            p.Turn += p.Spin * delta;
            p.Flip += 9 * delta;
            particles_[i] = p;
            reach_ = Math.Max(reach_, p.Size + Math.Max(Math.Max(box.X - p.Place.X, p.Place.X - box.Right), Math.Max(box.Y - p.Place.Y, p.Place.Y - box.Top)));
        }
        if (Rate > 0)
            using (Stage.Decorate()) Changed();
        else Changed();
        if (particles_.Count == 0 && Finished != null) Log.Guard(Finished);
    }

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        var start = canvas.TotalMatrix;
        var paint = Brush;
        foreach (var p in particles_)
        {
            // Fades in the last quarter of its life.
            var alpha = opacity * Math.Min(1, 4 * (1 - p.Age / p.Life)) * Color.Alpha / 255;
            var (sin, cos) = MathF.SinCos(-p.Turn * MathF.PI / 180);
            // Paper turns over as it falls.
            var flip = p.Art < 0 ? MathF.Cos(p.Flip) : 1;
            canvas.SetMatrix(start);
            canvas.Concat(new SKMatrix(cos, -sin * flip, p.Place.X, sin, cos * flip, -p.Place.Y, 0, 0, 1));
            if (p.Art < 0)
            {
                paint.Color = Faded(p.Color, alpha);
                canvas.DrawRect(-p.Size / 2, -p.Size / 3, p.Size, p.Size * 2 / 3, paint);
                continue;
            }
            var pixels = Math.Max(1, (int)MathF.Ceiling(Size.Y * RestScale));
            if (Art.Borrow(Arts[p.Art], pixels, pixels) is not { } image) continue;
            paint.Color = SKColors.White.WithAlpha(Alpha(255, alpha));
            canvas.DrawImage(image, SKRect.Create(-p.Size / 2, -p.Size / 2, p.Size, p.Size), new SKSamplingOptions(SKFilterMode.Linear), paint);
        }
        canvas.SetMatrix(start);
    }
}
