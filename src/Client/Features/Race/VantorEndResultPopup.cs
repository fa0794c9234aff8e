namespace Duzu;

/// <summary>How a race has ended for the player: the cup of their place, and what it brings. Then the next race waits.</summary>
public sealed class VantorEndResultPopup : PopupBase, IPopupEnable
{
    [Bound] private Label titleText = null!, rewardImageText = null!, subHeaderText1 = null!, subHeaderText2 = null!;
    /// <summary>The cups of the first, the second and the third.</summary>
    [Bound] private SceneObject centerImage1 = null!, centerImage2 = null!, centerImage3 = null!;
    [Bound] private SceneObject emptyRewardSection = null!;
    [Bound] private RewardCards finalReward = null!;
    [Bound] private Button collectBtn = null!, okBtn = null!;
    private InitParams initParams = new();

    public sealed record InitParams
    {
        public string TitleTextToken { get; init; } = "";
        /// <summary>The token of the line below the title; empty for nothing.</summary>
        public string SubHeaderText1Token { get; init; } = "";
        public string SubHeaderText2Token { get; init; } = "";
        /// <summary>The token of the line below the cup, with the rank.</summary>
        public string RewardImageTextToken { get; init; } = "";
        public int Rank { get; init; }
        /// <summary>Whether there is something to collect: whoever has won nothing just goes on.</summary>
        public bool ShowCollectBtn { get; init; }
        /// <summary>What either button does: the server has to know that the player has seen it.</summary>
        public Func<Button, Task> CollectBtnAction { get; init; } = static _ => Task.CompletedTask;
        public IReadOnlyList<TokkaraPassReward> Rewards { get; init; } = [];
    }

    public void Init(InitParams initParams)
    {
        this.initParams = initParams;
        ShowHideCenterImages(initParams.ShowCollectBtn ? initParams.Rank : 0);
        titleText.UpdateTokenAndRefresh(initParams.TitleTextToken);
        subHeaderText1.Object.SetActive(initParams.SubHeaderText1Token.Length > 0);
        subHeaderText1.UpdateTokenAndRefresh(initParams.SubHeaderText1Token);
        subHeaderText2.UpdateTokenAndRefresh(initParams.SubHeaderText2Token);
        rewardImageText.UpdateTokenAndRefresh(initParams.RewardImageTextToken, ("RANK", $"{initParams.Rank}"));
        collectBtn.Object.SetActive(initParams.ShowCollectBtn);
        okBtn.Object.SetActive(!initParams.ShowCollectBtn);
        collectBtn.Interactable = okBtn.Interactable = true;
    }

    public void OnPopupEnable()
    {
        var hasRewards = finalReward.Show(initParams.Rewards);
        finalReward.Object.SetActive(hasRewards);
        if (hasRewards) finalReward.Deal();
    }

    /// <param name="rank">0 without a cup.</param>
    private void ShowHideCenterImages(int rank)
    {
        foreach (var (i, cup) in new[] { emptyRewardSection, centerImage1, centerImage2, centerImage3 }.Index()) cup.SetActive(i == rank);
    }

    /// <summary>Collects the prize also for whoever just wants to go on.</summary>
    public override bool OnBack()
    {
        if ((initParams.ShowCollectBtn ? collectBtn : okBtn) is { Interactable: true } button) button.Click();
        return true;
    }

    private Task OnCollectPressed(Button button) => initParams.CollectBtnAction(button);
}
