namespace Duzu;

/// <summary>Shows above the rewards of a milestone the quest's sign, and what the player has done for them.</summary>
public sealed class EventRewardTitle : Component
{
    [Bound] private Picture eventTitleLayer = null!;
    [Bound] private Label EventName = null!, bannerDayTaskText = null!;
    [Bound] private SceneObject bannerEventCompletedText = null!;

    public void Init(int milestoneId, bool isEventEnd)
    {
        var logo = QuestController.Instance.Assets.LogoName;
        if (logo.Length > 0) eventTitleLayer.Art = logo;
        EventName.UpdateTokenAndRefresh(QuestController.Instance.GetEventData().NameToken);
        bannerDayTaskText.Object.SetActive(!isEventEnd);
        bannerEventCompletedText.SetActive(isEventEnd);
        if (!isEventEnd) bannerDayTaskText.UpdateTokenAndRefresh("DAY_TASK_COMPLETED_TOKEN", ("NUM", $"{milestoneId}"));
    }
}
