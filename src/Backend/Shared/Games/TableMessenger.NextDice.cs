namespace Duzu.Backend.Games;

// On a slow line players see their own rolls at once: their devices know the values ahead.
public sealed partial class TableMessenger
{
    private bool AnnouncesDice => table.Settings.AnnouncesDice && table.Guide == null && Room.RuleType != RuleType.PARCHEESI;

    /// <summary>
    /// Tells the player's device the values of its next plain roll and of a re-roll. Nobody else is told, and no other power-up's value: whoever knew
    /// it would only buy what wins.
    /// </summary>
    private void AnnounceDice(LocalGamePlayer player, NextDicePacket packet)
    {
        var isState = packet is RoomJoinAckPacket or ReinitializeAckPacket;
        // The others hear the same message.
        (packet.NextDice, packet.RerollValue) = (isState ? OfferFor(player) : [], 0);
        if (Room.State.CurrentIndex != player.Index || !(isState ? BeginsTurn(player) : RollsNext(packet))) return;
        table.OfferReroll(player);
        if (!AnnouncesDice) return;
        packet.NextDice[$"{Room.GetStoredDiceRollForPowerup(player, Powers.NONE)}"] = [Powers.NONE.Id()];
        if (Room.CanReroll()) packet.RerollValue = Room.GetStoredDiceReRollForPowerup(player);
    }

    private static bool RollsNext(NextDicePacket packet) => packet switch
    {
        DiceRollAckPacket roll => roll.NextIndex >= 0,
        PawnMoveAckPacket move => move.NextIndex >= 0 || move.PawnHighlight.Count == 0,
        _ => true,
    };

    /// <summary>Whether the player's turn begins: whoever comes back in the middle of one doesn't know what has been rolled.</summary>
    private bool BeginsTurn(LocalGamePlayer player) =>
        Room.IsActive() && Room.State.GameStateEnum == GameStateEnum.WAITING_FOR_ROLL_ACTION
            && player is { SixRolledCount: 0, QueuedTurnsCount: 1, OfferedDice.Count: 0 };
}
