/*
 * Lets a player allow the microphone, buy more voice chat and choose whether friends talk at a
 * private table. Ticking the box without a balance sets waits_ and opens the store; the store buys
 * or earns through the payment, ads and voice controllers. AVController.Changed reports the new
 * balance both to the store, which rebuilds itself, and to VoiceChatPopup, which then ticks the
 * box and hides the store. The choice leaves this code through OnGameAVManager.IsWanted. Both
 * listeners subscribe when enabled and unsubscribe when disabled.
 */
namespace Duzu;

/// <summary>The player decides whether the game may use the microphone.</summary>
public sealed class VCPermissionPopUp : PopupBase
{
    public Action Granted { get; set; } = static () => { };

    private void OnPrimaryClicked()
    {
        TW.StatsController.CountV2("button", 1, "enable_microphone");
        // Stored before Granted runs, so the callback already reads the permission as given.
        DuzuCache.MicrophoneAllowed = true;
        Hide();
        Granted();
    }

    /// <summary>
    /// Declining leaves MicrophoneAllowed as it was and doesn't call Granted, so whoever opened the
    /// popup hears nothing through that callback.
    /// </summary>
    private void OnSecondaryClicked()
    {
        TW.StatsController.CountV2("button", 1, "skip_voice_permission");
        Hide();
    }
}

/// <summary>More voice chat: for a clip, for cash, or for money.</summary>
public sealed class VoicePackStorePopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Balance = null!, CashPrice = null!;
    [Bound] private Button WatchButton = null!;
    [Bound] private SceneObject Packs = null!;
    [Bound] private Button Pack = null!;
    /// <summary>
    /// The copies made by the last Rebuild, kept apart from the template Pack so that the next one
    /// destroys only them.
    /// </summary>
    private readonly List<Button> packs_ = [];

    private static AVController Voice => AVController.Instance;

    public void OnPopupEnable()
    {
        // Subscribed before the refresh is requested, so that a change it brings reaches Rebuild.
        // The direct call fills the popup meanwhile with what is known already.
        Voice.Changed += Rebuild;
        Rebuild();
        // A sale may have begun or ended since.
        Log.Watch(Voice.Refresh());
    }

    public void OnPopupDisable()
    {
        // The controller may be gone when the popup closes; then there is nothing to unsubscribe
        // from.
        if (AVController.NullableInstance is { } voice) voice.Changed -= Rebuild;
    }

    private void Rebuild()
    {
        var info = Voice.VoiceChatInfo;
        Balance.UpdateTextAndRefresh(VoiceChatPopup.BalanceText);
        CashPrice.Text = $"{info.cash}";
        WatchButton.Interactable = AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.VOICE_CHAT_REWARD);
        // Rebuild runs again with every change, so without this each run would add the same packs
        // once more.
        foreach (var old in packs_) old.Object.Destroy();
        packs_.Clear();
        foreach (var pack in info.packs)
        {
            var button = Views.Copy(Pack, Packs);
            button.Object.FindDeep("Days")!.GetComponent<Label>()!.UpdateTextAndRefresh(AVController.Days(pack.days));
            // A pack with usualDays 0 has no larger or smaller usual amount to compare with, so
            // its line is hidden.
            button.Object.FindDeep("UsualLine")!.SetActive(pack.usualDays > 0);
            button.Object.FindDeep("Usual")!.GetComponent<Label>()!.UpdateTextAndRefresh(AVController.Days(pack.usualDays));
            button.Object.FindDeep("Money")!.GetComponent<Label>()!.Text = BundleController.PriceOf(pack.pkgId, pack.price);
            // The loop variable is new in each round, so each button buys its own pack even though
            // the handler runs long after the loop.
            button.Clicked += () => PaymentController.Instance.Purchase(pack.pkgId, "voicePackStoreCard");
            packs_.Add(button);
        }
    }

    /// <summary>
    /// Nothing is added to the balance here: the callback only asks the controller to refresh it.
    /// </summary>
    private void OnWatchAds() => AdsController.Instance.ShowRewardedVideo(AdsController.RewardedPlacements.VOICE_CHAT_REWARD, () => Log.Watch(Voice.Refresh()));

    private void OnBuyWithCash(Button button)
    {
        // Read once, so that the check, the popup for missing cash and the question to the player
        // all name the same price. BuyGame runs only from the confirmation's callback.
        var price = Voice.VoiceChatInfo.cash;
        if (UserController.Instance.IsInsufficientCurrency(ItemTypes.Cash, price)) ActionShowInsufficientFundsPopup.Create(ItemTypes.Cash, price, false, "voice_cash").RunAction();
        else ActionShowGenericPopup.Create("VOICE_CHAT", "VOICE_BUY_CONFIRM", () => Log.Watch(Voice.BuyGame(button)), twoButtons: true, bodyArgs: new() { ["NUM"] = $"{price}" }).RunAction();
    }
}

/// <summary>In the popup that opens a private table: whether friends are to talk there.</summary>
public sealed class VoiceChatPopup : Component
{
    [Bound] private Toggle VoiceTick = null!;
    [Bound] private Label VoiceValidText = null!;
    /// <summary>The player wanted to talk, and had nothing left for it.</summary>
    private bool waits_;

    /// <summary>"3 tables left", or for how long.</summary>
    public static string BalanceText => AVController.Instance.VoiceChatInfo.isFree ? LanguageManager.Instance.GetText("VOICE_FREE")
        : AVController.Instance.SecondsLeft is > 0 and var seconds
        ? LanguageManager.Instance.GetText("VOICE_TIME_LEFT", new Dictionary<string, string> { ["TIME"] = Utils.FormatTwoTime(seconds).Trim() })
        : LanguageManager.Instance.GetText("VOICE_GAMES_LEFT", new Dictionary<string, string> { ["NUM"] = $"{AVController.Instance.VoiceChatInfo.games}" });

    protected override void OnCreated() => VoiceTick.Changed += OnTicked;

    protected override void OnEnabled()
    {
        // Each opening starts without voice: the wish, the tick and waits_ are all reset, so a
        // choice made for an earlier table doesn't carry over.
        OnGameAVManager.Instance.IsWanted = false;
        Object.SetActive(AVController.Instance.IsEligibleForVoiceChat());
        VoiceTick.SetSilently(waits_ = false);
        AVController.Instance.Changed += OnBalanceChanged;
        ShowBalance();
        // A time balance runs down without any purchase or event, so the text is redrawn
        // repeatedly until OnDisabled cancels it.
        Schedule(ShowBalance, 1, 1);
    }

    protected override void OnDisabled()
    {
        CancelAll();
        if (AVController.NullableInstance is { } voice) voice.Changed -= OnBalanceChanged;
    }

    private void ShowBalance() => VoiceValidText.UpdateTextAndRefresh(BalanceText);

    private void OnBalanceChanged()
    {
        ShowBalance();
        // Only a player who was sent to the store gets the box ticked, and only once the balance
        // suffices. A change that isn't enough leaves waits_ set for the next one.
        if (!waits_ || !AVController.Instance.CanOpenTable) return;
        // Cleared so that later changes don't tick the box again after the player has unticked it.
        waits_ = false;
        // Set silently, so OnTicked neither counts this as a click nor plays its sound; that is
        // why IsWanted has to be assigned here as well.
        VoiceTick.SetSilently(OnGameAVManager.Instance.IsWanted = true);
        PopupController.Instance.HidePopup(POPUPS.VOICE_STORE_POPUP);
    }

    private void OnTicked(bool isOn)
    {
        // Counted before the balance is checked, so a tick that is refused below still counts as
        // "checked".
        TW.StatsController.CountV2("button", 1, "enable_voice", isOn ? "checked" : "unchecked");
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        if (isOn && !AVController.Instance.CanOpenTable)
        {
            // isOn is lowered together with the box, so the last line stores false. With 0 games
            // and no time left, for instance, a tick ends as unticked, waits_ true and IsWanted
            // false until OnBalanceChanged turns them round.
            VoiceTick.SetSilently(isOn = false);
            waits_ = true;
            ActionShowPopup.Create(POPUPS.VOICE_STORE_POPUP).RunAction();
        }
        OnGameAVManager.Instance.IsWanted = isOn;
    }
}

public static partial class POPUPS
{
    /// <summary>
    /// Add turns a layout path into the number by which a popup is shown or hidden, as
    /// VOICE_STORE_POPUP is above.
    /// </summary>
    public static readonly int VC_PERMISSION_POPUP = Add("Popups/Game/VCPermissionPopUp");
    public static readonly int VOICE_STORE_POPUP = Add("Popups/Lobby/VoicePackStorePopup");
}
