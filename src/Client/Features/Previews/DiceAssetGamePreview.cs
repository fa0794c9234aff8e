/*
 * Repeats a round of logo, roll and six until a drag takes the die, and starts afresh when the
 * turntable reports that it rests. A round lasts .8 + 1.2 + 5 = 7 seconds. Both Play and the
 * Rested event go through Restart, which stops the running round first, so two rounds never drive
 * the die at once.
 */
using System.Collections;

namespace Duzu;

/// <summary>A die that is thrown now and then, and shows what it does on a six.</summary>
public sealed class DiceAssetGamePreview : Component, IItemPreview
{
    private const float LogoTime = .8f, RollTime = 1.2f, SixTime = 5;

    [Bound] private AssetPreview turntable = null!;
    private Dice upgradeAnimationDice => turntable.Dice;
    private Action onCompleted_ = static () => { };

    protected override void OnCreated()
    {
        turntable.Taken += StopDicePreviewRollAnimation;
        turntable.Rested += Restart;
    }

    public void Play(string assetId, int level, bool disableSound, Action onPreviewFinish)
    {
        onCompleted_ = onPreviewFinish;
        // A click plays with sound even if the first call was silent, and reads onCompleted_ at
        // that moment, so it keeps the latest callback.
        upgradeAnimationDice.SetCustomOnClick(() => Play(assetId, level, false, onCompleted_));
        upgradeAnimationDice.SetSkin(assetId, level);
        upgradeAnimationDice.IsHeard = !disableSound;
        Restart();
    }

    private void StopDicePreviewRollAnimation()
    {
        StopAllRoutines();
        upgradeAnimationDice.Reset();
    }

    private void Restart()
    {
        StopAllRoutines();
        turntable.StopRotation();
        StartRoutine(showDiceRollAnimation());
    }

    private IEnumerator showDiceRollAnimation()
    {
        while (true)
        {
            upgradeAnimationDice.DiceValue = 0;
            upgradeAnimationDice.Reset();
            upgradeAnimationDice.ShowDiceValue(0, true);
            turntable.StartRotation();
            yield return Wait.Seconds(LogoTime);
            turntable.StopRotation();
            upgradeAnimationDice.TryRolling(false, upgradeAnimationDice.IsHeard);
            yield return Wait.Seconds(RollTime);
            upgradeAnimationDice.DiceValue = 6;
            yield return Wait.Seconds(SixTime);
            // Reached only by a finished round. One cut short by a drag leaves IsHeard as it was
            // and doesn't report completion.
            upgradeAnimationDice.IsHeard = false;
            onCompleted_();
        }
    }
}
