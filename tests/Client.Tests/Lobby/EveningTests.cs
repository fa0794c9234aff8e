/*
 * Plays whole evenings through the interface: lobby buttons open a game, a loop acts for whoever
 * is on turn, and the result popup leads on or home. PlayToTheEnd moves only the device's own
 * player, while the shared game has its own loop that moves everybody.
 */
namespace Duzu.Tests;

/// <summary>From the lobby into a game, to its end, into the next one, and home.</summary>
public sealed class EveningTests : LobbyWorld
{
    private static GameController Games => GameController.Instance;

    private void PlayToTheEnd()
    {
        play.Until(() => Games.IsActive(), 20);
        play.Until(() =>
        {
            // Acts only when no queued action is running and it is this player's turn; at other
            // times the stage just goes on.
            if (Games.Game is { IsGameOver: false } game && game.GetMyPlayer() is { } me && game.CurrentIndex == me.Index
                && !ActionController.Instance.HasRunningQueuedAction)
            {
                // Rolls, or moves the first pawn that the dealt number allows. Without a movable
                // pawn nothing matches, and the game passes on by itself.
                if (me.IsInDiceRoll) Games.CurrentGameHandler!.OnDiceClick(me.Index, "");
                else if (me.PawnHighlightMap.GetValueOrDefault(me.DiceDealt) is [var pawn, ..]) Games.CurrentGameHandler!.OnPawnClick(me.Index, pawn.PawnId);
            }
            return IsShown(POPUPS.GAME_RESULT_POPUP);
        }, 3600);
        play.Advance(3);
    }

    [Fact]
    public void A_game_against_the_computer_ends_with_a_result_and_the_next_game_is_one_tap_away()
    {
        Tap("ComputerButton");
        Tap("StartButton");
        PlayToTheEnd();
        var first = Games.Game!.RoomId;
        Tap("NextBtn");
        // The finished game may still be there for a moment, so a different room tells the next
        // one from it.
        play.Until(() => Games.Game is { } next && next.RoomId != first && next.IsActive(), 10);
        play.Advance(1);
        Assert.False(IsShown(POPUPS.GAME_RESULT_POPUP));
        PlayToTheEnd();
        Tap("LobbyBtn");
        play.Until(SceneController.Instance.IsLobbyLoaded);
        Assert.Equal("700", play.Text("CoinsValue"));
    }

    [Fact]
    public void People_who_share_the_device_are_called_by_their_names()
    {
        Tap("LocalButton");
        LanguageManager.Instance.ChangeLanguage(Languages.GERMAN);
        Assert.Contains("Spieler 4", play.Texts);
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
        Tap("input1P");
        play.Type("Anna");
        play.Press(Key.Enter);
        // Enter has moved the input on to the second name, so no tap is needed.
        play.Type("Max");
        Tap("StrtButton");
        play.Until(() => Games.IsActive(), 20);
        // Sorted, because the order of seats doesn't matter; the two places left empty get no
        // player.
        Assert.Equal(["Anna", "Max"], Games.Game!.SeatedPlayers.Select(player => player.Name).Order());
        // Who has none is called in the language of the next time.
        Assert.Equal(["Anna", "Max", "", ""], DuzuCache.GetOfflineClassicNamesList()!);
        var hints = new HashSet<string>();
        play.Until(() =>
        {
            var game = Games.Game!;
            var player = game.GetPlayerByIndex(game.CurrentIndex)!;
            if (!ActionController.Instance.HasRunningQueuedAction && player.IsInDiceRoll) Games.CurrentGameHandler!.OnDiceClick(player.Index, "");
            else if (!ActionController.Instance.HasRunningQueuedAction && player.PawnHighlightMap.GetValueOrDefault(player.DiceDealt) is [var pawn, ..])
                Games.CurrentGameHandler!.OnPawnClick(player.Index, pawn.PawnId);
            hints.Add(play.Text("Hint"));
            // Goes on until everybody has had more than three rounds, so hints for each player are
            // gathered.
            return game.SeatedPlayers.All(seated => seated.RoundCount > 3);
        }, 600);
        // Guards the next line, which would also hold if no hint had been seen.
        Assert.NotEmpty(hints);
        Assert.Empty(hints.Intersect(new[] { "YOUR_TURN_TOKEN", "TAP_TO_ROLL_TOKEN" }.Select(token => TWLanguageManager.Instance.GetText(token))));
    }
}
