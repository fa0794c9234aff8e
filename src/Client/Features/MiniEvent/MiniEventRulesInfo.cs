namespace Duzu;

/// <summary>How a mini event works, and how many keys the player has.</summary>
public sealed class MiniEventRulesInfo : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Header = null!, TimerText = null!, CurrentMilestone = null!;
    [Bound] private Picture ProgressBarEventKeyIcon = null!;

    private static MiniEventController MiniEvent => MiniEventController.Instance;

    public void OnPopupEnable()
    {
        MiniEventController.Count("popup", "show", "help");
        Header.UpdateTokenAndRefresh(MiniEvent.Theme.Title);
        ProgressBarEventKeyIcon.Art = MiniEvent.Theme.Key;
        SetMilestoneProgress(MiniEvent.Data.MilestoneProgression);
        Schedule(ShowTime, 0, 1);
    }

    public void OnPopupDisable()
    {
        MiniEventController.Count("popup", "hide", "help");
        CancelAll();
    }

    /// <summary>Shows the player's keys, with a question mark for the number that a reward takes.</summary>
    private void SetMilestoneProgress(int progress) => CurrentMilestone.Text = $"{progress} / ?";

    private void ShowTime() => TimerText.Text = LobbyCard.TimeText(MiniEvent.SecondsLeft);
}
