using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Events;

/// <summary>How many more points an event gets from higher bets.</summary>
/// <param name="Priority">The event's place among others: the lowest is shown first.</param>
/// <param name="Bets">The steps: each has the least bet, its factor, and the factor when the bet is the highest that the player can pay.</param>
public sealed record BetFactor(int Priority, double[][] Bets) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Bets.Length == 0 || Bets.Any(step => step is not ([> 0, >= 1] or [> 0, >= 1, >= 1])))
            throw new JsonException("A step is a bet and what multiplies its points");
    }
}

public sealed class FactorsByEvent() : NamedRows<BetFactor>([], EventMultiplierPacketClass.eventMapping.Values);

/// <summary>Higher bets bring more points for events, and players see it before they choose: Content/betFactors.json, by the event's name.</summary>
[Service]
public sealed class BetFactors(ContentFiles content)
{
    private readonly Content<FactorsByEvent> factors_ = content.Open<FactorsByEvent>("betFactors");
    private readonly Content<BetTable> tables_ = content.Open<BetTable>("bets");

    /// <summary>The factor by which a game's points count for an event: 1 at friends' tables.</summary>
    /// <param name="name">The event's name.</param>
    /// <param name="game">The game in which points are won.</param>
    /// <param name="isHighest">Whether the player couldn't have paid more.</param>
    public double Of(string name, PlayedAt game, bool isHighest = false) =>
        game.Type != GameType.TYPE_PRIVATE && factors_.Always.TryGetValue(name, out var factor)
            && factor.Bets.Where(step => step[0] <= game.Bet).MaxBy(step => step[0]) is { } step
            ? isHighest && step.Length > 2 ? step[2] : step[1]
            : 1;

    public double Of(string name, GameResult game) => Of(name, PlayedAt.Of(game), IsHighest(game));

    /// <summary>Whether the player couldn't have bet more. Clients find it in the same way, and promise the factor before the game.</summary>
    private bool IsHighest(GameResult game) =>
        tables_.Always.Bets.GetValueOrDefault((int)game.Rule)?.GetValueOrDefault((int)game.Type) is { } rows
            && !rows.Any(row => row[0] > game.Bet && row[0] <= game.Purse);

    /// <summary>A game's points for an event, with its factors. The player's result shows it.</summary>
    /// <param name="name">The event's name.</param>
    /// <param name="points">The points without any factor.</param>
    /// <param name="booster">The factor of the player's booster.</param>
    public double Multiply(string name, GameResult game, double points, double booster = 1)
    {
        var factor = Of(name, game);
        Stamp(name, game.Win, points, factor, booster);
        return points * factor * booster;
    }

    /// <summary>Shows the factors of an event in a player's result, for points that have been counted already.</summary>
    public static void Stamp(string name, WinMeta told, double points, double factor, double booster = 1)
    {
        if (points <= 0 || factor * booster <= 1) return;
        (told.EventsMultiplierPacket ??= [])[EventMultiplierPacketClass.eventMapping.First(code => code.Value == name).Key] = new()
        {
            initialValue = (float)points, finalValue = (float)(points * factor * booster),
            Bet = new() { Factor = (float)factor, Points = (float)(points * (factor - 1)) },
            Booster = booster > 1 ? new() { Factor = (float)booster, Points = (float)(points * factor * (booster - 1)) } : null,
        };
    }

    /// <summary>The factors as clients read them, for all tables but friends'.</summary>
    /// <param name="known">The version that the client has kept: it needn't hear the same again.</param>
    internal JSONNode FactorsFor(string known)
    {
        var (told, priorities, events, rules) = (JSONNode.Object(), JSONNode.Object(), JSONNode.Object(), JSONNode.Object());
        foreach (var (name, factor) in factors_.Always)
        {
            priorities[name] = factor.Priority;
            events[name] = JSONNode.Array(factor.Bets.Select(step =>
            {
                var row = JSONNode.Object();
                (row["bet"], row["mp"], row["mbmp"]) = (step[0], step[1], step.ElementAtOrDefault(2));
                return row;
            }));
        }
        foreach (var (rule, tables) in tables_.Always.Bets)
        {
            var ofRule = rules[$"{rule}"] = JSONNode.Object();
            foreach (var type in tables.Keys.Where(type => type != (int)GameType.TYPE_PRIVATE)) ofRule[$"{type}"] = events;
        }
        (told["priority"], told["config"]) = (priorities, rules);
        told["version"] = DocumentVersion.Of(told);
        if (told["version"].Text != known) return told;
        var same = JSONNode.Object();
        same["version"] = known;
        return same;
    }
}
