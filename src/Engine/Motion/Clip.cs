/*
 * Reads clips from XML and applies them to objects. Parse turns each element into tracks and
 * events and throws a FormatException for what it can't accept. A ClipPose then ties the tracks to
 * the objects below a root, and its Show writes the values for one moment. Clip.Play drives Show
 * with a tween and raises no events; Animator keeps its own poses and raises them.
 */
using System.Globalization;
using System.Numerics;
using System.Xml.Linq;
using SkiaSharp;

namespace Engine;

/// <summary>
/// A short keyframe motion of some objects, written in the view it moves:
/// <code>
/// &lt;clip name="Appear" length=".5" loop="false"&gt;
///   &lt;track of="Card" scale="0:.6 .3:1.1 .5:1" opacity="0:0 .2:1" ease="out-quad"/&gt;
///   &lt;event at=".3" name="Landed"/&gt;
/// &lt;/clip&gt;
/// </code>
/// A key is time:value; a value is a number, a pair "x,y" or a colour "#RRGGBB".
/// </summary>
public sealed record Clip(string Name, float Length, bool Loop, IReadOnlyList<Track> Tracks, IReadOnlyList<(float Time, string Name)> Events)
{
    public static Clip Parse(XElement element)
    {
        var tracks = new List<Track>();
        var events = new List<(float, string)>();
        foreach (var part in element.Elements())
        {
            if (part.Name == "event") events.Add((Number((string?)part.Attribute("at") ?? "0"), Need(part, "name")));
            else if (part.Name == "track") tracks.AddRange(Tracks_(part));
            else throw new FormatException($"A clip has tracks and events, not '{part.Name}'");
        }
        // Without a length the clip lasts until its latest key; with no tracks either, that is 0
        // and is refused below.
        var length = (string?)element.Attribute("length") is { } given ? Number(given) : tracks.Select(t => t.Keys[^1].Time).DefaultIfEmpty().Max();
        if (length <= 0) throw new FormatException("A clip needs a length");
        // Animator walks the events in this order, so sorting makes those passed in one step come
        // in order of time.
        return new(Need(element, "name"), length, (bool?)element.Attribute("loop") ?? false, tracks, [.. events.OrderBy(e => e.Item1)]);
    }

    private static IEnumerable<Track> Tracks_(XElement part)
    {
        var ease = (string?)part.Attribute("ease") is { } name ? Ease.Parse(name) : Ease.Linear;
        // Every other attribute becomes a track of its own, so scale and opacity in one element
        // share the object and the ease.
        foreach (var attribute in part.Attributes())
            if (attribute.Name != "of" && attribute.Name != "ease")
                yield return new((string?)part.Attribute("of") ?? "", attribute.Name.LocalName, Keys(attribute.Value), ease);
    }

    private static List<(float, Vector4)> Keys(string text)
    {
        var keys = new List<(float Time, Vector4)>();
        // Only spaces part the keys, so a pair must be written without one: "0:1,2", not "0:1, 2".
        foreach (var key in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var cut = key.IndexOf(':');
            if (cut < 0) throw new FormatException($"'{key}' is no key of the form time:value");
            var time = Number(key[..cut]);
            // Times must strictly rise; two keys at the same time are refused too.
            if (keys.Count > 0 && time <= keys[^1].Time) throw new FormatException($"The key '{key}' comes out of turn");
            keys.Add((time, Value(key[(cut + 1)..])));
        }
        return keys.Count > 0 ? keys : throw new FormatException("A track needs keys");
    }

    private static Vector4 Value(string text)
    {
        if (text.StartsWith('#')) return Track.ToVector(SKColor.Parse(text));
        var parts = text.Split(',');
        // A single number fills all four components, so a scale of 1.1 counts for both x and y.
        return parts.Length == 1 ? new(Number(parts[0])) : new(Number(parts[0]), Number(parts[1]), 0, 0);
    }

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
    private static string Need(XElement element, string name) =>
        (string?)element.Attribute(name) ?? throw new FormatException($"A {element.Name} needs a '{name}'");

    /// <summary>Plays the clip once (or for ever, when it loops) on an object and what lies below it.</summary>
    public Tween Play(SceneObject root)
    {
        var pose = new ClipPose(this, root);
        // The tween's value is the clip's time in seconds. It must run linearly, as the tracks
        // bring their own easing.
        var tween = Tween.Number(0f, Length, Length, pose.Show).Ease(Ease.Linear).Target(root);
        return Loop ? tween.Loop() : tween;
    }
}

/// <summary>A clip with the objects it moves.</summary>
internal sealed class ClipPose
{
    private readonly (Track Track, SceneObject Object)[] parts_;

    public ClipPose(Clip clip, SceneObject root)
    {
        // Find is tried before the deeper search. A missing object fails here, at the start,
        // whereas one destroyed later is skipped by Show.
        parts_ = [.. clip.Tracks.Select(t => (t, t.Of.Length == 0 ? root : root.Find(t.Of) ?? root.FindDeep(t.Of)
            ?? throw new InvalidOperationException($"The clip '{clip.Name}' moves '{t.Of}', which isn't below {root}")))];
    }

    public void Show(float time)
    {
        foreach (var (track, item) in parts_)
            if (!item.IsDestroyed) track.Kind.Write(item, track.At(time));
    }

    public bool MovesLarge(Stage stage)
    {
        foreach (var (_, item) in parts_)
            if (!item.IsDestroyed && stage.IsLarge(item)) return true;
        return false;
    }

    /// <summary>
    /// Values are read only as the result is walked, so walk it before the first Show to get the
    /// state at rest, as Animator does.
    /// </summary>
    public IEnumerable<(SceneObject, Track.Property, Vector4)> Read() => parts_.Select(p => (p.Object, p.Track.Kind, p.Track.Kind.Read(p.Object)));
}
