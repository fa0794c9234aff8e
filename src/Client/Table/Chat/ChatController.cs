namespace Duzu;

/// <summary>Whether the player can write at a table, and how much.</summary>
public sealed class ChatController : AbstractController<ChatController>
{
    private const long Day = TIME_IN_SECONDS.DAY * 1000L;

    /// <summary>The number of letters in a line; 0 for any number.</summary>
    public int MaxChatLengthLimit { get; private set; }
    public void SetMaxChatLength(int length) => MaxChatLengthLimit = length;

    /// <summary>Milliseconds that are left of the player's ban from chat and voices; 0 without one.</summary>
    private static long BanLeft => UserController.GetCurrentUser() is { } user && user.IsChatBlocked()
        ? Math.Max(0, user.GetChatBlockedTill() - UserController.Instance.ServerNow) : 0;

    public static bool IsBanned => BanLeft > 0;
    public static void ExplainBan(string title) => Explain(title, "CHAT_BLOCKED_BODY", new() { ["NUM"] = $"{(BanLeft + Day - 1) / Day}" });

    /// <summary>Whether the player may write, and wants to. Otherwise they are told why not.</summary>
    public bool CanWrite()
    {
        if (IsBanned) ExplainBan("CHAT_BLOCKED_TITLE");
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
