using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.LuckySpinner;

/// <summary>The rules of the wheels: Content/luckySpinner.json.</summary>
/// <param name="Hours">The hours until there is a free turn again.</param>
/// <param name="Games">The number of online games that bring another turn before that.</param>
/// <param name="NormalSpinner">The free wheels, by level.</param>
public sealed record LuckySpinnerRules(int UnlockLevel, double Hours, int Games, GoldTurns Gold, Wheel[] NormalSpinner, Wheel[] GoldSpinner)
    : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Hours <= 0 || Games < 1 || Gold.Price <= 0) throw new JsonException("A turn takes a while, some games, or money");
        foreach (var wheels in new[] { NormalSpinner, GoldSpinner })
            if (wheels.Length == 0 || wheels[^1].MaxLevel != int.MaxValue
                || wheels.Zip(wheels.Skip(1)).Any(pair => pair.First.MaxLevel >= pair.Second.MaxLevel))
                throw new JsonException("There is a wheel for every level, from low to high");
    }

    public Wheel Find(SpinnerType type, int level) => (type == SpinnerType.goldSpinner ? GoldSpinner : NormalSpinner).First(wheel => level <= wheel.MaxLevel);
}

/// <param name="Id">The pack that brings a turn.</param>
/// <param name="PerDay">How many turns a player can buy in 24 hours.</param>
public sealed record GoldTurns(string Id, double Price, int PerDay);

/// <param name="MaxLevel">The last level at which players have this wheel.</param>
public sealed record Wheel(WheelField[] Fields, int MaxLevel = int.MaxValue) : IJsonOnDeserialized
{
    private const int FieldsOnWheel = 8;

    public void OnDeserialized()
    {
        if (Fields.Length != FieldsOnWheel || Fields.Any(field => field.Chance <= 0 || field.Rewards.Length == 0)
            || Math.Abs(Fields.Sum(field => field.Chance) - 100) > 1e-6)
            throw new JsonException("A wheel has eight fields, whose chances are a hundred together");
    }

    /// <summary>The field on which the wheel stops, for a random number.</summary>
    /// <param name="at">The random number, from 0 to 1.</param>
    public int Draw(double at)
    {
        var left = at * 100;
        for (var i = 0; i < Fields.Length - 1; i++)
            if ((left -= Fields[i].Chance) < 0) return i;
        return Fields.Length - 1;
    }
}

/// <param name="Chance">How many of a hundred turns stop at this field.</param>
/// <param name="Rewards">The rewards, each week the next one.</param>
public sealed record WheelField(double Chance, params Reward[] Rewards);
