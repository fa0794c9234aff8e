using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Games;

/// <param name="Bets">The rows of bet and multiplier, by rule and then by game type.</param>
public sealed record BetTable(Dictionary<int, Dictionary<int, double[][]>> Bets) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Bets.Values.SelectMany(types => types.Values).SelectMany(rows => rows).Any(row => row is not [> 0, >= 0] || row[0] % 1 != 0))
            throw new JsonException("A row is a bet and what multiplies it");
    }

    /// <summary>The winner's prize in a game for this bet, as a multiple of the bet; null when the bet isn't offered.</summary>
    public double? FindPrize(RuleType rule, GameType type, long bet) => RowsOf(rule, type).FirstOrDefault(row => row[0] == bet)?[1];

    /// <summary>The highest bet up to an amount; 0 when there is none.</summary>
    public long FindBet(RuleType rule, GameType type, long most) =>
        (long)RowsOf(rule, type).Select(row => row[0]).Where(bet => bet <= most).DefaultIfEmpty().Max();

    private double[][] RowsOf(RuleType rule, GameType type) => Bets.GetValueOrDefault((int)rule)?.GetValueOrDefault((int)type) ?? [];
}
