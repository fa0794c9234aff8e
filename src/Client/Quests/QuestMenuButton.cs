namespace Duzu;

/// <summary>The way to the quest during an online game.</summary>
public sealed class QuestMenuButton : Component
{
    [Bound] private Badge RedDot = null!;

    private static QuestController Quest => QuestController.Instance;

    /// <summary>The menu opens. Where there is no quest, there is none for the whole game.</summary>
    protected override void OnEnabled()
    {
        RedDot.Count = Quest.ReadyCount;
        Object.SetActive(GameController.Instance.Game is { IsOfflineGame: false } && Quest.GetEventState() == QuestEventState.EVENT_STARTED);
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Object.GetComponentInParent<BurgerMenu>()!.CloseMenu();
        TW.StatsController.CountV2("button", 1, "events", Quest.Event.id, "", "gamescene");
        ActionShowPopup.Create(POPUPS.QUEST_POPUP).RunAction();
    }
}
