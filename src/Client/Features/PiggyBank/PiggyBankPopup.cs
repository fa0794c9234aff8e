/*
 * Runs the popup where the player sees the pig fill, switches it on or off, buys the hammer and
 * breaks the pig, and a second popup that explains the rules. Opening the first resets its
 * purchase state and draws it with refreshUI, which runs again whenever PiggyController reports a
 * change. OnPiggyBankUnlockClick hands the purchase to PaymentController. ShowCongratulationLayer
 * sets isUnlocked_, after which refreshUI leaves the picture alone. The press that breaks the pig
 * starts StartCoinFly, which takes the coins, lets them fly and hides the popup.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>Shows the pig, which grows fatter as it fills, and sells the hammer that breaks it.</summary>
public sealed class PiggyBankPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float EatingTime = .9f, Blow = 1.2f, UntilItBreaks = 1.1f, StaysOpen = 3;
    private const int Blows = 3;
    private static readonly string[] pigShards_ = ["Art/piggy-shard-1", "Art/piggy-shard-2", "Art/piggy-shard-3", "Art/coin"];
    private static readonly string[] boxShards_ = ["Art/money-box-shard", "Art/coin"];

    [Bound] private Label PiggyBalance = null!, Hint = null!, PiggyTimerText = null!, Plate = null!;
    [Bound] private Button PriceButton = null!, PiggyBankUnlockedLayer = null!;
    [Bound] private Toggle PiggyToggleButton = null!;
    [Bound] private SceneObject PiggyTimerLayer = null!, Animal = null!, MoneyBox = null!, Legs = null!;
    [Bound] private ProgressBar Filling = null!;
    [Bound] private Frame PiggyBankLayer = null!, Body = null!, Face = null!;
    [Bound] private Picture PiggyBankCoinBase = null!;
    [Bound] private ParticleEmitter Shards = null!;
    /// <summary>
    /// The face's place at half filling. It is read once, on creation, because reading it after a
    /// shift would make the shifts add up.
    /// </summary>
    private Vector2 face_;
    /// <summary>
    /// Counts presses of the switch, so that a late answer to an earlier press can be told from the
    /// latest.
    /// </summary>
    private int presses_;

    private static PiggyController Piggy => PiggyController.Instance;

    /// <summary>Whether the player is buying the hammer in this popup.</summary>
    public bool IsBuying { get; private set; }
    /// <summary>Whether the hammer is paid for, so that the player can break the pig.</summary>
    private bool isUnlocked_;
    /// <summary>
    /// Kept so that closing the popup can stop the breaking midway.
    /// </summary>
    private Routine? breaking_;

    protected override void OnCreated()
    {
        face_ = Face.AnchoredPosition;
        PiggyToggleButton.Changed += on => Log.Watch(TogglePiggySetting(on));
    }

    protected override void OnStarted() => PopupComponent.CloseButton!.Clicked += OnBackClick;

    public void OnPopupEnable()
    {
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchaseDone);
        Follow(Piggy.OnPiggyStateChange, refreshUI);
        (IsBuying, isUnlocked_) = (false, false);
        Utils.HideSpinner(PriceButton.Object);
        // Draws everything at its final state first; the tween below then only counts the balance
        // up again from zero.
        refreshUI();
        if (Piggy.getCurrentPiggyCurrentPack() is not { } pig) return;
        if (Piggy.IsPiggyFull())
        {
            // The lobby's red dot needs this flag, so opening the popup on a full pig puts it out.
            DuzuCache.EnableLobbyPiggyRedDot = false;
            SoundManager.Instance.PlaySound(SOUNDS.PIGGY_BANK_OVERFLOW, SOUNDPOOL.GAME, true);
        }
        var coins = UserController.GetCurrentUser()!.PiggyWallet;
        Tween.Number(0f, 1f, EatingTime, part => UpdatePiggyBalance((long)(coins * part), pig.maxVal)).Ease(Ease.OutCubic).Target(Object);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        // If this comes before the pig has burst, StartCoinFly doesn't reach TakeCoins and no
        // coins fly.
        breaking_?.Stop();
        SoundManager.Instance.StopChannel(SOUNDPOOL.GAME);
        if (PiggyController.NullableInstance is not { } piggy) return;
        // Coins that haven't flown to the purse yet are seen there at once.
        piggy.UpdateHudWallet();
    }

    private static void OnBackClick() => TW.StatsController.CountV2("button", 1, "piggy_bank", "back");

    private void refreshUI()
    {
        // Once the hammer is paid for, a redraw would bring back the price button, hide the
        // unlocked layer and free the switch again.
        if (isUnlocked_ || Piggy.getCurrentPiggyCurrentPack() is not { } pig) return;
        var isBox = Piggy.IsEligibleForMiddleEast();
        Plate.UpdateTokenAndRefresh(Piggy.NameToken);
        MoneyBox.SetActive(isBox);
        foreach (var part in new[] { Animal, Legs, Face.Object }) part.SetActive(!isBox);
        Shards.Arts = isBox ? boxShards_ : pigShards_;
        // Undoes what a finished StartCoinFly leaves behind: a hidden pig and a visible pile of
        // coins.
        PiggyBankLayer.Object.SetActive(true);
        PiggyBankLayer.Object.GetComponent<BulkImageGrayScale>()!.SetGrayScale(!DuzuCache.PiggyEnabled);
        PiggyBankCoinBase.Object.SetActive(false);
        PiggyToggleButton.Interactable = true;
        // Set silently, because Changed would send the setting through TogglePiggySetting once
        // more.
        PiggyToggleButton.SetSilently(DuzuCache.PiggyEnabled);
        Filling.Max = pig.maxVal;
        UpdatePiggyBalance(UserController.GetCurrentUser()!.PiggyWallet, pig.maxVal);
        Hint.UpdateTokenAndRefresh(Piggy.IsPiggyFull() ? "PIGGY_IS_FULL" : "PIGGY_IS_HUNGRY", ("NUM", Utils.GetLocaleNumber(pig.maxVal)));
        UpdateBreakPrice(pig);
        // The pig bounces only while it is full and switched on. Otherwise just a running bounce
        // is replaced, and another animation is left to play on.
        if (DuzuCache.PiggyEnabled && Piggy.IsPiggyFull()) PiggyBankBounceAnimation();
        else if (PiggyBankLayer.Object.GetComponent<Animator>() is { State: "Bounce" }) PiggyBankShineAnimation();
        CheckAndShowPiggyTimer();
    }

    private void PiggyBankShineAnimation() => PiggyBankLayer.Object.GetComponent<Animator>()!.Play("Shine");

    /// <summary>Shakes the pig, which has no more room.</summary>
    private void PiggyBankBounceAnimation() => PiggyBankLayer.Object.GetComponent<Animator>()!.Play("Bounce");

    private void UpdatePiggyBalance(long coins, long room)
    {
        PiggyBalance.Text = Utils.GetLocaleNumber(coins);
        Filling.Value = coins;
        // The belly grows, and pushes the face before it.
        var fat = Math.Clamp((float)coins / room, 0, 1);
        // With 2500 coins of 5000, fat is .5: the body is scaled by .95 and .90, and the face
        // rests at face_. A full pig gets 1.12 and 1.08 with the face moved by (28, 23), an empty
        // one .78 and .72 with (-28, -23). Coins beyond the room don't fatten it further.
        Body.Scale = new(.78f + .34f * fat, .72f + .36f * fat);
        Face.AnchoredPosition = face_ + new Vector2(56, 46) * (fat - .5f);
    }

    /// <summary>Shows the price. A lean pig costs as much as a fat one, so only for a full pig does the button stand out.</summary>
    private void UpdateBreakPrice(PiggyWalletConfig pig)
    {
        PriceButton.Object.SetActive(true);
        PiggyBankUnlockedLayer.Object.SetActive(false);
        PriceButton.Interactable = DuzuCache.PiggyEnabled;
        PriceButton.GetComponent<Looks>()!.Set("blue", DuzuCache.PiggyEnabled && !Piggy.IsPiggyFull());
        PriceButton.Label!.UpdateTextAndRefresh($"{LanguageManager.Instance.GetText("PIGGY_BREAK")} {PiggyController.PriceOf(pig)}");
    }

    private void CheckAndShowPiggyTimer()
    {
        var runs = !isUnlocked_ && Piggy.GetPiggyTimerState == PiggyTimerState.ACTIVE;
        PiggyTimerLayer.SetActive(runs);
        // Each refresh passes here, so the old schedule has to go before a new one starts, or they
        // would pile up.
        Cancel(nameof(ResetTimer));
        if (runs) Schedule(ResetTimer, 0, 1);
    }

    private void ResetTimer()
    {
        // The time can run out while the popup is open; the layer then hides itself, and the text
        // stops at zero.
        if (Piggy.GetPiggyTimerState != PiggyTimerState.ACTIVE) PiggyTimerLayer.SetActive(false);
        PiggyTimerText.Text = LobbyCard.TimeText(Math.Max(0, Piggy.GetResetRemainingTime / 1000));
    }

    private async Task TogglePiggySetting(bool on)
    {
        TW.StatsController.CountV2("button", 1, "settings_piggy", on ? "on" : "off", "piggy");
        // After two quick presses, the first answer compares 1 with 2 and redraws nothing; the
        // second compares 2 with 2 and does.
        var press = ++presses_;
        await Piggy.OnPiggySettingsChanged(on, "piggy");
        // Who has pressed again sees their last choice until it's answered.
        if (IsRunning && press == presses_) refreshUI();
    }

    private void OnInfoButtonClick()
    {
        TW.StatsController.CountV2("button", 1, "piggy_info_popup");
        ActionShowPopup.Create(POPUPS.PIGGY_BANK_RULES_POPUP).RunAction();
    }

    private void OnPiggyBankUnlockClick()
    {
        TW.StatsController.CountV2("button", 1, "piggy_bank_buy");
        if (Utils.CheckAndShowOfflinePopup()) return;
        if (Piggy.IsPiggyBreakLimitReached())
        {
            ActionShowGenericPopup.Create("LIMIT_EXCEEDED_TOKEN", "LIMIT_EXCEEDED_DESCRIPTION", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
            return;
        }
        // Nobody pays for nothing.
        if (UserController.GetCurrentUser()!.PiggyWallet < 1)
        {
            Toast.Show("PIGGY_IS_HUNGRY", ("NUM", Utils.GetLocaleNumber(Piggy.MaxWalletLimit())));
            return;
        }
        // Set before the purchase starts, since OnPurchaseDone ignores any completion that finds
        // it false.
        IsBuying = true;
        Utils.ShowSpinner(PriceButton.Object);
        PaymentController.Instance.Purchase(Piggy.getCurrentPiggyCurrentPack()!.pkgId, "piggy_bank", needGratification: false);
    }

    /// <summary>Buys the hammer for a player who has already agreed to that in the lobby's offer.</summary>
    public void PaymentThroughPiggyPurchasePopup() => Schedule(OnPiggyBankUnlockClick, .5f);

    private void OnPurchaseDone(string pack, bool isDone)
    {
        // Completions of purchases begun elsewhere arrive here too and are passed over. For this
        // popup's own, the spinner goes whatever the outcome; the unlocked look comes from
        // ShowCongratulationLayer.
        if (!IsBuying) return;
        IsBuying = false;
        Utils.HideSpinner(PriceButton.Object);
    }

    /// <summary>Shows that the coins are the player's, and offers the hammer.</summary>
    public void ShowCongratulationLayer()
    {
        TW.StatsController.CountV2("popup", 1, "piggy_congrats_popup");
        // Has to precede CheckAndShowPiggyTimer below, which hides the countdown and cancels its
        // schedule only for an unlocked pig.
        isUnlocked_ = true;
        Utils.HideSpinner(PriceButton.Object);
        SoundManager.Instance.StopChannel(SOUNDPOOL.GAME);
        PriceButton.Object.SetActive(false);
        PiggyBankUnlockedLayer.Object.SetActive(true);
        PiggyBankUnlockedLayer.Interactable = true;
        PiggyToggleButton.Interactable = false;
        Hint.UpdateTokenAndRefresh("PIGGY_IS_YOURS", ("NUM", Utils.GetLocaleNumber(Piggy.AmountAdded)));
        CheckAndShowPiggyTimer();
    }

    private void OnPiggyBankBreakClick()
    {
        TW.StatsController.CountV2("button", 1, "piggy_break");
        // Switched off before the routine starts, so that a second press can't start a second
        // breaking.
        PiggyBankUnlockedLayer.Interactable = false;
        breaking_ = StartRoutine(StartCoinFly());
    }

    private IEnumerator StartCoinFly()
    {
        // Three blows of 1.2 seconds and the 1.1 seconds of the break put the burst about 4.7
        // seconds after the press; the popup hides three seconds later.
        for (var blow = 0; blow < Blows; blow++)
        {
            SoundManager.Instance.PlaySound(SOUNDS.PIGGY_BANK_COIN_DROP, SOUNDPOOL.COMMON);
            PiggyBankLayer.Object.GetComponent<Animator>()!.Play("Touched");
            yield return Wait.Seconds(Blow);
        }
        PiggyBankBreakAnimation();
        yield return Wait.Seconds(UntilItBreaks);
        PiggyBankLayer.Object.SetActive(false);
        PiggyBankCoinBase.Object.SetActive(true);
        // 999 coins make a small pile, 1000 to 4999 a medium one, and 5000 or more a large one.
        PiggyBankCoinBase.Art = Piggy.AmountAdded < 1000 ? "Art/coins-small" : Piggy.AmountAdded < 5000 ? "Art/coins-medium" : "Art/coins-large";
        Shards.Burst();
        TW.StatsController.CountV2("debug", 1, "piggy_break_animation", "true");
        // Without an arrival nothing flies, yet the popup still closes. The flight isn't waited
        // for, so the closing delay runs beside it.
        if (Piggy.TakeCoins() is { } arrival) Log.Watch(Fly(arrival));
        yield return HidePopupAfterBreak();
    }

    private void PiggyBankBreakAnimation()
    {
        SoundManager.Instance.PlaySound(SOUNDS.PIGGY_BANK_BREAK_WITH_TONE, SOUNDPOOL.COMMON);
        PiggyBankLayer.Object.GetComponent<Animator>()!.Play("Break");
    }

    private IEnumerator HidePopupAfterBreak()
    {
        yield return Wait.Seconds(StaysOpen);
        Hide();
    }

    private async Task Fly(Purse.Arrival arrival)
    {
        // The arrival is disposed when the flight ends, even if it ends with an exception.
        using (arrival) await ActionFlyNewRewardToHud.Create(arrival, PopupComponent, FlyingReward.Of(arrival.Amount, PiggyBankCoinBase.Frame), flyCount: 100)
            .Fly();
    }
}

/// <summary>Explains what feeds the pig, and by how much.</summary>
public sealed class PiggyBankRulesPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject MandateRakeRule = null!;
    [Bound] private Label Rule2 = null!, Rule7 = null!;

    public void OnPopupEnable()
    {
        var shares = UserController.GetCurrentUser()!.TkPiggyContriMultipliers;
        // Both rules share these arguments: R2_NUM carries the normal share, R7_NUM the mandated
        // one.
        var args = new Dictionary<string, string>
        {
            ["R2_NUM"] = Utils.GetDecimals(shares.NormalTkPiggyContri), ["R7_NUM"] = Utils.GetDecimals(shares.MandatedTkPiggyContri),
        };
        Rule2.UpdateTokenAndRefresh(PiggyController.Instance.IsEligibleForMiddleEast() ? "PIGGY_ME_RULE2" : "PIGGY_RULE2_TOKEN", args);
        Rule7.UpdateTokenAndRefresh("PIGGY_RULE7_TOKEN", args);
        // Players eligible for the Middle East version don't see this rule, even when the rake is
        // mandatory.
        MandateRakeRule.SetActive(!PiggyController.Instance.IsEligibleForMiddleEast() && PiggyController.IsRakeMandatory);
    }
}
