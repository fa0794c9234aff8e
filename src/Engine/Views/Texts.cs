namespace Engine;

/// <summary>Where the engine asks for the text behind a token. The game sets the look-up and says when the language changed.</summary>
public static class Texts
{
    public static Func<string, string> Find { get; set; } = token => token;
    public static event Action? Changed;
    public static void Refresh() => Changed?.Invoke();
}

/// <summary>Shows the text of a token on its label, in every language that is chosen.</summary>
public class TokenText : Component
{
    private string token_ = "";

    public string Token { get => token_; set { token_ = value; if (IsRunning) Refresh(); } }

    protected internal override void OnEnabled()
    {
        Texts.Changed += Refresh;
        Refresh();
    }

    protected internal override void OnDisabled() => Texts.Changed -= Refresh;

    public virtual void Refresh()
    {
        if (token_.Length > 0 && GetComponent<Label>() is { } label) label.Text = Texts.Find(token_);
    }
}
