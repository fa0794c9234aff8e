using System.Text;

namespace Duzu;

/// <summary>
/// Arabic letters in the forms that they take beside each other, each a character of its own. The order stays that of reading.
/// </summary>
public sealed class ArabicConverter : LanguageConverter
{
    private static readonly ArabicConverter instance_ = new();
    public static ArabicConverter GetInstance() => instance_;

    /// <summary>Whether the signs for short vowels are kept.</summary>
    public bool ShowTashkeel { get; init; }
    /// <summary>Whether digits are written as eastern Arabic countries do.</summary>
    public bool UseHinduNumbers { get; init; }

    private const char Lam = 'ل', Stretch = 'ـ';

    // The forms of a letter follow one another: alone, at the end, at the start, in the middle. Some letters never join the next one.
    private static readonly Dictionary<char, (char First, int Count)> forms_ = [];
    private static readonly Dictionary<char, char> afterLam_ = new() { ['آ'] = '\ufef5', ['أ'] = '\ufef7', ['إ'] = '\ufef9', ['ا'] = '\ufefb' };

    static ArabicConverter()
    {
        var form = '\ufe80';
        const string Letters = "ءآأؤإئابةتثجحخدذرزسشصضطظعغفقكلمنهوىي", Counts = "122224242444442222444444444444444224";
        foreach (var (letter, count) in Letters.Zip(Counts, (l, c) => (l, c - '0')))
        {
            forms_[letter] = (form, count);
            form += (char)count;
        }
        foreach (var (letter, first, count) in new[]
        {
            ('پ', '\ufb56', 4), ('ٹ', '\ufb66', 4), ('چ', '\ufb7a', 4), ('ڈ', '\ufb88', 2), ('ژ', '\ufb8a', 2), ('ڑ', '\ufb8c', 2), ('ک', '\ufb8e', 4),
            ('گ', '\ufb92', 4), ('ں', '\ufb9e', 2), ('ہ', '\ufba6', 4), ('ھ', '\ufbaa', 4), ('ے', '\ufbae', 2), ('ی', '\ufbfc', 4),
        }) forms_[letter] = (first, count);
    }

    public string convert(string text)
    {
        var result = new StringBuilder(text.Length);
        for (var i = 0; i < text.Length; i++)
        {
            var letter = text[i];
            if (IsSign(letter))
            {
                if (ShowTashkeel) result.Append(letter);
                continue;
            }
            if (UseHinduNumbers && letter is >= '0' and <= '9') letter += (char)('٠' - '0');
            if (!forms_.TryGetValue(letter, out var forms))
            {
                result.Append(letter);
                continue;
            }
            var joinsBefore = JoinsNext(Beside(text, i, -1)) && forms.Count > 1;
            var next = Beside(text, i, 1);
            if (letter == Lam && next >= 0 && afterLam_.TryGetValue(text[next], out var both))
            {
                result.Append(joinsBefore ? (char)(both + 1) : both);
                if (ShowTashkeel) result.Append(text, i + 1, next - i - 1);
                i = next;
                continue;
            }
            var joinsAfter = forms.Count == 4 && next >= 0 && (text[next] == Stretch || forms_.TryGetValue(text[next], out var others) && others.Count > 1);
            result.Append((char)(forms.First + (joinsAfter ? 2 : 0) + (joinsBefore ? 1 : 0)));
        }
        return result.ToString();

        bool JoinsNext(int at) => at >= 0 && (text[at] == Stretch || forms_.TryGetValue(text[at], out var own) && own.Count == 4);
    }

    private static bool IsSign(char letter) => letter is >= '\u064b' and <= '\u0655' or '\u0670';

    /// <summary>The next letter that isn't a sign, or -1.</summary>
    private static int Beside(string text, int at, int step)
    {
        for (at += step; at >= 0 && at < text.Length; at += step)
            if (!IsSign(text[at])) return at;
        return -1;
    }
}
