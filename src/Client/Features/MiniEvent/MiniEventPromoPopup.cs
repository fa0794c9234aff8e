namespace Duzu;

/// <summary>A mini event that is announced, waits for the player to begin it, or is finished: what it's about, and the chest at its end.</summary>
public sealed class MiniEventPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label HeaderImage = null!, DescText = null!, StartsInText = null!;
    [Bound] private Picture Scene = null!;
    [Bound] private RewardCards ChestImage = null!;
    [Bound] private Button UnlockButton = null!;

    private string statsView_ = "";
    /// <summary>
    /// Whether the player has just asked to begin the event. The popup stays open until the server has answered, as it then leads to the tasks.
    /// </summary>
    private bool isSettingOut_;

    private static MiniEventController MiniEvent => MiniEventController.Instance;

    public void OnPopupEnable()
    {
        Follow(MiniEvent.Changed, UpdateView);
        DuzuCache.MiniEventId = MiniEvent.Data.eventId;
        statsView_ = MiniEvent.IsMiniEventFinalRewardCollected ? "event_completed" : MiniEvent.IsMiniEventRunning ? "lets_go" : "promo";
        MiniEventController.Count("popup", "show", statsView_);
        HeaderImage.UpdateTokenAndRefresh(MiniEvent.Theme.Title);
        Scene.Art = MiniEvent.Theme.Scene;
        if (MiniEvent.Steps.Count > 0 && ChestImage.Show([.. MiniEvent.GetFinalChestReward().Items])) ChestImage.Deal();
        UpdateView();
        Schedule(ShowTime, 0, 1);
    }

    public void OnPopupDisable()
    {
        MiniEventController.Count("popup", "hide", statsView_);
        CancelAll();
    }

    private void UpdateView()
    {
        if (!IsRunning) return;
        DescText.UpdateTokenAndRefresh(MiniEvent.IsMiniEventFinalRewardCollected ? "MINI_EVENT_DONE" : MiniEvent.Theme.Story);
        UnlockButton.Label!.UpdateTokenAndRefresh(MiniEvent.IsMiniEventRunning && !MiniEvent.IsMiniEventFinalRewardCollected
            ? "EVENTHUB_LETS_GO"
            : "PRIVACY_OKAY");
    }

    private void ShowTime()
    {
        if (!MiniEvent.CanShowPromo && !isSettingOut_)
        {
            Hide();
            return;
        }
        StartsInText.UpdateTokenAndRefresh(MiniEvent.IsAhead ? "GAME_STARTS_IN_V2" : "SEASON_TIME_LEFT", ("TIME", LobbyCard.TimeText(MiniEvent.SecondsLeft)));
        if (MiniEvent.IsMiniEventRunning) UpdateView();
    }

    private async Task TryUnlockMiniEvents(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        if (MiniEvent.IsMiniEventRunning && !MiniEvent.IsMiniEventFinalRewardCollected)
        {
            isSettingOut_ = true;
            try { if (!await MiniEvent.UnlockMiniEvents(button) || !IsRunning) return; }
            finally { isSettingOut_ = false; }
            ActionShowPopup.Create(POPUPS.MINI_EVENT_TASK_POPUP).RunAction();
        }
        Hide();
    }
}
