namespace Duzu;

/// <summary>The picture of what the last milestone brings. It may still be on its way.</summary>
public static class QuestRewardSpriteResolver
{
    /// <summary>The first of them stands for all.</summary>
    private static TokkaraPassReward? GetFinalMilestoneRewards() => QuestController.Instance.GetFinalMilestoneRewardsForDisplay().FirstOrDefault();

    /// <param name="image">Shows it once it's there.</param>
    /// <param name="spinnerParent">Until then something turns here.</param>
    public static void UpdateFinalRewardLoadingState(Picture image, SceneObject spinnerParent)
    {
        var prize = GetFinalMilestoneRewards();
        var isThere = prize == null || !RewardAssets.IsOnItsWay(prize);
        image.Object.SetActive(prize != null && isThere);
        if (isThere) Utils.HideSpinner(spinnerParent);
        else Utils.ShowSpinner(spinnerParent);
        if (prize != null) image.Art = BundleItemCard.Heap(prize) ?? RewardRendererHelper.GetRenderValues(prize).Art;
    }
}
