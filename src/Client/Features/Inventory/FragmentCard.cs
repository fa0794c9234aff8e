namespace Duzu;

/// <summary>Pieces of a thing in the store, and how many the player has already.</summary>
public sealed class FragmentCard : ItemCard
{
    [Bound] private InventoryCardProgressBar m_progressBar = null!;

    protected override void SetupUI(StoreFeatureCardData cardData)
    {
        base.SetupUI(cardData);
        m_progressBar.SetProgress(cardData.Thing!.rarity, cardData.Thing.Fragments, cardData.Thing.MaxFragments);
    }
}
