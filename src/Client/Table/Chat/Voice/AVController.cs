/*
 * Decides who is offered voice chat, keeps the player's voice packs and balance, sells or grants
 * tables with voices, and asks for the microphone. The server's news reaches VoiceFeature, whose
 * rows and event methods hand it to AVController.SetVoiceChatInfo or UpdateBalance; these change
 * the shared VoiceChatInfo and then tell the listeners of Changed. Buying with cash and watching a
 * clip both wait for an answer, then raise the counts in that same balance by hand. The store
 * section and the settings switch read AVController afresh through their lambdas. Permission
 * questions run through popups and come back by callback.
 */
namespace Duzu;

/// <summary>What the player has of voice chat and can buy of it, and whether the game may use the microphone.</summary>
public sealed class AVController : AbstractController<AVController>
{
    /// <summary>
    /// The experiment's variant in which nobody pays. It is also above 1, so the same players pass
    /// the eligibility check.
    /// </summary>
    private const int FreeForAll = 5;

    /// <summary>
    /// Starts as a fresh record, so readers that come before the server's news find no null.
    /// SetVoiceChatInfo replaces it whole, while purchases and clips raise the counts inside its
    /// balance.
    /// </summary>
    public VoiceChatInfo VoiceChatInfo { get; private set; } = new();
    public News Changed { get; } = new();
    /// <summary>Told when a table was bought, or given for a clip, unless it's for a rematch. <see cref="Changed"/> has been told before.</summary>
    public News TableBought { get; } = new();

    private static int Variant => ExperimentController.Variant(ExperimentNames.VOICE_CHAT);
    /// <summary>
    /// Variants 0 and 1 leave the player without the offer; 2 and above give it, until
    /// TellUnavailable has been called.
    /// </summary>
    public bool IsEligibleForVoiceChat() => Variant > 1 && !isUnavailable_;
    /// <summary>
    /// Only TellUnavailable writes this, and nothing sets it back, so the offer stays withdrawn for
    /// as long as this controller lives.
    /// </summary>
    private bool isUnavailable_;

    /// <summary>Says that the server's voices can't be heard here: nobody is to pay for them.</summary>
    internal void TellUnavailable()
    {
        // Later calls end here, so the toast appears once however often the failure is reported.
        if (isUnavailable_) return;
        // Set before anyone is told, because listeners who ask again must already find the player
        // not eligible.
        isUnavailable_ = true;
        Toast.Show("VOICE_UNAVAILABLE");
        Changed.Tell();
        StoreController.Instance.Tell();
    }

    /// <summary>Whether the lobby tells of voice chat: only to players who are new to it and haven't tried it.</summary>
    public bool CanEnableVoiceChatFloatingIcon() => IsEligibleForVoiceChat() && !DuzuCache.FirstPrivateVoiceChatRoomCreated
        && DuzuCache.LoginSessionCountPostVC < 3
        && ExperimentController.Variant(ExperimentNames.DUZU_VOICE_CHAT_LOBBY_FLOW) > 1;
    /// <summary>Whether nobody needs to pay for voice chat.</summary>
    public bool IsFree => Variant == FreeForAll;

    /// <summary>
    /// Takes over the server's packs and balance. Packs are first reduced to one per PkgId: A, B,
    /// A2, where A and A2 share an id, becomes A2, B, since a group keeps the place of its first
    /// pack.
    /// </summary>
    public void SetVoiceChatInfo(VoiceChatInfo info)
    {
        // The last of two packs with one name counts.
        info.VoicePacks = [.. info.VoicePacks.GroupBy(pack => pack.PkgId).Select(packs => packs.Last())];
        // Must come before UpdateBalance, which writes into whatever VoiceChatInfo holds at that
        // moment.
        VoiceChatInfo = info;
        UpdateBalance(info.balance);
        // Only packs sold for money become products of the payment controller; cash and clip packs
        // are handled by this class.
        PaymentController.Instance.AddNewProduct(new()
        {
            packs = [.. GetStorePacks().Select(pack => new TW.ConfigItem
            {
                pkg_id = pack.PkgId, price = [.. pack.PurchaseAmount], image = "Art/mic", description_text = NameOf(pack),
            })],
        });
        StoreController.Instance.Tell();
    }

    /// <summary>
    /// The common way in for balances that come with the voice chat news, a receipt or granted
    /// rewards. Listeners are told after the change, so they read the new balance.
    /// </summary>
    public void UpdateBalance(VoiceChatBalanceInfo balance)
    {
        VoiceChatInfo.updateBalance(balance, Utils.MillisecondsNow());
        Changed.Tell();
    }

    /// <summary>
    /// Gives the first pack paid for in the given way, or null when there is none or the player
    /// isn't eligible. Callers need no check of their own for eligibility.
    /// </summary>
    private VoicePack? FindPack(PurchaseType kind) => IsEligibleForVoiceChat() ? VoiceChatInfo.VoicePacks.Find(pack => pack.PurchaseWith == kind) : null;
    public VoicePack? GetCashPack() => FindPack(PurchaseType.CASH);
    public VoicePack? GetAdsPack() => FindPack(PurchaseType.ADS);
    /// <summary>
    /// Unlike FindPack, this doesn't ask for eligibility; the store section does that in its
    /// IsThere.
    /// </summary>
    public List<VoicePack> GetStorePacks() => VoiceChatInfo.VoicePacks.FindAll(pack => pack.PurchaseWith == PurchaseType.MONEY);

    public static string PriceOf(VoicePack pack) => BundleController.PriceOf(pack.PkgId, pack.PurchaseAmount);
    /// <summary>The number of days that a pack lasts now.</summary>
    public static int DaysOf(VoicePack pack) => (int)(pack.RewardInDaysDiscounted > 0 ? pack.RewardInDaysDiscounted : pack.RewardInDaysActual);
    public static string NameOf(VoicePack pack) =>
        LanguageManager.Instance.GetText("VOICE_PACK", ("NUM", $"{DaysOf(pack)}"));

    public static string Days(int number) => LanguageManager.Instance.GetText("SUBSCRIPTION_DAYS", ("NUM", $"{number}"));

    /// <summary>
    /// Time that has run out counts as 0, never as a negative number. The division drops the rest:
    /// 1,999 milliseconds give 1, and 999 give 0, at which point time alone no longer opens a
    /// table.
    /// </summary>
    public long SecondsLeft => Math.Max(0, Utils.GetTimeRemaining(VoiceChatInfo.VoiceChatAvailableTime)) / 1000;
    /// <summary>Whether the player can open a table where friends talk.</summary>
    public bool CanOpenTable => IsFree || SecondsLeft > 0 || VoiceChatInfo.balance.TablesLeft > 0;

    /// <summary>Whether the player has the cash for a pack. If not, they are helped to get some.</summary>
    public static bool CanPay(VoicePack pack, bool isRematch)
    {
        // The pack needs at least one entry in PurchaseAmount; the first is the price in cash.
        var price = (long)pack.PurchaseAmount[0];
        if (PurchaseConfirmation.CanPay(ItemTypes.Cash, price, isRematch ? "rematch_voice_cash" : "voice_cash")) return true;
        TW.StatsController.CountV2("button", 1, "insufficient_cash_voice");
        return false;
    }

    /// <summary>Buys one table with cash.</summary>
    /// <returns>Whether the table was bought.</returns>
    public async Task<bool> onPurchaseConfirmed(Button button, VoicePack pack, bool isRematch)
    {
        // Stops before the server is asked when the cash is lacking; CanPay has by then counted
        // the failed attempt.
        if (!CanPay(pack, isRematch)) return false;
        // The count in bought is the one before this purchase, as it is raised only after a good
        // answer: with 3 bought, 3 is sent and the balance then says 4.
        var request = new PurchaseVoiceGame
        {
            packId = pack.PkgId, src = isRematch ? "rematch_voice_popup" : "bet_select_popup",
            price = (long)pack.PurchaseAmount[0], bought = VoiceChatInfo.balance.bought,
        };
        var answer = await Claim.Take<PurchaseWithGameCurrencyResponse>(button, "/inventory/purchaseWithGameCurrency", request, closes: false);
        TW.StatsController.CountV2("debug", 1, isRematch ? "quest_debug" : "voice_debug", "purchase_response", $"{answer != null}");
        // Without an answer nothing has changed here: purse, balance and listeners are left alone.
        if (answer == null) return false;
        if (answer.Coins == null) UserController.Instance.Purse.Pay(answer.coins, answer.cash);
        DuzuCache.LastVoiceGamePurchaseType = PurchaseType.CASH;
        // The answer isn't used to refresh the balance, so both counts are raised here, before
        // Changed lets listeners read them.
        VoiceChatInfo.balance.voice_game++;
        VoiceChatInfo.balance.bought++;
        Changed.Tell();
        if (!isRematch) TableBought.Tell();
        return true;
    }

    /// <summary>Shows a clip, which brings the player one table where friends talk.</summary>
    /// <param name="button">The button that waits until the table has been given.</param>
    /// <param name="watched">Called when the table has been given.</param>
    public void WatchClip(Button button, Action? watched = null) =>
        AdsController.Instance.ShowRewardedVideo(AdsController.RewardedPlacements.VOICE_CHAT_REWARD, () => Log.Watch(Collect(button, watched)),
            customParams: new() { ["voiceChat"] = "1" });

    /// <summary>
    /// Runs after the clip, as the callback of ShowRewardedVideo. The table is added to the balance
    /// only once the reward has been collected; a null answer leaves everything as it was.
    /// </summary>
    private async Task Collect(Button button, Action? watched)
    {
        if (await AdsController.Instance.Collect(button, closes: false) == null) return;
        DuzuCache.LastVoiceGamePurchaseType = PurchaseType.ADS;
        VoiceChatInfo.balance.games_creation_allowed_by_ads++;
        Changed.Tell();
        // A caller who passed a callback is told through that alone; TableBought is for clips
        // watched without one. Either way Changed comes first.
        if (watched == null) TableBought.Tell();
        watched?.Invoke();
    }

    public static bool IsMicPermissionGranted() => MicPermission == RuntimePermissionStatus.GRANTED;
    private static RuntimePermissionStatus MicPermission => RuntimePermissionController.Instance.GetPermissionStatus(RuntimePermission.MICRO_PHONE);

    /// <summary>
    /// Asks whether the game may use the microphone, after saying what for. A player who declines is asked again when they press the microphone's button.
    /// </summary>
    /// <param name="onCompleted">Called with whether the microphone may be used.</param>
    public static void CheckOrAskRequiredPermissions(Action<bool> onCompleted)
    {
        void Refuse() => onCompleted(false);
        void Ask() => RuntimePermissionController.Instance.AskPermission(RuntimePermission.MICRO_PHONE, (_, status) =>
        {
            if (status == RuntimePermissionStatus.GRANTED) onCompleted(true);
            else OnPermissionDenied(Refuse, "OKAY_TOKEN");
        });
        // Each status has its own path: granted answers at once, not asked and denied explain
        // before asking the system, and anything else can only be changed in the settings.
        switch (MicPermission)
        {
            case RuntimePermissionStatus.GRANTED: onCompleted(true); break;
            case RuntimePermissionStatus.NOT_ASKED: ActionShowVcPermissionPopup.Create(Ask, Decline).RunAction(); break;
            // Here a refusal reports false directly; only the first refusal, through Decline, is
            // recorded and followed by the second popup.
            case RuntimePermissionStatus.DENIED: ActionShowVcPermissionPopup.Create(Ask, Refuse).RunAction(); break;
            default: OnPermissionDenied(OpenSettings, "GOTO_SETTINGS"); break;
        }

        // Said once, not each time.
        void Decline()
        {
            RuntimePermissionController.Instance.Decline(RuntimePermission.MICRO_PHONE);
            OnPermissionDenied(Refuse, "OKAY_TOKEN");
        }

        void OpenSettings()
        {
            TW.StatsController.CountV2("button", 1, "voice_settings");
            // The callback is handed on, so the answer comes from the visit to the settings and
            // not from this popup.
            RuntimePermissionController.Instance.OpenPermissionSettings(onCompleted);
        }
    }

    /// <summary>
    /// The primary button runs onComplete, which either reports the refusal or opens the settings;
    /// the button's text has to match that choice.
    /// </summary>
    private static void OnPermissionDenied(Action onComplete, string primaryButtonText)
    {
        static void Count(string what) => TW.StatsController.CountV2("popup", 1, "voice_permission_denied", what);
        Count("show");
        ActionShowGenericPopup.Create("VOICE_PERMISSION", "VOICE_PERMISSION_DENIED_ENABLE_IN_SETTINGS", () =>
        {
            onComplete();
            Count("hide");
        }, () => Count("hide"), primaryButtonText, showClose: true, secondaryActionOnClose: true).RunAction();
    }
}

/// <summary>Asks whether the game may use the microphone.</summary>
public sealed class ActionShowVcPermissionPopup : AbstractAction
{
    private Action mPrimaryAction = null!, mSecondaryAction = null!;

    public static ActionShowVcPermissionPopup Create(Action primary, Action secondary) => new() { mPrimaryAction = primary, mSecondaryAction = secondary };
    public override bool IsQueueable() => true;
    public override void ForceStop() { }

    public override void Start()
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.VC_PERMISSION_POPUP) is { } popup)
        {
            // The buttons get their actions before the popup is shown, so none can be pressed
            // without one.
            popup.GetComponent<VCPermissionPopUp>()!.SetButtonActions(mPrimaryAction, mSecondaryAction);
            PopupController.Instance.ShowPopup(popup);
        }
        // The action ends as soon as the popup is up, or when none could be made. It doesn't wait
        // for the player, whose choice arrives through the two button actions.
        OnComplete();
    }
}

/// <summary>
/// Connects voice chat to the rest of the game: settings, store, server news, login, lobby and
/// purchases. It holds no state of its own per player and passes work on to the controllers.
/// </summary>
public sealed class VoiceFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        microphoneSwitch_,
        voiceSection_,
        new Told<VoiceChatInfo>("voiceChatInfo", info => AVController.Instance.SetVoiceChatInfo(info)),
        new AtTable<RoomJoinAckPacket>(table =>
        {
            OnGameAVManager.Instance.SocialOnRoomJoin(table);
            OnGameAVManager.Instance.StartRoutine(OnGameAVManager.Instance.AskAtTable());
        }),
        new AtTable<BootCollectPacket>(table => OnGameAVManager.Instance.SocialOnGameStart(table)),
        new AtTable<RematchAckPacket>(table => OnGameAVManager.Instance.TakeRematch(table)),
        new AtTable<SelfMuteUpdateAckPacket>(news => OnGameAVManager.Instance.processSelfMuteUpdateStatePacket(news)),
        new Hears<VoiceBanNews>(ban => OnGameAVManager.Instance.OnBanned(ban)),
    ];

    public override bool WantsVoices => OnGameAVManager.Instance.IsWanted;
    public override bool AskToTalkOn(Action<bool> answer) => VoiceRematchPopup.Ask(answer);

    public override void OnLogin(UserGetResponse answer)
    {
        // Offline players neither enter voice rooms nor use up one of the logins during which the
        // lobby icon may show: that icon needs a count below 3, so 2 still passes and 3 doesn't.
        if (!answer.OfflineUser)
        {
            VoiceRoomController.Instance.Take(answer.user.Part<VoiceRoomLogin>());
            if (AVController.Instance.IsEligibleForVoiceChat()) DuzuCache.LoginSessionCountPostVC++;
        }
        // Set for offline players too. It looks the manager up at each question, and a missing
        // manager means nobody is talking.
        ApplicationController.Instance.Talks = () => OnGameAVManager.NullableInstance?.IsTalking == true;
    }

    public override void OnLobby(LobbyComponent lobby)
    {
        // Who has the day's tasks already has enough to look at.
        lobby.VoiceFloatingIcon.SetActive(AVController.Instance.CanEnableVoiceChatFloatingIcon()
            && !LobbyEntries.Ask(LobbyEntries.Find("daily_challenge").IsThere));
        if (lobby.VoiceFloatingIcon.ActiveSelf) TW.StatsController.CountV2("debug", 1, "floating_voice_icon");
        OpenRoomsAtOnce(UserController.Instance);
    }

    /// <summary>Opens the voice rooms, where the server wants that, when the login has come after the lobby.</summary>
    public override void AfterLogin(UserController user)
    {
        if (SceneController.Instance.IsLobbyLoaded()) OpenRoomsAtOnce(user);
    }

    /// <summary>Opens the voice rooms at once, where the server wants that.</summary>
    private static void OpenRoomsAtOnce(UserController user)
    {
        // Both the lobby and a late login come through here. The pending mark is cleared before
        // the rooms are tried, so the request is used up even when no voice room is present.
        if (!user.ForceVcrLaunchPending) return;
        user.ClearForceVcrLaunch();
        if (VoiceRoomController.IsVoiceRoomPresent()) VoiceRoomController.Instance.TryOpenVoiceRooms();
    }

    /// <summary>
    /// Only counts the purchase, by whether a popup for starting a game is open. The new balance
    /// arrives through OnReceipt or OnGranted.
    /// </summary>
    public override void OnPurchase(PurchaseResult result)
    {
        if (result.rewardType != "voice_time") return;
        var isAtStart = PopupController.Instance.IsActive(POPUPS.ONLINE_GAME_POPUPV4) || PopupController.Instance.IsActive(POPUPS.ONLINE_GAME_NEW_POPUP);
        TW.StatsController.CountV2("popup", 1, "congratulations_voice", isAtStart ? "1" : "2");
    }

    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        if (receipt.Part<VoiceReceipt>().voiceChatBalanceInfo is { } balance) AVController.Instance.UpdateBalance(balance);
    }

    public override void OnGranted(DuzuRewards rewards)
    {
        if (rewards.voicePacks?.voice_pack?.voiceChatBalanceInfo is { } balance) AVController.Instance.UpdateBalance(balance);
    }

    /// <summary>
    /// One section serves the whole run, so everything that can change is a lambda, asked anew.
    /// Usual is filled only for a pack with discounted days: with 7 actual and 10 discounted, the
    /// title says 10 and Usual says 7; without a discount, the title says 7 and Usual is empty.
    /// </summary>
    private static readonly StoreSection voiceSection_ = new()
    {
        Name = "voice", Tab = StoreSectionType.Cash, CardView = "Widgets/BuyPopupCardnew", Order = 2, Token = "VOICE_CHAT",
        IsThere = () => AVController.Instance.IsEligibleForVoiceChat() && !AVController.Instance.IsFree, SecondsLeft = () => AVController.Instance.SecondsLeft,
        GetCardsData = () => AVController.Instance.GetStorePacks().Select(pack => new StoreFeatureCardData
        {
            title = AVController.Days(AVController.DaysOf(pack)), Usual = pack.RewardInDaysDiscounted > 0 ? $"{pack.RewardInDaysActual}" : "",
            Picture = "Art/voice-room",
            pkgId = pack.PkgId, price = AVController.PriceOf(pack), OnCardClicked = _ => VoicePackStoreCard.Buy(pack, "purchase"),
        }),
        Opened = () =>
        {
            foreach (var pack in AVController.Instance.GetStorePacks()) TW.StatsController.CountV2("debug", 1, "store", "", "voice", "", pack.PkgId);
        },
    };

    private static readonly SettingSwitch microphoneSwitch_ = new()
    {
        Name = "microphone", Picture = () => "Art/mic", Token = () => "MICROPHONE_SETTINGS", IsThere = () => AVController.Instance.IsEligibleForVoiceChat(),
        IsOn = AVController.IsMicPermissionGranted,
        Set = on =>
        {
            // The permission is set first, because switching on then tries to activate the
            // player's voice. Switching off presses the microphone's button only if the microphone
            // is open, so a closed one is left alone.
            RuntimePermissionController.Instance.SetPermission(RuntimePermission.MICRO_PHONE, on);
            if (on) OnGameAVManager.Instance.TryActivateVoiceForSelf();
            else if (OnGameAVManager.Instance.IsMicrophoneOpen) OnGameAVManager.Instance.OnMicrophonePressed();
            return Task.CompletedTask;
        },
    };
}
