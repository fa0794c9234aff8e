namespace Duzu;

// What the views of the table ask about the match.
public sealed partial class GameController
{
    /// <summary>Whether it's a private table whose players sit round the board while they wait.</summary>
    public bool IsEligibleForNewPrivateGameFlow() =>
        IsPrivate() && ExperimentController.Variant(ExperimentNames.DUZU_FTUE_NEW_PRIVATE_FLOW) > 1;

    public bool GetTrailEffectForUser(int userIndex, out TileTrailEffect? effect)
    {
        // Servers needn't repeat at the table what the player has put on.
        effect = TileTrailEffect.Create((userIndex == MyIndex && UserController.GetCurrentUser() is { } user
            ? user.GetCurrentEquippedAsset(InventoryCardType.TRAIL)
            : Game?.GetPlayerByIndex(userIndex)?.QuestAssetUsed.GetValueOrDefault("trail")) ?? "");
        return effect != null;
    }
}
