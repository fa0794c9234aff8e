namespace Duzu;

/// <summary>More tokens for watching a clip, a few times a day.</summary>
public sealed class CollectionEventProgressPurchaseBtn : Component
{
    private const string Placement = AdsController.RewardedPlacements.COLLECTION_EVENT_PROGRESS;

    [Bound] private Label rewardAmount = null!;
    [Bound] private Picture Token = null!;

    private static CollectionEventController Event => CollectionEventController.Instance;

    public void Refresh()
    {
        var offer = AdsController.Instance.GetPlacement(Placement);
        Object.SetActive(Event.IsOpen && Event.State.HasTiersToComplete && AdsController.Instance.IsVideoAvailable(Placement));
        (rewardAmount.Text, Token.Art) = ($"+{offer.tokens}", Event.TokenArt);
    }

    private void OnClick(Button button)
    {
        TW.StatsController.CountV2("button", 1, "collectionEvent", "purchase", "ADS");
        SoundManager.Instance.PlayClickSound();
        AdsController.Instance.ShowRewardedVideo(Placement, () => Log.Watch(Collect(button)));
    }

    private async Task Collect(Button button)
    {
        if (await AdsController.Instance.Collect(button, Frame, closes: false) != null) Refresh();
    }
}
