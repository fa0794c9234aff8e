namespace Duzu;

/// <summary>Shows on the button of a provider what the first sign-in there brings.</summary>
public sealed class LoginRewardIncentiveView : Component
{
    private static readonly System.Numerics.Vector2 endTweenPosition = new(0, 10);

    [Bound] private Picture rewardImg = null!;
    [Bound] private Label rewardText = null!;

    /// <summary>The reward of a provider, as the last player here was told; null when there is nothing to get.</summary>
    internal static (bool IsCash, long Amount)? RewardOf(string provider) =>
        DuzuCache.CanShowLoginAdoptionIncentive && !DuzuCache.IsLoginAdoptionCoinRewardCollected
            && DuzuCache.LoginRewards.GetValueOrDefault(provider)?.Split(' ') is [var type, var amount] && long.TryParse(amount, out var number) && number > 0
            ? (type == ItemTypes.Cash, number)
            : null;

    public void Show(string provider)
    {
        Object.SetActive(RewardOf(provider) != null);
        if (RewardOf(provider) is not { } reward) return;
        rewardImg.Art = reward.IsCash ? "Art/cash" : "Art/coin";
        rewardText.Text = Utils.GetLocaleNumber(reward.Amount);
        this.DoPingPongAnimation(endTweenPosition);
    }
}
