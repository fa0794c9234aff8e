namespace Duzu;

/// <summary>The picture of what the last milestone brings. It may still be on its way.</summary>
public static class QuestRewardSpriteResolver
{
    /// <summary>The reward that stands for all of the last milestone: the first of them.</summary>
    private static TokkaraPassReward? GetFinalMilestoneRewards() => QuestController.Instance.GetFinalMilestoneRewardsForDisplay().FirstOrDefault();

    private static bool IsFinalMilestoneRewardAssetAvailable() => GetFinalMilestoneRewards() is not { } prize || !RewardAssets.IsOnItsWay(prize);

    /// <param name="image">The picture, which shows it once it's there.</param>
    /// <param name="spinnerParent">The place where a spinner turns until the picture has come.</param>
    public static void UpdateFinalRewardLoadingState(Picture image, SceneObject spinnerParent)
    {
        var isThere = IsFinalMilestoneRewardAssetAvailable();
        image.Object.SetActive(isThere && GetFinalMilestoneRewards() != null);
        if (isThere) Utils.HideSpinner(spinnerParent);
        else Utils.ShowSpinner(spinnerParent);
        if (isThere) ApplyFinalRewardSprite(image);
    }

    private static void ApplyFinalRewardSprite(Picture image)
    {
        if (GetFinalMilestoneRewards() is { } prize) image.Art = BundleItemCard.Heap(prize) ?? RewardRendererHelper.GetRenderValues(prize).Art;
    }
}
