using System.Text.RegularExpressions;

namespace Engine;

/// <summary>Chooses the Arabic word behind a number: one for two, another from 3 to 10, another from 11 on, a shorter one after full hundreds.</summary>
public static partial class ArabicCount
{
    // A long number ends in its unit, "12.5 K", which is kept from turning round.
    [GeneratedRegex(@"([0-9][0-9.,]*)((?: ?[A-Za-z]+)?\u2069?) \[([^|\]]*)\|([^|\]]*)\|([^|\]]*)\]")] private static partial Regex Choice { get; }

    /// <summary>"5 [for two|for few|for many]" becomes "5 for few". Two is said by its word alone.</summary>
    public static string Choose(string text) => Choice.Replace(text, static found =>
    {
        var (number, unit) = (found.Groups[1].Value, found.Groups[2].Value);
        if (number == "2" && unit.Length == 0) return found.Groups[3].Value;
        // Of "2.5" there is no count: it takes the word of full hundreds.
        var last = unit.Length == 0 && int.TryParse(number.AsSpan(Math.Max(0, number.Length - 2)), out var digits) ? digits : 0;
        var many = found.Groups[5].Value;
        return $"{number}{unit} {last switch { < 3 => many.Replace("ًا", ""), <= 10 => found.Groups[4].Value, _ => many }}";
    });
}
