using System.Collections;

namespace Duzu;

/// <summary>The way to the linked accounts. It shows in turn where one can sign in, and what the next link brings.</summary>
public sealed class LinkAccountsEntry : Component
{
    private const float SwapInterval = 5, HalfTurn = .2f;

    [Bound] private ProviderBadge Badge = null!;
    [Bound] private SceneObject Reward = null!;
    [Bound] private Label Amount = null!;
    [Bound] private Picture RewardPicture = null!;

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () =>
    {
        TW.StatsController.CountV2("button", 1, "settings", "link_accounts");
        SoundManager.Instance.PlayClickSound();
        LoginAccountController.OpenLinkProgressPopup();
    };

    protected override void OnEnabled()
    {
        var order = LoginAccountController.GetProviderOrder();
        ShowReward(order.FirstOrDefault(provider => LoginAccountController.Instance.GetProviderRewardAmount(provider) > 0, ""));
        Badge.Show(order[0]);
        if (order.Length > 1) StartRoutine(Cycle(order));
    }

    /// <summary>What linking it brings.</summary>
    private void ShowReward(string provider)
    {
        var (accounts, amount) = (LoginAccountController.Instance, LoginAccountController.Instance.GetProviderRewardAmount(provider));
        Reward.SetActive(amount > 0);
        (Amount.Text, RewardPicture.Art) = (Utils.GetLocaleNumber(amount), accounts.IsProviderRewardCash(provider) ? "Art/cash" : "Art/coin");
    }

    private IEnumerator Cycle(string[] order)
    {
        for (var next = 1; ; next++)
        {
            yield return Wait.Seconds(SwapInterval);
            var frame = Badge.Object.Frame;
            Tween.Number(1f, 0f, HalfTurn, width => frame.Scale = new(width, 1)).Ease(Ease.InQuad).Target(Object);
            yield return Wait.Seconds(HalfTurn);
            Badge.Show(order[next % order.Length]);
            Tween.Number(0f, 1f, HalfTurn, width => frame.Scale = new(width, 1)).Ease(Ease.OutQuad).Target(Object);
        }
    }
}
