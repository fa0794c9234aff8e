/*
 * Works out by how much a bet multiplies event points, and describes the same steps to clients. Of
 * reads the factors for a single bet, while Tell lays them out for each rule and table type in the
 * bets content, with a version made from the result.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Games;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Events;

/// <param name="Priority">The lowest is shown first.</param>
/// <param name="Bets">From which bet on, and times how much.</param>
public sealed record BetFactor(int Priority, double[][] Bets) : IJsonOnDeserialized
{
    /// <summary>
    /// Refuses content while it is being read: each step needs exactly two numbers, a bet above 0
    /// and a factor of at least 1.
    /// </summary>
    public void OnDeserialized()
    {
        if (Bets.Length == 0 || Bets.Any(step => step is not [> 0, >= 1])) throw new JsonException("A step is a bet and what multiplies its points");
    }
}

/// <summary>Higher bets bring more points for events, and players see it before they choose: Content/betFactors.json, by the event's name.</summary>
[Service]
public sealed class BetFactors(ContentFiles content)
{
    private readonly Content<Dictionary<string, BetFactor>> factors_ = content.Open<Dictionary<string, BetFactor>>("betFactors");
    private readonly Content<BetTable> tables_ = content.Open<BetTable>("bets");

    /// <summary>
    /// With steps of 100 for 2 and 1000 for 3, a bet of 500 gives 2 and one of 50 gives 1. Max
    /// makes the order of steps irrelevant; an unknown name gives 1.
    /// </summary>
    public double Of(string name, long bet) =>
        factors_.Always.TryGetValue(name, out var factor) ? factor.Bets.Where(step => step[0] <= bet).Select(step => step[1]).DefaultIfEmpty(1).Max() : 1;

    /// <summary>For every table that strangers meet at.</summary>
    internal JSONNode Tell()
    {
        var (told, priorities, events, rules) = (JSONNode.Object(), JSONNode.Object(), JSONNode.Object(), JSONNode.Object());
        foreach (var (name, factor) in factors_.Always)
        {
            priorities[name] = factor.Priority;
            events[name] = JSONNode.Array(factor.Bets.Select(step =>
            {
                var row = JSONNode.Object();
                (row["bet"], row["mp"]) = (step[0], step[1]);
                return row;
            }));
        }
        foreach (var (rule, tables) in tables_.Always.Bets)
        {
            var ofRule = rules[$"{rule}"] = JSONNode.Object();
            // Steps don't depend on rule or type, so each table gets the same events.
            foreach (var type in tables.Keys.Where(type => type != (int)GameType.TYPE_PRIVATE)) ofRule[$"{type}"] = events;
        }
        (told["priority"], told["config"]) = (priorities, rules);
        // Hashed before the version is set, so it covers just priorities and config.
        told["version"] = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(told.ToString())))[..12];
        return told;
    }
}
