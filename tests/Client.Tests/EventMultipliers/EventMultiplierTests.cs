/*
 * Replays recorded end-of-game messages and checks how the multiplier of the bet changed the
 * points of each event. Results starts a new game, applies the chosen frames in order and writes
 * each outcome as "event before>after", so one string shows which events counted, in which order
 * and by how much.
 */
namespace Duzu.Tests;

public sealed class EventMultiplierTests() : DocumentedLobby("EventMultipliers")
{
    private static EventsMultiplierController Multipliers => EventsMultiplierController.Instance;

    [Fact]
    public void The_first_record_with_anything_in_it_says_what_the_bet_has_made_of_a_game()
    {
        var frames = Documents.Read("EventMultipliers/game.json")["from server"].ToArray();
        string Results(params int[] places)
        {
            // Clears what an earlier call has gathered; without it the results of several games
            // would mix.
            Multipliers.OnGameStart();
            foreach (var place in places) Multipliers.ApplyEventMultiplierProgress(Records.Read<WinMeta>(frames[place]["MP"]["PWM"]));
            return string.Join(' ',
                Multipliers.Results.Select(one => FormattableString.Invariant($"{one.Event} {one.Points.initialValue}>{one.Points.finalValue}")));
        }
        // Only some leagues count points.
        Assert.Equal("streakEvent 4>10 miniEvent 20>64 collectionEvent 16>28.8", Results(1));
        LeagueController.Instance.OnOnlineLogin(new() { isRankingPointsLeague = true });
        Assert.Equal("streakEvent 4>10 miniEvent 20>64 collectionEvent 16>28.8 rankingPoints 30>51", Results(1));
        Assert.Equal("tokkaraPass 12>17 puzzleMania 3>9", Results(5, 6));
    }
}
