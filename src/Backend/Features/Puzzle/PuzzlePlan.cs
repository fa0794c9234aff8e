using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Vantor;

namespace Duzu.Backend.Puzzle;

/// <summary>What holds for every event: Content/puzzles.json.</summary>
/// <param name="FreeTokens">The tokens that everybody begins with.</param>
/// <param name="Tokens">The tokens that a game brings.</param>
/// <param name="Reminders">When players who are away are reminded of the event.</param>
public sealed record PuzzleRules(Recurring When, int Games, int FreeTokens, PuzzleReward Tokens, EventLocalNotificationRule[] Reminders, string[] Order)
    : LiveRules(When, Games, Order);

/// <param name="Home">The tokens for each pawn that comes home.</param>
public sealed record PuzzleReward(int Win, int Home)
{
    public int Of(GameResult game) => (game.Won ? Win : 0) + Home * game.Homes;
}

/// <summary>The puzzles of one event.</summary>
/// <param name="Bundle">The event's folder in Puzzles: pictures and texts.</param>
/// <param name="Version">A number that rises with each change in the event's folder.</param>
/// <param name="Reward">The reward for all puzzles together.</param>
/// <param name="Info">The name of a text, mostly from the bundle, that says what brings tokens.</param>
public sealed record PuzzlePlan(string Bundle, int Version, PuzzlePicture[] Pages, Reward Reward, string Info = "PUZZLE_RULE_TOKENS") : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Pages.Length == 0) throw new JsonException("There is a puzzle");
        LiveRules.CheckPages(Pages.Select(page => page.Id));
    }
}

/// <param name="Costs">Tokens for each piece, row by row.</param>
public sealed record PuzzlePicture(string Id, int[][] Costs, Reward Reward) : IJsonOnDeserialized
{
    [JsonIgnore] public int Columns => Costs[0].Length;
    [JsonIgnore] public int Pieces => Costs.Length * Columns;

    public void OnDeserialized()
    {
        if (Costs.Length == 0 || Columns == 0 || Costs.Any(row => row.Length != Columns || row.Min() < 1))
            throw new JsonException("Rows are equally long, and each piece costs something");
    }
}
