/*
 * Runs the button that leads to the linked accounts. LinkAccountsEntry works out the reward for
 * the next link each time it is enabled, and opens the popup on a click.
 * LinkProgressButtonIconAnimator turns the badge from one provider to the next. Both take the
 * order of providers from LoginAccountController and share no state of their own.
 */
using System.Collections;

namespace Duzu;

/// <summary>The way to the linked accounts, with what the next link brings.</summary>
public sealed class LinkAccountsEntry : Component
{
    [Bound] private SceneObject Reward = null!;
    [Bound] private Label LinkProgressRewardText = null!;
    [Bound] private Picture RewardPicture = null!;

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += OnLinkProgressClicked;

    private void OnLinkProgressClicked()
    {
        // Whether a reward was on display is read from the object itself, as OnEnabled left it.
        TW.StatsController.CountV2("button", 1, "auth", "link_progress", "settings", Reward.ActiveSelf ? "reward_displayed" : "reward_not_displayed", DuzuCache.Duid);
        SoundManager.Instance.PlayClickSound();
        LoginAccountController.OpenLinkProgressPopup();
    }

    protected override void OnEnabled()
    {
        var accounts = LoginAccountController.Instance;
        // The first provider with a reward wins, not the highest reward: amounts of 0, 500 and
        // 2000 show 500. If none has one, the empty name is looked up instead.
        var provider = LoginAccountController.GetProviderOrder().FirstOrDefault(provider => accounts.GetProviderRewardAmount(provider) > 0, "");
        var amount = accounts.GetProviderRewardAmount(provider);
        Reward.SetActive(amount > 0);
        (LinkProgressRewardText.Text, RewardPicture.Art) = (Utils.GetLocaleNumber(amount), accounts.IsProviderRewardCash(provider) ? "Art/cash" : "Art/coin");
    }
}

/// <summary>Shows in turn where one can sign in: each spins away, and the next comes out of the turn.</summary>
public sealed class LinkProgressButtonIconAnimator : Component
{
    private const float swapIntervalSeconds = 5, rotationDurationSeconds = .4f;
    private static readonly Ease firstHalfEase = Ease.InQuad, secondHalfEase = Ease.OutQuad;

    [Bound] private ProviderBadge iconImage = null!;

    protected override void OnEnabled()
    {
        // A turn that was cut off could have left the badge at an angle.
        iconImage.Object.Frame.Rotation = 0;
        var order = LoginAccountController.GetProviderOrder();
        if (order.Length > 0) iconImage.Show(order[0]);
        if (order.Length > 1) StartRoutine(Cycle(order));
    }

    private IEnumerator Cycle(string[] order)
    {
        // Half a turn in .2 seconds. The second half runs from 180 to 360, and % 360 makes its end
        // 0, where the next round begins without a jump.
        void Spin(float from, Ease ease) =>
            Tween.Number(from, from + 180, rotationDurationSeconds / 2, angle => iconImage.Object.Frame.Rotation = angle % 360).Ease(ease).Target(Object);
        // Starts at 1 because order[0] is already showing; three providers follow as 1, 2, 0, 1.
        for (var next = 1; ; next++)
        {
            yield return Wait.Seconds(swapIntervalSeconds);
            Spin(0, firstHalfEase);
            yield return Wait.Seconds(rotationDurationSeconds / 2);
            iconImage.Show(order[next % order.Length]);
            Spin(180, secondHalfEase);
        }
    }
}
