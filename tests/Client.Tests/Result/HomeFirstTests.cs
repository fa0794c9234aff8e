/*
 * Plays BOLT games with a friend and the computer over a slowed line, and checks what holds once
 * the player is home while the others play on. Begin seats the player at the host's table and has
 * the host start. Both tests then play until the player has won or the game is over. A round that
 * ended for everybody proves nothing here, so they leave it and begin anew until the player was
 * home first.
 */
using Duzu.Backend.Tests;

namespace Duzu.Tests;

/// <summary>A player of a friends' table who is home while the others play on.</summary>
public sealed class HomeFirstTests : SlowTable
{
    /// <summary>
    /// Set by Begin, once a round, so a test can use it after Begin has returned.
    /// </summary>
    private ScriptedClient host_ = null!;

    /// <summary>Begins a game with a friend, the host, and a computer player.</summary>
    private void Begin()
    {
        wire.Delay = 20;
        DuzuCache.StreakInfoShown = true;
        host_ = NewPlayer();
        host_.OpenPrivateTable(RuleType.BOLT, GameType.TYPE_PRIVATE, 100);
        // The room's id, which the join below needs, can be read once the host has a game.
        Pass(() => host_.Game != null);
        Match.TryRoomJoin(RuleType.BOLT, GameType.TYPE_PRIVATE, 100, ConstantsDuzu.GameColorOrder[0], host_.Game!.RoomId);
        Pass(() => host_.Game.GetSeatedPlayers() == 2 && Table is { boardComponent.IsInitialized: true });
        host_.Say(new GameStartActionPacket(false, 1));
        Pass(() => Match.IsActive());
    }

    /// <summary>
    /// Asks the server rather than the client, which has quit by the time this is read.
    /// </summary>
    private bool IsAtTable => Service<GameServer>().FindTableOf(Player.Pid) != null;

    [Fact]
    public void Who_leaves_as_they_come_home_finds_the_places_in_the_lobby()
    {
        var isOver = true;
        while (isOver)
        {
            // Saves an empty record before each round, so that the places found at the end can't
            // come from an earlier one.
            new LastGame().Save();
            Begin();
            PlayOn(() => Game.IsGameOver || Game.HasPlayerWon(Match.MyIndex));
            isOver = Game.IsGameOver;
            Match.ManualUserLeaveGame();
            Pass(() => InLobby);
        }
        Assert.Single(LastGame.Load()?.Players ?? [], player => player is { IsMe: true, Place: > 0 });
    }

    [Fact]
    public void Who_closes_the_window_can_come_back_only_until_they_are_home()
    {
        // The loop ends by its break alone, with the player home and the game still going on.
        for (Begin(); ; Begin())
        {
            stage.Quit();
            Pass(2);
            Assert.True(IsAtTable);
            PlayOn(() => Game.IsGameOver || Game.HasPlayerWon(Match.MyIndex));
            if (!Game.IsGameOver) break;
            Match.ManualUserLeaveGame();
            Pass(() => InLobby);
        }
        // The same quit as above, but after coming home: now the server has no table for the
        // player, while the host's game goes on.
        stage.Quit();
        Pass(2);
        Assert.False(IsAtTable);
        Assert.True(host_.Game!.IsActive());
    }
}
