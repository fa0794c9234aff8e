namespace Duzu;

/// <summary>
/// A time in which power-ups are free: in every online game that begins meanwhile, and in the one that is played. What costs nothing
/// begins by itself, the rest the player switches on.
/// </summary>
public sealed class PowerPlayController : AbstractController<PowerPlayController>
{
    /// <summary>Places that point to it, each until it was seen there.</summary>
    internal const string LobbyDot = "lobbyreddot", GameDot = "gamereddot", Popup = "popup";
    /// <summary>Milliseconds, where the server doesn't say what it lasts.</summary>
    private const long UsualDuration = 4 * 3_600_000, Minute = 60_000;

    private FreePowerUpConfigData? config_;
    private FreePowerUpData? data_;
    private long endsAt_;
    private bool isAsked_;
    /// <summary>In the game that is played: how often the player has heard of it, and what they have done since.</summary>
    private int eachGameCount_, diceRollCount_, pawnMoveCount_, powerUpCount_;

    public event Action? Changed;

    private static int Variant(string experiment) => ExperimentController.Instance.GetVariantForExperiment(experiment);

    public bool IsEligibleForFreePowerUp() => Variant(ExperimentNames.DUZU_POWER_PLAY) > 1 && Variant(ExperimentNames.DUZU_FREEPOWERUP) > 1;
    /// <summary>Seconds.</summary>
    public long GetCurrentTimeLeft() => Math.Max(0, (endsAt_ - Utils.MillisecondsNow()) / 1000);
    /// <summary>It runs, or can be switched on.</summary>
    public bool IsFeatureFreePowerUpActive() => IsEligibleForFreePowerUp() && config_ != null && data_ != null && GetCurrentTimeLeft() > 0;
    public bool IsRewardCollected() => data_ is { isRewardCollected: true } && GetCurrentTimeLeft() > 0;
    public bool IsFreePowerUpPaid => GetFreePowerUpPrice > 0;
    public int GetFreePowerUpPrice => data_?.cost ?? 0;
    /// <summary>What it lasts, in seconds.</summary>
    public long GetBoosterTimer() => (BoosterController.Instance.GetDurationInMsValue(BoosterType.FreePowerUpBooster, config_?.RewardKey ?? "") is > 0 and var time ? time : UsualDuration) / 1000;
    /// <summary>From 1 to 0 while it runs.</summary>
    public float PartLeft => IsRewardCollected() ? Math.Min(1, GetCurrentTimeLeft() / (float)GetBoosterTimer()) : 0;

    public void Take(FreePowerUpConfigData config)
    {
        config_ = config;
        Refresh();
    }

    public void OnUserLogin(PowerPlayLoginData told)
    {
        if (told.freePowerUp is not { } window) return;
        (data_, endsAt_) = (window.featureData, Utils.MillisecondsNow() + (window.featureData?.timer ?? 0));
        Refresh();
    }

    private void Refresh()
    {
        Log.Tell(Changed);
        if (IsFeatureFreePowerUpActive() && !IsFreePowerUpPaid && !IsRewardCollected() && !isAsked_) Log.Watch(BeginFreeOne());
    }

    private async Task BeginFreeOne()
    {
        isAsked_ = true;
        if (await Server.Call<PowerPlayClaimData>("/user/powerPlay/activate", new ActivatePowerPlay()) is { Success: true } answer) OnClaimResponse(answer.Payload!);
        isAsked_ = false;
    }

    public async Task BuyActivateRewards(Button button)
    {
        if (UserController.Instance.IsInsufficientCurrency("cash", GetFreePowerUpPrice)) ActionShowInsufficientFundsPopup.Create("cash", GetFreePowerUpPrice, false, "power_play").RunAction();
        else if (await Claim.Take<PowerPlayClaimData>(button, "/user/powerPlay/activate", new ActivatePowerPlay(), closes: false) is { } answer) OnClaimResponse(answer);
    }

    private void OnClaimResponse(PowerPlayClaimData answer)
    {
        if (answer.freePowerUp is not { timer: > 0, rewardResponse.Exists: true } claim || data_ == null) return;
        if (answer.Cash == null) UserController.Instance.Purse.Pay(0, claim.cost);
        (data_.isRewardCollected, endsAt_) = (claim.isRewardCollected, Utils.MillisecondsNow() + claim.timer);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_POWER_PLAY_ACTIVATE, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "activate", "powerup_booster", "", SceneController.Instance.isGameScene() ? "game" : "lobby");
        Log.Tell(Changed);
        PowerupLayer.AskForPrices(claim.gameDataHash);
        var lead = config_?.lnTimerMs ?? 0;
        _TWSDK.NotificationHelper.QueueFreePowerUpEndNotification(claim.timer - lead, lead / Minute);
    }

    public string Grant => $"{data_?.featureGrantTime}{PowerPlayBaseData.FreePowerUp}";
    private static string MarkerOf(string place) => $"tw:power_play{DuzuCache.Pid}_{place}";

    /// <summary>The player hasn't looked there yet, this time.</summary>
    public bool IsNews(string place) => IsFeatureFreePowerUpActive() && DuzuCacheReaderWriter.Instance.GetStringFromCache(MarkerOf(place)) != Grant;
    public void SavePowerPowerPlayShown(string place) => DuzuCacheReaderWriter.Instance.SaveStringToCache(MarkerOf(place), Grant);

    public void ResetBeforeGame() => (eachGameCount_, diceRollCount_, pawnMoveCount_, powerUpCount_) = (0, 0, 0, 0);

    public void Follow(TurnAckPacket turn)
    {
        if (turn.Index != GameController.Instance.MyIndex) return;
        if (turn is not DiceRollAckPacket roll) pawnMoveCount_++;
        else
        {
            diceRollCount_++;
            if (roll.PowerupId is not ("" or "0")) powerUpCount_++;
        }
    }

    /// <summary>Whoever plays with power-ups may want to know.</summary>
    public bool CanShowNudge()
    {
        if (config_ is not { } config) return false;
        if (DuzuCache.GamePowerplayDate != Today) (DuzuCache.GamePowerplayDate, DuzuCache.TodayGamePowerplayCount) = (Today, 0);
        return DuzuCache.TodayGamePowerplayCount < config.inDayNudgeCount && eachGameCount_ < config.inGameNudgeCount
            && powerUpCount_ >= config.powerUpCount && diceRollCount_ >= config.diceRollCount && pawnMoveCount_ >= config.pawnMoveCount;
    }

    public void OnNudged()
    {
        DuzuCache.TodayGamePowerplayCount++;
        (eachGameCount_, diceRollCount_, pawnMoveCount_, powerUpCount_) = (eachGameCount_ + 1, 0, 0, 0);
    }

    private static string Today => $"{Clock.UtcNow.ToLocalTime():yyyy-MM-dd}";
}

/// <summary>What it is, what it costs, and then how long it runs.</summary>
public sealed class PowerPlayPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Jump = 60, JumpTime = .18f, Beat = .12f;

    [Bound] private Label Rules = null!, Time = null!, Price = null!;
    [Bound] private SceneObject Running = null!, Cash = null!;
    [Bound] private Button BuyBtn = null!, PlayButton = null!;
    [Bound] private Frame[] Emblem = [];

    private static PowerPlayController Power => PowerPlayController.Instance;

    public void OnPopupEnable()
    {
        Power.SavePowerPowerPlayShown(PowerPlayController.LobbyDot);
        Power.Changed += Show;
        Schedule(Show, 0, 1);
    }

    public void OnPopupDisable()
    {
        Power.Changed -= Show;
        CancelAll();
    }

    private void Show()
    {
        var runs = Power.IsRewardCollected();
        if (!Power.IsFeatureFreePowerUpActive())
        {
            Hide();
            return;
        }
        Rules.UpdateTokenAndRefresh("POWER_PLAY_RULES", new Dictionary<string, string> { ["TIME"] = Utils.FormatOneTime(Power.GetBoosterTimer()) });
        Running.SetActive(runs);
        Time.UpdateTokenAndRefresh("BOOSTER_RUNS", new Dictionary<string, string> { ["TIME"] = Utils.FormatTwoTime(Power.GetCurrentTimeLeft()) });
        BuyBtn.Object.SetActive(!runs);
        PlayButton.Object.SetActive(runs);
        Cash.SetActive(Power.IsFreePowerUpPaid);
        if (Power.IsFreePowerUpPaid) Price.UpdateTextAndRefresh(Utils.GetLocaleNumber(Power.GetFreePowerUpPrice));
        else Price.UpdateTokenAndRefresh("FREE_TOKEN");
    }

    private async Task OnBuyButtonClicked()
    {
        await Power.BuyActivateRewards(BuyBtn);
        if (Power.IsRewardCollected() && IsRunning) Cheer();
    }

    private void Cheer()
    {
        foreach (var (i, emblem) in Emblem.Index())
            new Sequence().Wait(i * Beat).Append(emblem.MoveBy(new(0, Jump), JumpTime).Ease(Ease.OutQuad)).Append(emblem.MoveBy(new(0, -Jump), JumpTime).Ease(Ease.InQuad)).Target(emblem);
    }

    private void PlayOnlineGame()
    {
        Hide();
        ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
    }
}

public sealed class PowerPlayFeature : Feature
{
    private static PowerPlayController Power => PowerPlayController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("FreePowerupConfiguration", "freePowerup_version", "tw:t:FreePowerUpsConfigVersion")
        {
            IsExtended = true, IsInReceipts = true, Document = "powerPlayData.freePowerUp.config", Version = "powerPlayData.freePowerUp.version", Take = document => Power.Take(Records.Read<FreePowerUpConfigData>(document)),
        },
        new AtTable<RoomJoinAckPacket>(_ => Power.ResetBeforeGame()), new AtTable<TurnAckPacket>(turn => Power.Follow(turn)),
        new LobbyEntry
        {
            Name = "power_play", Place = LobbyPlace.Event, Picture = "Art/powerup-lucky", Token = "POWER_PLAY_TITLE", Colour = "teal",
            IsThere = () => Power.IsFeatureFreePowerUpActive(),
            SecondsLeft = () => Power.GetCurrentTimeLeft(),
            Badge = () => !Power.IsRewardCollected() && Power.IsNews(PowerPlayController.LobbyDot) ? 1 : 0,
            News = () => Power.IsRewardCollected() ? new($"power_play {Power.Grant} runs", "FREE_POWER_UP_AVAILABLE")
                : new($"power_play {Power.Grant}", "POWER_PLAY_NUDGE") { Args = new() { ["TIME"] = Utils.FormatOneTime(Power.GetBoosterTimer()) } },
            Open = () => ActionShowPopup.Create(POPUPS.POWER_PLAY_PROMO_POPUP).RunAction(),
        },
    ];

    public override void OnExtendedLogin(UserGetExtendedResponse answer) => Power.OnUserLogin(answer.Part<PowerPlayLogin>().powerPlayData);
    public override void OnReceipt(ReceiptGetResponse receipt) => Power.OnUserLogin(receipt.Part<PowerPlayLogin>().powerPlayData);
}
