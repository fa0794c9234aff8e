/*
 * Checks that a reward given during a game is added to the local player's coins and cash at once.
 */
namespace Duzu.Tests;

public sealed class RewardInGameTests : BoardWorld
{
    [Fact]
    public void Coins_won_in_the_middle_of_a_game_are_the_players_at_once()
    {
        // No game has begun yet, so this reward must simply pass without an exception.
        Utils.ApplyGameEconomyRewardUiEvent(new() { coins = 5 });
        Start(RuleType.CLASSIC, 2);
        var (coins, cash) = (Game.GetMyPlayer()!.Coins, Game.GetMyPlayer()!.Cash);
        Utils.ApplyGameEconomyRewardUiEvent(DuzuRewards.FromJson(JSONNode.Parse("""{"coins": 250, "cash": 3}""")));
        Utils.ApplyPowerupGameRewardUiEvent(new() { powerup = 1 });
        stage.Advance(.1);
        Assert.Equal((coins + 250, cash + 3), (Game.GetMyPlayer()!.Coins, Game.GetMyPlayer()!.Cash));
    }
}
