namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The quest that the player has last looked at.</summary>
    public static string EventAutoPoped { get => eventAutoPoped_.Value; set => eventAutoPoped_.Value = value; }
    private static readonly CacheValue<string> eventAutoPoped_ = Text(PerPlayer("tw:t:event_id_auto_poped")).OnceUnder(PerPlayer(CacheKeys.QUEST_EVENT_ID));

    /// <summary>Below results a newcomer's quest has been marked as new so many times.</summary>
    public static int StarterQuestResultNewTagShownCount { get => starterQuestResultNewTagShownCount_.Value; set => starterQuestResultNewTagShownCount_.Value = value; }
    private static readonly CacheValue<int> starterQuestResultNewTagShownCount_ = Number(PerPlayer(CacheKeys.STARTER_QUEST_RESULT_NEW_TAG_SHOWN_COUNT));
}
