using System.Collections;

namespace Duzu;

/// <summary>Below a result: the coins of the game fall into the pig, which counts them. One that runs over is heard.</summary>
public sealed class ResultPopupPiggyLayer : Component
{
    private const float CountingTime = 5;

    [Bound] private Picture PiggyBankRegister = null!;
    [Bound] private Label PiggyBalance = null!, Note = null!;
    [Bound] private ProgressBar Filling = null!;

    private static PiggyController Piggy => PiggyController.Instance;

    /// <summary>Ends when the coins are in; it counts on by itself.</summary>
    public IEnumerator ShowPiggy(WinMeta results, long increment)
    {
        var (before, after, isFull, isMandated) = (Piggy.OldBalance, Piggy.NewBalance, Piggy.NewBalance >= Piggy.MaxWalletLimit(), results.PiggyMandatedGameContribution > 1);
        TW.StatsController.CountV2("debug", 1, "piggy_ingame_animation", "true");
        if (isMandated) TW.StatsController.CountV2("debug", 1, "happy_piggy");
        PiggyBankRegister.Art = Piggy.Art;
        Note.UpdateTextAndRefresh($"+{Utils.GetLocaleNumber(increment)}");
        (Filling.Max, Filling.Value, PiggyBalance.Text) = (Piggy.MaxWalletLimit(), before, Utils.GetLocaleNumber(before));
        // First it finds its place.
        yield return null;
        if (!this.Exists() || !IsRunning) yield break;
        if (Object.GetComponentInParent<PopupComponent>()?.Object.GetComponentInChildren<ResultCard>() is { } card && PopupPool.instance?.HUDLayer is { } layer)
            yield return CoinFlight.Start(layer, "Art/coin", card.Frame.Position, PiggyBankRegister.Frame, increment);
        if (!this.Exists() || !IsRunning) yield break;
        Tween.Number((float)before, after, CountingTime, coins => (PiggyBalance.Text, Filling.Value) = (Utils.GetLocaleNumber((long)coins), coins)).Target(Object);
        GetComponent<Animator>()!.Play(!isFull ? "PiggyCoin" : isMandated ? "PiggyHappyFlow" : "PiggyCoinOverflow");
        if (isFull) SoundManager.Instance.PlaySound(SOUNDS.PIGGY_BANK_OVERFLOW, SOUNDPOOL.GAME);
    }

    protected override void OnDisabled() => SoundManager.Instance.StopChannel(SOUNDPOOL.GAME);
}
