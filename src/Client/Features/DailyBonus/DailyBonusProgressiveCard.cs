namespace Duzu;

/// <summary>One day, and what it brings.</summary>
public sealed class DailyBonusProgressiveCard : Component
{
    private const int LargeCoins = 2000;

    [Bound] public Picture RewardImage = null!;
    [Bound] private Label Header = null!, RewardText = null!;
    [Bound] private SceneObject Tick = null!, DoubleUpTick = null!;

    public void Initialize(ProgressiveDBDay day, int number, int today, bool isThere, bool isDoubled)
    {
        var isToday = number == today && isThere;
        var isDone = !isToday && number <= today;
        var reward = DailyBonusController.Show(day) is { } shown ? RewardRendererHelper.GetRenderValues(shown) : default;
        RewardImage.Art = day.Coins > LargeCoins ? "Art/coins-medium" : reward.Art ?? "Art/gift";
        // One chest needs no number.
        if (day.ChestType is { Length: > 0 } chest) reward = reward with { Token = $"CHEST_{chest}_TEXT_TOKEN" };
        RewardText.UpdateTextAndRefresh(reward.Token is { Length: > 0 } name ? LanguageManager.Instance.GetText(name) : reward.Text ?? "");
        Header.UpdateTokenAndRefresh(isToday ? "DAILY_BONUS_TODAY" : "DAY_TEXT_TOKEN", new Dictionary<string, string> { ["NUM"] = $"{number}" });
        Tick.SetActive(isDone);
        DoubleUpTick.SetActive(isDoubled);
        var looks = GetComponent<Looks>()!;
        looks.Set("today", isToday);
        looks.Set("done", isDone);
    }
}
