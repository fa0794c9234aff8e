/*
 * Offers the quest popup to the lobby's automatic popups while a quest is live whose id differs
 * from the cached one, and counts the showing.
 */
namespace Duzu;

/// <summary>Lets a new quest show itself once.</summary>
public sealed class QuestPopUpLobbyAutoShow : ILobbyAutoShow
{
    private static QuestController Quest => QuestController.Instance;

    public int GetPopUpId() => POPUPS.QUEST_POPUP;
    public int GetPriority() => 300;
    public bool CanShow() => Quest.IsEventLive() && DuzuCache.EventAutoPoped != Quest.GetEventId();

    public void OnShowComplete(bool shown)
    {
        if (shown) TW.StatsController.CountV2("popup", 1, "events", "first_unlock", Quest.GetEventId());
    }
}
