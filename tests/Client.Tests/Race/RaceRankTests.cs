namespace Duzu.Tests;

/// <summary>What servers say of places, and what they leave to the client: racers as "pid points rank", the finish at 10.</summary>
public sealed class RaceRankTests
{
    [Theory]
    // Who has come in keeps the place that the server has named; all others are ranked by their points.
    [InlineData("a 4 0, b 10 1, c 7 0", "", "b1 c2 a3")]
    [InlineData("a 10 0, b 10 3, c 10 1, d 2 0", "", "c1 a2 b3 d4")]
    // A place before the finish is none.
    [InlineData("a 3 1, b 9 2", "", "b1 a2")]
    // Equals stay as the player has last seen them; who wasn't there comes after them.
    [InlineData("a 5 0, b 5 0, c 5 0", "c b", "c1 b2 a3")]
    public void Each_racer_has_one_place(string racers, string seen, string expected)
    {
        var race = new RaceEventViewData
        {
            target = 10, playersInfo = [.. racers.Split(", ").Select(racer => racer.Split(' ')).Select(racer => new PlayerRaceEventData
            {
                Pid = racer[0], CurrentPoints = int.Parse(racer[1]), Rank = int.Parse(racer[2]),
            })],
        };
        race.UpdateRanks(pid => Array.IndexOf(seen.Split(' '), pid) + 1);
        Assert.Equal(expected, string.Join(' ', race.playersInfo.Select(racer => $"{racer.Pid}{racer.Rank}")));
    }
}
