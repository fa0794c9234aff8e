/*
 * Lets players allow the microphone and pay for voice chat, before a private table, before a
 * rematch or in the store. Packs and balance come from AVController; the store and the rematch
 * popup draw themselves anew when its Changed fires. Clips and cash go through AVController, while
 * packs for money go from a store card to PaymentController, whose completion event takes the
 * card's spinner away. The permission and rematch popups hand the player's choice back through
 * callbacks, which must be set before a button is pressed.
 */
namespace Duzu;

/// <summary>Asks whether the game may use the microphone.</summary>
public sealed class VCPermissionPopUp : PopupBase
{
    private Action mPrimaryAction = null!, mSecondaryAction = null!;

    /// <summary>
    /// Must be called before the popup can be pressed: both actions are null until then, and the
    /// click handlers call them unchecked.
    /// </summary>
    public void SetButtonActions(Action primary, Action secondary) => (mPrimaryAction, mSecondaryAction) = (primary, secondary);

    private void OnPrimaryClicked()
    {
        TW.StatsController.CountV2("button", 1, "enable_microphone");
        // Hides before the action runs, so the popup is already told to close if the action opens
        // another one or throws.
        Hide();
        mPrimaryAction();
    }

    private void OnSecondaryClicked()
    {
        TW.StatsController.CountV2("button", 1, "skip_voice_permission");
        Hide();
        mSecondaryAction();
    }
}

/// <summary>Sells voice chat for some days.</summary>
public sealed class VoicePackStorePopup : PopupBase, IPopupEnable
{
    [Bound] private Label Balance = null!;
    [Bound] private SceneObject VoiceCardsContainer = null!;
    [Bound] private VoicePackStoreCard Pack = null!;
    /// <summary>
    /// The cards on show by package id. Its count also gives the next card its position.
    /// </summary>
    private readonly Dictionary<string, VoicePackStoreCard> VoicPackStoreCards = [];

    private static AVController Voice => AVController.Instance;

    public void OnPopupEnable()
    {
        // Changed tells only of what comes later, so the first drawing has to be asked for below.
        Follow(Voice.Changed, Rebuild);
        Rebuild();
    }

    /// <summary>
    /// Replaces the cards instead of updating them. A spinner doesn't outlive its card: Init puts
    /// it back only where PaymentController says that the pack is paid.
    /// </summary>
    private void Rebuild()
    {
        Balance.UpdateTextAndRefresh(VoiceChatPopup.BalanceText);
        ResetBuyPopupCards();
        SpawnItemCards();
    }

    private void ResetBuyPopupCards()
    {
        // The cards must go before the dictionary is cleared, as it holds the references needed to
        // destroy them. Clearing it also lets positions start from 0 again.
        foreach (var card in VoicPackStoreCards.Values) card.Object.Destroy();
        VoicPackStoreCards.Clear();
    }

    private void SpawnItemCards()
    {
        foreach (var pack in Voice.GetStorePacks())
        {
            // Read before the card is added, so the first pack gets 0. Package ids must differ: a
            // second card with the same id would push the first out of the dictionary, and Rebuild
            // could no longer destroy it.
            var position = VoicPackStoreCards.Count;
            var card = VoicPackStoreCards[pack.PkgId] = Views.Copy(Pack, VoiceCardsContainer);
            card.Init(pack, position);
        }
    }
}

/// <summary>Sells any number of tables for some days.</summary>
public sealed class VoicePackStoreCard : Component
{
    private const float GrowsBy = .14f;

    [Bound] private Label Price = null!, Reward = null!, CrossedOutReward = null!;
    [Bound] private SceneObject DiscountLayer = null!;
    [Bound] private Frame placeholderImage = null!;
    private VoicePack voicePack_ = null!;

    /// <param name="voicePack">What the card sells.</param>
    /// <param name="position">The pack's place, from 0: the more there is in a pack, the larger its picture.</param>
    public void Init(VoicePack voicePack, int position)
    {
        voicePack_ = voicePack;
        // Position 0 keeps the picture's size, and position 3 makes it 1 + .14 * 3 = 1.42 times as
        // large.
        placeholderImage.Scale = new(1 + GrowsBy * position);
        Reward.UpdateTextAndRefresh(AVController.Days(AVController.DaysOf(voicePack)));
        DiscountLayer.SetActive(voicePack.RewardInDaysDiscounted > 0);
        CrossedOutReward.UpdateTextAndRefresh(AVController.Days((int)voicePack.RewardInDaysActual));
        Price.Text = AVController.PriceOf(voicePack);
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);
        // A rebuilt card may belong to a purchase that is still under way, so it takes up the
        // spinner again until OnPurchase hears of its pack.
        if (PaymentController.Instance.IsPaid(voicePack.PkgId)) Utils.ShowSpinner(Object);
    }

    /// <summary>
    /// Each card hears of purchases of other packs too, hence the comparison. The spinner goes
    /// whether or not the pack was given.
    /// </summary>
    private void OnPurchase(string pack, bool isGiven)
    {
        if (pack == voicePack_.PkgId) Utils.HideSpinner(Object);
    }

    private void BuyClick()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "store", "", voicePack_.PkgId);
        // Comes before the purchase: if that completes at once, OnPurchase must find a spinner to
        // hide.
        Utils.ShowSpinner(Object);
        Buy(voicePack_, "purchase_store");
    }

    /// <param name="from">The popup of voice packs, or the store: for statistics.</param>
    internal static void Buy(VoicePack pack, string from)
    {
        TW.StatsController.CountV2("button", 1, "buy_with_iap_voice", from, pack.PkgId, pack.VoiceTime);
        PaymentController.Instance.Purchase(pack.PkgId, "coicePackStoreCard");
    }
}

/// <summary>
/// Asks before another game at a table where friends talk whether they go on talking, and says what that costs: a clip or cash, whichever the player has paid
/// with last.
/// </summary>
public sealed class VoiceRematchPopup : PopupBase, IPopupEnable
{
    [Bound] private Button voiceContinue = null!, voiceAd = null!, voiceCash = null!;
    [Bound] private Label voiceCostText_ = null!;
    /// <summary>
    /// The packs as last drawn. The cash button buys the one kept here, so the player pays the
    /// price on the label.
    /// </summary>
    private VoicePack? voiceCashPack, voiceAdsPack;
    private Action<bool> answer_ = null!;

    private static AVController Voice => AVController.Instance;

    /// <summary>Asks, and calls back with the answer.</summary>
    /// <returns>False when there is nothing to choose.</returns>
    public static bool Ask(Action<bool> answer)
    {
        // && binds before ||, so this refuses if nobody talks, if a table can't be opened and
        // there is no pack to pay with, or if the popup can't be created. A player who can open a
        // table is asked even without packs. After false the answer is never called, and the
        // caller must go on by itself.
        if (!OnGameAVManager.Instance.IsTalking || !Voice.CanOpenTable && Voice.GetCashPack() == null && Voice.GetAdsPack() == null
            || PopupController.Instance.CreateAndGetPopup(POPUPS.VOICE_REMATCH_POPUP) is not { } popup)
            return false;
        popup.GetComponent<VoiceRematchPopup>()!.Initialize(answer);
        PopupController.Instance.ShowPopup(popup);
        return true;
    }

    /// <summary>Shows the price anew: what the last game has cost may be heard of only now.</summary>
    public void OnPopupEnable() => Follow(Voice.Changed, SetVoiceRematchOption);

    public void Initialize(Action<bool> answer)
    {
        TW.StatsController.CountV2("popup", 1, "rematch_voice");
        answer_ = answer;
        // Draws the choice here because OnPopupEnable only follows later changes.
        SetVoiceRematchOption();
    }

    /// <summary>
    /// Shows one of three buttons: go on for free if a table can be opened, otherwise a clip or
    /// cash.
    /// </summary>
    private void SetVoiceRematchOption()
    {
        (voiceCashPack, voiceAdsPack) = (Voice.GetCashPack(), Voice.GetAdsPack());
        var isPaid = !Voice.CanOpenTable;
        // With both packs there, the last way of paying decides. With only a clip pack it is the
        // clip, even if cash was used last.
        var isForClip = voiceAdsPack != null && (DuzuCache.LastVoiceGamePurchaseType == PurchaseType.ADS || voiceCashPack == null);
        voiceContinue.Object.SetActive(!isPaid);
        voiceAd.Object.SetActive(isPaid && isForClip);
        voiceAd.Interactable = AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.VOICE_CHAT_REWARD);
        voiceCash.Object.SetActive(isPaid && !isForClip);
        // Without a cash pack the whole expression is null and the label stays empty.
        voiceCostText_.Text = $"{voiceCashPack?.PurchaseAmount[0]}";
    }

    private void Answer(bool talks)
    {
        Hide();
        answer_(talks);
    }

    private void OnVoiceChatFreeClick() => Answer(true);

    private void OnProceedWithoutVoiceClick()
    {
        TW.StatsController.CountV2("button", 1, "rematch_without_voice");
        Answer(false);
    }

    private void OnVoiceAdWatchClick(Button button)
    {
        TW.StatsController.CountV2("button", 1, "rematch_voice_ads");
        // Answers only when WatchClip calls back; until then the popup stays open.
        Voice.WatchClip(button, () => Answer(true));
    }

    private async Task OnVoiceCashPurchaseClick(Button button)
    {
        TW.StatsController.CountV2("button", 1, "rematch_voice_cash");
        // The pack is held in a local because Changed may replace the field during the wait. If
        // the purchase returns false, nothing is answered and the player can choose again.
        if (voiceCashPack is { } pack && await Voice.onPurchaseConfirmed(button, pack, isRematch: true)) Answer(true);
    }
}

/// <summary>Offers voice chat for a private table, for a clip, cash or money, in the popup that opens the table.</summary>
public sealed class VoiceChatPopup : Component
{
    [Bound] private Button WatchAds = null!, BuyWithCash = null!;
    [Bound] private Label CashValueTextV5 = null!;

    private static AVController Voice => AVController.Instance;
    /// <summary>
    /// Needs an OnlineStartPopUp on the same object, which decides whether a table may be started
    /// at all.
    /// </summary>
    private IStartUp StartUp => GetComponent<OnlineStartPopUp>()!;

    /// <summary>What the player has of voice chat: "3 tables left", or for how long.</summary>
    public static string BalanceText => Voice.IsFree ? LanguageManager.Instance.GetText("VOICE_FREE")
        : Voice.SecondsLeft is > 0 and var seconds
        ? LanguageManager.Instance.GetText("VOICE_TIME_LEFT", ("TIME", LobbyCard.TimeText(seconds)))
        : LanguageManager.Instance.GetText("VOICE_GAMES_LEFT", ("NUM", $"{Voice.VoiceChatInfo.balance.TablesLeft}"));

    /// <summary>
    /// Nothing in this class follows Changed, so it has to be called again when packs or clips
    /// change.
    /// </summary>
    public void InitializeCashValue()
    {
        CashValueTextV5.Text = $"{Voice.GetCashPack()?.PurchaseAmount[0]}";
        BuyWithCash.Object.SetActive(Voice.GetCashPack() != null);
        WatchAds.Object.SetActive(Voice.GetAdsPack() != null);
        WatchAds.Interactable = AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.VOICE_CHAT_REWARD);
    }

    private void OnWatchAds()
    {
        if (!StartUp.IsEligibleToStart()) return;
        TW.StatsController.CountV2("button", 1, "buy_with_ad_voice", "create_table");
        Voice.WatchClip(WatchAds);
    }

    private void OnBuyWithCash()
    {
        TW.StatsController.CountV2("button", 1, "buy_with_cash_voice", "create_table");
        // The checks stop at the first that fails: the start is looked at only when there is a
        // pack that the player can pay for.
        if (Voice.GetCashPack() is not { } pack || !AVController.CanPay(pack, isRematch: false) || !StartUp.IsEligibleToStart()) return;
        TW.StatsController.CountV2("popup", 1, "buy_with_cash_voice");
        // The callback keeps this pack, so a yes buys what the question named, even if
        // AVController offers another by then.
        ActionShowGenericPopup.Create("VOICE_CHAT", "VOICE_BUY_CONFIRM", () => OnConfirm(pack), OnCancel, twoButtons: true,
            bodyArgs: new() { ["NUM"] = $"{pack.PurchaseAmount[0]}" })
            .RunAction();
    }

    private void OnConfirm(VoicePack pack)
    {
        TW.StatsController.CountV2("button", 1, "buy_with_cash_voice", "yes");
        // A button callback can't be awaited, so the task is handed to Log.Watch, and its result
        // isn't used here.
        Log.Watch(Voice.onPurchaseConfirmed(BuyWithCash, pack, isRematch: false));
    }

    private static void OnCancel() => TW.StatsController.CountV2("button", 1, "buy_with_cash_voice", "no");

    private void OnOpenStore() => OpenStore("create_table");
    private void OnRechargeClicked() => OpenStore("recharge");

    private static void OpenStore(string source)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "buy_with_iap_voice", source);
        ActionShowPopup.Create(POPUPS.VOICE_STORE_POPUP).RunAction();
    }
}

public static partial class POPUPS
{
    public static readonly int VC_PERMISSION_POPUP = Add("Popups/Common/VCPermissionPopUp");
    public static readonly int VOICE_REMATCH_POPUP = Add("Popups/Game/VoiceRematchPopup");
    /// <summary>
    /// The second argument is spelled like the popup's class; the end of the path isn't, as it has
    /// a small v.
    /// </summary>
    public static readonly int VOICE_STORE_POPUP = Add("Popups/Lobby/voicePackStorePopup", "VoicePackStorePopup");
}
