/*
 * Fills two popups with texts from the current quest whenever they open. The one for the pass also
 * turns pages: its opening and both page buttons go through ShowPage, which alone sets infoIndex_
 * and decides which buttons can be seen.
 */
namespace Duzu;

/// <summary>Explains a quest to whoever can't have a pass.</summary>
public sealed class QuestRulesPopup : PopupBase, IPopupEnable
{
    [Bound] private Label EventName = null!, finalDay_ = null!;

    public void OnPopupEnable()
    {
        var quest = QuestController.Instance.GetEventData();
        EventName.UpdateTokenAndRefresh(quest.NameToken);
        finalDay_.UpdateTokenAndRefresh("QUEST_RULE_FINAL_DAY", ("NUM", $"{quest.GetMaxMilestoneId()}"));
    }
}

/// <summary>Explains a quest with its pass, page by page.</summary>
public sealed class EventPassInfoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label EventName = null!;
    [Bound] private SceneObject[] infos_ = null!;
    [Bound] private SceneObject nextButton = null!, prevButton = null!;
    private int infoIndex_;

    public void OnPopupEnable()
    {
        EventName.UpdateTokenAndRefresh(QuestController.Instance.GetEventData().NameToken);
        // infoIndex_ keeps its value from the last page shown, so an opening starts again at the
        // first.
        ShowPage(0);
    }

    public void OnPopupDisable() => Count("button", "onClosePressed");

    private static void Count(string counter, string what) => TW.StatsController.CountV2(counter, 1, "info_event", what);

    /// <summary>
    /// Expects an index from 0 to infos_.Length - 1. The buttons keep to that: with three pages, 0
    /// hides prevButton and 2 hides nextButton, so the press handlers add or take one without a
    /// check.
    /// </summary>
    private void ShowPage(int index)
    {
        infoIndex_ = index;
        foreach (var (i, page) in infos_.Index()) page.SetActive(i == index);
        nextButton.SetActive(index < infos_.Length - 1);
        prevButton.SetActive(index > 0);
        Count("popup", index == 0 ? "event" : "rental");
    }

    private void OnNextPressed()
    {
        SoundManager.Instance.PlayClickSound();
        ShowPage(infoIndex_ + 1);
    }

    private void OnPrevPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Count("button", "rental");
        ShowPage(infoIndex_ - 1);
    }
}
