using System.Collections;

namespace Duzu;

/// <summary>Lets coins fall into the pig after a game, with a sound when the pig overflows.</summary>
public sealed class ResultPopupPiggyLayer : Component
{
    private const float UntilOverflow = 1, CountingTime = 5, HappyFlight = .5f;

    [Bound] private Picture PiggyBankRegister = null!, TokkaraImage = null!;
    private bool IsMandatedPiggy, playingInLoop;

    private static PiggyController Piggy => PiggyController.Instance;
    private Animator Motion => GetComponent<Animator>()!;

    /// <summary>Shows the pig; ends when the coins are in.</summary>
    public IEnumerator ShowPiggy(WinMeta results, long increment)
    {
        IsMandatedPiggy = results.PiggyMandatedGameContribution > 1;
        TW.StatsController.CountV2("debug", 1, "piggy_ingame_animation", "true");
        if (IsMandatedPiggy) TW.StatsController.CountV2("debug", 1, "happy_piggy");
        PiggyBankRegister.Art = Piggy.Art;
        GetComponent<BulkImageGrayScale>()!.SetGrayScale(increment == 0);
        if (increment == 0)
        {
            yield return ShowNothingAdded();
            yield break;
        }
        yield return ShowCoinFlyAnimation(results);
        if (!this.Exists() || !IsRunning) yield break;
        Schedule(PiggyAnimationComplete, CountingTime);
        if (Piggy.NewBalance >= Piggy.MaxWalletLimit()) ShowPiggyCoinOverflowAnimation();
        else ShowPiggyCoinCollectionAnimation();
    }

    /// <summary>Lets the pig look around for coins, and shake its head.</summary>
    private IEnumerator ShowNothingAdded()
    {
        ShowDisabledPiggyCoinEntryAnimation();
        yield return Wait.Seconds(UntilOverflow);
        if (this.Exists() && IsRunning) ShowDisabledPiggyCoinOverflowAnimation();
    }

    /// <summary>Lets coins fly into the pig: the winner's share from their result card, the game's share from the game's icon.</summary>
    private IEnumerator ShowCoinFlyAnimation(WinMeta results)
    {
        if (PopupPool.instance?.HUDLayer is not { } layer) yield break;
        TW.StatsController.CountV2("debug", 1, "piggy_coin_fly_animation", "true");
        if (results.PiggyUserContribution is > 0 and var own) yield return FlyFromResultCard(layer, own);
        if (results.PiggyGameContribution is > 0 and var games && this.Exists() && IsRunning) yield return FlyFromDuzuIcon(layer, games);
    }

    private IEnumerator FlyFromResultCard(SceneObject layer, long coins)
    {
        if (Object.GetComponentInParent<PopupComponent>()?.Object.GetComponentInChildren<ResultCard>() is { } card)
            yield return CoinFlight.Start(layer, "Art/coin", card.Frame.Position, PiggyBankRegister.Frame, coins);
    }

    /// <summary>Lets the game's share fly into the pig. After a high bet, which adds more, its icon stays a moment longer.</summary>
    private IEnumerator FlyFromDuzuIcon(SceneObject layer, long coins)
    {
        TokkaraImage.Object.SetActive(true);
        yield return CoinFlight.Start(layer, "Art/coin", TokkaraImage.Frame.Position, PiggyBankRegister.Frame, coins);
        if (IsMandatedPiggy) yield return Wait.Seconds(HappyFlight);
        if (this.Exists()) TokkaraImage.Object.SetActive(false);
    }

    private void ShowDisabledPiggyCoinEntryAnimation() => Motion.Play("PiggyCoinEntryDisabled");
    private void ShowDisabledPiggyCoinOverflowAnimation() => Motion.Play("PiggyCoinOverflowDisabled");
    private void ShowPiggyCoinCollectionAnimation() => Motion.Play("PiggyCoin");

    private void ShowPiggyCoinOverflowAnimation()
    {
        Motion.Play(IsMandatedPiggy ? "PiggyHappyFlow" : "PiggyCoinOverflow");
        PlayCoinOverflowSound();
    }

    private void PlayCoinOverflowSound()
    {
        if (playingInLoop) return;
        playingInLoop = true;
        SoundManager.Instance.PlaySound(SOUNDS.PIGGY_BANK_OVERFLOW, SOUNDPOOL.GAME, true);
    }

    private void StopCoinOverflowSound()
    {
        if (playingInLoop) SoundManager.Instance.StopChannel(SOUNDPOOL.GAME);
        playingInLoop = false;
    }

    private void PiggyAnimationComplete() => StopCoinOverflowSound();
    protected override void OnDisabled() => StopCoinOverflowSound();
}
