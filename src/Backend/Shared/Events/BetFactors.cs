using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Events;

/// <param name="Priority">The lowest is shown first.</param>
/// <param name="Bets">From which bet on, times how much, and how much when it's the highest that the player can pay.</param>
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

    /// <summary>Nothing on top for friends' tables: their start popup promises none.</summary>
    /// <param name="name">The event's.</param>
    /// <param name="game">Where points are won.</param>
    /// <param name="isHighest">The player couldn't have paid more.</param>
    public double Of(string name, PlayedAt game, bool isHighest = false) =>
        game.Type != GameType.TYPE_PRIVATE && factors_.Always.TryGetValue(name, out var factor)
            && factor.Bets.Where(step => step[0] <= game.Bet).MaxBy(step => step[0]) is { } step
            ? isHighest && step.Length > 2 ? step[2] : step[1]
            : 1;

    public double Of(string name, GameResult game) => Of(name, PlayedAt.Of(game), IsHighest(game));

    /// <summary>As clients find it, which promise it before the game.</summary>
    private bool IsHighest(GameResult game) =>
        tables_.Always.Bets.GetValueOrDefault((int)game.Rule)?.GetValueOrDefault((int)game.Type) is { } rows
            && !rows.Any(row => row[0] > game.Bet && row[0] <= game.Purse);

    /// <summary>What becomes of a game's points for an event. The player's result shows it.</summary>
    /// <param name="name">The event's.</param>
    /// <param name="points">Without any factor.</param>
    /// <param name="booster">Times how much they count for the player besides.</param>
    public double Multiply(string name, GameResult game, double points, double booster = 1)
    {
        var factor = Of(name, game);
        Stamp(name, game.Win, points, factor, booster);
        return points * factor * booster;
    }

    /// <summary>The same for points that have been counted already.</summary>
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

    /// <summary>For all tables but friends'.</summary>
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
