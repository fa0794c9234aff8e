using System.Numerics;

namespace Duzu;

/// <summary>The pig, as fat as it's full, and a hammer for whoever pays for it.</summary>
public sealed class PiggyBankPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float EatingTime = .9f, UntilItBreaks = 1.1f, UntilTheyFly = .7f;

    [Bound] private Label PiggyBalance = null!, Hint = null!, TimerText = null!;
    [Bound] private Button PriceButton = null!;
    [Bound] private Toggle Switch = null!;
    [Bound] private SceneObject TimerLayer = null!, Animal = null!, MoneyBox = null!;
    [Bound] private ProgressBar Filling = null!;
    [Bound] private Frame Pig = null!, Body = null!, Face = null!;
    [Bound] private Picture Heap = null!;
    [Bound] private ParticleEmitter Shards = null!;
    private Vector2 face_;

    protected override void OnCreated()
    {
        face_ = Face.AnchoredPosition;
        Switch.Changed += on => Log.Watch(Turn(on));
    }

    public void OnPopupEnable()
    {
        if (PiggyController.Instance.getCurrentPiggyCurrentPack() is not { } pig) return;
        var (coins, isFull) = (UserController.GetCurrentUser()!.PiggyWallet, PiggyController.Instance.IsPiggyFull());
        if (isFull)
        {
            DuzuCache.EnableLobbyPiggyRedDot = false;
            SoundManager.Instance.PlaySound(SOUNDS.PIGGY_BANK_OVERFLOW, SOUNDPOOL.GAME, true);
        }
        Pig.Object.SetActive(true);
        Heap.Object.SetActive(false);
        Heap.Art = 3 * coins < pig.maxVal ? "Art/coins-small" : 3 * coins < 2 * pig.maxVal ? "Art/coins-medium" : "Art/coins-large";
        Filling.Max = pig.maxVal;
        var isBox = PiggyController.Instance.IsEligibleForMiddleEast();
        MoneyBox.SetActive(isBox);
        Animal.SetActive(!isBox);
        Face.Object.SetActive(!isBox);
        Switch.SetSilently(DuzuCache.PiggyEnabled);
        ShowPrice(pig);
        ShowTime();
        Schedule(ShowTime, 1, 1);
        Hint.UpdateTokenAndRefresh(isFull ? "PIGGY_IS_FULL" : "PIGGY_IS_HUNGRY", new Dictionary<string, string> { ["NUM"] = Utils.GetLocaleNumber(pig.maxVal) });
        Tween.Number(0f, 1f, EatingTime, part => Show((long)(coins * part), pig.maxVal)).Ease(Ease.OutCubic).Target(Object);
    }

    private void Show(long coins, long room)
    {
        PiggyBalance.Text = Utils.GetLocaleNumber(coins);
        Filling.Value = coins;
        // The belly grows, and pushes the face before it.
        var fat = Math.Clamp((float)coins / room, 0, 1);
        Body.Scale = new(.78f + .34f * fat, .72f + .36f * fat);
        Face.AnchoredPosition = face_ + new Vector2(56, 46) * (fat - .5f);
    }

    /// <summary>A lean pig costs as much as a fat one: nobody buys that by one tap.</summary>
    private void ShowPrice(PiggyWalletConfig pig)
    {
        PriceButton.Interactable = DuzuCache.PiggyEnabled;
        PriceButton.Label!.UpdateTextAndRefresh($"{LanguageManager.Instance.GetText("PIGGY_BREAK")} {PiggyController.PriceOf(pig)}");
        Pig.Object.GetComponent<CanvasGroup>()!.Opacity = DuzuCache.PiggyEnabled ? 1 : .45f;
    }

    private void ShowTime()
    {
        TimerLayer.SetActive(PiggyController.Instance.PiggyTimerState == PiggyTimerState.ACTIVE);
        TimerText.Text = Utils.FormatTwoTime(Math.Max(0, PiggyController.Instance.GetResetRemainingTime / 1000));
    }

    private async Task Turn(bool on)
    {
        await PiggyController.Instance.SetPiggyEnabled(on, "piggy");
        if (!IsRunning) return;
        Switch.SetSilently(DuzuCache.PiggyEnabled);
        ShowPrice(PiggyController.Instance.getCurrentPiggyCurrentPack()!);
    }

    private void OnInfoPressed()
    {
        var shares = UserController.GetCurrentUser()!.TkPiggyContriMultipliers;
        ActionShowGenericPopup.Create("PIGGY_BANK_SETTINGS", "PIGGY_RULES", primaryButtonText: "OKAY_TOKEN",
            bodyArgs: new() { ["NORMAL"] = $"{shares.NormalTkPiggyContri:0.##}", ["HIGH"] = $"{shares.MandatedTkPiggyContri:0.##}" }).RunAction();
    }

    private void OnPiggyBankBreakClick()
    {
        TW.StatsController.CountV2("button", 1, "piggy_break");
        if (PiggyController.Instance.IsPiggyBreakLimitReached())
        {
            ActionShowGenericPopup.Create("PIGGY_BANK_SETTINGS", "LIMIT_EXCEEDED_TOKEN", primaryButtonText: "OKAY_TOKEN").RunAction();
            return;
        }
        PaymentController.Instance.OnPackPurchaseComplete -= OnPaid;
        PaymentController.Instance.OnPackPurchaseComplete += OnPaid;
        PaymentController.Instance.Purchase(PiggyController.Instance.getCurrentPiggyCurrentPack()!.pkgId, "piggy_bank");
    }

    public void OnPopupDisable()
    {
        CancelAll();
        SoundManager.Instance.StopChannel(SOUNDPOOL.GAME);
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPaid;
    }

    /// <summary>What was in it is the player's already, and shown by the till.</summary>
    private void OnPaid(string pack, bool isDone)
    {
        PaymentController.Instance.OnPackPurchaseComplete -= OnPaid;
        if (isDone) Log.Watch(BreakAndLeave());
    }

    private async Task BreakAndLeave()
    {
        await Break();
        if (IsRunning) Hide();
    }

    private async Task Break()
    {
        SoundManager.Instance.PlaySound(SOUNDS.PIGGY_BANK_BREAK_WITH_TONE, SOUNDPOOL.COMMON);
        Pig.Object.GetComponent<Animator>()!.Play("Break");
        await Tween.Call(UntilItBreaks, static () => { });
        Pig.Object.SetActive(false);
        Heap.Object.SetActive(true);
        Shards.Burst();
        await Tween.Call(UntilTheyFly, static () => { });
    }
}
