namespace Duzu;

/// <summary>What is said of one reward.</summary>
public sealed class SingleRewardPopupViewData
{
    public string headertxt = "CONGRATULATIONS_TOKEN", rewardDesc = "", btntxt = "PRIVACY_OKAY";
    /// <summary>A picture in place of the reward's usual one.</summary>
    public string art = "";
    /// <summary>The place where the reward is shown, for statistics.</summary>
    public string source = "reward_preview";
    /// <summary>What the button does besides closing the popup; the back key does it, too.</summary>
    public Action? primaryAction;
}

/// <summary>One reward, large, with a few words about it.</summary>
public sealed class SingleRewardPopup : PopupBase
{
    [Bound] private Label Header = null!, RewardDesc = null!;
    [Bound] private GenericRewardIconCard Reward = null!;
    [Bound] private Button PrimaryButton = null!;
    private SingleRewardPopupViewData data_ = new();

    public static void Show(TokkaraPassReward reward, SingleRewardPopupViewData data)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.SINGLE_REWARD_POPUP) is not { } popup) return;
        popup.GetComponent<SingleRewardPopup>()!.Init(reward, data);
        PopupController.Instance.ShowPopup(popup);
    }

    public void Init(TokkaraPassReward reward, SingleRewardPopupViewData data)
    {
        data_ = data;
        Reward.SetReward(reward, data.art);
        Header.UpdateTokenAndRefresh(data.headertxt);
        RewardDesc.UpdateTokenAndRefresh(data.rewardDesc);
        PrimaryButton.Label!.UpdateTokenAndRefresh(data.btntxt);
    }

    private void OnClick()
    {
        SoundManager.Instance.PlayClickSound();
        Act("");
        Hide();
    }

    public override bool OnBack()
    {
        Act("back");
        return false;
    }

    private void Act(string how)
    {
        TW.StatsController.CountV2("button", 1, data_.source, "primary", how);
        data_.primaryAction?.Invoke();
    }
}
