/*
 * Turns a paragraph into one level per UTF-16 unit. Levels gives each unit a kind, then Resolve
 * works through a stretch of text and calls itself for what is isolated inside it. In each stretch
 * ResolveWeak, ResolveBrackets and ResolveNeutral run in that order and overwrite the shared kinds
 * array, each relying on what the one before left there, until only directions and digits remain
 * to be turned into levels. Letters stands apart: it reads the text just far enough to tell which
 * way its letters run.
 */
using System.Globalization;
using System.Text;

namespace Engine;

/// <summary>
/// Finds which parts of a paragraph run from right to left (the Unicode bidirectional algorithm, with isolates and without embeddings,
/// but amounts look the same wherever they stand: +50, 35%, $5, 2–6, and 3 / 12 by itself).
/// Even levels run to the right, odd ones to the left; a higher one stands inside a lower one.
/// </summary>
internal static class Bidi
{
    /// <summary>Isolates that are nested deeper count as neutral characters.</summary>
    private const int Deepest = 125;

    /// <summary>
    /// The order matters: Left, Right and Arabic come first, because "&lt;= Kind.Arabic" is the
    /// test for a character with a direction of its own.
    /// </summary>
    private enum Kind : byte { Left, Right, Arabic, Digit, ArabicDigit, Sign, Unit, Comma, Mark, Neutral }

    /// <summary>The level of each letter; null when everything runs to the right.</summary>
    public static byte[]? Levels(string text, bool rightToLeft)
    {
        // An amount needs no levels even in a right-to-left paragraph: with them, 3 / 12 would be
        // shown as 12 / 3.
        if (rightToLeft ? IsAmount(text) : !NeedsLevels(text)) return null;
        var kinds = new Kind[text.Length];
        var at = 0;
        // Both halves of a surrogate pair get the same kind. A lone half is read as a replacement
        // character one unit long, so the index stays in step with the text.
        foreach (var rune in text.EnumerateRunes())
            for (var i = rune.Utf16SequenceLength; i > 0; i--) kinds[at++] = KindOf(rune);
        var levels = new byte[text.Length];
        Resolve(text, kinds, levels, 0, text.Length, (byte)(rightToLeft ? 1 : 0));
        return levels;
    }

    /// <summary>
    /// Whether the first letter runs from right to left (null when there is no letter), and whether any does.
    /// Tags and what is isolated don't count.
    /// </summary>
    public static (bool? Starts, bool Any) Letters(string text)
    {
        var mayRunLeft = NeedsLevels(text);
        (bool? starts, var depth) = (default(bool?), 0);
        for (var i = 0; i < text.Length; i++)
        {
            if (OpensIsolate(text[i])) depth++;
            else if (text[i] == '\u2069') depth--;
            if (depth > 0) continue;
            // A tag is skipped as a whole; a '<' with no '>' after it is read as text.
            if (text[i] == '<' && text.IndexOf('>', i) is > 0 and var end) i = end;
            if (!Rune.TryGetRuneAt(text, i, out var rune)) continue;
            i += rune.Utf16SequenceLength - 1;
            if (!Rune.IsLetter(rune)) continue;
            // With nothing in the text that could run left, the first letter settles both answers.
            if (!mayRunLeft) return (false, false);
            var runsLeft = KindOf(rune) != Kind.Left;
            starts ??= runsLeft;
            if (runsLeft) return (starts, true);
        }
        return (starts, false);
    }

    private static bool IsAmount(string text)
    {
        var hasDigit = false;
        foreach (var c in text)
        {
            hasDigit |= char.IsAsciiDigit(c);
            // ASCII signs and blanks pass. A letter, or a character beyond ASCII that is neither
            // listed here nor a currency sign, rules an amount out.
            if (!char.IsAscii(c) && c is not ('–' or '−' or '×' or '·' or '\u00a0') && char.GetUnicodeCategory(c) != UnicodeCategory.CurrencySymbol
                || char.IsAsciiLetter(c)) return false;
        }
        return hasDigit;
    }

    private static bool NeedsLevels(string text)
    {
        if (!text.AsSpan().ContainsAnyExceptInRange('\0', '\u058f')) return false;
        // The last range holds the high surrogates of U+10800 to U+1EFFF. The test is coarse: an
        // emoji followed by U+FE0F also passes, and then merely gets levels of 0.
        foreach (var c in text)
            if (c is >= '\u0590' and <= '\u08ff' or >= '\ufb1d' and <= '\ufeff' or '\u200f' or '\u2067' or >= '\ud802' and <= '\ud83b') return true;
        return false;
    }

    private static Kind KindOf(Rune rune)
    {
        var c = rune.Value;
        // These cases must come before the tests by category, which would make the digit 5 Left
        // and a plus sign Neutral.
        switch (c)
        {
            case >= '0' and <= '9' or >= 0x6f0 and <= 0x6f9: return Kind.Digit;
            case >= 0x660 and <= 0x669 or 0x66b or 0x66c: return Kind.ArabicDigit;
            case '+' or '-' or 0x2212 or 0x2013 or 0xd7: return Kind.Sign;
            case ',' or '.' or '/' or ':' or 0xa0: return Kind.Comma;
            case '#' or '$' or '%' or 0xb0 or 0x66a or (>= 0xa2 and <= 0xa5) or (>= 0x20a0 and <= 0x20cf): return Kind.Unit;
            case 0x200c or 0x200d or 0xfe0f: return Kind.Mark;
            case 0x200e: return Kind.Left;
            case 0x200f: return Kind.Right;
        }
        if (Rune.GetUnicodeCategory(rune) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark) return Kind.Mark;
        if (!Rune.IsLetterOrDigit(rune) && Rune.GetUnicodeCategory(rune) != UnicodeCategory.SpacingCombiningMark) return Kind.Neutral;
        return c switch
        {
            >= 0x590 and <= 0x5ff or >= 0x7c0 and <= 0x85f or >= 0xfb1d and <= 0xfb4f or >= 0x10800 and <= 0x10fff => Kind.Right,
            >= 0x600 and <= 0x8ff or >= 0xfb50 and <= 0xfdff or >= 0xfe70 and <= 0xfeff => Kind.Arabic,
            _ => Kind.Left,
        };
    }

    private static bool OpensIsolate(char c) => c is >= '\u2066' and <= '\u2068';

    /// <summary>
    /// Fills the levels from start up to, but not including, end. The depth bounds the recursion
    /// and, as each isolate adds at most 1, keeps the levels within a byte.
    /// </summary>
    private static void Resolve(string text, Kind[] kinds, byte[] levels, int start, int end, byte level, int depth = 0)
    {
        // What is isolated counts as one neutral character here and is resolved by itself.
        var own = new List<int>(end - start);
        for (var i = start; i < end; i++)
        {
            own.Add(i);
            // At the deepest nesting the contents stay in this stretch and are resolved with it.
            if (depth == Deepest || !OpensIsolate(text[i])) continue;
            var close = CloseOf(text, i, end);
            // The kinds inside must still be untouched here, since the call below overwrites them.
            var inner = text[i] switch { '\u2066' => false, '\u2067' => true, _ => StartsRight(kinds, i + 1, close) };
            Resolve(text, kinds, levels, i + 1, close, Next(level, inner), depth + 1);
            // The loop goes on at the closing character, which belongs to this stretch like the
            // opening one.
            i = close - 1;
        }
        ResolveWeak(kinds, own, level);
        ResolveBrackets(text, kinds, own, level);
        ResolveNeutral(kinds, own, level);
        // Digits get the next even level above this one: 2 in a stretch of level 0 or 1, 4 in one
        // of level 2 or 3.
        foreach (var i in own)
            levels[i] = kinds[i] switch
            {
                Kind.Left => Next(level, false),
                Kind.Right => Next(level, true),
                Kind.Digit or Kind.ArabicDigit => (byte)(level + 2 & ~1),
                _ => level,
            };
    }

    // The lowest level from here on that runs the given way.
    private static byte Next(byte level, bool right) => (level & 1) == (right ? 1 : 0) ? level : (byte)(level + 1);

    /// <summary>
    /// An isolate that is never closed reaches to the end of the stretch around it.
    /// </summary>
    private static int CloseOf(string text, int open, int end)
    {
        var depth = 0;
        for (var i = open; i < end; i++)
        {
            if (OpensIsolate(text[i])) depth++;
            else if (text[i] == '\u2069' && --depth == 0) return i;
        }
        return end;
    }

    /// <summary>
    /// The first character with a direction decides; digits and signs don't count, and without any
    /// the answer is left to right.
    /// </summary>
    private static bool StartsRight(Kind[] kinds, int start, int end)
    {
        for (var i = start; i < end; i++)
            if (kinds[i] <= Kind.Arabic) return kinds[i] != Kind.Left;
        return false;
    }

    private static void ResolveWeak(Kind[] kinds, List<int> own, byte level)
    {
        var outside = (level & 1) == 1 ? Kind.Right : Kind.Left;
        var (before, strong) = (outside, outside);
        foreach (var i in own)
        {
            if (kinds[i] == Kind.Mark) kinds[i] = before;
            // Digits after an Arabic letter change kind, so the last pass won't turn them into
            // Left. This is why Arabic is kept apart from Right until then.
            if (kinds[i] == Kind.Digit && strong == Kind.Arabic) kinds[i] = Kind.ArabicDigit;
            if (kinds[i] <= Kind.Arabic) strong = kinds[i];
            before = kinds[i];
        }
        for (var n = 0; n < own.Count; n++)
        {
            ref var kind = ref kinds[own[n]];
            var (last, next) = (n > 0 ? kinds[own[n - 1]] : outside, n + 1 < own.Count ? kinds[own[n + 1]] : outside);
            // One separator between digits of the same kind joins them, as in 1,5 or 3/12. In 3 /
            // 12 the blanks prevent it.
            if (kind == Kind.Comma && last == next && IsDigit(last)) kind = last;
            if (kind is not (Kind.Sign or Kind.Unit)) continue;
            // A dash between a word and a number belongs to neither.
            if (kind == Kind.Sign && (n > 0 && last <= Kind.Arabic || n + 1 < own.Count && next <= Kind.Arabic && !IsDigit(last))) continue;
            // Looks past a whole row of signs and units, so that in -$5 the dash already finds the
            // 5.
            var after = n;
            while (after < own.Count && kinds[own[after]] is Kind.Sign or Kind.Unit) after++;
            if (IsDigit(last)) kind = last;
            else if (after < own.Count && IsDigit(kinds[own[after]])) kind = kinds[own[after]];
        }
        strong = outside;
        foreach (var i in own)
        {
            if (kinds[i] is Kind.Sign or Kind.Unit or Kind.Comma) kinds[i] = Kind.Neutral;
            // A number after a left-to-right word joins it. In a right-to-left stretch the blank
            // in "abc 12" thus stands between two Left kinds, and the two keep their order.
            if (kinds[i] <= Kind.Arabic) strong = kinds[i];
            else if (kinds[i] == Kind.Digit && strong == Kind.Left) kinds[i] = Kind.Left;
            if (kinds[i] == Kind.Arabic) kinds[i] = Kind.Right;
        }
    }

    private static bool IsDigit(Kind kind) => kind is Kind.Digit or Kind.ArabicDigit;
    /// <summary>
    /// For the characters around them, remaining digits count as running right to left.
    /// </summary>
    private static Kind Side(Kind kind) => kind == Kind.Left ? Kind.Left : Kind.Right;

    /// <summary>Both brackets of a pair run the way of what they enclose.</summary>
    private static void ResolveBrackets(string text, Kind[] kinds, List<int> own, byte level)
    {
        var outside = (level & 1) == 1 ? Kind.Right : Kind.Left;
        var open = new Stack<int>();
        var pairs = new List<(int Open, int Close)>();
        for (var n = 0; n < own.Count; n++)
        {
            if (kinds[own[n]] != Kind.Neutral) continue;
            var c = text[own[n]];
            // Only the innermost open bracket can be closed, so in "([)" nothing pairs. In ASCII
            // ']' and '}' stand two places after their opening partners, ')' just one.
            if (c is '(' or '[' or '{') open.Push(n);
            else if (c is ')' or ']' or '}' && open.Count > 0 && text[own[open.Peek()]] == (c == ')' ? '(' : (char)(c - 2))) pairs.Add((open.Pop(), n));
        }
        // Sorted by the opening bracket, outer pairs are settled first and can then serve as the
        // context before an inner pair.
        pairs.Sort();
        foreach (var (first, last) in pairs)
        {
            var (same, other) = (false, false);
            for (var n = first + 1; n < last; n++)
            {
                if (kinds[own[n]] == Kind.Neutral) continue;
                if (Side(kinds[own[n]]) == outside) same = true;
                else other = true;
            }
            // A pair around nothing but neutral characters stays neutral and is left to
            // ResolveNeutral.
            if (!same && !other) continue;
            var side = outside;
            // Anything inside that runs the way of the stretch decides for that way. Otherwise the
            // brackets turn only if the text before them does too: in a left-to-right stretch,
            // those around a Hebrew word turn after another Hebrew word, but not after a Latin
            // one.
            if (!same)
            {
                var before = first - 1;
                while (before >= 0 && kinds[own[before]] == Kind.Neutral) before--;
                if (before >= 0 && Side(kinds[own[before]]) != outside) side = Side(kinds[own[before]]);
            }
            kinds[own[first]] = kinds[own[last]] = side;
        }
    }

    private static void ResolveNeutral(Kind[] kinds, List<int> own, byte level)
    {
        var outside = (level & 1) == 1 ? Kind.Right : Kind.Left;
        for (var n = 0; n < own.Count; n++)
        {
            if (kinds[own[n]] != Kind.Neutral) continue;
            var end = n;
            while (end < own.Count && kinds[own[end]] == Kind.Neutral) end++;
            // The edges of the stretch count as its own direction. Both sides are taken before the
            // loop below moves n.
            var before = n > 0 ? Side(kinds[own[n - 1]]) : outside;
            var after = end < own.Count ? Side(kinds[own[end]]) : outside;
            // Neutral characters follow their neighbours when these agree, else the stretch: a
            // blank between two Hebrew words runs right to left, one between a Latin and a Hebrew
            // word runs as the stretch does.
            for (; n < end; n++) kinds[own[n]] = before == after ? before : outside;
        }
    }
}
