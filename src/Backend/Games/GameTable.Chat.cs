using Duzu.Backend.Inventory;

namespace Duzu.Backend.Games;

// What people say to each other at the table.
public sealed partial class GameTable
{
    /// <summary>Whoever has blocked somebody, or is blocked, hears and gets nothing of them.</summary>
    internal LocalGamePlayer[] ListenersTo(string pid)
    {
        var apart = server_.Friends.ApartFrom(pid);
        return [.. People.Where(player => !apart.Contains(player.Pid))];
    }

    private void Chat(Guest guest, string text)
    {
        text = ChatText.Clean(text);
        if (text.Length == 0 || text.Length > Settings.LongestChat || !CanSay(guest, text) || !guest.Pace.Allows(thread_.MillisecondsNow)) return;
        messenger_.SendChat(guest.Seat, text);
    }

    /// <summary>Emojis belong to whoever has them.</summary>
    private bool CanSay(Guest guest, string text)
    {
        if (text.StartsWith(ChatText.Emoji, StringComparison.Ordinal))
            return Catalogue.Shipped.Find("emoji", text[ChatText.Emoji.Length..]) is { } emoji && server_.Items.Has(guest.Player.Pid, emoji);
        return !text.StartsWith(ChatText.Preset, StringComparison.Ordinal) || int.TryParse(text[ChatText.Preset.Length..], out var number) && number is >= 1 and <= ChatText.Presets;
    }
}
