using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Tournaments;

/// <summary>The rules of tournaments, of Content/tournaments.json. Times are seconds.</summary>
/// <param name="Players">How many play in a cup. The computer plays for those who are missing.</param>
/// <param name="FirstCheckIn">The time to check in before a cup begins.</param>
/// <param name="CheckIn">The time to check in before each later round.</param>
/// <param name="Window">The time to come to a match.</param>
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

/// <param name="Begins">The beginning of the first cup of its kind.</param>
/// <param name="OpenMinutes">How long before the start players can enter.</param>
/// <param name="Price">The price in coins.</param>
/// <param name="Prizes">The prizes of the winner, of whoever lost the final, and of those who lost the round before.</param>
public sealed record CupPlan(string Id, string Name, string Picture, DateTimeOffset Begins, double EveryMinutes, double OpenMinutes, long Price,
    [property: JsonConverter(typeof(JsonStringEnumConverter<RuleType>))] RuleType Rule, Reward[] Prizes)
{
    /// <summary>The number of the next cup that hasn't begun.</summary>
    internal int NextAt(DateTimeOffset time) => Math.Max(0, (int)Math.Floor((time - Begins).TotalMinutes / EveryMinutes) + 1);
    internal DateTimeOffset StartOf(int number) => Begins.AddMinutes(EveryMinutes * number);
    internal DateTimeOffset OpeningOf(int number) => StartOf(number).AddMinutes(-OpenMinutes);
    internal string IdOf(int number) => $"{Id}-{number}";
}
