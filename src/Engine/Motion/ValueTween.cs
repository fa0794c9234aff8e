/*
 * Moves numbers, vectors and colors from their present value to a goal, and provides plain waits.
 * Most overloads of To and Number only choose a mixing function, which Make wraps into a shape for
 * a ValueTween. That tween reads its start value once in Begin, and Show then writes what the
 * shape gives for the eased part of the way. An Interval uses nothing but the timing and callbacks
 * of Tween.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Moves one value along a shape that starts from whatever the value is when the motion begins.</summary>
internal sealed class ValueTween<T> : Tween
{
    private readonly Func<T> read_;
    private readonly Action<T> write_;
    private readonly Func<T, float, T> shape_;
    private readonly Ease ease_;
    /// <summary>
    /// Set by Begin, which Seek runs before the first Show.
    /// </summary>
    private T from_ = default!;

    public ValueTween(float seconds, Func<T> read, Action<T> write, Func<T, float, T> shape, Ease? ease = null)
    {
        // The base's curve is asked for explicitly, because the override below returns the very
        // field being set here.
        Length = seconds;
        (read_, write_, shape_, ease_) = (read, write, shape, ease ?? base.NaturalEase);
    }

    protected override Ease NaturalEase => ease_;
    /// <summary>
    /// Runs once, so later rounds of a loop start from the same value.
    /// </summary>
    protected override void Begin() => from_ = read_();
    protected override void Show(float way) => write_(shape_(from_, way));
}

public abstract partial class Tween
{
    public static Tween To(Func<float> read, Action<float> write, float to, float seconds) => Make(read, write, to, seconds, Mix);
    public static Tween To(Func<double> read, Action<double> write, double to, float seconds) =>
        Make(read, write, to, seconds, static (a, b, t) => a + (b - a) * t);
    /// <summary>
    /// The difference is taken in double, as that of two far apart ints would overflow. Math.Round
    /// takes halves to the even number: from 0 to 5, half way gives 2.
    /// </summary>
    public static Tween To(Func<int> read, Action<int> write, int to, float seconds) =>
        Make(read, write, to, seconds, static (a, b, t) => (int)Math.Round(a + ((double)b - a) * t));
    /// <summary>
    /// A double holds whole numbers exactly only up to 2^53, so larger values in between are
    /// approximate; Make still writes the exact goal.
    /// </summary>
    public static Tween To(Func<long> read, Action<long> write, long to, float seconds) =>
        Make(read, write, to, seconds, static (a, b, t) => (long)Math.Round(a + ((double)b - a) * t));
    public static Tween To(Func<Vector2> read, Action<Vector2> write, Vector2 to, float seconds) => Make(read, write, to, seconds, Mix);
    public static Tween To(Func<SKColor> read, Action<SKColor> write, SKColor to, float seconds) => Make(read, write, to, seconds, Mix);

    /// <summary>Counts between two numbers.</summary>
    public static Tween Number(float from, float to, float seconds, Action<float> write) => To(() => from, write, to, seconds);
    public static Tween Number(int from, int to, float seconds, Action<int> write) => To(() => from, write, to, seconds);
    public static Tween Number(long from, long to, float seconds, Action<long> write) => To(() => from, write, to, seconds);

    /// <summary>Calls back later, unless it's killed before.</summary>
    public static Tween Call(float seconds, Action call) => new Interval(seconds).OnComplete(call);

    // The goal itself is written at the end: a mixed number may miss it by a rounding.
    private static Tween Make<T>(Func<T> read, Action<T> write, T to, float seconds, Func<T, T, float, T> mix) =>
        new ValueTween<T>(seconds, read, write, (from, way) => way == 1 ? to : mix(from, to, way));

    internal static float Mix(float a, float b, float t) => a + (b - a) * t;
    internal static Vector2 Mix(Vector2 a, Vector2 b, float t) => a + (b - a) * t;

    internal static SKColor Mix(SKColor a, SKColor b, float t)
    {
        // Bytes are subtracted as ints, so a channel can also fall: 200 to 100 at .25 gives 175.
        static byte Part(byte a, byte b, float t) => (byte)Math.Clamp(a + (b - a) * t + .5f, 0, 255);
        return new(Part(a.Red, b.Red, t), Part(a.Green, b.Green, t), Part(a.Blue, b.Blue, t), Part(a.Alpha, b.Alpha, t));
    }
}

/// <summary>A wait: a motion that moves nothing.</summary>
internal sealed class Interval : Tween
{
    /// <summary>
    /// With 0 seconds it completes the first time it is advanced past its delay.
    /// </summary>
    public Interval(float seconds) => Length = seconds;
    protected override void Begin() { }
    protected override void Show(float way) { }
}
