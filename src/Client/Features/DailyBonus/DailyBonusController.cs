using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>A present for coming back each day. The server gives it; the purse shows it when the player has collected it.</summary>
public sealed class DailyBonusController : AbstractController<DailyBonusController>
{
    private const string Clips = AdsController.RewardedPlacements.DAILY_BONUS;
    /// <summary>Seconds before the server is asked again when it had nothing yet.</summary>
    private const int Pause = 60;
    /// <summary>The server's value for no reminder, and the usual seconds until the reminder.</summary>
    private const long NoReminder = -1, UsualReminder = 84_600;

    private DailyBonusMeta dbMeta = new();
    private long timeToDailyBonus;
    /// <summary>Whether the server has answered, whether it's being asked for today's bonus, and whether there is one.</summary>
    private bool isInitialized, isAsking_, isOffered_;
    private Purse.Arrival? arrival_;
    private long? reminder_;

    public ProgressiveDailyBonusMeta ProgressiveDbData { get; private set; } = new();
    /// <summary>Whether the player has been given today's bonus, and hasn't collected it yet.</summary>
    public bool IseligibleForBonus { get; private set; }
    public bool IsInitialized() => isInitialized;
    /// <summary>Seconds until the next bonus.</summary>
    public long TimeToBonus() => isInitialized ? timeToDailyBonus - Utils.SecondsNow() : 0;
    /// <summary>What was granted for today; null when the plain bonus has only its amounts.</summary>
    public DuzuRewards? Reward { get; private set; }

    /// <summary>Whether the bonus is collected and doubled in its own popup, without a second one.</summary>
    public static bool isEligibleFor2xReward => ExperimentController.Variant(ExperimentNames.DUZU_PDB_NON_PAYER_2X) > 2;

    public bool IsEligibleForProgressiveBonus() => ProgressiveDbData.RewardData.Count > 0 && (ProgressiveDbData.CurrentDay > 0 || !IseligibleForBonus)
        && (ExperimentController.Variant(ExperimentNames.DUZU_PROGRESSIVE_DAILY_BONUS) > 1 || ExperimentController.Variant(ExperimentNames.DUZU_PDB_V2) > 1);

    private ProgressiveDBDay? Today => IsEligibleForProgressiveBonus() ? ProgressiveDbData.Find(ProgressiveDbData.CurrentDay) ?? new() : null;
    public Money Money => Today is { } day ? new(day.Coins ?? 0, day.Cash ?? 0, day.Xp ?? 0) : new(dbMeta.coins, 0, 0);
    public long GetCoinsReward() => Money.Coins;
    public long GetCashReward() => Money.Cash;
    public long GetXpReward() => Money.Xp;

    /// <summary>Whether the bonus is only coins, cash and experience, and nothing that has cards of its own.</summary>
    public bool HasOnlyAmounts => Reward == null && Today != null && Money != default;

    /// <summary>Whether a clip can bring today's amounts once more.</summary>
    public bool CanDouble => isDoubleUpEnabled && AdsController.Instance.IsVideoAvailable(Clips);
    private bool isDoubleUpEnabled =>
        (Today?.isDoubleUpEnabled ?? true) && !ProgressiveDbData.IsDoubled(ProgressiveDbData.CurrentDay) && Money != default;

    protected override void Initialize() => Schedule(FollowTime, 1, 1);

    /// <param name="data">How the bonus stands.</param>
    /// <param name="pdbNewGrantFlow">Whether there is a bonus to be asked for.</param>
    public void OnUserGetResponse(PDBData? data, bool pdbNewGrantFlow)
    {
        if (SessionController.Instance.ShowNotParseOfflineUserDoc()) return;
        isOffered_ |= pdbNewGrantFlow;
        var left = data?.daily_bonus_granted == false && !isOffered_ && CanAsk ? LeftBonus : null;
        if (left != null)
        {
            (data!.daily_bonus_granted, data.bMeta) = (true, left.bMeta);
            data.progressiveDbData?.reward = left.reward;
        }
        if (data != null && (data.daily_bonus_granted || CanAsk)) InitializeBonus(data);
        if (isOffered_ && CanAsk) AskForOffered();
        else if (data?.daily_bonus_granted == true) HoldBack(UserController.Instance.Purse.HoldBack(Money));
        if (left?.isInPurse == true) arrival_!.Dispose();
        Surface();
    }

    /// <summary>
    /// Today's bonus, when an earlier session has been given it and has ended before it was collected. Servers give it once, and only this device knows.
    /// </summary>
    private static GivenBonus? LeftBonus => DuzuCache.GivenBonus is { } given && given.ends > UserController.Instance.ServerNow ? given : null;

    /// <summary>Whether the next bonus can be asked for: not until the last one is put away, nor while an answer is on its way.</summary>
    private bool CanAsk => !IsLastOpen && !isAsking_;

    private void AskForOffered()
    {
        if (!isOffered_ || !CanAsk || !Stage.IsInUse) return;
        isOffered_ = false;
        Log.Watch(Ask<PdbNewGrantFlowResponse>("/user/grantDailyBonus", answer => answer.PDBConfig, answer => answer.Receipt, isSigned: false));
    }

    private void InitializeBonus(PDBData data)
    {
        (ProgressiveDbData, dbMeta, IseligibleForBonus, isInitialized) = (data.progressiveDbData ?? new(), data.bMeta, data.daily_bonus_granted, true);
        Reward = ProgressiveDbData.reward is { IsObject: true } reward ? DuzuRewards.FromJson(reward) : null;
        timeToDailyBonus = Utils.SecondsNow() + data.time_remaining_in_next_collect;
        _TWSDK.NotificationHelper.QueueDailyLoginBonusNotification(reminder_ switch
        {
            NoReminder => 0,
            > 0 and var wait => wait,
            { } offset => UntilMorning(UsualReminder - offset),
            null => UntilMorning(data.time_remaining_in_next_collect),
        });
    }

    /// <summary>Milliseconds until the reminder of the bonus, which comes in the morning, earlier than other reminders.</summary>
    private static long UntilMorning(long seconds) => _TWSDK.NotificationHelper.UntilPolite(seconds, earliest: 11, afterNight: 9);

    /// <param name="offset">-1 for no reminder, above 0 the milliseconds until it, and otherwise seconds to subtract from the usual time; null when the
    /// server says nothing.</param>
    internal void SetReminder(long? offset) => reminder_ = offset;

    /// <summary>Whether the last bonus waits to be collected, or to be doubled.</summary>
    private bool IsLastOpen => IseligibleForBonus
        || Popup is { } popup && PopupController.Instance.GetPopup(popup, true)?.GetComponent<DailyBonusView>() is { rewardClaimed: true };

    /// <summary>
    /// Asks for the next bonus when midnight comes while the player is there. Whoever is away for hours comes back to a new session, which wouldn't show it.
    /// </summary>
    private void FollowTime()
    {
        AskForOffered();
        if (!SceneController.Instance.IsInLobby()) ShowInPurse();
        else if (isInitialized && CanAsk && TimeToBonus() <= 0 && Stage.IsInUse && !LobbyAutoShowScheduler.IsGameAskedFor
            && !NetworkController.Instance.IsUserOffline())
            Log.Watch(Ask<ClaimDailyBonusResponse>("/user/claimbonus", ReadClaim, answer => answer.rcpt, isSigned: false));
    }

    /// <summary>
    /// Shows the balance with the bonus, as it's shown at a table. The arrival is kept all the same, so that the bonus isn't held back again.
    /// </summary>
    private void ShowInPurse()
    {
        if (arrival_ is not { } arrival || arrival.Amount == default) return;
        arrival.Dispose();
        if (DuzuCache.GivenBonus is not { } given) return;
        given.isInPurse = true;
        DuzuCache.GivenBonus = given;
    }

    private PDBData? ReadClaim(ClaimDailyBonusResponse answer)
    {
        if (answer.rcpt.Length == 0) return null;
        SetReminder(answer.dlb_off);
        return new()
        {
            progressiveDbData = answer.progressiveDbData, time_remaining_in_next_collect = (int)answer.next_daily_bonus,
            daily_bonus_granted = answer.daily_bonus_value, bMeta = answer.bMeta,
        };
    }

    /// <summary>Asks for the bonus. The purse doesn't show it before the player collects it.</summary>
    private async Task Ask<T>(string path, Func<T, PDBData?> read, Func<T, string> receipt, bool isSigned = true) where T : class, new()
    {
        var arrival = UserController.Instance.Purse.Expect();
        isAsking_ = true;
        Surface();
        PDBData? data = null;
        try
        {
            var answer = await Server.Call<T>(path, new { client_version = DuzuCache.ClientVersion }, isSigned);
            if (typeof(T) == typeof(ClaimDailyBonusResponse)) TW.StatsController.CountV2("debug", 1, "midnight_bonus", $"{answer.Success}");
            // The day isn't over: what nobody has answered is asked for again.
            if (answer.ErrorCode == NetworkController.RETURN_CODE_HOST_UNREACHABLE && typeof(T) == typeof(PdbNewGrantFlowResponse))
                Schedule(() => isOffered_ = true, Pause);
            if (!answer.Success || (data = read(answer.Payload!)) == null) return;
            if (receipt(answer.Payload!) is { Length: > 0 } proof && UserController.GetCurrentUser() is { } user) user.Receipt = proof;
        }
        finally
        {
            (isAsking_, timeToDailyBonus) = (false, Math.Max(timeToDailyBonus, Utils.SecondsNow() + Pause));
            arrival.Complete();
            if (data is not { daily_bonus_granted: true }) arrival.Dispose();
        }
        InitializeBonus(data);
        if (!IseligibleForBonus) return;
        DuzuCache.GivenBonus = new()
        {
            bMeta = data.bMeta, reward = data.progressiveDbData?.reward,
            ends = UserController.Instance.ServerNow + data.time_remaining_in_next_collect * 1000L,
        };
        if (Reward != null) DuzuRewardController.ApplyAllRewards(Reward);
        // When the answer brings no balance, the last one contains the bonus already.
        if (arrival.Amount == default) arrival.Dispose();
        HoldBack(arrival.Amount == default ? UserController.Instance.Purse.HoldBack(Money) : arrival);
    }

    private void HoldBack(Purse.Arrival arrival)
    {
        arrival_?.Dispose();
        arrival_ = arrival;
    }

    /// <summary>Collects the bonus, and returns its money, which the caller lets arrive in the purse.</summary>
    public Purse.Arrival? Collect()
    {
        var arrival = arrival_;
        (arrival_, IseligibleForBonus, DuzuCache.GivenBonus) = (null, false, null);
        return arrival;
    }

    private bool? IsDue() => isAsking_ ? null : IseligibleForBonus && Popup != null;
    internal void Surface() => LobbyTurn.ShowSoon(ActionShowDailyBonusPopup.Create(isSourceLobby: false).RunAction, IsDue);

    /// <summary>Shows the bonus to a player who asks for it in the lobby.</summary>
    public static void ShowDailyBonusPopup() => ActionShowDailyBonusPopup.Create(isSourceLobby: true).RunAction();

    /// <summary>Whether the plain bonus brings something.</summary>
    private bool IsEligibleForNormallDb => dbMeta.coins > 0 || dbMeta.gems > 0;

    /// <summary>The popup that shows the bonus; null when there is nothing to show.</summary>
    internal int? Popup => IsEligibleForProgressiveBonus() ? POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP : IsEligibleForNormallDb ? POPUPS.DAILY_BONUS_POPUP : null;

    /// <summary>Shows a reward on cards of its own, with a button for the clip that doubles it.</summary>
    public void ShowReward(DuzuRewards reward, Purse.Arrival? arrival)
    {
        // In one variant the button says what the doubled bonus comes to.
        var saysAmount = ExperimentController.Variant(ExperimentNames.DUZU_PDB_NON_PAYER_2X) == 2 && AmountText().Length > 0;
        if (isDoubleUpEnabled) reward.ShownBy = SequentialGrantLayer.With(new(saysAmount ? "DAILY_BONUS_WATCH" : "DAILY_BONUS_DOUBLE",
            button => DoubleUpReward(button, button.Frame, () => button.Interactable = false))
        {
            ActionButtonArgs = new() { ["NUM"] = AmountText(2) }, ActionButtonImage = "Art/video", ActionbuttonState = CanDouble,
        });
        DuzuRewardController.Instance.TriggerRewardFlow(reward, arrival);
    }

    /// <summary>The tag of the question that takes the place of the clip; empty without one.</summary>
    internal static string QuizTag => ExperimentController.Variant(ExperimentNames.DUZU_ALTERNATIVE_ADS_DAILY_BONUS_V1) == 2 ? AdsController.QuizTag : "";

    /// <summary>Gives the bonus once more for a clip.</summary>
    /// <param name="from">The place where the reward is seen.</param>
    /// <param name="doubled">Called when the reward has come.</param>
    public void DoubleUpReward(Button button, Frame from, Action doubled)
    {
        TW.StatsController.CountV2("button", 1, "DailyBonusPopUp", "double_up", isEligibleFor2xReward ? "2xEnabled" : "", "step2");
        var day = ProgressiveDbData.CurrentDay;
        AdsController.Instance.ShowRewardedVideo(Clips, () => Log.Watch(Double()),
            isQuiz: QuizTag.Length > 0);

        async Task Double()
        {
            if (await AdsController.Instance.Collect(button, from, closes: false) == null) return;
            ProgressiveDbData.doubleup[$"{day}"] = true;
            doubled();
        }
    }

    /// <summary>Today's coins, cash and experience as text with pictures, multiplied by a number; empty when the bonus has none of them.</summary>
    public string AmountText(int times = 1) => string.Join(" + ", new[] { ("coin", Money.Coins), ("cash", Money.Cash), ("xp", Money.Xp) }
        .Where(money => money.Item2 > 0).Select(money => $"<sprite name=\"{money.Item1}\">\u00a0{Utils.GetLocaleNumber(times * money.Item2)}"));

    /// <summary>What is shown of a day; null for what this version doesn't know.</summary>
    public static TokkaraPassReward? Show(ProgressiveDBDay day) => day switch
    {
        { Coins: > 0 and var coins } => new TokkaraPassReward(RewardType.coins, (int)coins),
        { Cash: > 0 and var cash } => new(RewardType.cash, cash),
        { Xp: > 0 and var xp } => new(RewardType.xp, xp),
        { Booster: { pkgID.Length: > 0 } booster } =>
            TokkaraPassReward.Read(JSONNode.Parse($$"""{ "boosters": { "reward": { "{{booster.type}}": { "quantity": 1 } } } }""")),
        { ChestType: { Length: > 0 } chest } => new(RewardType.chest, chest, 1),
        { AssetUIConfig: { assetId.Length: > 0 } thing } when Enum.TryParse<RewardType>(thing.type, out var kind) => new(kind, thing.assetId, 1),
        { fragments: { } pieces } when pieces.grantedFragmentsByRarity.LastOrDefault(rarity => rarity.Value > 0) is { Key: { } rarity, Value: var count } =>
            new(RewardType.fragments, rarity, count),
        { things: { } things } => TokkaraPassReward.DeserializeBulk(things).FirstOrDefault(),
        _ => null,
    };
}

/// <summary>A bonus that the player has been given, and hasn't collected yet.</summary>
internal sealed class GivenBonus
{
    public DailyBonusMeta bMeta = new();
    public JSONNode? reward;
    /// <summary>When the next one comes, in the server's milliseconds.</summary>
    public long ends;
    /// <summary>Whether the player has seen their balance with it.</summary>
    public bool isInPurse;
}

public static partial class DuzuCache
{
    internal static GivenBonus? GivenBonus { get => givenBonus_.Value; set => givenBonus_.Value = value; }
    private static readonly CacheValue<GivenBonus?> givenBonus_ = Record<GivenBonus>(PerPlayer("tw:t:given_daily_bonus"));
}

/// <summary>Shows today's bonus, or how long until the next one.</summary>
public sealed class ActionShowDailyBonusPopup : PopupAction
{
    private bool isSourceLobby;

    /// <param name="isSourceLobby">Whether the player has asked for the bonus in the lobby.</param>
    public static ActionShowDailyBonusPopup Create(bool isSourceLobby) => new() { isSourceLobby = isSourceLobby };

    public override void Start()
    {
        if (DailyBonusController.Instance.Popup is not { } popup || PopupController.Instance.IsActive(popup)) return;
        PopupController.Instance.CreateAndGetPopupAsync(popup, made =>
        {
            made?.GetComponent<DailyBonusProgressive>()?.Initialize(isSourceLobby);
            if (PopupController.Instance.ShowPopup(made) && !isSourceLobby) TW.StatsController.CountV2("dailybonus_popup", 1, "open");
        });
    }
}

public sealed class DailyBonusFeature : Feature
{
    public override void OnLogin(UserGetResponse answer) =>
        DailyBonusController.Instance.SetReminder(answer.user.Node["dlb_off"] is { Kind: JSONKind.Number, Long: var offset } ? offset : null);

    public override void OnExtendedLogin(UserGetExtendedResponse answer) =>
        DailyBonusController.Instance.OnUserGetResponse(answer.dataNode["pdbMeta"] is { IsObject: true } data ? Records.Read<PDBData>(data) : null,
            answer.dataNode["pdbGrantEligible"].Bool);

    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        if (receipt.Node["daily_bonus_granted"].Bool) DailyBonusController.Instance.Surface();
    }

    public override IEnumerable<object> Rows =>
    [
        new LobbyEntry
        {
            Name = "daily_bonus", Place = LobbyPlace.RewardHub, Priority = 1, FeatureSprite = "Art/bag-coins", TitleText = "DAILY_BONUS_TITLE",
            IsThere = () => DailyBonusController.Instance is { Popup: not null } bonus && bonus.IsInitialized(),
            Badge = () => DailyBonusController.Instance.IseligibleForBonus ? 1 : 0,
            SecondsLeft = () => DailyBonusController.Instance.IseligibleForBonus ? 0 : Math.Max(0, DailyBonusController.Instance.TimeToBonus()),
            OnCardClick = OnDailyBonusClicked,
        },
    ];

    private static void OnDailyBonusClicked()
    {
        TW.StatsController.CountV2("button", 1, "lobby_bonus");
        DailyBonusController.ShowDailyBonusPopup();
    }
}
