using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>A kind of booster. All that shows, reads or sells them goes by this list; their names and pictures are in BoosterAssetConfig.json.</summary>
/// <param name="Reward">The type of the rewards that bring such boosters.</param>
/// <param name="ReadEffect">Reads, from the server's answer, what the booster does.</param>
/// <param name="IsKept">Whether players hold such boosters in stock. Power play's booster isn't held there.</param>
public sealed record BoosterKind(BoosterType Type, RewardType Reward, Func<JSONNode, BoosterReward?> ReadEffect, bool IsKept = true)
{
    public static IReadOnlyList<BoosterKind> All { get; } =
    [
        new(BoosterType.XpBooster, RewardType.xp_booster, Records.ReadTyped<XpBoosterReward>),
        new(BoosterType.RecoverCoinBooster, RewardType.recover_coins_booster, Records.ReadTyped<RecoinBoosterReward>),
        new(BoosterType.PowerUpBooster, RewardType.power_up_booster, Records.ReadTyped<PowerUpBoosterReward>),
        new(BoosterType.LeagueBooster, RewardType.league_point_booster, Records.ReadTyped<LeagueBoosterReward>),
        new(BoosterType.FreePowerUpBooster, RewardType.free_powerup_booster, Records.ReadTyped<FreePowerUpBoosterReward>, IsKept: false),
    ];

    /// <summary>The kind of a type; null for those that only newer versions know.</summary>
    public static BoosterKind? Of(BoosterType type) => All.FirstOrDefault(kind => kind.Type == type);
    public static BoosterKind? Of(RewardType reward) => All.FirstOrDefault(kind => kind.Reward == reward);
}
