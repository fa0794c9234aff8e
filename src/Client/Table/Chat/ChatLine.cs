namespace Duzu;

/// <summary>What somebody at the table says, or the server.</summary>
/// <param name="Index">The seat of who says it; 0 for the server.</param>
/// <param name="UserName">The speaker's name with ": " behind it; empty for the server.</param>
/// <param name="Msg">The words, the token of a preset text, or the number of an emoji.</param>
public sealed record ChatLine(int Index, string UserName, string Msg, bool IsEmoji, bool IsQuickText, bool IsSystemMsg)
{
    private const string System = "SYSTEM";

    /// <summary>Reads what a table's server passes on.</summary>
    /// <param name="line">"player id _ name : words", or "SYSTEM_... | words".</param>
    /// <param name="game">The match whose players speak.</param>
    /// <returns>The line; null when its speaker isn't at this table.</returns>
    public static ChatLine? Parse(string line, Game game)
    {
        var sender = line.Split('_', 2)[0];
        if (game.GetPlayerById(sender) is { } player)
        {
            // The table may know the speaker by another name.
            var words = line[Math.Min(line.Length, sender.Length + 1)..];
            var name = words.StartsWith(player.Name + ":", StringComparison.Ordinal) ? player.Name.Length : words.IndexOf(':');
            return Read(player.Index, $"{player.Name}: ", words[(name + 1)..], false);
        }
        return sender == System ? Read(0, "", line[(line.IndexOf('|') + 1)..], true) : null;
    }

    private static ChatLine Read(int seat, string name, string words, bool isSystem)
    {
        var payload = words[(words.IndexOf(':') + 1)..];
        if (ChatText.IsEmojiMsg(words)) return new(seat, name, payload, true, false, isSystem);
        var preset = ConstantsDuzu.PresetChatText;
        return ChatText.IsPresetTextMsg(words) && int.TryParse(payload, out var number) && number >= 1 && number <= preset.Count
            ? new(seat, name, preset[number - 1], false, true, isSystem)
            : new(seat, name, words, false, false, isSystem);
    }
}

public sealed partial class Game
{
    /// <summary>Everything that was said at this table, also before its scene was loaded.</summary>
    public List<ChatLine> Said { get; } = [];
}
