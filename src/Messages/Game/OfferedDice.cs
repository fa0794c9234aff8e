using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>
/// The dice from which a player chooses after paying for them; none when there was nothing to buy. Other players only hear that somebody chooses.
/// </summary>
public sealed class OfferedDice
{
    public const string FeatureKey = "igmr";

    [Key(INDEX)] public int Index;
    [Key(POWERUP_COUNT)] public int PowerupCount;
    [Key(POWERUP_PRICE)] public int PowerupPrice;
    [Key(NEXT_POWERUP_PRICE)] public int NextPowerupPrice;
    [Key(GEMS)] public long Cash;
    /// <summary>The power-ups by the value that they roll.</summary>
    [Key(NEXT_DICE_META)] public Dictionary<string, string[]> Dice = [];

    public Dictionary<string, int> ByPower =>
        Dice.SelectMany(die => die.Value.Select(power => (power, die.Key)))
            .ToDictionary(die => die.power, die => int.TryParse(die.Key, out var value) ? value : 0);
}
