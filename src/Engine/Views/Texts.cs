using System.Text.RegularExpressions;

namespace Engine;

/// <summary>Where the engine asks for the text behind a token. The game sets the look-up and says when the language changed.</summary>
public static partial class Texts
{
    public static Func<string, string> Find { get; set; } = token => token;
    /// <summary>Whether the language runs from right to left. Then everything stands mirrored; see <see cref="Frame"/>.</summary>
    public static bool RightToLeft
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            foreach (var root in Stage.Current.Scenes.All.SelectMany(s => s.Roots).ToArray()) root.Frame.Turn();
        }
    }
    /// <summary>Whether the sentences of the language run from right to left. Urdu's do, though its views are laid out like English ones.</summary>
    public static bool SentencesRunLeft { get => field || RightToLeft; set; }

    public static News Changed { get; } = new();
    public static void Refresh() => Changed.Tell();

    /// <summary>
    /// Whether a text as a whole runs from right to left: in a language that does so, unless no letter of it does;
    /// in any other, when its first letter does.
    /// </summary>
    public static bool RunsLeft(string text) => RunsLeft(Bidi.Letters(text));
    internal static bool RunsLeft((bool? Starts, bool Any) letters) =>
        letters.Starts is { } starts ? SentencesRunLeft ? letters.Any : starts : RightToLeft;

    [GeneratedRegex(@"%\w+%")] private static partial Regex Placeholder { get; }

    /// <summary>Turns pairs such as <c>("NUM", "5")</c> into the values for a text's %NUM%; null when there are none.</summary>
    public static Dictionary<string, string>? Named((string Name, string Value)[] words) =>
        words.Length == 0 ? null : words.ToDictionary(word => word.Name, word => word.Value);

    /// <summary>Puts values in the place of %NAME%, one after another. What runs the other way than the text stays together.</summary>
    public static string Fill(string text, params (string Name, string Value)[] words) => Fill(text, Named(words));
    public static string Fill(string text, IReadOnlyDictionary<string, string>? values)
    {
        if (values == null || values.Count == 0) return text;
        var (runsLeft, counts) = (RunsLeft(Placeholder.Replace(text, "")), text.Contains('['));
        foreach (var (name, value) in values)
        {
            var runsOtherWay = Bidi.Letters(value) is var (starts, any) && starts != null && (runsLeft ? !starts.Value : any);
            text = text.Replace($"%{name}%", runsOtherWay ? $"\u2068{value}\u2069" : value, StringComparison.Ordinal);
        }
        return counts ? ArabicCount.Choose(text) : text;
    }
}

/// <summary>Shows the text of a token on its label, in every language that is chosen. A game may have a class of its own for it.</summary>
public class TokenText : Component
{
    private string token_ = "";

    public string Token { get => token_; set { token_ = value; if (IsRunning) Refresh(); } }

    /// <summary>What stands in the places of the %NAMES% in the text.</summary>
    protected IReadOnlyDictionary<string, string>? Arguments { get; set; }

    protected void Show(string token)
    {
        token_ = token;
        Refresh();
    }

    protected internal override void OnEnabled()
    {
        Follow(Texts.Changed, Refresh);
        Refresh();
    }

    public virtual void Refresh()
    {
        if (token_.Length == 0 || GetComponent<Label>() is not { } label) return;
        label.Text = Texts.Fill(Texts.Find(token_), Arguments);
    }
}
