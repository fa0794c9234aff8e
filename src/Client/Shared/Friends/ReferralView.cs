namespace Duzu;

/// <summary>What the player's code brings, and a way to hand it on.</summary>
public sealed class ReferralView : Component
{
    [Bound] private Label RewardAmountText = null!;
    [Bound] private Picture GenericImage = null!;

    protected override void OnEnabled()
    {
        Follow(PromoController.Instance.ReferralEligibilityChanged, LoadRewardVisuals);
        LoadRewardVisuals();
    }

    private void LoadRewardVisuals()
    {
        var brings = PromoController.Instance.Rewards is [var reward, ..] ? RewardRendererHelper.GetRenderValues(reward) : default;
        (GenericImage.Art, RewardAmountText.Text) = (brings.Art ?? "", brings.Text ?? "");
        GenericImage.Object.SetActive(brings.Art != null);
    }

    private void ShareCode()
    {
        TW.StatsController.CountV2("button", 1, "friends", "share_tap", "friends_screen", "native");
        PromoController.ShareReferralCode("friends_screen");
    }
}
