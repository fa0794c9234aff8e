namespace Duzu.Tests;

public sealed class LevelUpTests : OnlineLobby
{
    /// <summary>Nothing at the table told the player: the game went on without them.</summary>
    [Fact]
    public void A_level_from_a_game_that_was_left_is_celebrated_in_the_lobby()
    {
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2)));
        FetchReceipt();
        Assert.Equal(2, Player.Level);
        Await(() => IsShown(POPUPS.LEVELUP_POPUP));
        Assert.Equal("+250", play.Text("CoinsText"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_level_that_was_reached_on_another_device_is_no_news_here(bool wasElsewhere)
    {
        backend.Database.Change(() =>
        {
            Service<Purses>().Add(Player.Pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2));
            var state = Service<PlayerStates>().Read<Backend.Accounts.AccountsFeature.AccountState>(Player.Pid);
            if (wasElsewhere) (state.device, state.moves) = ("another", state.moves + 1);
            Service<PlayerStates>().Save(state);
        });
        BeginAnew();
        Assert.Equal(2, Player.Level);
        Assert.Equal(!wasElsewhere, LevelUpLobbyAutoShow.IsNews || IsShown(POPUPS.LEVELUP_POPUP));
    }
}
