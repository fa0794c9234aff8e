namespace Duzu;

/// <summary>What the last milestone brings, above the quest's name. Whoever sets out sees it jump there from the first tasks.</summary>
public sealed class EventPrizeNode : Component
{
    private const float JumpTime = 1, JumpHeight = 120, From = .4f;

    [Bound] private Picture dice = null!;

    protected override void OnEnabled() => AssetController.Instance.m_OnAssetDownloaded += OnFinalRewardAssetBundleLoaded;
    protected override void OnDisabled()
    {
        if (AssetController.NullableInstance is { } assets) assets.m_OnAssetDownloaded -= OnFinalRewardAssetBundleLoaded;
    }

    private void OnFinalRewardAssetBundleLoaded(AssetBundleWrapper bundle) => UpdateFinalRewardLoadingState();

    /// <summary>Its picture may still be on its way.</summary>
    public void UpdateFinalRewardLoadingState()
    {
        var prize = QuestController.Instance.GetFinalMilestoneRewardsForDisplay().FirstOrDefault();
        var isThere = prize == null || IsFinalMilestoneRewardAssetAvailable(prize);
        dice.Object.SetActive(prize != null && isThere);
        if (isThere) Utils.HideSpinner(Object);
        else Utils.ShowSpinner(Object);
        if (prize != null) dice.Art = BundleItemCard.Heap(prize) ?? RewardRendererHelper.GetRenderValues(prize).Art;
    }

    private static bool IsFinalMilestoneRewardAssetAvailable(TokkaraPassReward prize) =>
        !prize.IsAssetReward || InventoryController.Instance.GetAssetInfo($"{prize.type}", InventoryController.GetSanitizedId($"{prize.type}", prize.GetId())) is not { } item || !AssetBundleManager.IsOnItsWay(item.Picture);

    public void JumpFrom(Frame place)
    {
        var to = dice.Frame.Position;
        (dice.Frame.Position, dice.Frame.Scale) = (place.ToWorld(place.Box.Center), new(From));
        new Sequence().Append(dice.Frame.Jump(to, JumpHeight, 1, JumpTime)).Join(dice.Frame.Scale(1, JumpTime).Ease(Ease.OutExpo)).CompleteWhenStopped();
    }

    private void OnDiceClicked()
    {
        TW.StatsController.CountV2("button", 1, "event_prize", QuestController.Instance.GetEventId());
        QuestController.Instance.ShowPreviewForFinalReward();
    }
}
