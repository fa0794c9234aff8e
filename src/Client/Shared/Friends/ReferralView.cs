/*
 * Shows the rewards that PromoController holds as cards copied from one template, rebuilt each
 * time the view is enabled or the eligibility changes, and hands sharing of the code to
 * PromoController.
 */
namespace Duzu;

/// <summary>What the player's code brings, and a way to hand it on.</summary>
public sealed class ReferralView : Component
{
    [Bound] private SceneObject Brings = null!;
    [Bound] private Row Reward = null!;

    protected override void OnEnabled()
    {
        Follow(PromoController.Instance.ReferralEligibilityChanged, LoadRewardVisuals);
        LoadRewardVisuals();
    }

    private void LoadRewardVisuals()
    {
        // The template is spared, since the next cards are copied from it. ToArray settles the
        // list before destroying can change the children.
        foreach (var before in Brings.Children.Where(child => child != Reward.Object).ToArray()) before.Destroy();
        foreach (var reward in PromoController.Instance.Rewards)
        {
            var (card, look) = (Views.Copy(Reward, Brings).Object, RewardRendererHelper.GetRenderValues(reward));
            card.GetComponentInChildren<Picture>()!.Art = look.Art;
            // One of a thing needs no number.
            card.GetComponentInChildren<Label>()!.Text = reward.point > 1 ? look.Text : "";
        }
    }

    private void ShareCode()
    {
        TW.StatsController.CountV2("button", 1, "friends", "share_tap", "friends_screen", "native");
        PromoController.ShareReferralCode("friends_screen");
    }
}
