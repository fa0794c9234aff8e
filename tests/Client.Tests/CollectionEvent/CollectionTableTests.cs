/*
 * Plays rush games between the client and a second player, and checks the tokens on the board and
 * the points they bring. Replace first puts an event in place that began 30 hours ago and lasts
 * 68, so that both tests run inside it. The tests then join, play and tap like a player, waiting
 * on conditions instead of fixed times. The server's count and the progress that the client shows
 * are read separately, because a cut connection makes them differ.
 */
using Duzu.Backend.CollectionEvent;
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

/// <summary>Tokens on the board of two games at one table.</summary>
public sealed class CollectionTableTests : SlowTable
{
    private const string Hint = "End a move on a moonflower to pick it";

    protected override void Replace(IServiceCollection services)
    {
        base.Replace(services);
        SetContent("moonflowers", """{ "theme": "moonflower", "tiers": [{ "needs": 5, "reward": { "coins": 10 } }] }""");
        SetContent("collectionEvent", $$"""
            { "when": {{Calendar.When(hoursAgo: 30, hours: 68, everyDays: 7)}}, "announcedHours": 20, "lastGamesHours": 1, "unlockLevel": 1, "freeReward": 0, "clip": 4, "waves": 8,
              "mostCollected": 2,
              "places": { "fromTier": 1, "players": 1, "joinHours": 30, "keenest": 2, "computerNames": ["A"], "prizes": [{ "upTo": 1, "reward": { "coins": 1 } }] },
              "order": ["moonflowers"] }
            """);
    }

    [Fact]
    public void The_first_game_says_what_lies_there_and_the_next_one_begins_without_what_was_taken()
    {
        var rival = NewPlayer();
        rival.Join(RuleType.RUSH, GameType.TYPE_1v1, 100);
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        var begun = Engine.Clock.RealTime;
        // The hint has to show within 5 seconds of the engine's clock, counted from after both
        // have joined.
        Pass(() => play.Texts.Contains(Hint));
        Assert.InRange(Engine.Clock.RealTime - begun, 0, 5);
        PlayOn(() => Game.IsGameOver);
        Assert.NotEmpty(stage.Scenes.FindComponents<CollectionPlayerUI>(false));
        Pass(() => play.Texts.Contains("Play again"));
        play.Tap("RematchBtn");
        Pass(() => rival.Heard.Exists(packet => packet is RematchRequestAckPacket));
        rival.Say(new RematchAcceptPacket());
        Pass(Match.IsActive);
        stage.Step(.1);
        stage.Step(.1);
        // The finished game had these beside its players. Two steps into the rematch none may be
        // left over.
        Assert.Empty(stage.Scenes.FindComponents<CollectionPlayerUI>(false));
    }

    [Fact]
    public void What_a_game_has_added_that_ended_while_the_line_was_away_is_there_in_the_lobby()
    {
        int Points() => Service<CollectionEvents>().PointsOf(Player.Pid);
        static int Shown() => CollectionEventController.Instance.Progress.progress;
        // The computer takes none for them.
        var rival = NewPlayer();
        rival.IsIdle = true;
        rival.Join(RuleType.RUSH, GameType.TYPE_1v1, 100);
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        PlayOn(() => Game.GetSecondsRemaining() < 3);
        Assert.Equal(Points(), Shown());
        // The cut comes with under 3 seconds to play, so only the rival hears the end. Its
        // GameEndPacket shows that the server is done before the line is mended.
        wire.Cut();
        Pass(() => rival.Heard.Exists(packet => packet is GameEndPacket));
        wire.Mend();
        Pass(() => play.Texts.Contains("Play again"));
        // Strictly more: the game must have earned something, and the client must not know of it
        // until it is back in the lobby.
        Assert.True(Points() > Shown());
        stage.Advance(1);
        play.Tap("LobbyBtn");
        Pass(() => InLobby);
        Await(() => Shown() == Points());
    }
}
