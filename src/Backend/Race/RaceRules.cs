using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;

namespace Duzu.Backend.Race;

/// <summary>What holds for every event: Content/race.json.</summary>
/// <param name="Games">For who has played so many.</param>
/// <param name="Racers">In a race. The computer takes the places of those who are missing.</param>
/// <param name="JoinMinutes">So long people come into a race that has begun.</param>
/// <param name="ComputerNames">At least as many as there are racers.</param>
/// <param name="OpenPopupAfterDeltaProgress">Points that somebody has to win before the lobby shows the race by itself.</param>
/// <param name="OpenPromoPopupAfterGames">It invites to a race at every so manieth visit; 0 for never.</param>
/// <param name="Order">The courses' files; after the last one the first comes again.</param>
public sealed record RaceRules(Recurring When, int Games, int Racers, double JoinMinutes, RacePoints Points, string[] ComputerNames, int OpenPopupAfterDeltaProgress, int OpenPromoPopupAfterGames, string[] Order) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (When.Hours <= 0 || When.EveryDays * 24 < When.Hours || Order.Length == 0) throw new JsonException("An event ends before the next one begins");
        if (Racers < 2 || ComputerNames.Distinct().Count() < Racers) throw new JsonException("Everybody in a race has a name of their own");
        if (Points.Home < 1) throw new JsonException("Nobody would come further");
    }

    internal DateTimeOffset EndOf(int season) => When.Begins.AddDays(When.EveryDays * (season - 1)).AddHours(When.Hours);
}

/// <param name="Home">For each pawn that comes home, also in a game that is lost.</param>
/// <param name="Win">On top.</param>
public sealed record RacePoints(int Home, int Win)
{
    /// <summary>Friends could play into each other's hands: their tables count nothing, and neither does a game that somebody has left.</summary>
    public int Of(GameResult game) => game.HasLeft || game.Type == GameType.TYPE_PRIVATE ? 0 : Home * game.Homes + (game.Won ? Win : 0);
}

/// <summary>One event's way, from level to level.</summary>
/// <param name="Scene">The client's.</param>
public sealed record RaceCourse(string Scene, RaceLevel[] Levels) : IJsonOnDeserialized
{
    private const int MostCups = 3;

    public void OnDeserialized()
    {
        if (Levels.Length == 0 || Levels.Any(level => level.Target < 1 || level.Prizes.Length is 0 or > MostCups || level.Rest is not [> 0, var longest] || longest < level.Rest[0])) throw new JsonException("A level has a finish, prizes and computer players");
    }
}

/// <param name="Target">Points to the finish.</param>
/// <param name="Rest">Hours between two sittings of the keenest computer player, and of the calmest.</param>
/// <param name="Prizes">For the first, the second and so on. They go on to the next level, too.</param>
public sealed record RaceLevel(int Target, double[] Rest, Reward[] Prizes);
