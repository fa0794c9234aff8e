using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Chests;

/// <summary>The types of chests, as clients name them.</summary>
public enum ChestType { STARTER, BRONZE, SILVER, GOLD, EMERALD, RUBY, DIAMOND }

/// <param name="Minutes">How long the chest takes to open, once somebody unlocks it.</param>
/// <param name="CashPerHour">The price for whoever doesn't want to wait.</param>
/// <param name="Coins">The least and the most coins.</param>
/// <param name="Cash">The least and the most cash.</param>
/// <param name="Always">What is in each of these chests besides the money.</param>
/// <param name="Price">Cash in the store; 0 when the chest isn't sold.</param>
/// <param name="PerDay">How many each player can buy on a day; 0 for no limit.</param>
/// <param name="Clip">Minutes that a clip saves; 0 for none.</param>
public sealed record ChestKind(double Minutes, int CashPerHour, int[] Coins, int[] Cash, Reward Always, ChestKind.Chance[] Perhaps, int Price = 0,
    int PerDay = 0, int Clip = 0) : IJsonOnDeserialized
{
    /// <summary>Something that not every chest has.</summary>
    /// <param name="Percent">How many percent of these chests have it, each chance for itself.</param>
    public sealed record Chance(double Percent, Reward Reward);

    [JsonIgnore] public long Milliseconds => (long)(Minutes * 60_000) / Clock.Pace;

    [JsonIgnore] public long SavedByClip => Clip * 60_000L / Clock.Pace;

    /// <summary>The cash that it costs not to wait; every hour that has begun counts.</summary>
    public int GetCashToUnlock(long millisecondsLeft) => CashPerHour * (int)((millisecondsLeft + 3_599_999) / 3_600_000);

    public void OnDeserialized()
    {
        if (new[] { Coins, Cash }.Any(range => range is not [>= 0, _] || range[1] < range[0]))
            throw new JsonException("A chest has from so many coins and cash to so many");
        if (Perhaps.Any(chance => chance.Percent is not (> 0 and <= 100))) throw new JsonException("A chance is more than 0 and at most 100 percent");
    }
}
