/*
 * Sets up a running streak event without shields and hands over to the shared check of what a
 * returning player sees, naming what must come first.
 */
namespace Duzu.Tests;

// Whose torch has gone out decides at once, as long as the run goes on.
public sealed partial class CalmLobbyTests
{
    [Theory]
    [InlineData(1, 3, "dailyProgressiveBonusNew", "rewards", "streak_event")]
    [InlineData(9, 4, "dailyProgressiveBonusNew", "rental_congratulations", "rewards", "user_reward")]
    public void A_torch_that_has_gone_out_cannot_wait(int days, int wins, params string[] first)
    {
        // Three or four wins stay below the only target of 9, so there's a run to restore and no
        // reward to collect.
        SetContent("torchValley", """{ "milestones": [{ "target": 9, "reward": { "coins": 10 }, "recovery": { "purchaseWith": "cash", "amount": 1 } }] }""");
        SetContent("winStreak", $$"""
            { "when": {{Calendar.When(hoursAgo: 30, hours: 96, everyDays: 50)}}, "games": 0, "shields": 0,
              "gameConfigs": { "streakPointsConfig": { "1": { "1": { "100": 1 } } } }, "order": ["torchValley"] }
            """);
        Connect();
        Who_comes_back_finds_what_cannot_wait_and_two_things_of_theirs_on_each_visit(days, wins, first);
    }
}
