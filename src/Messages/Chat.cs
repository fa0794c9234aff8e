using System.Globalization;
using System.Text;

namespace Duzu;

/// <summary>The part of the login that says how the player talks at tables.</summary>
public sealed class ChatLogin
{
    /// <summary>The most letters in a line of chat; 0 for any number.</summary>
    public int maxChatLengthLimit;
    /// <summary>The ids of the players whom this one has muted, on any device; null where only the device knows them.</summary>
    public List<string>? mutedPids;
}

/// <summary>Emojis that are offered when a moment calls for them.</summary>
public sealed class QuickSuggestionConfig
{
    /// <summary>The emojis, each as "em:" and its id.</summary>
    [Key("msgs")] public List<string> suggestMsgs = [];
    /// <summary>Whether a last card opens the list of all emojis and texts.</summary>
    public bool moreOption;
    public float durationInSec;
}

/// <summary>The rules for what can be said at a table. The client keeps to them, and the server checks them all the same.</summary>
public static class ChatText
{
    /// <summary>What a line that isn't typed begins with: the id of an emoji, or the number of a preset text.</summary>
    public const string Emoji = "em:", Preset = "tt:";
    public const int Presets = 12;
    /// <summary>The most marks above and below one letter: the languages of the world need fewer, towers of them cover other lines.</summary>
    private const int MostMarks = 3;
    /// <summary>An invisible character that joins letters. It also marks a typed text that begins like an emoji's id or a preset text.</summary>
    private const char Joiner = '\u200D';

    /// <summary>What somebody has typed, as it's sent: never taken for an emoji or a preset text, whatever it begins with.</summary>
    public static string Typed(string text)
    {
        text = Clean(text);
        return IsEmojiMsg(text) || IsPresetTextMsg(text) ? Joiner + text : text;
    }

    public static bool IsEmojiMsg(string text) => text.StartsWith(Emoji, StringComparison.Ordinal);
    public static bool IsPresetTextMsg(string text) => text.StartsWith(Preset, StringComparison.Ordinal);

    /// <summary>Makes one plain line of a text: no markup, no control characters, nothing that turns the direction of what follows.</summary>
    public static string Clean(string text)
    {
        var kept = new StringBuilder();
        var marks = 0;
        foreach (var letter in text.EnumerateRunes())
        {
            var kind = Rune.GetUnicodeCategory(letter);
            marks = kind is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark ? marks + 1 : 0;
            if (letter.Value == '\\') kept.Append(' ');
            else if (letter.Value is not ('<' or '>') && marks <= MostMarks && (!IsUnseen(kind) || IsJoiner(letter))) kept.Append(letter);
        }
        return kept.ToString().Trim();
    }

    private static bool IsUnseen(UnicodeCategory kind) => kind is UnicodeCategory.Control or UnicodeCategory.Format or UnicodeCategory.Surrogate
        or UnicodeCategory.PrivateUse or UnicodeCategory.OtherNotAssigned or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator;

    /// <summary>Whether a letter joins others: Hindi, Urdu and emojis of several parts can't be written without.</summary>
    private static bool IsJoiner(Rune letter) => letter.Value is 0x200C or Joiner;
}

/// <summary>How fast one person may talk: a few lines at once, then no faster than anybody reads.</summary>
/// <param name="within">The milliseconds in which these few lines are allowed.</param>
public sealed class ChatPace(long within = ChatPace.Within)
{
    private const int Lines = 5;
    public const long Within = 10_000;
    private readonly Queue<long> said_ = new();

    /// <param name="now">The present time, in milliseconds.</param>
    /// <returns>False for a line that is one too many, which isn't counted.</returns>
    public bool Allows(long now)
    {
        while (said_.TryPeek(out var first) && now - first >= within) said_.Dequeue();
        if (said_.Count >= Lines) return false;
        said_.Enqueue(now);
        return true;
    }
}
