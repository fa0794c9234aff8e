namespace Duzu;

/// <summary>How much the server lets players say at a table, and the ways to say it.</summary>
public sealed class ChatController : AbstractController<ChatController>
{
    private const long Day = TIME_IN_SECONDS.DAY * 1000L;
    private readonly ChatPace pace_ = new();

    /// <summary>Letters in a line; 0 for any number.</summary>
    public int MaxChatLengthLimit { get; private set; }
    public void SetMaxChatLength(int length) => MaxChatLengthLimit = length;

    /// <summary>The player may write, and wants to. Otherwise they are told why not.</summary>
    public bool CanWrite()
    {
        if (UserController.GetCurrentUser() is { } user && user.IsChatBlocked() && user.GetChatBlockedTill() - Utils.MillisecondsNow() is > 0 and var left)
            Explain("CHAT_BLOCKED_TITLE", "CHAT_BLOCKED_BODY", new() { ["NUM"] = $"{(left + Day - 1) / Day}" });
        else if (!DuzuCache.ChatEnabled) Explain("CHAT_DISABLED_TITLE", "CHAT_DISABLED_BODY", []);
        else return true;
        return false;
    }

    private static void Explain(string title, string body, Dictionary<string, string> args) =>
        ActionShowGenericPopup.Create(title, body, null, primaryButtonText: "OKAY_TOKEN", bodyArgs: args).RunAction();

    public bool SendTyped(string text) => CanWrite() && Send(ChatText.Typed(text));

    /// <summary>The player's words appear when the server passes them on.</summary>
    /// <returns>False when there is nothing to say, or too much in a short time.</returns>
    private bool Send(string text)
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

public sealed class ChatFeature : Feature
{
    public override void OnLogin(UserGetResponse answer)
    {
        if (answer.OfflineUser) return;
        var told = answer.user.Part<ChatLogin>();
        ChatController.Instance.SetMaxChatLength(told.maxChatLengthLimit);
        AbuseController.Instance.Take(told.mutedPids);
    }
}
