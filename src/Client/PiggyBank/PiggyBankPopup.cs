/*
 * Shows how full the player's pig is and breaks it for cash. OnPopupEnable reads the wallet and
 * the pack of the player's level, and a tween fills the pig through Show. A tap may first ask for
 * confirmation, then one Break sends the request and hands the other, the animation, to
 * Claim.Take. A result goes to PiggyController; without one the player's record is fetched and
 * ShowAgain redraws the popup.
 */
using System.Numerics;

namespace Duzu;

/// <summary>The pig, as fat as it's full, and a hammer for whoever pays for it.</summary>
public sealed class PiggyBankPopup : PopupBase, IPopupEnable
{
    private const float EatingTime = .9f, UntilItBreaks = 1.1f, UntilTheyFly = .7f;

    [Bound] private Label PiggyBalance = null!, Hint = null!, Price = null!;
    [Bound] private ProgressBar Filling = null!;
    [Bound] private Frame Pig = null!, Body = null!, Face = null!;
    [Bound] private Picture Heap = null!;
    [Bound] private ParticleEmitter Shards = null!;
    /// <summary>
    /// The face's resting place, taken once. Show offsets from it each time, so that the shifts
    /// don't add up.
    /// </summary>
    private Vector2 face_;

    protected override void OnCreated() => face_ = Face.AnchoredPosition;

    public void OnPopupEnable()
    {
        if (PiggyController.Instance.getCurrentPiggyCurrentPack() is not { } pig) return;
        var (coins, isFull) = (UserController.GetCurrentUser()!.PiggyWallet, PiggyController.Instance.IsPiggyFull());
        // Seeing the full pig ends its being news: IsNewlyFull is false until OnBroken sets the
        // flag again.
        if (isFull) DuzuCache.EnableLobbyPiggyRedDot = false;
        // Undoes what Break leaves behind, a hidden pig and a visible heap, as the popup can be
        // filled again afterwards.
        Pig.Object.SetActive(true);
        Heap.Object.SetActive(false);
        // Thirds without a division: with room for 3000, below 1000 is small, below 2000 medium,
        // and the rest large.
        Heap.Art = 3 * coins < pig.maxVal ? "Art/coins-small" : 3 * coins < 2 * pig.maxVal ? "Art/coins-medium" : "Art/coins-large";
        Filling.Max = pig.maxVal;
        Price.Text = Utils.GetLocaleNumber(pig.cash);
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
        // Half full is the resting place; an empty pig's face sits at (-28, -23) from it, a full
        // one's at (28, 23).
        Face.AnchoredPosition = face_ + new Vector2(56, 46) * (fat - .5f);
    }

    /// <summary>A lean pig costs as much as a fat one: nobody buys that by one tap.</summary>
    private Task OnPiggyBankBreakClick(Button button)
    {
        TW.StatsController.CountV2("button", 1, "piggy_break");
        var (coins, pig) = (UserController.GetCurrentUser()!.PiggyWallet, PiggyController.Instance.getCurrentPiggyCurrentPack()!);
        // Fixed before the question below, so that what is sent is what the player was shown and
        // agreed to.
        var request = new BreakPiggy { coins = coins, cash = pig.cash };
        // With room for 3000, 1500 coins break at once and 1499 ask first.
        if (2 * coins >= pig.maxVal) return Break(button, request);
        var amounts = new Dictionary<string, string> { ["CASH"] = Utils.GetLocaleNumber(pig.cash), ["NUM"] = Utils.GetLocaleNumber(coins), ["MOST"] = Utils.GetLocaleNumber(pig.maxVal) };
        ActionShowGenericPopup.Create("PIGGY_BANK_SETTINGS", "PIGGY_IS_LEAN", () => Log.Watch(Break(button, request)), null, "PIGGY_BREAK", "CANCEL_TOKEN", twoButtons: true, bodyArgs: amounts).RunAction();
        return Task.CompletedTask;
    }

    private async Task Break(Button button, BreakPiggy request)
    {
        if (await Claim.Take<BrokenPiggy>(button, "/piggy/break", request, from: Heap.Frame, opening: Break) is { } broken) PiggyController.Instance.OnBroken(broken);
        else
        {
            // It may have shown a pig that is gone.
            UserController.Instance.AddReceiptFetchListener(ShowAgain);
            // The listener is added first, so that it can't miss the answer.
            UserController.Instance.FetchPlayerReceipt(false);
        }
    }

    private void ShowAgain(bool _)
    {
        // Removes itself, so one failed try leads to one redraw. The popup may have closed
        // meanwhile, hence the check below.
        UserController.Instance.RemoveReceiptFetchListener(ShowAgain);
        if (IsRunning) OnPopupEnable();
    }

    private async Task Break()
    {
        SoundManager.Instance.PlaySound(SOUNDS.PIGGY_BANK_BREAK_WITH_TONE, SOUNDPOOL.COMMON);
        Pig.Object.GetComponent<Animator>()!.Play("Break");
        // An empty tween serves as a pause, here until the pig has come apart and the heap can
        // take its place.
        await Tween.Call(UntilItBreaks, static () => { });
        Pig.Object.SetActive(false);
        Heap.Object.SetActive(true);
        Shards.Burst();
        await Tween.Call(UntilTheyFly, static () => { });
    }
}
