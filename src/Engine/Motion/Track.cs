/*
 * Works out the value of one animated property at a given time from a list of keys. The property
 * table turns numbers, pairs and colors into a Vector4, so that all of them share one way of
 * mixing. A track looks up its entry in that table once, when it is made. At then only computes,
 * and the entry's Write puts the result on an object.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>One property of one object over time.</summary>
/// <param name="of">The object's name or path, below the object that the clip is played on; empty for that object itself.</param>
/// <param name="keys">In order of time.</param>
public sealed class Track(string of, string property, IReadOnlyList<(float Time, Vector4 Value)> keys, Ease ease)
{
    /// <summary>How a property is read and written; a single number stands in all four places.</summary>
    public sealed record Property(Func<SceneObject, Vector4> Read, Action<SceneObject, Vector4> Write, Ease? Ease = null);

    /// <summary>All that can be animated, by the name used in views.</summary>
    public static Dictionary<string, Property> Properties { get; } = new()
    {
        ["position"] = Pair(f => f.AnchoredPosition, (f, v) => f.AnchoredPosition = v),
        ["x"] = Number(f => f.AnchoredPosition.X, (f, v) => f.AnchoredPosition = new(v, f.AnchoredPosition.Y)),
        ["y"] = Number(f => f.AnchoredPosition.Y, (f, v) => f.AnchoredPosition = new(f.AnchoredPosition.X, v)),
        ["scale"] = Pair(f => f.Scale, (f, v) => f.Scale = v),
        ["scaleX"] = Number(f => f.Scale.X, (f, v) => f.Scale = new(v, f.Scale.Y)),
        ["scaleY"] = Number(f => f.Scale.Y, (f, v) => f.Scale = new(f.Scale.X, v)),
        ["rotation"] = Number(f => f.Rotation, (f, v) => f.Rotation = v),
        ["tilt"] = Pair(f => f.Tilt, (f, v) => f.Tilt = v),
        ["size"] = Pair(f => f.SizeDelta, (f, v) => f.SizeDelta = v),
        ["width"] = Number(f => f.SizeDelta.X, (f, v) => f.SizeDelta = new(v, f.SizeDelta.Y)),
        ["height"] = Number(f => f.SizeDelta.Y, (f, v) => f.SizeDelta = new(f.SizeDelta.X, v)),
        ["opacity"] = new(ReadOpacity, WriteOpacity),
        ["color"] = new(o => ToVector(o.GetComponent<Graphic>()?.Color ?? SKColors.White),
            (o, v) => { if (o.GetComponent<Graphic>() is { } g) g.Color = ToColor(v); }),
        ["fill"] = new(o => new(o.GetComponent<Picture>()?.FillAmount ?? 1), (o, v) => { if (o.GetComponent<Picture>() is { } p) p.FillAmount = v.X; }),
        ["active"] = new(o => new(o.ActiveSelf ? 1 : 0), (o, v) => o.SetActive(v.X > .5f), Engine.Ease.Step),
    };

    public string Of => of;
    public IReadOnlyList<(float Time, Vector4 Value)> Keys => keys;
    /// <summary>
    /// An unknown name throws when the track is made, not while it plays. Case counts: "scalex"
    /// isn't found.
    /// </summary>
    internal Property Kind { get; } = Properties.GetValueOrDefault(property) ?? throw new FormatException($"'{property}' can't be animated");

    /// <summary>
    /// Needs at least one key. Before the first key and after the last, the value stands still.
    /// </summary>
    public Vector4 At(float time)
    {
        // Finds the first key later than the time. Of several keys at the same time the last one
        // wins, and the division below never meets two equal times.
        var next = 0;
        while (next < keys.Count && keys[next].Time <= time) next++;
        if (next == 0) return keys[0].Value;
        if (next == keys.Count) return keys[^1].Value;
        var (a, b) = (keys[next - 1], keys[next]);
        // The curve runs anew between each two keys, and the property's own curve goes before the
        // track's. With keys 10 at 0 s and 30 at 2 s, a linear curve gives 15 at 0.5 s.
        return a.Value + (b.Value - a.Value) * (Kind.Ease ?? ease).At((time - a.Time) / (b.Time - a.Time));
    }

    /// <summary>
    /// Channels stay in the range 0 to 255, and ToColor expects the same.
    /// </summary>
    internal static Vector4 ToVector(SKColor c) => new(c.Red, c.Green, c.Blue, c.Alpha);

    private static SKColor ToColor(Vector4 v)
    {
        // The cast to byte cuts off the fraction, so a half is added first: 127.6 becomes 128. The
        // clamp catches curves that overshoot.
        v = Vector4.Clamp(v + new Vector4(.5f), Vector4.Zero, new(255));
        return new((byte)v.X, (byte)v.Y, (byte)v.Z, (byte)v.W);
    }

    private static Property Number(Func<Frame, float> read, Action<Frame, float> write) => new(o => new(read(o.Frame)), (o, v) => write(o.Frame, v.X));
    private static Property Pair(Func<Frame, Vector2> read, Action<Frame, Vector2> write) =>
        new(o => new(read(o.Frame), 0, 0), (o, v) => write(o.Frame, new(v.X, v.Y)));

    /// <summary>
    /// A group goes before the graphic's alpha, as in WriteOpacity; with neither, the object counts
    /// as opaque, 1.
    /// </summary>
    private static Vector4 ReadOpacity(SceneObject o) => new(o.GetComponent<CanvasGroup>()?.Opacity ?? (o.GetComponent<Graphic>()?.Color.Alpha ?? 255) / 255f);

    private static void WriteOpacity(SceneObject o, Vector4 v)
    {
        if (o.GetComponent<CanvasGroup>() is { } group) group.Opacity = v.X;
        else if (o.GetComponent<Graphic>() is { } graphic) graphic.Color = graphic.Color.WithAlpha((byte)Math.Clamp(v.X * 255 + .5f, 0, 255));
    }
}
