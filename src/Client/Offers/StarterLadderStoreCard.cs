namespace Duzu;

/// <summary>A newcomer's ladder in the store: its next step, and the way to all of them.</summary>
public sealed class StarterLadderStoreCard : Component
{
    internal const string Id = "starter_ladder";

    [Bound] private OfferClock Clock = null!;
    [Bound] private LadderCardPrefab Card = null!;

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () =>
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        LadderSalesPopup.Show(Id);
    };

    protected override void OnEnabled()
    {
        LadderSaleController.Instance.Changed += Refresh;
        Refresh();
    }

    protected override void OnDisabled()
    {
        if (LadderSaleController.NullableInstance is { } ladders) ladders.Changed -= Refresh;
    }

    private void Refresh()
    {
        // When nothing is left of it, the store has one section less.
        if (LadderSaleController.Instance.Climbable(Id) is not { } ladder) return;
        Clock.Count(() => LadderSaleController.Instance.SecondsLeft(ladder));
        Card.Show(ladder, ladder.progressPointer);
    }
}

public static partial class StoreSections
{
    public static readonly StoreSection StarterLadder = new()
    {
        Name = StarterLadderStoreCard.Id, Tab = StoreTab.Coins, Order = -3, View = "Widgets/StarterLadderStoreCard", Height = 292,
        IsThere = () => LadderSaleController.Instance.Climbable(StarterLadderStoreCard.Id) != null,
    };
}
