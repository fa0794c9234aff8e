namespace Duzu;

/// <summary>
/// The lucky wheels, as the server has last told of them. The server draws a prize before the wheel turns, and keeps it until it's collected.
/// </summary>
public sealed class LuckySpinnerController : AbstractController<LuckySpinnerController>
{
    public const string Clips = AdsController.RewardedPlacements.LUCKY_SPINNER;

    public static readonly SpinnerType[] Wheels = [SpinnerType.normalSpinner, SpinnerType.goldSpinner];

    private long toldAt_;
    private LobbyTurn? prize_;

    public LuckySpinnerUserData LuckySpinnerUserData { get; private set; } = new();
    private Dictionary<SpinnerType, LuckySpinner> LuckySpinnerConfig = [];
    private bool isLuckySpinnerEnabled;
    /// <summary>Whether a clip has brought a turn that the server doesn't count.</summary>
    private bool isSpinnerAvailable_;
    /// <summary>How often the player has turned the free wheel in this session.</summary>
    private int turned_;
    public News Changed { get; } = new();

    protected override void Initialize() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);

    private void OnPurchase(string pack, bool isBought)
    {
        if (pack == GoldPack) Log.Watch(OnCollectLuckySpinnerReward());
    }

    private static int Level => UserController.GetCurrentUser()?.Level ?? 0;
    private WheelConfig? ConfigOf(SpinnerType type) => LuckySpinnerConfig.GetValueOrDefault(type)?.GetWheelConfig(Level);
    public WheelReward[] FieldsOf(SpinnerType type) => ConfigOf(type)?.wheelReward ?? [];
    /// <summary>The pack that sells a golden turn.</summary>
    public string GoldPack => ConfigOf(SpinnerType.goldSpinner)?.pkgId ?? "";
    public double[] GoldPrice => ConfigOf(SpinnerType.goldSpinner) is { amount.Length: > 0 } wheel ? wheel.amount : [0];
    /// <summary>How many online games bring another turn.</summary>
    public int TaskCount => LuckySpinnerConfig.GetValueOrDefault(SpinnerType.normalSpinner)?.taskCount ?? 0;
    public int LevelToUnlock => LuckySpinnerConfig.GetValueOrDefault(SpinnerType.normalSpinner)?.wheelConfigs.FirstOrDefault()?.minLevel ?? 0;

    /// <param name="config">By the wheels' names. Wheels of unknown names are left out.</param>
    public void LoadConfigAction(JSONNode config)
    {
        if (!config.IsObject)
        {
            CountMissingConfig(nameof(LoadConfigAction));
            return;
        }
        LuckySpinnerConfig = config.Entries.Where(wheel => Enum.IsDefined(typeof(SpinnerType), wheel.Key))
            .ToDictionary(wheel => Enum.Parse<SpinnerType>(wheel.Key), wheel => Records.Read<LuckySpinner>(wheel.Value));
        OfferGold();
        Changed.Tell();
    }

    /// <param name="where">Who has missed it.</param>
    internal static void CountMissingConfig(string where) => TW.StatsController.CountV2("debug", 1, "lucky_spinner", "free_spinner", "no_config", where);

    /// <summary>Updates prizes that have changed while the game was open.</summary>
    /// <param name="brackets">By the wheels' names; for each bracket the fields that are others now, by their numbers.</param>
    public void MergeRefreshRewardData(JSONNode brackets)
    {
        foreach (var (type, wheel) in LuckySpinnerConfig) MergeSpinnerBrackets(wheel, brackets[$"{type}"]);
        Changed.Tell();
    }

    private static void MergeSpinnerBrackets(LuckySpinner wheel, JSONNode brackets)
    {
        foreach (var (bracket, fields) in wheel.wheelConfigs.Zip(brackets))
            foreach (var (index, field) in fields.Entries)
                if (int.TryParse(index, out var i) && i >= 0 && i < bracket.wheelReward.Length && field["resolvedReward"].Exists)
                    bracket.wheelReward[i].resolvedReward = field["resolvedReward"];
    }

    public void SetLuckySpinnerAvailable(bool isAvailable) => isLuckySpinnerEnabled = isAvailable;

    /// <summary>Registers the golden wheel's packs, also those of the levels to come.</summary>
    private void OfferGold() =>
        PaymentController.Instance.AddNewProduct(new()
        {
            packs = [.. (LuckySpinnerConfig.GetValueOrDefault(SpinnerType.goldSpinner)?.wheelConfigs ?? []).Where(wheel => wheel.pkgId.Length > 0)
                .DistinctBy(wheel => wheel.pkgId).Select(wheel => new TW.ConfigItem
                {
                    pkg_id = wheel.pkgId, price = wheel.amount is { Length: > 0 } amount ? [.. amount] : [0], image = "Art/ticket-spin-gold",
                    description_text = LanguageManager.Instance.GetText("GOLD_TURN_TOKEN"),
                })],
        });

    public void SetLuckySpinnerUserData(LuckySpinnerUserData data)
    {
        (LuckySpinnerUserData, toldAt_) = (data, Utils.MillisecondsNow());
        _TWSDK.NotificationHelper.QueueLocalNotification("LS_LUCKY_WHEEL_TEXT", "SPINNER_REMINDER",
            IsLuckySpinnerEnabled ? _TWSDK.NotificationHelper.UntilPolite(GetSpinnerRemaingTime()) : 0, "lucky_spinner_notification", "lucky_spinner");
        Changed.Tell();
    }

    /// <summary>Asks the server how the wheels stand. The same request collects a prize when it names a wheel; this one names none.</summary>
    public async Task OnCollectLuckySpinnerReward()
    {
        var answer = await Server.Learn<CollectedSpin>("/user/onCollectLuckySpinnerReward", Use(SpinnerType.none));
        if (answer.Success) SetLuckySpinnerUserData(answer.Payload!.luckySpinnerUserData);
        else TW.StatsController.CountV2("debug", 1, "luckyspinner_response", "collect_response_false", $"{answer.ErrorCode}", answer.ErrorMessage ?? "");
    }

    private UseSpinner Use(SpinnerType type) => new() { spinnerType = $"{type}", turned = LuckySpinnerUserData.turned };

    private static bool IsSwitchedOn => ExperimentController.Variant(ExperimentNames.LUCKY_SPINNER) > 1;
    public bool IsLuckySpinnerEnabled => IsSwitchedOn && isLuckySpinnerEnabled && LuckySpinnerConfig.Count > 0 && !IsLocked;
    /// <summary>Whether the wheels' level is still to come for the player.</summary>
    public bool IsLocked => IsSwitchedOn && Level < LevelToUnlock;

    private long SecondsLeft(long milliseconds) => (Math.Max(0, milliseconds - (Utils.MillisecondsNow() - toldAt_)) + 999) / 1000;

    /// <summary>Seconds until the free turn.</summary>
    public long GetSpinnerRemaingTime() => SecondsLeft(LuckySpinnerUserData.spinnerTimer);
    /// <summary>Seconds until another golden turn can be bought.</summary>
    public long GetSpinnerRemaingTimeGoldSpinner() => SecondsLeft(LuckySpinnerUserData.spinnerTimerLeftForGold);

    public bool HasPrize(SpinnerType type) => LuckySpinnerUserData.WonOn(type).Exists;
    public int TurnsOn(SpinnerType type) =>
        type == SpinnerType.goldSpinner
            ? LuckySpinnerUserData.goldSpinner
            : Math.Max(LuckySpinnerUserData.tasks.istaskCompleted || isSpinnerAvailable_ ? 1 : 0,
                LuckySpinnerUserData.freeSpinner + (LuckySpinnerUserData.spinnerTimer > 0 && GetSpinnerRemaingTime() == 0 ? 1 : 0));

    /// <summary>Whether there is something to do at the wheel now.</summary>
    public bool CanEnableNormalSpinner => HasPrize(SpinnerType.normalSpinner) || TurnsOn(SpinnerType.normalSpinner) > 0;
    /// <summary>
    /// Whether the golden wheel is shown first: always in one variant, otherwise when it has a prize, or the free wheel has nothing to offer.
    /// </summary>
    public bool GoldSpinnerEnabled =>
        ExperimentController.Variant(ExperimentNames.LUCKY_SPINNER_ENHANCEMENT) == 2 || HasPrize(SpinnerType.goldSpinner)
            || !CanEnableNormalSpinner;

    /// <returns>Null when the server refuses; the player has been told.</returns>
    public async Task<LuckySpinnerResponse?> OnLuckySpinnerSpins(SpinnerType type)
    {
        var answer = await Claim.Ask<LuckySpinnerResponse>("/user/onLuckySpinner", Use(type));
        if (type == SpinnerType.normalSpinner && answer.ErrorCode != NetworkController.RETURN_CODE_HOST_UNREACHABLE) isSpinnerAvailable_ = false;
        TW.StatsController.CountV2("button", 1, "spin_now", $"{type}", answer.Success ? "" : $"{answer.ErrorCode}");
        if (answer.Success)
        {
            if (type == SpinnerType.normalSpinner) turned_++;
            SetLuckySpinnerUserData(answer.Payload!.luckySpinnerUserData);
            return answer.Payload;
        }
        TW.StatsController.CountV2("debug", 1, "luckyspinner_response", "onLuckyspinner_response_false", $"{answer.ErrorCode}", "OnLuckySpinnerError");
        Claim.Explain(answer);
        // Perhaps it was turned on another device. Nobody waits for that.
        Log.Watch(OnCollectLuckySpinnerReward());
        return null;
    }

    /// <summary>Shows what was won, with the button that collects it.</summary>
    public void CheckAndShowCongratualionLayer(SpinnerType type)
    {
        var prize = TokkaraPassReward.DeserializeBulk(LuckySpinnerUserData.WonOn(type));
        TW.StatsController.CountV2("popup", 1, "lucky_spin_reward", "show", $"{type}");
        var option = new UnCollectedRewardPopupUIOption
        {
            titleToken = "SPINNER_WON",
            audioName = prize.Exists(reward => !reward.IsMoney) ? SOUNDS.EVENT_REWARD_GRANT : SOUNDS.EVENT_MILESTONE_REWARD_GRANT,
        };
        ActionShowUncollectedRewardPopup.Create(prize, option, async button =>
        {
            TW.StatsController.CountV2("button", 1, "collect", $"{type}", "", "title_screen");
            if (await Claim.Take<CollectedSpin>(button, "/user/onCollectLuckySpinnerReward", Use(type),
                more: new() { Gone = () => Log.Watch(OnCollectLuckySpinnerReward()) }) is not { } answer)
                return;
            SetLuckySpinnerUserData(answer.luckySpinnerUserData);
            prize_?.GoOn();
        }, () => TW.StatsController.CountV2("popup", 1, "lucky_spin_reward", "hide", $"{type}")).RunAction();
    }

    /// <summary>Shows a prize in the lobby to whoever was gone while a wheel turned.</summary>
    internal void OfferPrizes() =>
        (prize_ ??= new(() => Array.Exists(Wheels, HasPrize), () => CheckAndShowCongratualionLayer(Array.Find(Wheels, HasPrize)))).Offer();

    /// <summary>Shows a clip for another turn.</summary>
    public void TriggerAd()
    {
        TW.StatsController.CountV2("ads", 1, "lucky_spinner");
        AdsController.Instance.ShowRewardedVideo(Clips, () => Log.Watch(TakeTurn()),
            customParams: new() { ["spinner_type"] = $"{SpinnerType.normalSpinner}" });
    }

    /// <summary>Asks the server for the turn that a clip brings, and then for the state of the wheels, which not every server sends with its answer.</summary>
    private async Task TakeTurn()
    {
        var turnedBefore = turned_;
        var answer = await AdsController.Instance.SendClientAdsCallback();
        if (!answer.Success) Claim.Explain(answer);
        await OnCollectLuckySpinnerReward();
        // Whoever has turned the wheel meanwhile has had the clip's turn.
        if (!answer.Success || TurnsOn(SpinnerType.normalSpinner) > 0 || turned_ != turnedBefore) return;
        isSpinnerAvailable_ = true;
        Changed.Tell();
    }

    public void Open()
    {
        TW.StatsController.CountV2("button", 1, "lucky_spinner", GetSpinnerRemaingTime() > 0 ? "golden_spinner" : "normal_spinner");
        ActionShowPopup.Create(POPUPS.LUCKY_SPINNER_POPUP).RunAction();
    }
}

public sealed class LuckySpinnerFeature : Feature
{
    private static LuckySpinnerController Spinner => LuckySpinnerController.Instance;

    public override IEnumerable<object> Rows =>
    [
        luckySpinnerEntry_, lockedLuckySpinnerEntry_,
        new CountedReward("goldSpinner", "Art/ticket-spin-gold", "GOLD_TURN_TOKEN") { Order = 6, Rarity = "EPIC", IsThing = true },
        new ServerDocument("LuckySpinnerConfigVersion", "luckySpinConfigVersion", "tw:t:LuckySpinnerConfigVersionStr")
        {
            Document = "luckySpinner.config", Version = "luckySpinner.version", None = "0",
            Take = config => Spinner.LoadConfigAction(config),
        },
        new Told<LuckySpinnerUserData>("luckySpinnerUserData", data => Spinner.SetLuckySpinnerUserData(data)),
    ];

    public override void OnLobby(LobbyComponent lobby)
    {
        if (LobbyEntries.Ask(luckySpinnerEntry_.IsThere) && LobbyEntries.Ask(luckySpinnerEntry_.Badge) > 0)
            TW.StatsController.CountV2("debug", 1, "red_dot_notif", "mini_games");
    }

    public override void OnLogin(UserGetResponse answer)
    {
        var told = answer.user.Part<LuckySpinnerLogin>();
        Spinner.SetLuckySpinnerAvailable(told.isLuckySpinnerAvailable);
        if (!answer.OfflineUser) TW.StatsController.CountV2("debug", 1, "lucky_spinner", "free_spinner", "userserverResponse", told.luckySpinner.version,
            $"{told.luckySpinner.config.Exists}");
    }

    public override void OnReceipt(ReceiptGetResponse receipt) => Spinner.SetLuckySpinnerAvailable(receipt.Node["isLuckySpinnerAvailable"].Bool);
    public override void OnRefreshedRewards(RefreshRewardsResponse answer) => Spinner.MergeRefreshRewardData(answer.Node["luckySpinner"]);
    public override void OnSettled(UserGetResponse answer) => Spinner.OfferPrizes();

    private static readonly LobbyEntry luckySpinnerEntry_ = new()
    {
        Name = "lucky_spinner", Place = LobbyPlace.RewardHub, Priority = 2, FeatureSprite = "Art/spin-wheel", TitleText = "LS_LUCKY_WHEEL_TEXT",
        Face = () => Spinner.GoldSpinnerEnabled ? "Art/spin-wheel-gold" : "Art/spin-wheel",
        Title = () => LanguageManager.Instance.GetText(Spinner.GoldSpinnerEnabled ? "LS_GOLDEN_WHEEL_TEXT" : "LS_LUCKY_WHEEL_TEXT"),
        IsThere = () => Spinner.IsLuckySpinnerEnabled,
        Shown = () => { if (Spinner.CanEnableNormalSpinner) TW.StatsController.CountV2("debug", 1, "lucky_spinner_card", "show", "normal"); },
        Badge = () => LuckySpinnerController.Wheels.Sum(type => Spinner.TurnsOn(type) + (Spinner.HasPrize(type) ? 1 : 0)),
        SecondsLeft = () => Spinner.GoldSpinnerEnabled ? Spinner.GetSpinnerRemaingTimeGoldSpinner() : Spinner.GetSpinnerRemaingTime(),
        News = () => new("lucky_spinner", "SPINNER_NEWS"), OnCardClick = () => Spinner.Open(),
    };

    private static readonly LobbyEntry lockedLuckySpinnerEntry_ = new()
    {
        Name = "lucky_spinner_locked", Place = LobbyPlace.RewardHub, FeatureSprite = "Art/spin-wheel", TitleText = "LS_LUCKY_WHEEL_TEXT",
        IsThere = () => Spinner.IsLocked,
        Note = () => LanguageManager.Instance.GetText("UNLOCK_TEXT_TOKEN", UnlockLevelOfSpinner),
        OnCardClick = () => Toast.Show("UNLOCK_TEXT_TOKEN", UnlockLevelOfSpinner),
    };

    private static Dictionary<string, string> UnlockLevelOfSpinner => new() { ["NUM"] = $"{Spinner.LevelToUnlock}" };

    public override void OnGranted(DuzuRewards rewards)
    {
        if (rewards.luckySpinnerUserData.Exists) Spinner.SetLuckySpinnerUserData(Records.Read<LuckySpinnerUserData>(rewards.luckySpinnerUserData));
    }
}
