/*
 * Registers both ladders as places where a reward can be had. For a wanted reward OnLadder gives a
 * source that opens the ladder's popup, or null.
 */
using static Duzu.TokkaraPassReward;

namespace Duzu;

public static partial class RewardSources
{
    /// <summary>It stands on a step that is still to come.</summary>
    public static readonly bool LadderSale = Add(DuzuFeature.LADDER_SALE, (type, id) => OnLadder("ladder_sale", type, id));
    public static readonly bool StarterLadder = Add(DuzuFeature.STARTER_LADDER, (type, id) => OnLadder(StarterLadderStoreCard.Id, type, id));

    /// <summary>
    /// The next step counts, those already taken don't: with the pointer at 2 the search starts at
    /// tier 2.
    /// </summary>
    private static RewardSource? OnLadder(string name, RewardType type, string id) =>
        LadderSaleController.Instance.Climbable(name) is { } ladder && ladder.tiers.Skip(ladder.progressPointer).Any(tier => tier.rewards.Exists(reward => Holds(reward, type, id)))
            ? new("Art/ladder-sale", ladder.title, () => LadderSalesPopup.Show(name)) : null;
}
