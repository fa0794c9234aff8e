/*
 * Wraps curves as Ease objects and finds them by name. Most curves are built from an "in" form,
 * which Out mirrors and InOut joins in two halves. Static fields are set in the order they stand
 * in, so a curve must come after those it is built from, and named_ after all of them. Parse looks
 * there first and then tries a Bezier.
 */
using System.Globalization;

namespace Engine;

/// <summary>How a motion spends its time: maps the part of the time gone (0 to 1) to the part of the way made.</summary>
public sealed class Ease(Func<float, float> curve)
{
    public static readonly Ease Linear = new(t => t);
    /// <summary>Stays at the start, and is at the end when the time is over.</summary>
    public static readonly Ease Step = new(t => t < 1 ? 0 : 1);
    public static readonly Ease InSine = new(t => 1 - MathF.Cos(t * MathF.PI / 2));
    public static readonly Ease OutSine = Out(InSine);
    public static readonly Ease InOutSine = InOut(InSine);
    public static readonly Ease InQuad = Power(2), OutQuad = Out(InQuad), InOutQuad = InOut(InQuad);
    public static readonly Ease InCubic = Power(3), OutCubic = Out(InCubic), InOutCubic = InOut(InCubic);
    public static readonly Ease InQuart = Power(4), OutQuart = Out(InQuart), InOutQuart = InOut(InQuart);
    public static readonly Ease InQuint = Power(5), OutQuint = Out(InQuint), InOutQuint = InOut(InQuint);
    /// <summary>
    /// The power gives about .001 at 0, so the start is set to 0 by hand.
    /// </summary>
    public static readonly Ease InExpo = new(t => t <= 0 ? 0 : MathF.Pow(2, 10 * (t - 1))), OutExpo = Out(InExpo), InOutExpo = InOut(InExpo);
    public static readonly Ease InCirc = new(t => 1 - MathF.Sqrt(MathF.Max(0, 1 - t * t))), OutCirc = Out(InCirc), InOutCirc = InOut(InCirc);
    /// <summary>
    /// InOut halves the overshoot, so the larger factor brings it back to about a tenth of the way.
    /// </summary>
    public static readonly Ease InBack = InBackBy(1.70158f), OutBack = Out(InBack), InOutBack = InOut(InBackBy(1.70158f * 1.525f));
    /// <summary>
    /// The shift of .075 is a quarter of the .3 period, so the curve starts at 0; at t = .15 it
    /// stands near 1.35.
    /// </summary>
    public static readonly Ease OutElastic = new(t => t is <= 0 or >= 1 ? t : MathF.Pow(2, -10 * t) * MathF.Sin((t - .075f) * MathF.Tau / .3f) + 1);
    public static readonly Ease InElastic = Out(OutElastic), InOutElastic = InOut(InElastic);
    public static readonly Ease OutBounce = new(Bounce), InBounce = Out(OutBounce), InOutBounce = InOut(InBounce);

    /// <summary>The easing of motions that name none.</summary>
    public static Ease Default { get; set; } = OutQuad;

    /// <summary>
    /// Every public field of type Ease gets its name here by itself; two names that differ only in
    /// case would make ToDictionary throw.
    /// </summary>
    private static readonly Dictionary<string, Ease> named_ = typeof(Ease).GetFields().Where(f => f.FieldType == typeof(Ease))
        .ToDictionary(f => f.Name, f => (Ease)f.GetValue(null)!, StringComparer.OrdinalIgnoreCase);

    public static IReadOnlyDictionary<string, Ease> Named => named_;

    /// <summary>
    /// The time isn't clamped: Linear gives 1.2 for 1.2.
    /// </summary>
    public float At(float t) => curve(t);

    /// <summary>Draws back before it sets off; with an overshoot of 1.7, by a tenth of the way.</summary>
    public static Ease InBackBy(float overshoot) => new(t => t * t * ((overshoot + 1) * t - overshoot));

    /// <summary>The curve of style sheets: from (0,0) to (1,1), drawn to two control points.</summary>
    public static Ease Bezier(float x1, float y1, float x2, float y2)
    {
        // One coordinate of the cubic at s, with its ends fixed at 0 and 1.
        static float On(float a, float b, float s) => ((1 + 3 * a - 3 * b) * s + (3 * b - 6 * a)) * s * s + 3 * a * s;
        return new(t =>
        {
            if (t is <= 0 or >= 1) return t;
            var (low, high, s) = (0f, 1f, t);
            // Halves the interval until x at s matches t, to within a few millionths. This relies
            // on x rising with s, as it does when x1 and x2 lie in 0 to 1.
            for (var i = 0; i < 20; i++)
            {
                if (On(x1, x2, s) < t) low = s;
                else high = s;
                s = (low + high) / 2;
            }
            return On(y1, y2, s);
        });
    }

    /// <summary>A name such as "out-back" or "OutBack", or "cubic-bezier(.34, 1.56, .64, 1)".</summary>
    public static Ease Parse(string text)
    {
        // "out-quad" becomes "outquad", which finds OutQuad as case is ignored.
        if (named_.GetValueOrDefault(text.Replace("-", "")) is { } known) return known;
        if (text.StartsWith("cubic-bezier(", StringComparison.Ordinal) && text.EndsWith(')'))
        {
            var numbers = text[13..^1].Split(',', StringSplitOptions.TrimEntries).Select(n => float.Parse(n, CultureInfo.InvariantCulture)).ToArray();
            if (numbers.Length == 4) return Bezier(numbers[0], numbers[1], numbers[2], numbers[3]);
        }
        throw new FormatException($"There is no easing '{text}'");
    }

    private static Ease Power(int n) => new(t =>
    {
        var value = t;
        for (var i = 1; i < n; i++) value *= t;
        return value;
    });

    /// <summary>
    /// Mirroring twice gives the curve back, so this also makes an "in" from an "out".
    /// </summary>
    private static Ease Out(Ease ease) => new(t => 1 - ease.At(1 - t));
    /// <summary>
    /// With InQuad, .25 gives .125 and .75 gives .875.
    /// </summary>
    private static Ease InOut(Ease ease) => new(t => t < .5f ? ease.At(t * 2) / 2 : 1 - ease.At(2 - t * 2) / 2);

    private static float Bounce(float t)
    {
        // As n is d squared, the first arc reaches 1 at 1 / d. The later ones dip to .75, .9375
        // and .984375, and the last ends at 1. Each assignment shifts t before the second factor
        // reads it.
        const float n = 7.5625f, d = 2.75f;
        if (t < 1 / d) return n * t * t;
        if (t < 2 / d) return n * (t -= 1.5f / d) * t + .75f;
        if (t < 2.5f / d) return n * (t -= 2.25f / d) * t + .9375f;
        return n * (t -= 2.625f / d) * t + .984375f;
    }
}
