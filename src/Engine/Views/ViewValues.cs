/*
 * Converts attribute texts to typed values through a table of parsers keyed by type, with enums
 * handled apart and nullable types read as the type they wrap. Callers ask CanRead before Read, as
 * Views.Set does. Numbers are parsed independently of the machine's culture. Colours go through
 * the recursive Colors, which looks names up in the current styles and may yield several colours
 * for a gradient.
 */
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Turns the texts of attributes into values.</summary>
public static class ViewValues
{
    /// <summary>
    /// Lists of numbers, words and colours are split at spaces, lists of strings at '|', so that a
    /// string may contain spaces. Booleans must be exactly "true" or "false", and a double is read
    /// with the precision of a float.
    /// </summary>
    private static readonly Dictionary<Type, Func<string, object>> readers_ = new()
    {
        [typeof(string)] = s => s,
        [typeof(bool)] = s => s switch { "true" => true, "false" => false, _ => throw new FormatException() },
        [typeof(int)] = s => int.Parse(s, CultureInfo.InvariantCulture),
        [typeof(long)] = s => long.Parse(s, CultureInfo.InvariantCulture),
        [typeof(float)] = s => Number(s),
        [typeof(double)] = s => (double)Number(s),
        [typeof(Vector2)] = s => Numbers(s) switch { [var a] => new Vector2(a), [var a, var b] => new Vector2(a, b), _ => throw new FormatException() },
        // One value for all sides; two for left and right, top and bottom; four from the left, clockwise.
        [typeof(Vector4)] = s => Numbers(s) switch
        {
            [var a] => new Vector4(a),
            [var a, var b] => new Vector4(a, b, a, b),
            [var a, var b, var c, var d] => new Vector4(a, b, c, d),
            _ => throw new FormatException(),
        },
        [typeof(SKColor)] = s => Color(s),
        [typeof(SKColor[])] = s => Words(s).SelectMany(Colors).ToArray(),
        [typeof(Material)] = s => Materials.Load(s.Contains('/') ? s : "Materials/" + s) ?? throw new FormatException($"There is no material '{s}'"),
        [typeof(ColorBlock)] = s => Words(s).Select(Color).ToArray() switch
        {
            [var a, var b, var c, var d, var e] => new ColorBlock(a, b, c, d, e),
            _ => throw new FormatException("Tints: normal, highlighted, pressed, selected, disabled"),
        },
        [typeof(SpriteState)] = s => s.Split('|', StringSplitOptions.TrimEntries) switch
        {
            [var a, var b, var c, var d] => new SpriteState(a, b, c, d),
            _ => throw new FormatException("Art: highlighted | pressed | selected | disabled"),
        },
        [typeof(BannerPageStepOverride[])] = s => s.Split('|').Select(Words)
            .Select(words => new BannerPageStepOverride(Enum.Parse<BannerAspectBucket>(words[0], true), Number(words[1]))).ToArray(),
        [typeof(Ease)] = s => Ease.Parse(s),
        [typeof(float[])] = s => Numbers(s),
        [typeof(int[])] = s => Words(s).Select(w => int.Parse(w, CultureInfo.InvariantCulture)).ToArray(),
        [typeof(string[])] = s => s.Split('|', StringSplitOptions.TrimEntries),
        [typeof(List<string>)] = s => s.Split('|', StringSplitOptions.TrimEntries).ToList(),
    };

    internal static bool CanRead(Type type) => Plain(type) is var plain && (plain.IsEnum || readers_.ContainsKey(plain));

    /// <summary>
    /// A type that is neither an enum nor in the table makes the lookup throw KeyNotFoundException,
    /// hence CanRead.
    /// </summary>
    internal static object Read(string text, Type type)
    {
        type = Plain(type);
        // Hyphens vanish and spaces become commas, which Enum.Parse takes as a combination:
        // "upper-left" is read as "upperleft", "bold italic" as both flags. Case is ignored.
        if (type.IsEnum) return Enum.Parse(type, text.Replace("-", "").Replace(' ', ','), true);
        return readers_[type](text);
    }

    private static Type Plain(Type type) => Nullable.GetUnderlyingType(type) ?? type;
    /// <summary>
    /// NumberStyles.Float leaves out thousands separators, so "1,5" throws instead of being read as
    /// 15.
    /// </summary>
    internal static float Number(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);
    private static string[] Words(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
    private static float[] Numbers(string text) => Words(text).Select(Number).ToArray();

    /// <summary>Reads a colour: "#3B1631", "#FFFFFF80" (alpha last), or a name from the style file. Each can have an opacity in percent: "ink/50".</summary>
    public static SKColor Color(string text) => Colors(text) is [var one] ? one : throw new FormatException($"'{text}' is a gradient");

    /// <summary>
    /// Gives one colour for a plain text and several for a gradient; Color accepts only the former.
    /// </summary>
    private static SKColor[] Colors(string text)
    {
        var slash = text.IndexOf('/');
        if (slash > 0)
        {
            var alpha = Number(text[(slash + 1)..]) / 100;
            // Opacity multiplies the alpha that is already there, for each colour of a gradient:
            // "#FFFFFF80/50" turns 128 into 64.
            return Colors(text[..slash]).Select(c => c.WithAlpha((byte)MathF.Round(c.Alpha * alpha))).ToArray();
        }
        if (text.StartsWith('#'))
        {
            var value = uint.Parse(text.AsSpan(1), NumberStyles.HexNumber, CultureInfo.InvariantCulture);
            // SKColor wants alpha in the top byte. Six digits get full alpha; with eight, the last
            // two move to the front: 3B163180 becomes 803B1631. Other lengths are refused.
            return [text.Length switch { 7 => new SKColor(value | 0xFF000000), 9 => new SKColor(value >> 8 | value << 24), _ => throw new FormatException() }];
        }
        // Comes before the style lookup, so a style's colour called "none" would not be used.
        if (text is "none") return [SKColors.Transparent];
        // A named colour may itself list several, each being a hex value or another name, with its
        // own opacity: "ink #FFFFFF/50" gives ink's colours followed by half-transparent white.
        return Words(Styles.Current.Color(text) ?? throw new FormatException($"There is no colour '{text}'")).SelectMany(Colors).ToArray();
    }
}
