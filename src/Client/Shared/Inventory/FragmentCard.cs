namespace Duzu;

/// <summary>Pieces of a thing in the store, and how many the player has already.</summary>
public sealed class FragmentCard : ItemCard
{
    [Bound] private InventoryCardProgressBar m_progressBar = null!;

    protected override void SetupUI(StoreFeatureCardData cardData)
    {
        base.SetupUI(cardData);
        var thing = cardData.Thing!;
        m_progressBar.SetProgress(thing.rarity, thing.Fragments, thing.MaxFragments);
        TW.StatsController.CountV2("debug", 1, "fragments_visibility", thing.rarity);
        if (!cardData.IsOwned) return;
        TW.StatsController.CountV2("chest", 1, "slot_Status", "limit reached", thing.rarity, thing.assetId);
        TW.StatsController.CountV2("debug", 0, "fragments_visibility", thing.rarity);
    }
}
