namespace Duzu;

/// <summary>The page whose reward is offered.</summary>
public sealed class AlbumSetRewardGrantCard : Component
{
    [Bound] private AlbumSetCard SetCard = null!;

    protected override void OnEnabled()
    {
        if (AlbumController.Instance.OfferedPage is { } page)
            SetCard.InitialiseCard(page, AlbumController.Instance.getAlbumData().pageProgress[page].progress, int.MaxValue);
    }
}

/// <summary>The name of the album that is full.</summary>
public sealed class AlbumCompletedDescriptionCard : Component
{
    [Bound] private Label eventNameText = null!;

    protected override void OnEnabled() => eventNameText.UpdateTokenAndRefresh(AlbumController.Instance.albumAssetData.EventNameToken);
}
