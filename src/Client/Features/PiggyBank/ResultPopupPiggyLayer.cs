using System.Collections;

namespace Duzu;

/// <summary>Below a result: the coins of the game fall into the pig, which counts them. One that runs over is heard.</summary>
public sealed class ResultPopupPiggyLayer : Component
{
    private const float CountingTime = 5;

    [Bound] private Picture PiggyBankRegister = null!, TokkaraImage = null!;
    [Bound] private Label PiggyBalance = null!, Note = null!;
    [Bound] private ProgressBar Filling = null!;
    private bool IsMandatedPiggy;

    private static PiggyController Piggy => PiggyController.Instance;

    /// <summary>Ends when the coins are in; it counts on by itself.</summary>
    public IEnumerator ShowPiggy(WinMeta results, long increment)
    {
        IsMandatedPiggy = results.PiggyMandatedGameContribution > 1;
        TW.StatsController.CountV2("debug", 1, "piggy_ingame_animation", "true");
        if (IsMandatedPiggy) TW.StatsController.CountV2("debug", 1, "happy_piggy");
        PiggyBankRegister.Art = Piggy.Art;
        Note.UpdateTextAndRefresh($"+{Utils.GetLocaleNumber(increment)}");
        (Filling.Max, Filling.Value, PiggyBalance.Text) = (Piggy.MaxWalletLimit(), Piggy.OldBalance, Utils.GetLocaleNumber(Piggy.OldBalance));
        // First it finds its place.
        yield return null;
        if (!this.Exists() || !IsRunning) yield break;
        yield return ShowCoinFlyAnimation(results);
        if (!this.Exists() || !IsRunning) yield break;
        TokkaraImage.Object.SetActive(false);
        Tween.Number((float)Piggy.OldBalance, Piggy.NewBalance, CountingTime, coins => (PiggyBalance.Text, Filling.Value) = (Utils.GetLocaleNumber((long)coins), coins)).Target(Object);
        if (Piggy.NewBalance >= Piggy.MaxWalletLimit()) ShowPiggyCoinOverflowAnimation();
        else ShowPiggyCoinCollectionAnimation();
    }

    /// <summary>The winner's own part comes from their card, the game's from its sign.</summary>
    private IEnumerator ShowCoinFlyAnimation(WinMeta results)
    {
        if (PopupPool.instance?.HUDLayer is not { } layer) yield break;
        TW.StatsController.CountV2("debug", 1, "piggy_coin_fly_animation", "true");
        if (results.PiggyUserContribution is > 0 and var own && Object.GetComponentInParent<PopupComponent>()?.Object.GetComponentInChildren<ResultCard>() is { } card)
            yield return CoinFlight.Start(layer, "Art/coin", card.Frame.Position, PiggyBankRegister.Frame, own);
        if (results.PiggyGameContribution is not (> 0 and var games) || !this.Exists() || !IsRunning) yield break;
        TokkaraImage.Object.SetActive(true);
        yield return CoinFlight.Start(layer, "Art/coin", TokkaraImage.Frame.Position, PiggyBankRegister.Frame, games);
    }

    private void ShowPiggyCoinCollectionAnimation() => GetComponent<Animator>()!.Play("PiggyCoin");

    private void ShowPiggyCoinOverflowAnimation()
    {
        GetComponent<Animator>()!.Play(IsMandatedPiggy ? "PiggyHappyFlow" : "PiggyCoinOverflow");
        SoundManager.Instance.PlaySound(SOUNDS.PIGGY_BANK_OVERFLOW, SOUNDPOOL.GAME);
    }

    protected override void OnDisabled() => SoundManager.Instance.StopChannel(SOUNDPOOL.GAME);
}
