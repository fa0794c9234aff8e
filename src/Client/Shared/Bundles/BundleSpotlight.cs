using System.Collections;

namespace Duzu;

/// <summary>Shows the things of an offer in play, one after the other. Between the rounds the whole offer is seen.</summary>
public sealed class BundleSpotlight : Component
{
    private const float AllTime = 3, TurnTime = 4, FadeTime = .25f, Patience = 45;
    /// <summary>
    /// The number of rounds after which the things are no longer shown in play, and the whole offer stays in view. In the store there is no end.
    /// </summary>
    private const int Rounds = 3;

    [Bound] private CanvasGroup bgRef = null!;
    [Bound] private ItemPreviewComponent previewNodeRef = null!;
    [Bound] private Label assetTextRef = null!;
    /// <summary>The stand for things that can't be seen in play: chests, and packs of stickers.</summary>
    [Bound] private SceneObject Stand = null!;
    [Bound] private Picture AssetPlaceHolderObjectLayer = null!;
    private Routine? showing_;

    private static bool canItemShownAtSpotLight(TokkaraPassReward reward) =>
        reward.type is TokkaraPassReward.RewardType.chest or TokkaraPassReward.RewardType.albumCardPack || RewardPreviewHandler.CardOf(reward) != null;

    /// <param name="rewards">What is in it. Money has no turn.</param>
    /// <param name="onCycle">Called once all have had their turn.</param>
    /// <returns>False when there is nothing to light.</returns>
    public bool AnimateItems(IEnumerable<TokkaraPassReward> rewards, Action? onCycle = null)
    {
        StopSpotlightPreviewForStoreCarousel();
        if (rewards.Where(canItemShownAtSpotLight).ToArray() is not { Length: > 0 } things) return false;
        // The store turns its pages by itself.
        previewNodeRef.SetDisableSound(onCycle != null);
        showing_ = StartRoutine(Go(things, onCycle));
        return true;
    }

    public void StopSpotlightPreviewForStoreCarousel()
    {
        showing_?.Stop();
        bgRef.Object.SetActive(false);
    }

    private IEnumerator Go(TokkaraPassReward[] things, Action? onCycle)
    {
        for (var round = 0; onCycle != null || round < Rounds; round++)
        {
            // In the store they go on for as long as somebody is there.
            if (Stage.Untouched > Patience) yield return Wait.Until(() => Stage.Untouched < Patience);
            yield return Wait.Seconds(AllTime);
            bgRef.Object.SetActive(true);
            foreach (var thing in things) yield return SetupAnimData(thing);
            yield return bgRef.Fade(0, FadeTime);
            bgRef.Object.SetActive(false);
            onCycle?.Invoke();
        }
    }

    /// <summary>Shows a thing in play; ends with its turn.</summary>
    private IEnumerator SetupAnimData(TokkaraPassReward thing)
    {
        var (card, look) = (RewardPreviewHandler.CardOf(thing), RewardRendererHelper.GetRenderValues(thing));
        if (thing.rentedAsset is { } rented) assetTextRef.UpdateTokenAndRefresh("ON_RENT_TOKEN",
            ("ASSET_NAME", LanguageManager.Instance.GetText(look.Token)), ("DURATION", LobbyCard.TimeText(rented.rentDur / 1000)));
        else assetTextRef.UpdateTokenAndRefresh(look.Token);
        Stand.SetActive(card == null);
        previewNodeRef.Object.SetActive(card != null);
        AssetPlaceHolderObjectLayer.Art = look.Art;
        if (card != null) previewNodeRef.Play(new(card.Kind, card.assetId));
        bgRef.Opacity = 0;
        yield return bgRef.Fade(1, FadeTime);
        yield return Wait.Seconds(TurnTime);
    }
}
