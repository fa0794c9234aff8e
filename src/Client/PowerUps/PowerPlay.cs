/*
 * Keeps the state of power play, sells its activation, and shows it in a popup and a lobby entry.
 * Login answers and receipts reach PowerPlayController.Take through LoginSteps, and a successful
 * purchase ends there too, so Take is where the data and the deadline change together. It then
 * raises Changed, on which an open popup redraws. The time left is worked out from the deadline
 * whenever it is asked for, so popup and lobby entry follow the clock without further messages.
 */
namespace Duzu;

/// <summary>Free power-ups for some time, once a day. They hold for every online game that begins meanwhile.</summary>
public sealed class PowerPlayController : AbstractController<PowerPlayController>
{
    private const long EndIsNear = 300_000;

    /// <summary>
    /// In milliseconds of the device's clock; it stays 0 until the first Take, which makes the time
    /// left 0 and the feature inactive.
    /// </summary>
    private long endsAt_;

    public FreePowerUpData Data { get; private set; } = new();
    public event Action? Changed;

    private static int Variant(string experiment) => ExperimentController.Instance.GetVariantForExperiment(experiment);

    /// <summary>
    /// Both experiments must give a variant above 1; one alone isn't enough.
    /// </summary>
    public bool IsEligibleForFreePowerUp() => Variant(ExperimentNames.DUZU_POWER_PLAY) > 1 && Variant(ExperimentNames.DUZU_FREEPOWERUP) > 1;
    /// <summary>Seconds.</summary>
    public long GetCurrentTimeLeft() => Math.Max(0, (endsAt_ - Utils.MillisecondsNow()) / 1000);
    /// <summary>It runs, or can be switched on today.</summary>
    public bool IsFeatureFreePowerUpActive() => IsEligibleForFreePowerUp() && GetCurrentTimeLeft() > 0;
    /// <summary>
    /// The flag in Data stays set after the time has run out, so the clock has to be asked as well.
    /// </summary>
    public bool IsRewardCollected() => Data.isRewardCollected && GetCurrentTimeLeft() > 0;
    /// <summary>From 1 to 0 while it runs.</summary>
    public float PartLeft => IsRewardCollected() ? Math.Min(1, GetCurrentTimeLeft() / (Data.minutes * 60f)) : 0;

    /// <summary>
    /// The data brings a remaining time, not an end, so it is added to the present time here: a
    /// timer of 60,000 taken now ends one minute from now.
    /// </summary>
    public void Take(FreePowerUpData data)
    {
        (Data, endsAt_) = (data, Utils.MillisecondsNow() + data.timer);
        Log.Tell(Changed);
    }

    public async Task BuyActivateRewards(Button button)
    {
        // With too little cash the player gets the popup for that and the server isn't asked.
        // Otherwise the state changes only if the claim brings an answer; a null one leaves
        // everything as it was.
        if (UserController.Instance.IsInsufficientCurrency("cash", Data.cost)) ActionShowInsufficientFundsPopup.Create("cash", Data.cost, false, "power_play").RunAction();
        else if (await Claim.Take<FreePowerUpData>(button, "/user/powerPlay/activate", new { type = "freePowerUp", Data.cost }, closes: false) is { } now)
        {
            SoundManager.Instance.PlaySound(SOUNDS.DUZU_POWER_PLAY_ACTIVATE, SOUNDPOOL.COMMON);
            Take(now);
            PowerupLayer.AskForPrices();
            // The delay is the timer less five minutes: 3,600,000 gives 3,300,000, which is 55
            // minutes from now.
            _TWSDK.NotificationHelper.Remind("free_powerup_end_notification", "POWER_PLAY_TITLE", "POWER_PLAY_ENDS", now.timer - EndIsNear, "power_play");
        }
    }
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
        Power.Changed += Show;
        // Besides Changed, the clock has to redraw the popup, as the time shown runs down and the
        // offer can end with no new data.
        Schedule(Show, 0, 1);
    }

    public void OnPopupDisable()
    {
        Power.Changed -= Show;
        CancelAll();
    }

    private void Show()
    {
        var (runs, data) = (Power.IsRewardCollected(), Power.Data);
        // Once the time is up, or the player isn't eligible, there is nothing to show, so the
        // popup closes itself.
        if (!Power.IsFeatureFreePowerUpActive())
        {
            Hide();
            return;
        }
        Rules.UpdateTokenAndRefresh("POWER_PLAY_RULES", new Dictionary<string, string> { ["TIME"] = Utils.FormatOneTime(data.minutes * 60) });
        Running.SetActive(runs);
        Time.UpdateTokenAndRefresh("BOOSTER_RUNS", new Dictionary<string, string> { ["TIME"] = Utils.FormatTwoTime(Power.GetCurrentTimeLeft()) });
        BuyBtn.Object.SetActive(!runs);
        PlayButton.Object.SetActive(runs);
        Cash.SetActive(data.cost > 0);
        if (data.cost > 0) Price.UpdateTextAndRefresh(Utils.GetLocaleNumber(data.cost));
        else Price.UpdateTokenAndRefresh("FREE_TOKEN");
    }

    private async Task OnBuyButtonClicked()
    {
        await Power.BuyActivateRewards(BuyBtn);
        // The purchase may have failed, or the popup may have gone during the wait, so both are
        // checked before anything is animated.
        if (Power.IsRewardCollected() && IsRunning) Cheer();
    }

    private void Cheer()
    {
        // The emblems start .12 seconds apart and each takes .36 to go up and down, so the second
        // leaves while the first is still rising and they move as a wave.
        foreach (var (i, emblem) in Emblem.Index())
            new Sequence().Wait(i * Beat).Append(emblem.MoveBy(new(0, Jump), JumpTime).Ease(Ease.OutQuad)).Append(emblem.MoveBy(new(0, -Jump), JumpTime).Ease(Ease.InQuad)).Target(emblem);
    }

    private void PlayOnlineGame()
    {
        Hide();
        ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
    }
}

public static partial class LoginSteps
{
    public static readonly bool PowerPlay = Extended.Add(answer => TakePowerPlay(answer.dataNode));
    public static readonly bool PowerPlayState = Receipt.Add(receipt => TakePowerPlay(receipt.Node));

    /// <summary>
    /// An answer without this object leaves the present state alone, so a receipt for something
    /// else doesn't wipe it.
    /// </summary>
    private static void TakePowerPlay(JSONNode answer)
    {
        if (answer["powerPlayData"]["freePowerUp"] is { IsObject: true } data) PowerPlayController.Instance.Take(Records.Read<FreePowerUpData>(data));
    }
}

public static partial class LobbyEntries
{
    /// <summary>
    /// The badge is 1 only while power play is free and not yet collected. The news exists only
    /// while it runs, and its name holds the number of the day, so it differs from one day to the
    /// next.
    /// </summary>
    public static readonly LobbyEntry PowerPlay = new()
    {
        Name = "power_play", Place = LobbyPlace.Event, Picture = "Art/powerup-lucky", Token = "POWER_PLAY_TITLE", Colour = "teal",
        IsThere = () => PowerPlayController.Instance.IsFeatureFreePowerUpActive(),
        SecondsLeft = () => PowerPlayController.Instance.GetCurrentTimeLeft(),
        Badge = () => PowerPlayController.Instance is { Data: { cost: 0, isRewardCollected: false } } ? 1 : 0,
        News = () => PowerPlayController.Instance.IsRewardCollected() ? new($"power_play {Utils.SecondsNow() / 86_400}", "FREE_POWER_UP_AVAILABLE") : null,
        Open = () => ActionShowPopup.Create(POPUPS.POWER_PLAY_PROMO_POPUP).RunAction(),
    };
}
