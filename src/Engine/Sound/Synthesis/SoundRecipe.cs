/*
 * Turns recipe text into a list of strikes and a few settings, and these into a clip. The
 * constructor goes line by line: a line stores a setting, adds notes read by NoteLine, or takes
 * over the strikes of another recipe. Times become seconds as soon as their line is read, so a
 * tempo counts only for the lines below it. Render then hands the strikes to a Studio and applies
 * the effects that are set.
 */
using System.Globalization;

namespace Engine;

/// <summary>One tone or burst of noise, with all its times in seconds.</summary>
internal readonly record struct Strike(string Timbre, double At, double From, double To, double Length, double Attack, double Width,
    double Decibels, double Pan);

/// <summary>
/// A sound as a few lines of text, rendered when it is loaded; docs/sounds.md says how to write one.
/// The same recipe gives the same samples everywhere.
/// </summary>
public sealed class SoundRecipe
{
    public const string Ending = ".sound";
    private static readonly string[] settingNames_ = ["tempo", "loop", "volume", "room", "echo", "soften"];

    private readonly List<Strike> strikes_ = [];
    private readonly Dictionary<string, double[]> settings_ = [];
    private readonly Func<string, string>? others_;
    private readonly int depth_;

    private SoundRecipe(string text, Func<string, string>? others, int depth)
    {
        // Parse starts at 0 and Play adds one for each recipe inside another, so two that play
        // each other stop here instead of overflowing the stack.
        if (depth > 8) throw new FormatException("recipes play one another without end");
        (others_, depth_) = (others, depth);
        // A line that begins with a space continues the one above, even when that one is a
        // comment.
        foreach (var line in text.ReplaceLineEndings("\n").Replace("\n ", " ").Split('\n'))
        {
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0].StartsWith('#')) continue;
            try { Read(words); }
            catch (Exception e) when (e is FormatException or IOException) { throw new FormatException($"'{line}': {e.Message}", e); }
        }
    }

    /// <param name="others">Returns the text of a recipe that this one plays, by name.</param>
    public static SoundRecipe Parse(string text, Func<string, string>? others = null) => new(text, others, 0);

    /// <summary>The sound at a resource path such as "Sounds/click1", or null when there is none.</summary>
    public static SoundClip? Load(string path)
    {
        if (!Resources.Exists(path, Ending)) return null;
        // Sounds/click1 gives Sounds/, where the recipes it plays are looked up; a path without a
        // slash gives an empty folder.
        var folder = path[..(path.IndexOf('/') + 1)];
        return Parse(Resources.ReadText(path, Ending), name => Resources.ReadText(folder + name, Ending)).Render(path);
    }

    public SoundClip Render(string name = "")
    {
        var loop = Setting("loop");
        // The tail fits whichever effect needs longer, 1.2 seconds for the room or six echoes: an
        // echo of .3 gets 1.8.
        var studio = new Studio(strikes_, Math.Max(Setting("room") > 0 ? 1.2 : 0, Setting("echo") * 6), loop);
        // The echo comes first, so that room and softening act on its repeats too.
        if (Setting("echo") > 0) studio.Echo(Setting("echo"), Setting("echo", 1));
        if (Setting("room") > 0) studio.Room((float)Setting("room"));
        if (Setting("soften") > 0) studio.Soften((float)Setting("soften"));
        return new(name, studio.Finish(Setting("volume")), 2);
    }

    private double Setting(string name, int place = 0) => settings_.TryGetValue(name, out var values) ? values[place] : 0;

    private void Read(string[] words)
    {
        if (settingNames_.Contains(words[0]))
        {
            settings_[words[0]] = [.. words.Skip(1).Select(Number)];
            // Beats become seconds with the tempo known so far: at tempo 120 a loop of 16 is 8
            // seconds.
            if (words[0] == "loop") settings_["loop"][0] *= Beat;
            if (words.Length != (words[0] == "echo" ? 3 : 2)) throw new FormatException("that is not the number of values it takes");
            return;
        }
        var notes = words.Skip(1).TakeWhile(w => !Options.Names.Contains(w)).ToArray();
        var options = new Options(words.AsSpan(1 + notes.Length));
        if (words[0] == "play") Play(string.Join(' ', notes), options);
        else Add(words[0], NoteLine.Read(string.Join(' ', notes)), options);
    }

    /// <summary>Seconds that a step of 1 lasts.</summary>
    private double Beat => settings_.TryGetValue("tempo", out var tempo) ? 60 / tempo[0] : 1;

    private void Add(string timbre, List<Note> notes, Options options)
    {
        if (timbre != "noise" && !Timbre.All.ContainsKey(timbre)) throw new FormatException($"there is no '{timbre}'");
        if (notes.Count == 0) throw new FormatException("it has no notes");
        // A held timbre sounds for the steps of its note; struck ones and noise get length 0, for
        // which the rendering picks a length.
        var held = timbre != "noise" && Timbre.All[timbre].Held;
        // Without a step, notes follow every .12 seconds at any tempo, since the beat cancels out;
        // step .5 at tempo 120 is .25 seconds.
        var step = options["step", .12 / Beat] * Beat;
        // Seeding with the number of strikes so far gives the next line other numbers, yet the
        // same ones each time the recipe is read.
        var chance = new Noise((uint)strikes_.Count + 7);
        foreach (var note in notes)
        {
            // A loose of .01 moves a note by up to .01 seconds and 1 decibel either way.
            var loose = options["loose"];
            strikes_.Add(new(timbre, Math.Max(0, options["at"] * Beat + note.At * step + loose * chance.Next()),
                note.From * options.Transposed, note.To * options.Transposed,
                options["length", held ? note.Steps * step / Beat : 0] * Beat, options["attack"], options["width", .7],
                options["volume"] + note.Decibels + loose * 100 * chance.Next(), options["pan"]));
        }
    }

    /// <summary>Plays another recipe in this one, with its room and echo where this one names none.</summary>
    private void Play(string name, Options options)
    {
        var other = new SoundRecipe((others_ ?? throw new FormatException("there are no other recipes"))(name), others_, depth_ + 1);
        // Speed changes times but not pitch; a length of 0 stays 0, so such a sound keeps its
        // default length.
        var speed = options["speed", 1];
        foreach (var s in other.strikes_)
            strikes_.Add(s with
            {
                At = options["at"] * Beat + s.At / speed,
                Length = s.Length / speed,
                Attack = s.Attack / speed,
                Pan = s.Pan + options["pan"],
                From = s.From * options.Transposed,
                To = s.To * options.Transposed,
                Decibels = s.Decibels + options["volume"],
            });
        // The strikes are in seconds already, so the other's tempo has no more use, and its loop
        // would not fit this sound. TryAdd keeps what the lines above have set.
        foreach (var (key, values) in other.settings_)
            if (key is not ("tempo" or "loop")) settings_.TryAdd(key, values);
    }

    private static double Number(string word)
    {
        // One slash makes a fraction, so 1/4 is .25; more are refused.
        var parts = word.Split('/');
        return parts.Length <= 2 && parts.All(p => double.TryParse(p, NumberStyles.Float, CultureInfo.InvariantCulture, out _))
            ? parts.Select(p => double.Parse(p, CultureInfo.InvariantCulture)).Aggregate((a, b) => a / b)
            : throw new FormatException($"'{word}' is no number");
    }

    /// <summary>The words behind the notes, in pairs: "step .1 volume -6".</summary>
    private sealed class Options
    {
        public static readonly string[] Names = ["at", "step", "length", "attack", "volume", "pan", "width", "loose", "pitch", "speed"];
        private readonly Dictionary<string, double> values_ = [];

        public Options(ReadOnlySpan<string> words)
        {
            for (var i = 0; i < words.Length; i += 2)
            {
                if (!Names.Contains(words[i]) || i + 1 == words.Length) throw new FormatException($"'{words[i]}' is not understood here");
                values_[words[i]] = Number(words[i + 1]);
            }
        }

        public double this[string name, double otherwise = 0] => values_.GetValueOrDefault(name, otherwise);
        /// <summary>
        /// A pitch of 12 doubles the frequency, -12 halves it.
        /// </summary>
        public double Transposed => Math.Pow(2, this["pitch"] / 12);
    }
}
