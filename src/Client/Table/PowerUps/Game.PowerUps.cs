namespace Duzu;

// Two dice that the player has paid for: one of them is the next throw.
public sealed partial class Game
{
    /// <summary>What that die shows; 0 while it's on its way, -1 when there is nothing to choose.</summary>
    public int GetPowerupDiceOptions(string id) => PowerupDiceMeta.GetValueOrDefault(id, -1);

    public void AwaitDice() => PowerupDiceMeta = new() { [Powers.MULTIROLL1.Id()] = 0, [Powers.MULTIROLL2.Id()] = 0 };

    public void ProcessPowerupSelectAck(OfferedDice packet)
    {
        PowerupDiceMeta = packet.ByPower;
        GetPlayerByIndex(packet.Index)?.TakePrices(packet);
    }
}
