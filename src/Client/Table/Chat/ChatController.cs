namespace Duzu;

/// <summary>Whether the player can write at a table, and how much.</summary>
public sealed class ChatController : AbstractController<ChatController>
{
    private const long Day = TIME_IN_SECONDS.DAY * 1000L;

    /// <summary>Letters in a line; 0 for any number.</summary>
    public int MaxChatLengthLimit { get; private set; }
    public void SetMaxChatLength(int length) => MaxChatLengthLimit = length;

    /// <summary>The player may write, and wants to. Otherwise they are told why not.</summary>
    public bool CanWrite()
    {
        if (UserController.GetCurrentUser() is { } user && user.IsChatBlocked()
            && user.GetChatBlockedTill() - UserController.Instance.ServerNow is > 0 and var left)
            Explain("CHAT_BLOCKED_TITLE", "CHAT_BLOCKED_BODY", new() { ["NUM"] = $"{(left + Day - 1) / Day}" });
        else if (!DuzuCache.ChatEnabled) Explain("CHAT_DISABLED_TITLE", "CHAT_DISABLED_BODY", []);
        else return true;
        return false;
    }

    private static void Explain(string title, string body, Dictionary<string, string> args) =>
        ActionShowGenericPopup.Create(title, body, null, primaryButtonText: "OKAY_TOKEN", bodyArgs: args).RunAction();
}

public sealed class ChatFeature : Feature
{
    public override void OnSettings() => ActionToggleChatButton.Create().RunAction();

    public override IEnumerable<object> Rows =>
    [
        new AtTable<UserLeavePacket>(_ => ActionChatReInit.Create().RunAction()),
        new AtTable<GameEndPacket>(_ => ActionClearAllChatMsg.Create(GameController.Instance.MyIndex).RunAction()),
    ];

    public override void OnLogin(UserGetResponse answer)
    {
        if (answer.OfflineUser) return;
        var told = answer.user.Part<ChatLogin>();
        ChatController.Instance.SetMaxChatLength(told.maxChatLengthLimit);
        AbuseController.Instance.OnLogin(DuzuCache.Pid, told.mutedPids);
    }
}
