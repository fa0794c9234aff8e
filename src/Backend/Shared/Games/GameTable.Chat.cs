namespace Duzu.Backend.Games;

// What people say to each other at the table.
public sealed partial class GameTable
{
    /// <summary>Milliseconds within which the same line of chat over a new link is a repetition: the player hasn't seen the first one arrive.</summary>
    private const long SaysAgain = 60_000;

    /// <summary>What was said before the game began: whoever comes in later hears it, too.</summary>
    private readonly List<(LocalGamePlayer Speaker, string Text)> saidBefore_ = [];

    internal LocalGamePlayer[] ListenersTo(string pid)
    {
        var deaf = server_.Talk.DeafTo(pid);
        return [.. People.Where(player => !deaf.Contains(player.Pid))];
    }

    private void Chat(Guest guest, string text)
    {
        text = ChatText.Clean(text);
        if (text.Length == 0 || text.Length > Settings.LongestChat || !CanSay(guest, text) || !guest.Pace.Allows(thread_.MillisecondsNow)) return;
        var isTyped = !ChatText.IsEmojiMsg(text) && !ChatText.IsPresetTextMsg(text);
        if (isTyped && server_.Talk.BannedUntil(guest.Player.Pid) != null)
        {
            messenger_.SendBanned(guest.Seat);
            return;
        }
        // Only what was typed is sent again: it stays in its box until the player has seen it arrive.
        var isKnown = isTyped && guest.Said.Line != guest.Line && guest.Said.Text == text && thread_.MillisecondsNow - guest.Said.At < SaysAgain;
        guest.Said = (guest.Line, text, thread_.MillisecondsNow);
        messenger_.SendChat(guest.Seat, text, isKnown ? [guest.Seat] : ListenersTo(guest.Player.Pid));
        if (!isKnown && (IsOpen || State == RoomState.COUNTDOWN)) saidBefore_.Add((guest.Seat, text));
    }

    private void TellWhatWasSaid(LocalGamePlayer newcomer)
    {
        foreach (var (speaker, text) in saidBefore_)
        {
            if (ListenersTo(speaker.Pid).Contains(newcomer)) messenger_.SendChat(speaker, text, [newcomer]);
        }
    }

    /// <summary>Whether somebody can say a text: emojis belong to whoever has them.</summary>
    private bool CanSay(Guest guest, string text)
    {
        if (ChatText.IsEmojiMsg(text))
            return server_.Items.Emojis(guest.Player.Pid).Contains(text[ChatText.Emoji.Length..]);
        return !ChatText.IsPresetTextMsg(text) || int.TryParse(text[ChatText.Preset.Length..], out var number) && number is >= 1 and <= ChatText.Presets;
    }
}
