namespace Duzu;

/// <summary>What is said at the table. The player's own words appear when the server passes them on.</summary>
public sealed partial class GameController
{
    private readonly ChatPace pace_ = new();

    /// <returns>False when there is nothing to say, nobody to hear it, or too much in a short time: the player can say it later.</returns>
    public bool sendSocialMessage(string msg, bool isFastMsg)
    {
        if (ChatText.Clean(msg).Length == 0 || Game is not { } game || !serverConnHandler_.IsSocketOpen()) return false;
        if (!pace_.Allows(Utils.SteadyNow()))
        {
            Toast.Show("CHAT_TOO_FAST");
            return false;
        }
        SendPacket(new SocialMessagePacket(msg, isFastMsg, "", game.RoomId), -1);
        return true;
    }

    /// <param name="id">The id of an emoji, or the number of a ready-made line.</param>
    /// <param name="isEmoji">Whether it's an emoji.</param>
    public bool sendSpecialMessage(string id, bool isEmoji) => sendSocialMessage((isEmoji ? ChatText.Emoji : ChatText.Preset) + id, false);

    private void ProcessSocialPacket(SocialInPacket packet)
    {
        if (Game is not { } game) return;
        foreach (var message in packet.messages)
        {
            if (ChatLine.Parse(message, game) is not { } line) continue;
            game.Said.Add(line);
            ActionShowChat.Create(line).RunAction();
        }
        if (packet.quickSuggestionData is { } moment) QuickSuggestionController.Instance.Show(QuickSuggestionView.ShowDelay, moment);
    }

    public void SendBlockUser(string pid, bool isBlocked)
    {
        ActionShowBlockedToast.Create(pid, isBlocked, true).RunAction();
        AbuseController.Instance.TellTable(pid, isBlocked);
    }

    public void BlockUser(string pid)
    {
        AbuseController.Instance.BlockPid(pid);
        SendBlockUser(pid, true);
    }

    public void UnBlockUser(string pid)
    {
        AbuseController.Instance.UnblockPid(pid);
        SendBlockUser(pid, false);
    }
}
