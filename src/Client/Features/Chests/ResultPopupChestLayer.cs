/*
 * Plays the chest's entrance on the result screen as a coroutine. ShowChest resets the layers,
 * fills in the picture and name, drops the chest large into the middle, then slides it to the
 * place that ResultExtras gives and hands it over there. The tweens run by themselves, and the
 * coroutine only waits for set moments between them, so durations and moments have to be kept in
 * step by hand.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>The chest that a victory has brought drops before the player's eyes, and goes to rest beside the winner.</summary>
public sealed class ResultPopupChestLayer : Component
{
    /// <summary>
    /// Drops, FadesIn and Slides are durations, Large is a scale, and the others are moments since
    /// the start. The slide begins at .8 and takes .8, so it's over at about 1.6, before Rests at
    /// 2.
    /// </summary>
    private const float Drops = .5f, FadesIn = .3f, LookedAt = .8f, Slides = .8f, Rests = 2, Named = 2.4f, Ends = 2.8f, Large = 2.2f;

    [Bound] private SceneObject ChestGlowLayer = null!, ChestBGLayer = null!, ChestTypeLayer = null!;
    [Bound] private Picture ChestImage = null!;
    [Bound] private Label ChestTypeText = null!;
    private CanvasGroup Group => GetComponent<CanvasGroup>()!;

    /// <param name="chestType">"GOLD".</param>
    /// <param name="place">Where it comes to rest.</param>
    public IEnumerator ShowChest(string chestType, ResultExtras place)
    {
        HideChestStuff();
        SetChestInfo(chestType);
        TW.StatsController.CountV2("debug", 1, "chest_fragment ", chestType);
        var began = Clock.Time;
        (Frame.Scale, Frame.Position, Group.Opacity) = (new(Large), new(0, place.Frame.WorldBounds.Top / 2), 0);
        ChestGlowLayer.SetActive(true);
        Group.Fade(1, FadesIn);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_DROP_RESULT_SCREEN, SOUNDPOOL.COMMON);
        Frame.MoveThrough([Vector2.Zero], Drops, curved: false).Ease(Ease.OutBack);
        yield return Until(LookedAt);
        // The wait also ends when this component is gone, so each wait is followed by this test
        // before anything is touched again.
        if (!this.Exists()) yield break;
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_SLIDE_TO_BOTTOM_RESULT_SCREEN, SOUNDPOOL.COMMON);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_GLOW_RESULT_SCREEN, SOUNDPOOL.COMMON);
        Frame.Scale(1, Slides).Ease(Ease.InOutSine);
        Frame.MoveThrough([place.PlaceFor(Frame)], Slides, curved: false).Ease(Ease.InOutSine);
        yield return Until(Rests);
        if (!this.Exists()) yield break;
        place.Keep(Frame);
        ChestBGLayer.SetActive(true);
        ChestGlowLayer.SetActive(false);
        yield return Until(Named);
        if (!this.Exists()) yield break;
        ChestTypeLayer.SetActive(true);
        // The punch fills the time that is left, 2.8 - 2.4 = .4 seconds, so the coroutine ends
        // with it.
        Utils.PunchScale(ChestTypeLayer, .1f, Ends - Named);
        yield return Until(Ends);

        // Each moment is counted from the beginning.
        IEnumerator Until(float seconds)
        {
            // A late frame doesn't add up: if the wait for .8 ends at .85, the next one still ends
            // at 2 and not at 2.05.
            yield return Wait.Until(() => Clock.Time - began >= seconds || !this.Exists());
        }
    }

    private void SetChestInfo(string chestType)
    {
        ChestImage.Art = ChestController.Art(chestType);
        ChestTypeText.UpdateTokenAndRefresh(ChestController.Token(chestType));
    }

    private void HideChestStuff()
    {
        foreach (var layer in new[] { ChestGlowLayer, ChestBGLayer, ChestTypeLayer }) layer.SetActive(false);
    }
}
