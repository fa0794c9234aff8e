namespace Duzu;

/// <summary>Asks whether the player wants another task: in place of one that is open, once a day for nothing, or after one that is done.</summary>
public sealed class ActionGetNextDailyChallengeTask : PopupAction
{
    private int bucketId_;
    private bool isRefresh_;

    public static ActionGetNextDailyChallengeTask Create(int bucketId, bool isRefresh) => new() { bucketId_ = bucketId, isRefresh_ = isRefresh };

    public override void Start()
    {
        var data = DailyChallengeController.Instance.Data;
        var isFree = isRefresh_ && data.freeReplace;
        if (!isFree && (data.newType is not ("cash" or "coins") || UserController.Instance.IsInsufficientCurrency(data.newType, data.newCost)))
        {
            ActionShowInsufficientFundsPopup.Create(data.newType, data.newCost, false, "Daily_Challenge_New_Task").RunAction();
            return;
        }
        TW.StatsController.CountV2("popup", 1, isRefresh_ ? "replace_task" : "buy_challenge", isFree ? "free" : isRefresh_ ? "paid" : "");
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.DAILY_CHALLENGE_GENERIC_POPUP) is not { } popup) return;
        popup.GetComponent<DailyChallengeGenericPopup>()!.Setup(isRefresh_, isFree, bucketId_, data.newCost, data.newType);
        PopupController.Instance.ShowPopup(popup);
    }
}
