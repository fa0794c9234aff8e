namespace Duzu;

/// <summary>Pieces of a thing in the store, and how many the player has already.</summary>
public sealed class FragmentCard : ItemCard
{
    [Bound] private InventoryCardProgressBar m_progressBar = null!;

    private (string Kind, string Id, bool IsSoldOut) counted_;

    protected override void SetupUI(StoreFeatureCardData cardData)
    {
        base.SetupUI(cardData);
        var thing = cardData.Thing!;
        m_progressBar.SetProgress(thing.rarity, thing.Fragments, thing.MaxFragments, showsFull: true);
        // Each purchase shows all cards anew.
        var before = counted_;
        counted_ = (thing.Kind, thing.assetId, cardData.IsOwned);
        if ((before.Kind, before.Id) != (thing.Kind, thing.assetId)) TW.StatsController.CountV2("debug", 1, "fragments_visibility", thing.rarity);
        else if (before == counted_) return;
        if (!cardData.IsOwned) return;
        TW.StatsController.CountV2("chest", 1, "slot_Status", "limit reached", thing.rarity, thing.assetId);
        TW.StatsController.CountV2("debug", 0, "fragments_visibility", thing.rarity);
    }
}
