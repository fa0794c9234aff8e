namespace Duzu;

// What players get or put on during a match.
public sealed partial class GameController
{
    private void RegisterBelongings()
    {
        Handle<PurchaseUpdatePacket>(ProcessPurchaseUpdateAck);
        Handle<ActFeaturePacket>(ProcessActFeatureAck);
        Handle<EquippedAssetUpdatePacket>(ProcessEquippedAssetUpdate);
    }

    private void ProcessPurchaseUpdateAck(PurchaseUpdatePacket packet)
    {
        if (Game?.GetPlayerById(packet.Pid) is not { } player) return;
        player.UpdateCurrency(packet.AmountInHand, packet.Gems);
        Run(ActionUpdateInGameHud.Create());
    }

    private void ProcessActFeatureAck(ActFeaturePacket packet)
    {
        if (Game?.GetPlayerById(packet.Pid) is not { } player) return;
        player.UpdateFeatureActive(packet);
        // Servers that number what they tell of the purse have told it already.
        if (player.Index == MyIndex && !UserController.Instance.Purse.IsNumbered) UserController.Instance.Purse.Take(packet.AmountInHand, packet.Gems, null);
        Run(ActionUpdateInGameHud.Create());
    }

    private void ProcessEquippedAssetUpdate(EquippedAssetUpdatePacket packet)
    {
        if (!IsFor(packet.RoomId) || Game!.GetPlayerById(packet.Pid) is not { } player) return;
        player.PutOn(packet);
        Run(ActionUpdateLooks.Create(player.Index));
    }

    /// <summary>Tells the table that a reward which the player has collected counts in this game.</summary>
    public void sendFeatureActiveRequest(string hash)
    {
        if (Game is { } game) SendPacket(new FeatureActivateActionPacket(hash, game.RoomId, game.InstanceId), -1);
    }

    /// <summary>Asks the table to look again at what the player has.</summary>
    private void SendPurchaseDoneRequest(bool isGiven, string hash)
    {
        if (isGiven && Game is { IsOfflineGame: false } game) SendPacket(new PurchaseDoneActionPacket(hash, game.RoomId, game.InstanceId), -1);
    }
}
