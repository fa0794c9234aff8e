using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Vantor;

namespace Duzu.Backend.Race;

/// <summary>What holds for every event: Content/race.json.</summary>
/// <param name="Racers">The racers in a race. The computer takes the places of those who are missing.</param>
/// <param name="JoinMinutes">How many minutes people can come into a race that has begun.</param>
/// <param name="ComputerNames">At least as many names as there are racers.</param>
/// <param name="OpenPopupAfterDeltaProgress">Points that somebody has to win before the lobby shows the race by itself.</param>
/// <param name="OpenPromoPopupAfterGames">The lobby invites to a race at each visit whose number is a multiple of this; 0 for never.</param>
public sealed record RaceRules(Recurring When, int Games, int Racers, double JoinMinutes, RacePoints Points, string[] ComputerNames,
    int OpenPopupAfterDeltaProgress, int OpenPromoPopupAfterGames, string[] Order) : LiveRules(When, Games, Order)
{
    public override void OnDeserialized()
    {
        base.OnDeserialized();
        if (Racers < 2 || ComputerNames.Distinct().Count() < Racers) throw new JsonException("Everybody in a race has a name of their own");
        if (Points.Home < 1) throw new JsonException("Nobody would come further");
    }
}

/// <param name="Home">The points for each pawn that comes home, also in a game that is lost.</param>
/// <param name="Win">The points for a victory, on top.</param>
public sealed record RacePoints(int Home, int Win)
{
    public int Of(GameResult game) => Home * game.Homes + (game.Won ? Win : 0);
}

/// <summary>One event's way, from level to level.</summary>
/// <param name="Bundle">The event's folder in Courses: the land, perhaps balloons, and texts.</param>
/// <param name="Version">A number that rises with each change in the event's folder.</param>
public sealed record RaceCourse(string Bundle, int Version, RaceLevel[] Levels) : IJsonOnDeserialized
{
    private const int MostCups = 3;

    public void OnDeserialized()
    {
        if (Levels.Length == 0 || Levels.Any(level => level.Target < 1 || level.Prizes.Length is 0 or > MostCups || level.Rest is not [> 0, var longest]
            || longest < level.Rest[0]))
            throw new JsonException("A level has a finish, prizes and computer players");
    }
}

/// <param name="Target">The points that lead to the finish.</param>
/// <param name="Rest">Hours between two sittings of the keenest computer player, and of the calmest.</param>
/// <param name="Prizes">The prizes for the first, the second and so on. Whoever wins one goes on to the next level, too.</param>
public sealed record RaceLevel(int Target, double[] Rest, Reward[] Prizes);
