/*
 * Plays the popup that follows a subscription purchase and leaves the first day's cash in the
 * inbox. Init must set the purchase before the popup is enabled; then Open plays the box animation
 * and brings up the button. The button starts Fly, which moves the icon to the lobby's inbox card
 * and hides the popup. The cash is handed over in OnPopupDisable, so it doesn't depend on the
 * animation.
 */
using System.Collections;

namespace Duzu;

/// <summary>Shows the first day's cash coming out of a box, and flying to the inbox, where each day's cash will wait.</summary>
public sealed class GemsDropFtuePopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>
    /// Opening takes .3 + 1 + .2 + .25 = 1.75 seconds before the button can be used.
    /// </summary>
    private const float boxAnimationWaitDuration = .3f, rewardIconAnimationDuration = 1, postAnimationWaitDuration = .2f, boxHideDuration = .25f,
        flyToInboxDuration = .8f, overlayFadeDuration = .1f, iconHideDuration = .1f;

    [Bound] private Frame rewardIcon = null!, box = null!;
    [Bound] private Label rewardText = null!;
    [Bound] private Button awesomeButton = null!;
    [Bound] private CanvasGroup[] Words = [];
    [Bound] private SceneObject idle = null!;

    private GemsDropPurchaseResult _result = new();

    public void Init(GemsDropPurchaseResult result)
    {
        _result = result;
        // Shows 0 when the purchase brought no daily reward.
        rewardText.Text = Utils.GetLocaleNumber(result.dailyReward?.reward["cash"].Long ?? 0);
    }

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "gemsdrop_ftue", "open", _result.pkgId);
        StartRoutine(Open());
    }

    /// <summary>Puts the cash into the inbox, however the popup is closed.</summary>
    public void OnPopupDisable() => GemsDropController.Instance.AddFtueRewardToInbox(_result);

    private CanvasGroup OverlayImage => PopupComponent.OverLay!.Object.GetComponent<CanvasGroup>()!;

    /// <summary>
    /// The button fades with the words and can be pressed only while they show, so a click can't
    /// interrupt the opening or start a second flight.
    /// </summary>
    private void ShowWords(bool isShown)
    {
        foreach (var words in Words.Append(awesomeButton.Object.GetComponent<CanvasGroup>()!)) words.Opacity = isShown ? 1 : 0;
        awesomeButton.Interactable = isShown;
    }

    /// <summary>
    /// Begins by undoing what an earlier run leaves behind: a moved icon, a box shrunk to nothing
    /// and a faded overlay.
    /// </summary>
    private IEnumerator Open()
    {
        (rewardIcon.AnchoredPosition, rewardIcon.Scale, box.Scale) = (default, default, System.Numerics.Vector2.One);
        idle.SetActive(false);
        OverlayImage.Opacity = 1;
        ShowWords(false);
        yield return Wait.Seconds(boxAnimationWaitDuration);
        idle.SetActive(true);
        SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
        yield return rewardIcon.Scale(1.5f, rewardIconAnimationDuration).Ease(Ease.OutBack);
        yield return Wait.Seconds(postAnimationWaitDuration);
        yield return box.Scale(0, boxHideDuration).Ease(Ease.InBack);
        ShowWords(true);
    }

    private void OnAwesomeButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("popup", 1, "gemsdrop_ftue", "awesome_clicked", _result.pkgId);
        idle.SetActive(false);
        ShowWords(false);
        StartRoutine(Fly());
    }

    private IEnumerator Fly()
    {
        // Outside the lobby, or without an inbox card, there is nowhere to fly to, and the popup
        // just closes.
        if (ActionController.Instance.GetLobbyComponentHolder()?.Object.GetComponentsInChildren<LobbyCard>()
            .FirstOrDefault(card => card.Entry?.Name == "inbox") is { } inbox)
        {
            OverlayImage.Fade(0, overlayFadeDuration);
            // Not yielded, so the shrinking runs alongside the move below, which takes the same .8
            // seconds.
            rewardIcon.Scale(.5f, flyToInboxDuration).Ease(Ease.InOutSine);
            yield return rewardIcon.Move(inbox.Frame.Position, flyToInboxDuration).Ease(Ease.InOutSine);
            SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
            yield return rewardIcon.Scale(0, iconHideDuration).Ease(Ease.InSine);
        }
        // Hiding leads to OnPopupDisable, which puts the cash into the inbox whether or not it has
        // flown.
        Hide();
    }
}
