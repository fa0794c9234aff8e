/*
 * Plays a torch run to a chosen state and checks what the ways into and out of a game make of it.
 * LightTorch writes the content, connects and plays the given games; the tests then enter or leave
 * by a door named in their data.
 */
namespace Duzu.Tests;

// What a game can cost of the torch run.
public sealed partial class DoorsTests
{
    /// <summary>Milestones at one, three and six points; a win brings one, also among friends.</summary>
    private void LightTorch(string games)
    {
        SetContent("quests", QuietDays.Shipped("quests").Replace("\"games\": 1,", "\"games\": 99,"));
        SetContent("torchValley", """
            { "milestones": [
              { "target": 1, "reward": { "coins": 10 }, "recovery": { "purchaseWith": "cash", "amount": 1 } },
              { "target": 6, "reward": { "cash": 7 }, "recovery": { "purchaseWith": "cash", "amount": 9 } }] }
            """);
        // Points are looked up by rule, then game type, then bet. With no shields the first loss
        // already breaks a run that has something to lose.
        SetContent("winStreak", $$"""
            { "when": {{Calendar.When(hoursAgo: 30, hours: 96, everyDays: 7)}}, "games": 0, "shields": 0,
              "gameConfigs": { "streakPointsConfig": { "1": { "1": { "100": 1 }, "4": { "100": 1 } } } }, "order": ["torchValley"] }
            """);
        Connect();
        foreach (var game in games)
        {
            if (game == 'W') WinGames(1);
            else LoseGames(1, prize: 0);
            // Connecting after each game lets the client read the new state before the next one is
            // played.
            Connect();
        }
    }

    [Theory, InlineData("call"), InlineData("code")]
    public void Whose_torch_run_is_broken_decides_before_the_next_game_whichever_it_is(string door)
    {
        Host();
        LightTorch("WWWL");
        Assert.Equal(FeatureUserState.USER_PAUSED, StreakEventController.Instance.Event.state);
        Enter(door);
        Await(() => IsShown(POPUPS.STREAK_EVENT_GS));
        // Until the player has decided, nobody else sits at the table; the second seat is filled
        // only after LoseButton.
        Assert.Equal(1, host_.Game!.GetSeatedPlayers());
        stage.Advance(6);
        play.Tap("LoseButton");
        Await(() => !IsShown(POPUPS.STREAK_EVENT_GS));
        Pass(() => host_.Game.GetSeatedPlayers() == 2);
        // Three points fall back to the last milestone reached, which is at 1.
        Assert.Equal((1, false), (StreakEventController.Instance.Event.currPoint, IsShown(POPUPS.STREAK_EVENT_GS)));
    }

    [Theory, InlineData("menu"), InlineData("call"), InlineData("link")]
    public void Whoever_leaves_a_game_reads_what_their_torch_loses_whichever_way_they_go(string way)
    {
        Host();
        LightTorch("WW");
        // The targets are 1 and 6, so a run of 2 points would fall back to 1. The run's cost is
        // named beside the bet.
        AssertLeavingCosts(way, "BackToGameButton", "your bet of 100 coins", "your torch goes back from 2 points to 1");
    }
}
