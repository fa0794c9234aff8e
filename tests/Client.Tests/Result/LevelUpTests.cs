/*
 * Checks where the player learns of a new level, and that it isn't told twice. The tests raise the
 * experience on the server or note levels as told after a game, then fetch the receipt, visit the
 * lobby or begin anew, and read the popups and toasts that follow.
 */
namespace Duzu.Tests;

public sealed class LevelUpTests : OnlineLobby
{
    /// <summary>Nothing at the table told the player: the game went on without them.</summary>
    [Fact]
    public void A_level_from_a_game_that_was_left_is_celebrated_in_the_lobby()
    {
        // The experience goes straight to the server's purse, so no result at a table could have
        // told of it.
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2)));
        FetchReceipt();
        Assert.Equal(2, Player.Level);
        Await(() => IsShown(POPUPS.LEVELUP_POPUP));
        Assert.Equal("+250", play.Text("CoinsText"));
    }

    [Fact]
    public void A_level_that_the_result_notes_as_told_while_the_lobby_celebrates_it_still_says_what_it_brings()
    {
        Levels.Reach(backend, 2);
        FetchReceipt();
        // Noted as told before the popup is made, yet the popup must still name the 250 coins.
        LevelUpPopup.Told();
        ActionShowPopup.Create(POPUPS.LEVELUP_POPUP).RunAction();
        Assert.Equal("+250", play.Text("CoinsText"));
    }

    /// <summary>The player closes the game at the result, or plays on and reaches a level that opens nothing.</summary>
    [Theory]
    [InlineData(3)]
    [InlineData(4)]
    public void What_a_level_opens_is_said_once_when_the_player_is_next_in_the_lobby(int last)
    {
        Levels.Reach(backend, last);
        // Level 2 counts as celebrated, so the levels from 3 on are what is left to tell.
        DuzuCache.CelebratedLevel = 2;
        for (var level = 3; level <= last; level++)
        {
            Player.Xp = PlayerLevelsConfig.Shipped.GetMinXpForLevel(level);
            LevelUpPopup.ToldAfterGame(level);
        }
        bool IsSaid() => IsShown(POPUPS.TOAST) && play.Texts.Contains("Now open: Rush, Dash");
        // With 3 the player starts the game again; with 4 they come back to the lobby of the
        // running one.
        if (last == 3) BeginAnew();
        else VisitLobby();
        Await(IsSaid);
        Await(() => !IsSaid());
        VisitLobby();
        // Looks again after every second for ten seconds, since a toast that came and went between
        // two looks further apart could be missed.
        for (var i = 0; i < 10; i++)
        {
            stage.Advance(1);
            Assert.False(IsSaid());
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_level_that_was_reached_on_another_device_is_no_news_here(bool wasElsewhere)
    {
        // Both cases gain the same level. They differ in the account state alone, where another
        // device and one more move stand for play elsewhere.
        backend.Database.Change(() =>
        {
            Service<Purses>().Add(Player.Pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2));
            var state = Service<PlayerStates>().Read<Backend.Accounts.AccountsFeature.AccountState>(Player.Pid);
            if (wasElsewhere) (state.device, state.moves) = ("another", state.moves + 1);
            Service<PlayerStates>().Save(state);
        });
        BeginAnew();
        Assert.Equal(2, Player.Level);
        // The news may still be waiting or its popup may already be open; either counts as news.
        Assert.Equal(!wasElsewhere, LevelUpLobbyAutoShow.IsNews || IsShown(POPUPS.LEVELUP_POPUP));
    }
}
