/*
 * Carries chat events to the table's scene: a line to show, a player who left, a game that ended,
 * a setting or a silenced player. Each action keeps its arguments until it is run, and Start then
 * looks up the chat or the seat, doing nothing without the one it depends on.
 */
namespace Duzu;

public enum ChatSource { MINE = 0, OTHER_PLAYER = 1, SYSTEM = 2 }

public partial class ComponentHolder
{
    [Bound] public GameSocialController GameSocialController = null!;
}

/// <summary>Shows what people at a table say and give to each other.</summary>
public sealed class GameSocialController : Component
{
    public Chat ChatPopup => GetComponent<Chat>()!;
    public GiftController GiftController => GetComponent<GiftController>()!;
}

public abstract class ChatAction : BoardAction
{
    /// <summary>
    /// Null while there is no PersistentComponent, so each use has to test it.
    /// </summary>
    protected Chat? Chat => PersistentComponent.Exists() ? PersistentComponent.GameSocialController.ChatPopup : null;
}

/// <summary>Shows what somebody says, at their seat and in the list.</summary>
public sealed class ActionShowChat : ChatAction
{
    private ChatLine line_ = null!;

    public static ActionShowChat Create(ChatLine line) => new() { line_ = line };

    public override void Start()
    {
        // GameController adds the line to game.Said before it runs this action, so a line that
        // can't be shown yet is still kept there.
        if (Chat is not { } chat || Game is not { } game) return;
        // The server has no seat, so its lines must leave before the search for a player, and
        // neither silencing nor the chat setting stops them.
        if (line_.IsSystemMsg)
        {
            chat.addMsgToChatPopup(line_.Msg, ChatSource.SYSTEM, line_.Index);
            return;
        }
        var source = line_.Index == MyIndex ? ChatSource.MINE : ChatSource.OTHER_PLAYER;
        if (game.GetPlayerByIndex(line_.Index) is not { } player || Seat(line_.Index) is not { } seat)
        {
            TW.StatsController.CountV2("debug", line_.Index, "action_show_chat", "player_null", $"{source}");
            return;
        }
        // Stands before the emoji's branch, so a silenced player's emojis are dropped as well as
        // their words.
        if (AbuseController.Instance.IsSilenced(player.Pid)) return;
        if (line_.IsEmoji)
        {
            // An emoji shows only at the seat, not in the list, and also when chat is off.
            seat.Bubble?.showEmoji(line_.Msg);
            return;
        }
        // With chat off, typed words end here, while a preset text goes on to the bubble and the
        // list.
        if (!DuzuCache.ChatEnabled && !line_.IsQuickText) return;
        seat.Bubble?.showMsg(line_.Msg, line_.IsQuickText);
        chat.addMsgToChatPopup(line_.Msg, source, line_.Index);
    }
}

/// <summary>Updates the chat's lines after somebody has left: the menu that could silence them goes.</summary>
public sealed class ActionChatReInit : ChatAction
{
    public static ActionChatReInit Create() => new();
    public override void Start() => Chat?.ReInit();
}

/// <summary>Drops what the player's bubble was still to show: the game is over.</summary>
public sealed class ActionClearAllChatMsg : ChatAction
{
    private int myIndex;

    public static ActionClearAllChatMsg Create(int myIndex) => new() { myIndex = myIndex };
    public override void Start() => Seat(myIndex)?.Bubble?.ClearAllMsg();
}

public sealed class ActionToggleChatButton : ChatAction
{
    public static ActionToggleChatButton Create() => new();
    public override void Start() => Chat?.ToggleChatButton();
}

public sealed class ActionShowToggleEmojiAndQuickChatUI(string source) : ChatAction
{
    public override bool IsExecutable() => HasBoard;
    public override void Start() => Chat?.ToggleEmojiQuickChatLayer(source);
}

/// <summary>Says who can no longer be heard, or can again.</summary>
public sealed class ActionShowBlockedToast : ChatAction
{
    private string pid = "";
    private bool blocked, hasBlockedNotMuted;

    public static ActionShowBlockedToast Create(string pid, bool blocked, bool HasBlockedNotMuted) => new()
    {
        pid = pid, blocked = blocked, hasBlockedNotMuted = HasBlockedNotMuted,
    };

    public override void Start()
    {
        if (Chat is not { } chat || Game?.GetPlayerById(pid) is not { } player) return;
        // One flag picks block or mute, the other on or off: blocked true with hasBlockedNotMuted
        // false gives PLAYER_MUTE_TOKEN.
        var token = hasBlockedNotMuted ? blocked ? "PLAYER_BLOCKED_TOKEN" : "PLAYER_UNBLOCKED_TOKEN" : blocked ? "PLAYER_MUTE_TOKEN" : "PLAYER_UNMUTE_TOKEN";
        Toast.Show(token, ("PLAYER_NAME", Label.Quote(player.Name)));
        if (!hasBlockedNotMuted) Seat(player.Index)?.GetMuteComponent().setMuteLayer();
        // The lines read the caches anew, so a caller must change these before running the action,
        // as BlockUser does.
        chat.ReInit();
    }
}
