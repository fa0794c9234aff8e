namespace Duzu;

// Two dice that the player has paid for: one of them is the next roll.
public sealed partial class Game
{
    /// <summary>
    /// Whether there are two dice to choose from, of which neither has been rolled yet. A server may foretell the dice of all power-ups: those are nothing to
    /// choose from.
    /// </summary>
    public bool HasDice { get; private set; }

    /// <summary>The value that a power-up's die will show; 0 while the server has yet to tell it, -1 when it tells none.</summary>
    public int GetPowerupDiceOptions(string id) => PowerupDiceMeta.GetValueOrDefault(id, -1);

    /// <summary>Notes that two dice are on their way. Values that the server has told ahead are kept: it doesn't tell them again.</summary>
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
