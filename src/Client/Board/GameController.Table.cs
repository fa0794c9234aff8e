namespace Duzu;

// What the views of the table ask about the match.
public sealed partial class GameController
{
    /// <summary>A private table whose players sit round the board while they wait.</summary>
    public bool IsEligibleForNewPrivateGameFlow() =>
        IsPrivate() && ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_FTUE_NEW_PRIVATE_FLOW) > 1;

    /// <summary>What boosters add to that experience.</summary>
    public long GetBoosterXp(long inXp) => Game == null ? 0 : inXp * Math.Max(0, Game.RoomInfo.BoosterXpFactor - 1);

    public bool GetTrailEffectForUser(int userIndex, out TileTrailEffect? effect)
    {
        effect = TileTrailEffect.Create(Game?.GetPlayerByIndex(userIndex)?.QuestAssetUsed.GetValueOrDefault("trail", "") ?? "");
        return effect != null;
    }
}
