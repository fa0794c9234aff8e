namespace Duzu;

/// <summary>What can be had only here, and only for a while: it gleams as long as that lasts. Afterwards it stands grey for some days.</summary>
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
