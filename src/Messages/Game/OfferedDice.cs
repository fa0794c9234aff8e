using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The dice that a player has paid for and chooses from; none when there was nothing to buy. Of others it only says that they choose.</summary>
public sealed class OfferedDice
{
    public const string FeatureKey = "igmr";

    [Key(INDEX)] public int Index;
    [Key(POWERUP_COUNT)] public int PowerupCount;
    [Key(POWERUP_PRICE)] public int PowerupPrice;
    [Key(NEXT_POWERUP_PRICE)] public int NextPowerupPrice;
    [Key(GEMS)] public long Cash;
    /// <summary>By value, the power-ups that roll it.</summary>
    [Key(NEXT_DICE_META)] public Dictionary<string, string[]> Dice = [];

    public Dictionary<string, int> ByPower =>
        Dice.SelectMany(die => die.Value.Select(power => (power, die.Key)))
            .ToDictionary(die => die.power, die => int.TryParse(die.Key, out var value) ? value : 0);
}
