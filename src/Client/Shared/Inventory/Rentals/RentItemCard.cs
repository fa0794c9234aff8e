/*
 * Adds to the base store card how long a thing is lent, in milliseconds, which RentDurationView
 * shows as text or hides when there is nothing to show.
 */
namespace Duzu;

/// <summary>What the store lends, and for how long.</summary>
public sealed class RentItemCard : ItemCard
{
    [Bound] private RentDurationView rentDurationView = null!;

    protected override void SetupUI(StoreFeatureCardData cardData)
    {
        base.SetupUI(cardData);
        rentDurationView.Init(RentDurationOf(cardData.Thing!));
    }

    protected override void CountPreview(InventoryCardInfo thing) =>
        TW.StatsController.CountV2("button", 1, $"{thing.Kind}_{thing.assetId}", "preview", "store", "rentals");

    /// <summary>
    /// A loan for clips decides first; without one the store's configuration does, and its 0 hides
    /// the view.
    /// </summary>
    protected override long RentDurationOf(InventoryCardInfo thing) =>
        InventoryController.Instance.LoanForClips(thing)?.Duration ?? RentItemController.Instance.GetExpiry(thing.Kind, thing.assetId);
}

/// <summary>For how long something is lent.</summary>
public sealed class RentDurationView : Component
{
    [Bound] private Label rentDurationText = null!;

    /// <summary>Shows the time; nothing for 0.</summary>
    public void Init(long rentDurrInMs)
    {
        Object.SetActive(rentDurrInMs > 0);
        // Rounds down to whole seconds: 1999 ms counts as 1.
        rentDurationText.Text = LobbyCard.TimeText(rentDurrInMs / 1000);
    }
}
