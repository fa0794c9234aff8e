namespace Duzu;

/// <summary>The player decides whether the game may use the microphone.</summary>
public sealed class VCPermissionPopUp : PopupBase
{
    public Action Granted { get; set; } = static () => { };

    private void OnPrimaryClicked()
    {
        TW.StatsController.CountV2("button", 1, "enable_microphone");
        RuntimePermissionController.SetPermission(RuntimePermission.MICRO_PHONE, true);
        Hide();
        Granted();
    }

    private void OnSecondaryClicked()
    {
        TW.StatsController.CountV2("button", 1, "skip_voice_permission");
        Hide();
        var isFirst = RuntimePermissionController.GetPermissionStatus(RuntimePermission.MICRO_PHONE) == RuntimePermissionStatus.NOT_ASKED;
        RuntimePermissionController.SetPermission(RuntimePermission.MICRO_PHONE, false);
        // Once is enough to know where it can be changed.
        if (isFirst) ActionShowGenericPopup.Create("VOICE_PERMISSION", "VOICE_PERMISSION_DENIED_ENABLE_IN_SETTINGS").RunAction();
    }
}

/// <summary>More voice chat: for a clip, for cash, or for money.</summary>
public sealed class VoicePackStorePopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Balance = null!, CashPrice = null!;
    [Bound] private Button WatchButton = null!, CashButton = null!;
    [Bound] private SceneObject Packs = null!;
    [Bound] private Button Pack = null!;
    private readonly List<Button> packs_ = [];

    private static AVController Voice => AVController.Instance;

    public void OnPopupEnable()
    {
        Voice.Changed += Rebuild;
        Rebuild();
    }

    public void OnPopupDisable()
    {
        if (AVController.NullableInstance is { } voice) voice.Changed -= Rebuild;
    }

    private void Rebuild()
    {
        Balance.UpdateTextAndRefresh(VoiceChatPopup.BalanceText);
        CashPrice.Text = $"{Voice.GetCashPack()?.PurchaseAmount[0]}";
        CashButton.Interactable = Voice.GetCashPack() != null;
        WatchButton.Interactable = Voice.GetAdsPack() != null && AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.VOICE_CHAT_REWARD);
        foreach (var old in packs_) old.Object.Destroy();
        packs_.Clear();
        foreach (var pack in Voice.GetStorePacks())
        {
            var button = Views.Copy(Pack, Packs);
            button.Object.FindDeep("Days")!.GetComponent<Label>()!.UpdateTextAndRefresh(AVController.Days(AVController.DaysOf(pack)));
            button.Object.FindDeep("UsualLine")!.SetActive(pack.RewardInDaysDiscounted > 0);
            button.Object.FindDeep("Usual")!.GetComponent<Label>()!.UpdateTextAndRefresh(AVController.Days((int)pack.RewardInDaysActual));
            button.Object.FindDeep("Money")!.GetComponent<Label>()!.Text = AVController.PriceOf(pack);
            button.Clicked += () =>
            {
                TW.StatsController.CountV2("button", 1, "buy_with_iap_voice", "purchase_store", pack.PkgId, pack.VoiceTime);
                PaymentController.Instance.Purchase(pack.PkgId, "voicePackStoreCard");
            };
            packs_.Add(button);
        }
    }

    private void OnWatchAds(Button button)
    {
        TW.StatsController.CountV2("button", 1, "buy_with_ad_voice", "create_table");
        Voice.WatchClip(button);
    }

    private void OnBuyWithCash(Button button)
    {
        TW.StatsController.CountV2("button", 1, "buy_with_cash_voice", "create_table");
        if (Voice.GetCashPack() is not { } pack) return;
        ActionShowGenericPopup.Create("VOICE_CHAT", "VOICE_BUY_CONFIRM", () =>
        {
            TW.StatsController.CountV2("button", 1, "buy_with_cash_voice", "yes");
            Log.Watch(Voice.onPurchaseConfirmed(button, pack, isRematch: false));
        }, () => TW.StatsController.CountV2("button", 1, "buy_with_cash_voice", "no"), twoButtons: true, bodyArgs: new() { ["NUM"] = $"{pack.PurchaseAmount[0]}" }).RunAction();
    }
}

/// <summary>
/// Before another game at a table where friends talk: whether they go on talking, and what that costs. It is offered for what the player
/// has paid with before.
/// </summary>
public sealed class VoiceRematchPopup : PopupBase
{
    [Bound] private Button TalkButton = null!, WatchButton = null!, CashButton = null!;
    [Bound] private Label CashPrice = null!;
    private Action<bool> answer_ = null!;

    private static AVController Voice => AVController.Instance;

    /// <returns>False when there is nothing to choose.</returns>
    public static bool Ask(Action<bool> answer)
    {
        if (!OnGameAVManager.Instance.IsTalking || !Voice.CanOpenTable && Voice.GetCashPack() == null && Voice.GetAdsPack() == null || PopupController.Instance.CreateAndGetPopup(POPUPS.VOICE_REMATCH_POPUP) is not { } popup) return false;
        popup.GetComponent<VoiceRematchPopup>()!.Initialize(answer);
        PopupController.Instance.ShowPopup(popup);
        return true;
    }

    public void Initialize(Action<bool> answer)
    {
        var (cash, clip) = (Voice.GetCashPack(), Voice.GetAdsPack());
        TW.StatsController.CountV2("popup", 1, "rematch_voice");
        answer_ = answer;
        var isPaid = !Voice.CanOpenTable;
        var isForClip = clip != null && (Voice.LastVoiceGamePurchaseType == PurchaseType.ADS || cash == null);
        TalkButton.Object.SetActive(!isPaid);
        WatchButton.Object.SetActive(isPaid && isForClip);
        WatchButton.Interactable = AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.VOICE_CHAT_REWARD);
        CashButton.Object.SetActive(isPaid && !isForClip);
        CashPrice.Text = $"{cash?.PurchaseAmount[0]}";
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
        Voice.WatchClip(button, () => Answer(true));
    }

    private async Task OnVoiceCashPurchaseClick(Button button)
    {
        TW.StatsController.CountV2("button", 1, "rematch_voice_cash");
        if (Voice.GetCashPack() is { } pack && await Voice.onPurchaseConfirmed(button, pack, isRematch: true)) Answer(true);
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
    public static string BalanceText => AVController.Instance.IsFree ? LanguageManager.Instance.GetText("VOICE_FREE")
        : AVController.Instance.SecondsLeft is > 0 and var seconds
        ? LanguageManager.Instance.GetText("VOICE_TIME_LEFT", new Dictionary<string, string> { ["TIME"] = Utils.FormatTwoTime(seconds).Trim() })
        : LanguageManager.Instance.GetText("VOICE_GAMES_LEFT", new Dictionary<string, string> { ["NUM"] = $"{AVController.Instance.VoiceChatInfo.balance.TablesLeft}" });

    protected override void OnCreated() => VoiceTick.Changed += OnTicked;

    protected override void OnEnabled()
    {
        OnGameAVManager.Instance.IsWanted = false;
        Object.SetActive(AVController.Instance.IsEligibleForVoiceChat());
        VoiceTick.SetSilently(waits_ = false);
        AVController.Instance.Changed += OnBalanceChanged;
        ShowBalance();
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
        if (!waits_ || !AVController.Instance.CanOpenTable) return;
        waits_ = false;
        VoiceTick.SetSilently(OnGameAVManager.Instance.IsWanted = true);
        PopupController.Instance.HidePopup(POPUPS.VOICE_STORE_POPUP);
    }

    private void OnTicked(bool isOn)
    {
        TW.StatsController.CountV2("button", 1, "enable_voice", isOn ? "checked" : "unchecked");
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        if (isOn && !AVController.Instance.CanOpenTable)
        {
            VoiceTick.SetSilently(isOn = false);
            waits_ = true;
            ActionShowPopup.Create(POPUPS.VOICE_STORE_POPUP).RunAction();
        }
        OnGameAVManager.Instance.IsWanted = isOn;
    }
}

public static partial class POPUPS
{
    public static readonly int VC_PERMISSION_POPUP = Add("Popups/Game/VCPermissionPopUp");
    public static readonly int VOICE_REMATCH_POPUP = Add("Popups/Game/VoiceRematchPopup");
    public static readonly int VOICE_STORE_POPUP = Add("Popups/Lobby/VoicePackStorePopup");
}
