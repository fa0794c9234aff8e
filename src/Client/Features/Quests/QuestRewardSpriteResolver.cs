namespace Duzu;

/// <summary>The picture of what the last milestone brings. It may still be on its way.</summary>
public static class QuestRewardSpriteResolver
{
    /// <summary>The first of them stands for all.</summary>
    private static TokkaraPassReward? GetFinalMilestoneRewards() => QuestController.Instance.GetFinalMilestoneRewardsForDisplay().FirstOrDefault();

    private static bool IsFinalMilestoneRewardAssetAvailable() => GetFinalMilestoneRewards() is not { } prize || !RewardAssets.IsOnItsWay(prize);

    /// <param name="image">Shows it once it's there.</param>
    /// <param name="spinnerParent">Until then something turns here.</param>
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
