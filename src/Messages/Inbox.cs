namespace Duzu;

/// <summary>A letter to the player, perhaps with a gift.</summary>
public sealed class InboxLetter
{
    public int id;
    /// <summary>The letter's picture, such as "mascot-wave".</summary>
    public string picture = "";
    /// <summary>The player who has sent the letter; empty for the game itself.</summary>
    public string from = "";
    /// <summary>The tokens of the letter's title and text; <see cref="args"/> has the values in them.</summary>
    public string title = "", text = "";
    public Dictionary<string, string> args = [];
    /// <summary>The gift in the letter; none in a letter that is only to be read.</summary>
    public JSONNode gift = JSONNode.None;
    /// <summary>Whether the player hasn't seen the letter yet.</summary>
    public bool isNew;
}

public sealed class InboxLetters
{
    public List<InboxLetter>? letters;
}

/// <summary>Takes the gift from a letter, or from all letters when none is named.</summary>
public sealed class TakeLetter
{
    public int id;
}
