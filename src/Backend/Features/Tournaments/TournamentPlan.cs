using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Tournaments;

/// <summary>Content/tournaments.json. Times are seconds.</summary>
/// <param name="Players">The computer plays for those who are missing.</param>
/// <param name="FirstCheckIn">Before a cup begins, and before each later round.</param>
/// <param name="CheckIn">The same.</param>
/// <param name="Window">To come to a match.</param>
public sealed record TournamentPlan(int Players, double FirstCheckIn, double CheckIn, double Window, string[] ComputerNames, CupPlan[] Cups)
    : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Players < 2 || !BitOperations.IsPow2(Players) || ComputerNames.Distinct().Count() < Players)
            throw new JsonException("Half of the players go on, each with a name of their own");
        if (Cups.Any(cup => cup.Prizes.Length == 0 || cup.EveryMinutes <= 0))
            throw new JsonException("A cup comes again and again, and its winner has a prize");
    }
}

/// <param name="Begins">The first of its kind.</param>
/// <param name="OpenMinutes">So long before the start players can enter.</param>
/// <param name="Price">In coins.</param>
/// <param name="Prizes">Of the winner, of who lost the final, of those who lost the round before.</param>
public sealed record CupPlan(string Id, string Name, string Picture, DateTimeOffset Begins, double EveryMinutes, double OpenMinutes, long Price,
    [property: JsonConverter(typeof(JsonStringEnumConverter<RuleType>))] RuleType Rule, Reward[] Prizes)
{
    /// <summary>The next that hasn't begun.</summary>
    internal int NextAt(DateTimeOffset time) => Math.Max(0, (int)Math.Floor((time - Begins).TotalMinutes / EveryMinutes) + 1);
    internal DateTimeOffset StartOf(int number) => Begins.AddMinutes(EveryMinutes * number);
    internal DateTimeOffset OpeningOf(int number) => StartOf(number).AddMinutes(-OpenMinutes);
    internal string IdOf(int number) => $"{Id}-{number}";
}
