namespace Duzu;

public enum ReferralFtueStep
{
    NONE, INFO_POPUP, SCROLL_TARGETS, HIGHLIGHT_FIRST_TARGET, SHOW_TABS, SHOW_GRANDMA_TOOLTIP, GRANDMA_NUDGE_HAND_POINTER, GRANDMA_COLLECT_REWARD,
    SHOW_STORE_TOOLTIP, STORE_CARD_HAND_POINTER,
    WAITING_FOR_PURCHASE, PURCHASE_COMPLETE,
}

/// <summary>The tour of the referral programme, which newcomers see once. Each step comes when the player has done the one before.</summary>
public sealed class FtueController
{
    public ReferralFtueStep CurrentStep { get; private set; }
    public News<ReferralFtueStep> OnFtueStepChanged { get; } = new();

    public bool IsFtueActive() => CurrentStep != ReferralFtueStep.NONE;
    /// <summary>The name in statistics for what is pressed: during the tour it begins with "ftue_".</summary>
    public string Mark(string what) => IsFtueActive() ? "ftue_" + what : what;

    /// <summary>Begins the tour for a player who has brought nobody and hasn't seen it. Returns whether it has begun.</summary>
    public bool CheckAndStartFtue(int inviteProgress, bool isGrandmaInFriendOrder)
    {
        if (IsFtueActive() || inviteProgress >= 1 || !isGrandmaInFriendOrder || DuzuCache.IsReferralFtueVisited) return false;
        DuzuCache.IsReferralFtueVisited = true;
        Go(ReferralFtueStep.INFO_POPUP);
        return true;
    }

    private void Go(ReferralFtueStep step)
    {
        CurrentStep = step;
        OnFtueStepChanged.Tell(step);
    }

    public void SetNextStep()
    {
        if (IsFtueActive()) Go(CurrentStep == ReferralFtueStep.PURCHASE_COMPLETE ? ReferralFtueStep.NONE : CurrentStep + 1);
    }

    private void LeaveFrom(ReferralFtueStep step)
    {
        if (CurrentStep == step) SetNextStep();
    }

    public void OnInviteButtonClicked() => LeaveFrom(ReferralFtueStep.HIGHLIGHT_FIRST_TARGET);
    public void OnTabChange(PopupTabType tab)
    {
        if (tab == PopupTabType.TASK) LeaveFrom(ReferralFtueStep.SHOW_GRANDMA_TOOLTIP);
        else if (tab == PopupTabType.STORE) LeaveFrom(ReferralFtueStep.SHOW_STORE_TOOLTIP);
    }
    public void OnGrandmaNudgeButtonClicked() => LeaveFrom(ReferralFtueStep.GRANDMA_NUDGE_HAND_POINTER);
    public void OnGrandmaAllRewardsCollected() => LeaveFrom(ReferralFtueStep.GRANDMA_COLLECT_REWARD);
    public void OnCardPurchaseClicked() => LeaveFrom(ReferralFtueStep.STORE_CARD_HAND_POINTER);
    public void OnPurchaseComplete() => LeaveFrom(ReferralFtueStep.WAITING_FOR_PURCHASE);
    /// <summary>Ends the tour: whoever closes the popup doesn't see it again.</summary>
    public void OnBasePopupHide() => CurrentStep = ReferralFtueStep.NONE;
}
