namespace Duzu.Tests;

// Whose torch has gone out decides at once.
public sealed partial class CalmLobbyTests
{
    [Fact]
    public void A_torch_that_has_gone_out_cannot_wait()
    {
        SetContent("torchValley", """{ "milestones": [{ "target": 9, "reward": { "coins": 10 }, "recovery": { "purchaseWith": "cash", "amount": 1 } }] }""");
        SetContent("winStreak", $$"""
            { "when": {{Calendar.When(hoursAgo: 30, hours: 96, everyDays: 50)}}, "games": 0, "shields": 0,
              "gameConfigs": { "streakPointsConfig": { "1": { "1": { "100": 1 } } } }, "order": ["torchValley"] }
            """);
        Connect();
        Who_comes_back_finds_what_cannot_wait_and_two_things_of_theirs_on_each_visit(1, 3, "rewards uncollected_rewards",
            "dailyProgressiveBonusNew", "streak_event");
    }
}
