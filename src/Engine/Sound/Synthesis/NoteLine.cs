/*
 * Turns a line of note text into timed notes: Read first writes out the bracketed repeats, then
 * walks the words while counting steps, and Pitch turns each tone into Hz. Nothing is kept between
 * calls. A word that is no note ends in a FormatException.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Engine;

/// <summary>A note at its time, in steps from the start of its line.</summary>
internal readonly record struct Note(double At, double Steps, double From, double To, double Decibels);

/// <summary>
/// Reads "C4 E4+G4 - . A4>C5! (D4 -)*3": notes one after another, + together, > sliding,
/// - silence, . the last one held, ! louder, ? softer, brackets repeated. Numbers are Hz.
/// </summary>
internal static partial class NoteLine
{
    [GeneratedRegex(@"\(([^()]*)\)(?:\*(\d+))?")] private static partial Regex Group { get; }
    [GeneratedRegex("^([A-G])([#b]?)(-?[0-9])$")] private static partial Regex Name { get; }

    public static List<Note> Read(string text)
    {
        // The pattern matches only brackets with none inside, so each round opens the innermost:
        // ((C4)*2 -)*2 becomes C4 C4 - C4 C4 -.
        while (Group.IsMatch(text))
            text = Group.Replace(text,
                m => string.Concat(Enumerable.Repeat(" " + m.Groups[1].Value + " ", m.Groups[2].Success ? int.Parse(m.Groups[2].Value) : 1)));
        var notes = new List<Note>();
        var (at, sounding) = (0, 0);
        foreach (var word in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            // The last chord's notes end the list, and sounding counts them; after a silence it is
            // 0, so a dot only lets time pass.
            if (word == ".")
                for (var i = notes.Count - sounding; i < notes.Count; i++) notes[i] = notes[i] with { Steps = notes[i].Steps + 1 };
            else sounding = 0;
            if (word is not ("." or "-"))
                foreach (var tone in word.TrimEnd('!', '?').Split('+'))
                {
                    var ends = tone.Split('>');
                    // Marks count for the whole chord: C4+E4!! gives both notes 8 decibels.
                    notes.Add(new(at, 1, Pitch(ends[0]), Pitch(ends[^1]), word.Count(c => c == '!') * 4 - word.Count(c => c == '?') * 5));
                    sounding++;
                }
            at++;
        }
        return notes;
    }

    private static double Pitch(string name)
    {
        if (double.TryParse(name, NumberStyles.Float, CultureInfo.InvariantCulture, out var hertz) && hertz > 0) return hertz;
        var match = Name.Match(name);
        if (!match.Success) throw new FormatException($"'{name}' is no note");
        // The place in the string is the semitone above C: A is 9, so A4 gives 440 and C4 about
        // 261.6.
        var semitone = "C D EF G A B".IndexOf(match.Groups[1].Value, StringComparison.Ordinal) + match.Groups[2].Value switch { "#" => 1, "b" => -1, _ => 0 };
        return 440 * Math.Pow(2, (semitone - 9) / 12.0 + int.Parse(match.Groups[3].Value) - 4);
    }
}
