namespace Duzu;

// Two dice that the player has paid for: one of them is the next roll.
public sealed partial class Game
{
    /// <summary>
    /// Whether there are two dice to choose from, of which neither has been rolled yet. A server may foretell the dice of all power-ups: those are nothing to
    /// choose from.
    /// </summary>
    public bool HasDice { get; private set; }

    /// <summary>What a power-up's die shows; 0 while it's on its way, -1 when nobody has said.</summary>
    public int GetPowerupDiceOptions(string id) => PowerupDiceMeta.GetValueOrDefault(id, -1);

    /// <summary>Waits for two dice, unless they were foretold: servers don't say them again then.</summary>
    public void AwaitDice()
    {
        HasDice = true;
        PowerupDiceMeta = new[] { Powers.MULTIROLL1.Id(), Powers.MULTIROLL2.Id() }.ToDictionary(id => id, id => Math.Max(0, GetPowerupDiceOptions(id)));
    }

    public void ProcessPowerupSelectAck(OfferedDice packet)
    {
        PowerupDiceMeta = packet.ByPower;
        HasDice = PowerupDiceMeta.Count > 0;
        GetPlayerByIndex(packet.Index)?.TakePrices(packet);
    }
}
