namespace Duzu;

/// <summary>Something for the player to read, and perhaps to take.</summary>
public sealed class InboxLetter
{
    public int id;
    /// <summary>"mascot-wave".</summary>
    public string picture = "";
    /// <summary>The player whom it comes from; empty for the game itself.</summary>
    public string from = "";
    /// <summary>Names of texts, and what stands in them.</summary>
    public string title = "", text = "";
    public Dictionary<string, string> args = [];
    /// <summary>What is in it; none for what is only to be read.</summary>
    public JSONNode gift = JSONNode.None;
    /// <summary>Whether the player hasn't seen it yet.</summary>
    public bool isNew;
}

public sealed class InboxLetters
{
    public List<InboxLetter>? letters;
}

/// <summary>Takes what is in a letter; in all of them when none is named.</summary>
public sealed class TakeLetter
{
    public int id;
}
