/*
 * Draws one day's card from what the popup passes in. Initialize sets each part anew on every
 * call, so a card can turn from today's into a done one when the popup refreshes.
 */
namespace Duzu;

/// <summary>One day, and what it brings.</summary>
public sealed class DailyBonusProgressiveCard : Component
{
    private const int LargeCoins = 2000;

    [Bound] public Picture RewardImage = null!;
    [Bound] private Label Header = null!, RewardText = null!;
    [Bound] private SceneObject Tick = null!, DoubleUpTick = null!;

    public void Initialize(ProgressiveDBDay dayData, int myDay, int currentDay, bool bonusAvailable, bool isDoubled)
    {
        var claimActive = myDay == currentDay && bonusAvailable;
        // Today's card counts as done only once its bonus is no longer available: on day 3, cards
        // 1 and 2 are done at once, card 3 after collecting.
        var isDone = !claimActive && myDay <= currentDay;
        GetComponent<Button>()!.Interactable = claimActive;
        var reward = DailyBonusController.Show(dayData) is { } shown ? RewardRendererHelper.GetRenderValues(shown) : default;
        // Exactly 2000 coins still use the reward's own picture, or the gift if it has none.
        RewardImage.Art = dayData.Coins > LargeCoins ? "Art/coins-medium" : reward.Art ?? "Art/gift";
        // One chest needs no number.
        if (dayData.ChestType is { Length: > 0 } chest) reward = reward with { Token = $"CHEST_{chest}_TEXT_TOKEN" };
        // A bundle's list goes before the token, and the token before the plain text.
        RewardText.UpdateTextAndRefresh(
            dayData.things is { } all ? LanguageUtils.List(TokkaraPassReward.DeserializeBulk(all).Select(BundleItemCard.Describe))
            : reward.Token is { Length: > 0 } name ? LanguageManager.Instance.GetText(name)
            : reward.Text ?? "");
        Header.UpdateTokenAndRefresh(claimActive ? "DAILY_BONUS_TODAY" : "DAY_TEXT_TOKEN", ("NUM", $"{myDay}"));
        Tick.SetActive(isDone);
        DoubleUpTick.SetActive(isDoubled);
        var looks = GetComponent<Looks>()!;
        looks.Set("today", claimActive);
        looks.Set("done", isDone);
    }
}
