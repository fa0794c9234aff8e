using System.Globalization;
using System.Text;

namespace Duzu;

/// <summary>What players may call themselves: the client asks before it sends, the back end insists.</summary>
public static class PlayerNames
{
    public const int Longest = 20;
    public const string Guest = "Guest", Computer = "Bot";

    /// <summary>Removes invisible characters from a name, and those that turn the direction of the text around it.</summary>
    public static string Clean(string name)
    {
        var seen = new StringBuilder();
        foreach (var rune in name.EnumerateRunes())
            if (Rune.IsWhiteSpace(rune)) seen.Append(' ');
            else if (IsVisible(rune)) seen.Append(rune);
        return string.Join(' ', seen.ToString().Split(' ', StringSplitOptions.RemoveEmptyEntries));
    }

    private static bool IsVisible(Rune rune) =>
        Rune.GetUnicodeCategory(rune) is not (UnicodeCategory.Control or UnicodeCategory.Format or UnicodeCategory.Surrogate or UnicodeCategory.PrivateUse
            or UnicodeCategory.OtherNotAssigned)
        // Letters, marks and signs without a shape; half of a broken pair reads as the last.
        && rune.Value is not (0x34F or 0x115F or 0x1160 or 0x17B4 or 0x17B5 or (>= 0x180B and <= 0x180F) or 0x2800 or 0x3164 or (>= 0xFE00 and <= 0xFE0F)
            or 0xFFA0
            or (>= 0xE0100 and <= 0xE01EF)
            or 0xFFFD);

    /// <summary>Whether a clean name can be chosen: one has letters to see, and is neither a guest's nor a computer player's.</summary>
    public static bool IsFree(string name) =>
        name.Length is > 0 and <= Longest && !name.StartsWith(Guest, StringComparison.OrdinalIgnoreCase)
            && !name.Split(' ')[0].Equals(Computer, StringComparison.OrdinalIgnoreCase);
}
