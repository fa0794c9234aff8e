namespace Duzu;

/// <summary>The places that point to power play, each until it was seen there.</summary>
internal static class VIEW_HELPER_CONSTANTS
{
    public const string LOBBYREDDOT = "lobbyreddot", GAMEREDDOT = "gamereddot", POPUP = "popup", NUDGE = "nudge_uncollected";
}

/// <summary>
/// Follows power play, a time in which power-ups are free: in every online game that begins meanwhile, and in the one that is played. What costs nothing begins
/// by itself, the rest the player switches on.
/// </summary>
public sealed class PowerPlayController : AbstractController<PowerPlayController>
{
    /// <summary>Milliseconds for which power play lasts, where the server doesn't say.</summary>
    private const long UsualDuration = 4 * TIME_IN_MILLISECONDS.HOUR;

    private const float UsualNudge = 4;

    private const string Kind = "freePowerUp";
    internal const string Phylum = "powerup_booster";

    private FreePowerUpConfigData? config;
    private FreePowerUpData? loginFeaturesData;
    private long _endTimestamp;
    private bool _showLoadingWheel;
    /// <summary>How often the player has heard of power play in the present game, and what they have done since.</summary>
    private int eachGameCount, diceRollCount, pawnMoveCount, powerUpcount;

    /// <summary>Whether power play makes power-ups free in the present game.</summary>
    public bool isRewardCollectedInGame { get; private set; }

    /// <summary>Told when power play has been announced, has begun, or has changed.</summary>
    public News UpdateInGameBtnImage { get; } = new();
    /// <summary>Told when the time with free power-ups has begun.</summary>
    public News OnActivateButtonClicked { get; } = new();

    public static bool IsEligibleForPowerPlay() => ExperimentController.Variant(ExperimentNames.DUZU_POWER_PLAY) > 1;
    public static bool IsEligibleForFreePowerUp() => IsEligibleForPowerPlay() && ExperimentController.Variant(ExperimentNames.DUZU_FREEPOWERUP) > 1;
    private bool IsFreePowerUpDataAvailable() => config != null && loginFeaturesData != null;
    /// <summary>Seconds for which power play still runs, or can still be switched on.</summary>
    public long GetCurrentTimeLeft() => Math.Max(0, Utils.GetTimeRemaining(_endTimestamp) / 1000);
    /// <summary>Whether power play runs, or can be switched on.</summary>
    public bool IsFeatureFreePowerUpActive() => IsEligibleForFreePowerUp() && IsFreePowerUpDataAvailable() && GetCurrentTimeLeft() > 0;
    public bool IsRewardCollected() => loginFeaturesData is { isRewardCollected: true } && GetCurrentTimeLeft() > 0;
    public bool IsFreePowerUpPaid => GetFreePowerUpPrice > 0;
    public int GetFreePowerUpPrice => loginFeaturesData?.cost ?? 0;
    /// <summary>Seconds for which power play lasts in all.</summary>
    public long GetBoosterTimer() =>
        (BoosterController.Instance.GetDurationInMsValue(BoosterType.FreePowerUpBooster, config?.RewardKey ?? "")
            is > 0 and var time ? time : UsualDuration) / 1000;
    /// <summary>Seconds for which lobby and table show a message about power play.</summary>
    public float hideNudgeTime => config?.hideInGame is > 0 and var seconds ? seconds : UsualNudge;
    /// <summary>Says how long power play lasts.</summary>
    /// <param name="text">The label.</param>
    /// <param name="token">The sentence.</param>
    public void UpdateSubHeaderText(Label text, string token) =>
        text.UpdateTokenAndRefresh(token, ("TIME", Utils.FormatOneTime(GetBoosterTimer())));

    /// <summary>The part of power play's time that is left, from 1 to 0; 0 while it doesn't run.</summary>
    public float PartLeft => IsRewardCollected() ? Math.Min(1, GetCurrentTimeLeft() / (float)GetBoosterTimer()) : 0;

    public void LoadAction(FreePowerUpConfigData told)
    {
        config = told;
        Refresh();
    }

    public void OnUserLogin(PowerPlayLoginData told)
    {
        if (told.freePowerUp is not { } window) return;
        var timer = window.featureData?.timer ?? 0;
        (loginFeaturesData, _endTimestamp) = (window.featureData, Utils.MillisecondsNow() + timer);
        TW.StatsController.CountV2("debug", 1, $"{loginFeaturesData?.featureGrantTime}", Phylum, $"{loginFeaturesData?.isRewardCollected ?? false}",
            "controller", $"{IsFeatureFreePowerUpActive()}");
        CountTimer(timer);
        Refresh();
    }

    private void CountTimer(long timerMs) =>
        TW.StatsController.CountV2("debug", 1, $"{_endTimestamp}", Phylum, $"{Utils.MillisecondsNow()}", "PowerPlayController", $"{timerMs}");

    private void Refresh()
    {
        UpdateInGameBtnImage.Tell();
        if (IsFeatureFreePowerUpActive() && !IsFreePowerUpPaid && !IsRewardCollected() && !_showLoadingWheel) Log.Watch(BeginFreeOne());
    }

    private async Task BeginFreeOne()
    {
        _showLoadingWheel = true;
        if (await Server.Insist<PowerPlayClaimData>("/user/powerPlay/activate", new ActivatePowerPlay { cost = 0 }) is { Success: true } answer)
            OnClaimResponse(answer.Payload!);
        _showLoadingWheel = false;
    }

    public async Task BuyActivateRewards(Button button)
    {
        if (!PurchaseConfirmation.CanPay(ItemTypes.Cash, GetFreePowerUpPrice, "power_play"))
            TW.StatsController.CountV2("popup", 1, "insufficent_cash_chest_open", "open", "type");
        else if (await Claim.Take<PowerPlayClaimData>(button, "/user/powerPlay/activate",
            new ActivatePowerPlay { cost = GetFreePowerUpPrice, lasts = GetBoosterTimer() }, closes: false,
            more: new() { Refused = Claim.ExplainAndRenew }) is { } answer)
            OnClaimResponse(answer);
    }

    private void OnClaimResponse(PowerPlayClaimData answer)
    {
        if (answer.freePowerUp is not { timer: > 0, rewardResponse.Exists: true } claim || loginFeaturesData == null) return;
        if (answer.Cash == null) UserController.Instance.Purse.Pay(0, claim.cost);
        Utils.ShowPurseAtTheTable();
        (loginFeaturesData.isRewardCollected, _endTimestamp) = (claim.isRewardCollected, Utils.MillisecondsNow() + claim.timer);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_POWER_PLAY_ACTIVATE, SOUNDPOOL.COMMON);
        CountTimer(claim.timer);
        var place = SceneController.Instance.isGameScene() ? "game" : "lobby";
        if (claim.cost > 0) TW.StatsController.CountV2("button", claim.cost, "", Phylum, "", place);
        TW.StatsController.CountV2("button", 1, "activate", Phylum, "", place);
        isRewardCollectedInGame = claim.isRewardCollected;
        UpdateInGameBtnImage.Tell();
        OnActivateButtonClicked.Tell();
        PowerupLayer.AskForPrices(claim.gameDataHash);
        ScheduleLns(claim.timer);
    }

    private void ScheduleLns(long timeLeft)
    {
        var lead = config?.lnTimerMs ?? 0;
        _TWSDK.NotificationHelper.QueueFreePowerUpEndNotification(timeLeft - lead, lead / TIME_IN_MILLISECONDS.MINUTE);
    }

    public string GetFeatureGrantTime => $"{loginFeaturesData?.featureGrantTime}{PowerPlayBaseData.FreePowerUp}";
    private static string MarkerOf(string place) => $"{CacheKeys.POWER_PLAY}{DuzuCache.Pid}_{place}";

    /// <summary>Whether a place has to point to power play: the player hasn't seen it there yet since it came.</summary>
    public bool IsPowerPlayShown(string place) =>
        IsFeatureFreePowerUpActive() && DuzuCacheReaderWriter.Instance.GetStringFromCache(MarkerOf(place)) != GetFeatureGrantTime;
    /// <summary>Whether the lobby has to tell of power play: only until the player has seen it there once, though it comes again every day.</summary>
    /// <param name="place">The place in the lobby that would tell of it.</param>
    public bool IsUnknownInLobby(string place) => !IsRewardCollected() && IsPowerPlayShown(place)
        && DuzuCacheReaderWriter.Instance.GetStringFromCache(MarkerOf(place), "").Length == 0;
    public void SavePowerPowerPlayShown(string place) => DuzuCacheReaderWriter.Instance.SaveStringToCache(MarkerOf(place), GetFeatureGrantTime);

    public void ResetBeforeGame() => (eachGameCount, diceRollCount, pawnMoveCount, powerUpcount, isRewardCollectedInGame) = (0, 0, 0, 0, IsRewardCollected());

    public void incremeantDiceCount() => diceRollCount++;
    public void incremeantPawnMoveCount() => pawnMoveCount++;
    public void incrementPowerUpCount() => powerUpcount++;

    /// <summary>Whether to tell the player, in an online game, that power play can be switched on.</summary>
    public bool isPowerPlayEligibleToShow() =>
        IsFeatureFreePowerUpActive() && !IsRewardCollected() && GameController.Instance.Game is { IsOfflineGame: false } && CanShowNudge();

    /// <summary>Whether the player has used enough power-ups, and heard little enough of power play, to be told of it.</summary>
    public bool CanShowNudge()
    {
        if (config == null) return false;
        if (DuzuCache.GamePowerplayDate != Today)
        {
            DuzuCache.GamePowerplayDate = Today;
            DuzuCache.SetTodayGamePowerplayCount(Kind, 0);
        }
        return DuzuCache.GetTodayGamePowerplayCount(Kind) < config.inDayNudgeCount && eachGameCount < config.inGameNudgeCount
            && powerUpcount >= config.powerUpCount && diceRollCount >= config.diceRollCount && pawnMoveCount >= config.pawnMoveCount;
    }

    public void incremeantGamePowerPlayCount()
    {
        DuzuCache.SetTodayGamePowerplayCount(Kind, DuzuCache.GetTodayGamePowerplayCount(Kind) + 1);
        (eachGameCount, diceRollCount, pawnMoveCount, powerUpcount) = (eachGameCount + 1, 0, 0, 0);
    }

    private static string Today => $"{Clock.UtcNow.ToLocalTime():yyyy-MM-dd}";
}

public sealed class PowerPlayFeature : Feature
{
    private static PowerPlayController Power => PowerPlayController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("FreePowerupConfiguration", "freePowerup_version", "tw:t:FreePowerUpsConfigVersion")
        {
            IsExtended = true, IsInReceipts = true, Document = "powerPlayData.freePowerUp.config", Version = "powerPlayData.freePowerUp.version",
            Take = document => Power.LoadAction(Records.Read<FreePowerUpConfigData>(document)),
        },
        new AtTable<RoomJoinAckPacket>(_ => Power.ResetBeforeGame()), new AtTable<TurnAckPacket>(Follow),
        new LobbyEntry
        {
            Name = "power_play", Place = LobbyPlace.Event, FeatureSprite = "Art/powerup-lucky", TitleText = "POWER_PLAY_TITLE", Colour = "teal",
            IsThere = () => Power.IsFeatureFreePowerUpActive(),
            SecondsLeft = () => Power.GetCurrentTimeLeft(),
            CanShowRedDot = () => Power.IsUnknownInLobby(VIEW_HELPER_CONSTANTS.LOBBYREDDOT),
            News = () => Power.IsRewardCollected()
                ? new($"power_play {Power.GetFeatureGrantTime} runs", "FREE_POWER_UP_AVAILABLE") { Stays = Power.hideNudgeTime }
                : Power.IsUnknownInLobby(VIEW_HELPER_CONSTANTS.NUDGE) ? new("power_play", "POWER_PLAY_NUDGE")
                {
                    Stays = Power.hideNudgeTime, Args = new() { ["TIME"] = Utils.FormatOneTime(Power.GetBoosterTimer()) },
                    OnShowAction = () => Power.SavePowerPowerPlayShown(VIEW_HELPER_CONSTANTS.NUDGE),
                }
                : null,
            OnCardClick = OnClick,
        },
    ];

    private static void OnClick()
    {
        TW.StatsController.CountV2("button", 1, "lobbybtn", "powerup_booster", "", "lobby");
        Power.SavePowerPowerPlayShown(VIEW_HELPER_CONSTANTS.LOBBYREDDOT);
        ActionShowPopup.Create(POPUPS.POWER_PLAY_PROMO_POPUP).RunAction();
    }

    private static void Follow(TurnAckPacket turn)
    {
        if (turn.Index != GameController.Instance.MyIndex) return;
        if (turn is not DiceRollAckPacket roll) Power.incremeantPawnMoveCount();
        else
        {
            Power.incremeantDiceCount();
            if (roll.PowerupId is not ("" or "0")) Power.incrementPowerUpCount();
        }
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        Power.OnUserLogin(answer.Part<PowerPlayLogin>().powerPlayData);
        CountButtonState();
    }

    public override void OnLobby(LobbyComponent lobby) => CountButtonState();

    /// <summary>Counts how the lobby's entry looks, as soon as both the lobby and what is on offer are there.</summary>
    private static void CountButtonState()
    {
        if (SceneController.Instance.IsInLobby() && Power.IsFeatureFreePowerUpActive())
            TW.StatsController.CountV2("button_state", 1, "lobbybtn", PowerPlayController.Phylum, "", "lobby", "show");
    }

    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        var told = receipt.Part<PowerPlayLogin>().powerPlayData;
        if (receipt.Node.Has("powerPlayData"))
            TW.StatsController.CountV2("debug", 1, $"{told.freePowerUp?.featureData?.featureGrantTime}", PowerPlayController.Phylum, "", "ReceiptGetResponse");
        Power.OnUserLogin(told);
    }
}
