/*
 * Registers the quest popup's view path and keeps its number.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int QUEST_POPUP = Add("Popups/Lobby/Quests/QuestPopup");
}
