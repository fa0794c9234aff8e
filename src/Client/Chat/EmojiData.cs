namespace Duzu;

/// <summary>The emojis that a player has at hand.</summary>
public sealed class EmojiData
{
    public List<string> emojiDeck = [];
    public int emojiDeckSlotCount;
    public bool eligibleForEmojiRevamp;

    /// <summary>From an answer's "emojiData".</summary>
    public static EmojiData From(JSONNode node)
    {
        var data = new EmojiData { emojiDeckSlotCount = node["emojiDeckSlotCount"].Int, eligibleForEmojiRevamp = node["eligibleForEmojiRevamp"].Bool };
        data.Deserialize(node["emojiDeck"]);
        return data;
    }

    public void Deserialize(JSONNode node) => emojiDeck = [.. node["emoji_deck"].Texts()];
}
