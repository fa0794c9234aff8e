namespace Duzu;

/// <summary>Asks before a challenge is swapped, or another one is paid for.</summary>
public sealed class DailyChallengeGenericPopup : PopupBase, IPopupDisable
{
    [Bound] private Label HeaderTxt = null!, cashLayerTxt = null!, priceTxt = null!;
    [Bound] private SceneObject cashLayer = null!, freeLayer = null!, cashObj = null!, coinObj = null!;
    [Bound] private Button cashLayerObj = null!, freeLayerObj = null!;
    private int taskIndex, task_, price_;
    private bool isTaskReplace;

    /// <param name="isTaskReplace">Whether the new task replaces an open one; otherwise it follows one that was collected.</param>
    /// <param name="isFree">Whether the price doesn't count.</param>
    /// <param name="index">The place of the task.</param>
    /// <param name="price">The price, in the given currency.</param>
    /// <param name="currencyType">"cash" or "coins".</param>
    public void Setup(bool isTaskReplace, bool isFree, int index, int price, string currencyType)
    {
        (this.isTaskReplace, taskIndex) = (isTaskReplace, index);
        (task_, price_) = (DailyChallengeController.Instance.Data.tasks.ElementAtOrDefault(index)?.taskID ?? 0, isFree ? 0 : price);
        freeLayer.SetActive(isFree);
        freeLayerObj.Object.SetActive(isFree);
        cashLayer.SetActive(!isFree);
        cashLayerObj.Object.SetActive(!isFree);
        HeaderTxt.UpdateTokenAndRefresh(isTaskReplace ? "SKIP_CHALLENGE_TOKEN" : "NEW_CHALLENGE_TOKEN");
        var sprite = currencyType == "cash" ? "cash" : "coin";
        cashLayerTxt.UpdateTokenAndRefresh(isTaskReplace ? "REPLACE_CHALLENGE_TOKEN" : "START_NEW_CHALLENGE_TOKEN",
            ("NUM", $"<sprite name=\"{sprite}\"> {price}"));
        priceTxt.Text = $"{price}";
        cashObj.SetActive(currencyType == "cash");
        coinObj.SetActive(currencyType != "cash");
    }

    /// <summary>Gets another task. The popup stays open until the server has answered: whoever presses the button again then doesn't pay twice.</summary>
    private async Task DoTaskReplace(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        var showing = PopupComponent.Showing;
        Utils.ShowSpinner(button.Object);
        try
        {
            if (await DailyChallengeController.Instance.GetNextTask(taskIndex, isTaskReplace, task_, price_)) showing.Hide();
        }
        finally { HideSpinners(); }
    }

    public void OnPopupDisable() => HideSpinners();

    private void HideSpinners()
    {
        foreach (var button in new[] { cashLayerObj, freeLayerObj })
            if (button.Exists()) Utils.HideSpinner(button.Object);
    }
}

/// <summary>How the day's challenges work, and where their stars lead.</summary>
public sealed class DailyChallengeInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private Label rulesTxt = null!;
    [Bound] private Label[] rulesTierTxt = [];

    public void OnPopupEnable()
    {
        rulesTxt.UpdateTokenAndRefresh(DailyChallengeController.KeepsBegunTasks ? "EVERY_NEW_CHALLENGES_TOKEN_01" : "EVERY_NEW_CHALLENGES_TOKEN");
        foreach (var (i, tier) in rulesTierTxt.Index()) tier.UpdateTokenAndRefresh("TIER_NO", ("NUM", $"{i + 1}"));
    }
}
