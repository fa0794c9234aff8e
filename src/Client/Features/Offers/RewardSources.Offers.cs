/*
 * Registers a lookup for each of two ladders, which answers with a way to open the ladder if it
 * holds the reward asked for.
 */
using static Duzu.TokkaraPassReward;

namespace Duzu;

public static partial class RewardSources
{
    /// <summary>It stands on a step that is still to come.</summary>
    public static readonly bool LadderSale = Add(DuzuFeature.LADDER_SALE, (type, id) => OnLadder(LadderSaleFeatureController.Instance.Sale, type, id));
    /// <summary>
    /// The lambda reads the ladder at each lookup, not when this field is initialised.
    /// </summary>
    public static readonly bool StarterLadder = Add(DuzuFeature.STARTER_LADDER, (type, id) => OnLadder(LadderSaleFeatureController.Instance.Starter, type, id));

    /// <summary>
    /// With the pointer at 2, tiers 0 and 1 are skipped and tier 2 still counts; null means no
    /// source here.
    /// </summary>
    private static RewardSource? OnLadder(LadderSaleAbstract ladder, RewardType type, string id) =>
        ladder.CanShowLadder && ladder.Tiers.Skip(ladder.LadderProgressPointer).Any(tier => Holds(tier.reward, type, id))
            ? new("Art/ladder-sale", ladder.Title, () => LadderSalesPopup.Show(ladder)) : null;
}
