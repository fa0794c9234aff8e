namespace Duzu;

/// <summary>Something that everybody who has the game open is told at the same time.</summary>
[RouterMessage("PN", "MSG")]
public sealed class PushMessage
{
    public string name = "";
    /// <summary>The names of texts.</summary>
    public string title = "", text = "";
    /// <summary>Where it leads, as a link of the game's own.</summary>
    public string link = "";
}
