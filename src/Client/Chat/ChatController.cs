namespace Duzu;

/// <summary>How much the server lets players say at a table, and the ways to say it.</summary>
public sealed class ChatController : AbstractController<ChatController>
{
    private readonly ChatPace pace_ = new();

    /// <summary>Letters in a line; 0 for any number.</summary>
    public int MaxChatLengthLimit { get; private set; }
    public void SetMaxChatLength(int length) => MaxChatLengthLimit = length;

    /// <summary>The player's words appear when the server passes them on.</summary>
    /// <returns>False when there is nothing to say, or too much in a short time.</returns>
    public bool Send(string text)
    {
        if (ChatText.Clean(text).Length == 0 || GameController.Instance.Game is not { } game) return false;
        if (!pace_.Allows(Utils.MillisecondsNow()))
        {
            Toast.Show("CHAT_TOO_FAST");
            return false;
        }
        GameController.Instance.SendPacket(new SocialMessagePacket(text, false, "", game.RoomId), -1);
        return true;
    }

    public bool SendEmoji(string id) => SendPrepared(ChatText.Emoji + id);

    /// <param name="number">From 1.</param>
    public bool SendPreset(int number) => SendPrepared($"{ChatText.Preset}{number}");

    private bool SendPrepared(string line)
    {
        TW.StatsController.CountV2("chat", 1, "quickMsgClicked", line);
        return Send(line);
    }
}

public static partial class LoginSteps
{
    public static readonly bool Chat = Login.Add(answer =>
    {
        if (!answer.OfflineUser) ChatController.Instance.SetMaxChatLength(answer.user.Node["maxChatLengthLimit"].Int);
    });
}
