namespace Engine;

/// <summary>Where the engine asks for the text behind a token. The game sets the look-up and says when the language changed.</summary>
public static class Texts
{
    public static Func<string, string> Find { get; set; } = token => token;
    /// <summary>Whether the language runs from right to left.</summary>
    public static bool RightToLeft { get; set; }
    public static event Action? Changed;
    public static void Refresh() => Changed?.Invoke();
}

/// <summary>Shows the text of a token on its label, in every language that is chosen.</summary>
public class TokenText : Component
{
    private string token_ = "";
    private IReadOnlyDictionary<string, string>? arguments_;

    public string Token { get => token_; set { token_ = value; if (IsRunning) Refresh(); } }

    /// <summary>A token whose %NAMES% are replaced by these values.</summary>
    public void Set(string token, IReadOnlyDictionary<string, string>? arguments)
    {
        (token_, arguments_) = (token, arguments);
        Refresh();
    }

    protected internal override void OnEnabled()
    {
        Texts.Changed += Refresh;
        Refresh();
    }

    protected internal override void OnDisabled() => Texts.Changed -= Refresh;

    public void Refresh()
    {
        if (token_.Length == 0 || GetComponent<Label>() is not { } label) return;
        var text = Texts.Find(token_);
        foreach (var (name, value) in arguments_ ?? new Dictionary<string, string>()) text = text.Replace($"%{name}%", value, StringComparison.Ordinal);
        label.RightToLeft = Texts.RightToLeft;
        label.Text = text;
    }
}
