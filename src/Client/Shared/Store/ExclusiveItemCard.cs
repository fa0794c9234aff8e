namespace Duzu;

/// <summary>
/// The card of a thing that only the store sells, and only for a while. It gleams as long as that lasts, and is grey for some days afterwards.
/// </summary>
public sealed class ExclusiveItemCard : ItemCard
{
    [Bound] private SceneObject TimerHolder = null!, LegendaryAnimlayer = null!, SoldOutLayer = null!;
    [Bound] private Label TimerTextComp = null!;

    protected override void SetupUI(StoreFeatureCardData cardData)
    {
        base.SetupUI(cardData);
        SoldOutLayer.SetActive(cardData.IsSoldOut);
    }

    protected override void UpdateTimerViewStatus(bool viewState)
    {
        TimerHolder.SetActive(viewState);
        LegendaryAnimlayer.SetActive(viewState);
    }

    protected override void OnSaleTimerUpdated(long timeLeft) => TimerTextComp.Text = LobbyCard.TimeText(timeLeft);
}
