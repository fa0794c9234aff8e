using System.Collections;

namespace Duzu;

/// <summary>The wheels as the server has last told of them. It draws before a wheel turns, and the prize waits there until it's collected.</summary>
public sealed class LuckySpinnerController : AbstractController<LuckySpinnerController>
{
    public const string Clips = AdsController.RewardedPlacements.LUCKY_SPINNER;

    public static readonly SpinnerType[] Wheels = [SpinnerType.normalSpinner, SpinnerType.goldSpinner];

    private long toldAt_;
    private Routine? offering_;

    public LuckySpinnerUserData Data { get; private set; } = new();
    private Dictionary<SpinnerType, LuckySpinner> config_ = [];
    private bool isAvailable_;
    public event Action? Changed;

    protected override void Initialize() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;

    protected override void OnDestroyed()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        base.OnDestroyed();
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (pack == GoldPack) Log.Watch(Refresh());
    }

    private static int Level => UserController.GetCurrentUser()?.Level ?? 0;
    private WheelConfig? ConfigOf(SpinnerType type) => config_.GetValueOrDefault(type)?.GetWheelConfig(Level);
    public WheelReward[] FieldsOf(SpinnerType type) => ConfigOf(type)?.wheelReward ?? [];
    /// <summary>Sells a golden turn, for so many dollars.</summary>
    public string GoldPack => ConfigOf(SpinnerType.goldSpinner)?.pkgId ?? "";
    public double GoldPrice => ConfigOf(SpinnerType.goldSpinner)?.amount.LastOrDefault() ?? 0;
    /// <summary>So many online games bring another turn.</summary>
    public int TaskCount => config_.GetValueOrDefault(SpinnerType.normalSpinner)?.taskCount ?? 0;
    public int LevelToUnlock => config_.GetValueOrDefault(SpinnerType.normalSpinner)?.wheelConfigs.FirstOrDefault()?.minLevel ?? 0;

    /// <param name="config">By the wheels' names. One that can't be read is left out.</param>
    public void TakeConfig(JSONNode config)
    {
        config_ = config.Entries.Where(wheel => Enum.IsDefined(typeof(SpinnerType), wheel.Key)).ToDictionary(wheel => Enum.Parse<SpinnerType>(wheel.Key), wheel => Records.Read<LuckySpinner>(wheel.Value));
        if (GoldPack.Length > 0) OfferGold();
        Log.Tell(Changed);
    }

    /// <summary>Prizes have changed while the game was open.</summary>
    /// <param name="brackets">By the wheels' names; for each bracket the fields that are others now, by their numbers.</param>
    public void MergeRefreshRewardData(JSONNode brackets)
    {
        foreach (var (type, wheel) in config_)
            foreach (var (bracket, fields) in wheel.wheelConfigs.Zip(brackets[$"{type}"]))
                foreach (var (index, field) in fields.Entries)
                    if (int.TryParse(index, out var i) && i >= 0 && i < bracket.wheelReward.Length && field["resolvedReward"].Exists) bracket.wheelReward[i].resolvedReward = field["resolvedReward"];
        Log.Tell(Changed);
    }

    public void SetAvailable(bool isAvailable) => isAvailable_ = isAvailable;

    private void OfferGold() =>
        PaymentController.Instance.AddNewProduct(new() { packs = [new() { pkg_id = GoldPack, price = [GoldPrice], image = "Art/ticket-spin-gold", description_text = LanguageManager.Instance.GetText("GOLD_TURN_TOKEN") }] });

    public void Take(LuckySpinnerUserData data)
    {
        (Data, toldAt_) = (data, Utils.MillisecondsNow());
        _TWSDK.NotificationHelper.QueueLocalNotification("LS_LUCKY_WHEEL_TEXT", "SPINNER_REMINDER", IsLuckySpinnerEnabled ? _TWSDK.NotificationHelper.UntilPolite(GetSpinnerRemainingTime()) : 0, "lucky_spinner_notification", "lucky_spinner");
        Log.Tell(Changed);
    }

    public async Task Refresh()
    {
        if (await Server.Call<LuckySpinnerResponse>("/user/onCollectLuckySpinnerReward", Use(SpinnerType.none)) is { Success: true } answer) Take(answer.Payload!.luckySpinnerUserData);
    }

    private static UseSpinner Use(SpinnerType type) => new() { spinnerType = $"{type}" };

    private static bool IsSwitchedOn => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.LUCKY_SPINNER) > 1;
    public bool IsLuckySpinnerEnabled => IsSwitchedOn && isAvailable_ && config_.Count > 0 && !IsLocked;
    /// <summary>Its level is still to come.</summary>
    public bool IsLocked => IsSwitchedOn && Level < LevelToUnlock;

    private long SecondsLeft(long milliseconds) => (Math.Max(0, milliseconds - (Utils.MillisecondsNow() - toldAt_)) + 999) / 1000;

    /// <summary>Seconds until the free turn.</summary>
    public long GetSpinnerRemainingTime() => SecondsLeft(Data.spinnerTimer);
    /// <summary>Seconds until another golden turn can be bought.</summary>
    public long GetSpinnerRemainingTimeGoldSpinner() => SecondsLeft(Data.spinnerTimerLeftForGold);

    public bool HasPrize(SpinnerType type) => Data.WonOn(type).Exists;
    public int TurnsOn(SpinnerType type) => type == SpinnerType.goldSpinner ? Data.goldSpinner : Data.freeSpinner + (Data.spinnerTimer > 0 && GetSpinnerRemainingTime() == 0 ? 1 : 0);

    /// <returns>Null when the server refuses; the player has been told.</returns>
    public async Task<LuckySpinnerResponse?> Spin(SpinnerType type)
    {
        var answer = await Server.Call<LuckySpinnerResponse>("/user/onLuckySpinner", Use(type));
        TW.StatsController.CountV2("button", 1, "spin_now", $"{type}", answer.Success ? "" : $"{answer.ErrorCode}");
        if (answer.Success)
        {
            Take(answer.Payload!.luckySpinnerUserData);
            return answer.Payload;
        }
        Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
        // Perhaps it was turned on another device.
        await Refresh();
        return null;
    }

    /// <summary>Shows what was won, with the button that collects it.</summary>
    public void ShowPrize(SpinnerType type)
    {
        var prize = TokkaraPassReward.DeserializeBulk(Data.WonOn(type));
        var option = new UnCollectedRewardPopupUIOption { titleToken = "SPINNER_WON", audioName = prize.Exists(reward => !reward.IsMoney) ? SOUNDS.EVENT_REWARD_GRANT : SOUNDS.EVENT_MILESTONE_REWARD_GRANT };
        ActionShowUncollectedRewardPopup.Create(prize, option, async button =>
        {
            TW.StatsController.CountV2("button", 1, "collect", $"{type}");
            if (await Claim.Take<LuckySpinnerResponse>(button, "/user/onCollectLuckySpinnerReward", Use(type)) is { } answer) Take(answer.luckySpinnerUserData);
        }).RunAction();
    }

    /// <summary>Whoever was gone while a wheel turned gets the prize in the lobby.</summary>
    internal void OfferPrizes() => offering_ ??= StartRoutine(OfferInLobby());

    private IEnumerator OfferInLobby()
    {
        foreach (var type in Wheels)
        {
            yield return Wait.Until(LobbyAction.IsLobbyFree);
            if (HasPrize(type)) ShowPrize(type);
        }
    }

    /// <summary>Another turn for a clip.</summary>
    public void WatchClip() => AdsController.Instance.ShowRewardedVideo(Clips, () => Log.Watch(Server.Call<DummyPayload>(AdsController.Reward, AdsController.Instance.Report)));

    public void Open() => ActionShowPopup.Create(POPUPS.LUCKY_SPINNER_POPUP).RunAction();
}

public sealed class LuckySpinnerFeature : Feature
{
    private static LuckySpinnerController Spinner => LuckySpinnerController.Instance;

    public override IEnumerable<object> Rows =>
    [
        luckySpinnerEntry_, lockedLuckySpinnerEntry_,
        new ServerDocument("LuckySpinnerConfigVersion", "luckySpinConfigVersion", "tw:t:LuckySpinnerConfigVersion") { Document = "luckySpinner.config", Version = "luckySpinner.version", None = "0", Take = config => Spinner.TakeConfig(config) },
        new Told<LuckySpinnerUserData>("luckySpinnerUserData", data => Spinner.Take(data)),
    ];

    public override void OnLogin(UserGetResponse answer) => Spinner.SetAvailable(answer.user.Part<LuckySpinnerLogin>().isLuckySpinnerAvailable);
    public override void OnReceipt(ReceiptGetResponse receipt) => Spinner.SetAvailable(receipt.Node["isLuckySpinnerAvailable"].Bool);
    public override void OnRefreshedRewards(RefreshRewardsResponse answer) => Spinner.MergeRefreshRewardData(answer.Node["luckySpinner"]);
    public override void OnSettled(UserGetResponse answer) => Spinner.OfferPrizes();

    private static readonly LobbyEntry luckySpinnerEntry_ = new()
    {
        Name = "lucky_spinner", Place = LobbyPlace.RewardHub, Priority = 2, Picture = "Art/spin-wheel", Token = "LS_LUCKY_WHEEL_TEXT",
        IsThere = () => Spinner.IsLuckySpinnerEnabled, Badge = () => LuckySpinnerController.Wheels.Sum(type => Spinner.TurnsOn(type) + (Spinner.HasPrize(type) ? 1 : 0)),
        SecondsLeft = () => Spinner.GetSpinnerRemainingTime(), News = () => new("lucky_spinner", "SPINNER_NEWS"), Open = () => Spinner.Open(),
    };

    private static readonly LobbyEntry lockedLuckySpinnerEntry_ = new()
    {
        Name = "lucky_spinner_locked", Place = LobbyPlace.RewardHub, Picture = "Art/spin-wheel", Token = "LS_LUCKY_WHEEL_TEXT", IsThere = () => Spinner.IsLocked,
        Note = () => LanguageManager.Instance.GetText("UNLOCK_TEXT_TOKEN", UnlockLevelOfSpinner), Open = () => Toast.Show("UNLOCK_TEXT_TOKEN", UnlockLevelOfSpinner),
    };

    private static Dictionary<string, string> UnlockLevelOfSpinner => new() { ["NUM"] = $"{Spinner.LevelToUnlock}" };
}

public static partial class RewardSteps
{
    public static readonly bool SpinnerTurns = Granted.Add(rewards =>
    {
        if (rewards.luckySpinnerUserData.Exists) LuckySpinnerController.Instance.Take(Records.Read<LuckySpinnerUserData>(rewards.luckySpinnerUserData));
    });
}
