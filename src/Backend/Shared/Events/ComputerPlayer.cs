namespace Duzu.Backend.Events;

/// <summary>
/// Takes the place of somebody who is missing in an event, and says so by its name. It is the same for everybody who looks, also after a
/// restart.
/// </summary>
public sealed class ComputerPlayer
{
    private const double Wins = .45;
    private const int Pawns = 4;

    /// <summary>Decides when the computer player plays, and how.</summary>
    internal Random Random { get; }
    public string Name { get; }
    public int Avatar { get; }

    /// <param name="names">The names to choose from: everyone in a group has another one.</param>
    /// <param name="group">The number of the group.</param>
    /// <param name="seat">The computer player's seat in the group.</param>
    public ComputerPlayer(string[] names, long group, int seat)
    {
        // The runtime's own hash codes change from one start to the next.
        Random = new((int)((group * 2654435761 + seat * 40503L) & int.MaxValue));
        Name = $"{PlayerNames.Computer} {names[(int)((group * 7 + seat) % names.Length)]}";
        Avatar = Random.Next(PlayerStore.Avatars) + 1;
    }

    /// <summary>The result of one of its games: it wins a little less than half of them.</summary>
    internal GameResult Play()
    {
        var won = Random.NextDouble() < Wins;
        return new("", RuleType.CLASSIC, Random.Next(3) == 0 ? GameType.TYPE_4p : GameType.TYPE_1v1, 0, 0, won, 0) { Homes = won ? Pawns : Random.Next(Pawns) };
    }
}
