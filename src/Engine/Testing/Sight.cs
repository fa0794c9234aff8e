using System.Diagnostics;
using System.Numerics;

namespace Engine.Testing;

/// <summary>Something that the window shows: a text, a picture, or what takes taps.</summary>
/// <param name="Path">The ids around it and its own, the outermost first: "Card/Buttons/Okay".</param>
/// <param name="X">In canvas units from the middle of the screen, as <paramref name="Y"/>, which goes upwards.</param>
/// <param name="Text">Its own text; for what takes taps, the first text on it.</param>
/// <param name="TakesTaps">Whether a tap on its middle reaches it, and it's switched on.</param>
public sealed record Sight(string Path, float X, float Y, string Text, string Art, bool TakesTaps)
{
    /// <summary>For developers: with this argument the program answers each line that it reads with all it shows, as one line of JSON.</summary>
    public const string Argument = "--describe";

    /// <summary>The line that asks how many bytes objects take, after a garbage collection.</summary>
    internal const string Memory = "memory";

    /// <summary>Begins a line that asks when the window first shows something: "when IDS", or "when IDS taps" when that must also take taps.</summary>
    internal const string When = "when";

    public Vector2 Place => new(X, Y);

    /// <summary>Whether its path has these ids in this order, and ends with the last of them.</summary>
    public bool Is(string ids)
    {
        var names = Path.Split('/');
        var wanted = ids.Split('/');
        if (names[^1] != wanted[^1]) return false;
        var found = 0;
        foreach (var name in names)
            if (found < wanted.Length && name == wanted[found]) found++;
        return found == wanted.Length;
    }

    internal static void Answer(Stage stage)
    {
        void Listen()
        {
            while (Console.ReadLine() is { } line)
                stage.Post(line.StartsWith(When, StringComparison.Ordinal) ? () => Wait(line)
                    : () => Console.WriteLine(line == Memory ? $"{Memory} {GC.GetTotalMemory(true)}" : Records.WriteTyped(All(stage))));
        }
        // What a frame finds is in the picture of the last one.
        void Wait(string line)
        {
            var (ids, taps) = line.Split(' ') is [_, var wanted, .. var rest] ? (wanted, rest.Length > 0) : ("", false);
            var seen = All(stage, ids.Split('/')[^1]);
            if (!seen.Exists(sight => ids.Length == 0 || sight.Is(ids) && (sight.TakesTaps || !taps))) stage.Post(() => Wait(line));
            else
            {
                var (age, work) = (AgeOf(Process.GetCurrentProcess()), Environment.CpuUsage.TotalTime);
                Console.WriteLine(FormattableString.Invariant($"{When} {age.TotalSeconds} {work.TotalSeconds}"));
            }
        }
        new Thread(Listen) { IsBackground = true, Name = "Description" }.Start();
    }

#pragma warning disable RS0030 // Processes begin by the device's clock.
    internal static TimeSpan AgeOf(Process program) => DateTime.Now - program.StartTime;
#pragma warning restore RS0030

    private static List<Sight> All(Stage stage, string name = "")
    {
        var all = new List<Sight>();
        foreach (var scene in stage.Scenes.All)
            foreach (var root in scene.Roots) Add(root);
        return all;

        void Add(SceneObject item)
        {
            if (!item.IsActive || item.GetComponent<CanvasGroup>() is { Opacity: 0 }) return;
            if (name.Length == 0 || name == item.Name)
            {
                var sight = Of(stage, item);
                if (sight.TakesTaps || sight.Text.Length > 0 || sight.Art.Length > 0) all.Add(sight);
            }
            foreach (var child in item.Children) Add(child);
        }
    }

    private static Sight Of(Stage stage, SceneObject item)
    {
        var place = item.Frame.ToWorld(item.Frame.Box.Center);
        var isOn = item.GetComponent<IPointerClick>() != null && item.GetComponent<Control>() is not { IsInteractable: false };
        var takesTaps = isOn && stage.Shows(place) && stage.Pointers.TargetAt(place) == item;
        var label = takesTaps ? item.GetComponentInChildren<Label>() : item.GetComponent<Label>();
        return new(PathOf(item), place.X, place.Y, label?.Text ?? "", item.GetComponent<Picture>()?.Art ?? "", takesTaps);
    }

    private static string PathOf(SceneObject item) => item.Parent is { } parent ? $"{PathOf(parent)}/{item.Name}" : item.Name;
}
