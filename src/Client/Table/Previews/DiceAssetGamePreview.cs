/*
 * Previews a die either at rest on the turntable or as one that rolls. A coroutine shows value 0,
 * rolls, holds a six and then calls its callback, which repeats the roll, hands over to the
 * turntable or brings up the button. Play and a click both go through StopDicePreviewRollAnimation
 * first, so that two rolls don't drive the same die at once.
 */
using System.Collections;

namespace Duzu;

/// <summary>A die that is rolled, and shows what it does on a six; over and over, or when the player wants to see it.</summary>
public sealed class DiceAssetGamePreview : Component, IItemPreview
{
    private const float LogoTime = .8f, RollTime = 1.2f, SixTime = 5, FillTime = 14;

    [Bound] private AssetPreview turntable = null!;
    [Bound] private Button previewDiceAnimationButton = null!;
    [Bound] private Shape PreviewBtnFillImage = null!;
    private ItemPreviewRequest request_;
    private Dice upgradeAnimationDice => turntable.Dice;

    protected override void OnCreated() => turntable.Taken += () => StopDicePreviewRollAnimation();

    public void Play(ItemPreviewRequest request, bool disableSound, Action onPreviewFinish)
    {
        request_ = request;
        StopDicePreviewRollAnimation();
        upgradeAnimationDice.SetCustomOnClick(previewButtonClick);
        upgradeAnimationDice.SetSkin(request.AssetId, request.Level);
        upgradeAnimationDice.IsHeard = !disableSound;
        previewDiceAnimationButton.Object.SetActive(!request.IsAnimated);
        if (request.IsAnimated) StartRoutine(showDiceRollAnimation(Again));
        else turntable.StartRotation();

        void Again()
        {
            // Each roll reads IsHeard when it begins, so later rounds are silent even if the first
            // one was heard; a click turns the sound on again.
            upgradeAnimationDice.IsHeard = false;
            onPreviewFinish();
            // Checked after each round: with no touch for as long as Patience, the loop ends and
            // the button appears instead.
            if (Stage.Untouched < ItemPreviewComponent.Patience) StartRoutine(showDiceRollAnimation(Again));
            else previewDiceAnimationButton.Object.SetActive(true);
        }
    }

    private void previewButtonClick()
    {
        if (Object.GetComponentInParent<StoreAssetPreview>() != null)
            TW.StatsController.CountV2("button", 1, "vip_dice_preview", "play", $"{InventoryCardType.DICE}_{request_.AssetId}");
        else TW.StatsController.CountV2("button", 1, "popup_preview_buttons", $"level_{request_.Level}_animation", request_.ItemType, request_.AssetId);
        StopDicePreviewRollAnimation();
        upgradeAnimationDice.IsHeard = true;
        PreviewBtnFillImage.Object.SetActive(true);
        // One roll lasts .8 + 1.2 + 5 = 7 seconds, half of FillTime, so the callback below hides
        // the fill before the tween gets to 0.
        Tween.Number(1, 0, FillTime, left => PreviewBtnFillImage.Sweep = left).Target(PreviewBtnFillImage);
        StartRoutine(showDiceRollAnimation(() =>
        {
            StopDicePreviewRollAnimation();
            turntable.StartRotation();
        }));
    }

    private void StopDicePreviewRollAnimation()
    {
        // This also drops the callback of a roll under way, so an interrupted one neither reports
        // its end nor starts another round.
        StopAllRoutines();
        turntable.StopRotation();
        Tweens.Kill(PreviewBtnFillImage);
        PreviewBtnFillImage.Object.SetActive(false);
        upgradeAnimationDice.DiceValue = 0;
        upgradeAnimationDice.Reset();
    }

    private IEnumerator showDiceRollAnimation(Action OnCompleted)
    {
        TW.StatsController.CountV2("debug", 1, "preview_animation", request_.ItemType, request_.AssetId, $"{request_.Level}");
        upgradeAnimationDice.DiceValue = 0;
        upgradeAnimationDice.Reset();
        upgradeAnimationDice.ShowDiceValue(0, true);
        yield return Wait.Seconds(LogoTime);
        upgradeAnimationDice.TryRolling(false, upgradeAnimationDice.IsHeard);
        yield return Wait.Seconds(RollTime);
        upgradeAnimationDice.DiceValue = 6;
        yield return Wait.Seconds(SixTime);
        OnCompleted();
    }
}
