/*
 * Shows the daily bonus as a row of cards and lanterns, and lays the cards out in a grid.
 * OnPopupEnable has the base class read whether a bonus waits and then call Refresh, which redraws
 * everything from Bonus and the flags bonusAvailable and rewardClaimed. Tell keeps the countdown
 * current and enables the popup anew when the next bonus comes due. Collecting and doubling run in
 * the base class, which then refreshes or hides the popup. DaySheet works apart from this and only
 * places cards.
 */
namespace Duzu;

/// <summary>Seven days, each with its own reward and its own lantern.</summary>
public sealed class DailyBonusProgressive : DailyBonusView
{
    private const float LeastHeightForOffer = 2480, TodayScale = 1.7f, Rest = 34, Bob = 20, BobTime = .85f;

    [Bound] private DailyBonusProgressiveCard[] DaysCards = [];
    [Bound] private Picture[] Lanterns = [];
    [Bound] private Looks Mascot = null!, ButtonRoom = null!;
    [Bound] private Label NumberText = null!, TimerText = null!;
    [Bound] private Frame twoXAnimRef = null!;
    [Bound] private Button claimButton = null!, adWatchedButton = null!;
    [Bound] private SceneObject TimerLayer = null!, CloseBtn = null!, Number = null!, gemsDropDailyBonusCard = null!;
    [Bound] private Animator Motion = null!;

    private bool hasOffer_, isSourceLobbyButton;

    private int Today => Bonus.ProgressiveDbData.CurrentDay;
    /// <summary>
    /// Today may be 0 or lie past the last card, so it is clamped: with seven cards, day 0 gives
    /// index 0 and day 9 gives index 6. At least one card must be bound, or Clamp throws.
    /// </summary>
    protected override Frame Prize => DaysCards[Math.Clamp(Today, 1, DaysCards.Length) - 1].RewardImage.Frame;

    protected override (Button Claim, Button Double) Buttons => (claimButton, adWatchedButton);

    /// <summary>Says, before the popup is shown, whether the player has asked for it.</summary>
    public void Initialize(bool isSourceLobbyButton) => this.isSourceLobbyButton = isSourceLobbyButton;

    private void Count(string phylum) =>
        TW.StatsController.CountV2("popup", 1, "DailyBonusPopUp", phylum, phylum == "show" && DailyBonusController.isEligibleFor2xReward ? "2xEnabled" : "",
            isSourceLobbyButton ? "lobby" : "step1");

    public override void OnPopupEnable()
    {
        Count("show");
        // Set before the base call, because that runs Refresh, which ends in ShowOffer and reads
        // hasOffer_.
        hasOffer_ = OfferCard.Fill("daily_bonus", gemsDropDailyBonusCard);
        base.OnPopupEnable();
        // Only valid after the base call, which sets bonusAvailable.
        if (bonusAvailable) CountAds("adWatchedButton");
        Motion.Play("Appear");
        Schedule(Tell, 1, 1);
        // Tell can call this method again while the popup is open, so the earlier tween is ended
        // before the frame returns to 34 and bobs up to 54.
        Tweens.Kill(twoXAnimRef);
        twoXAnimRef.AnchoredPosition = new(0, Rest);
        twoXAnimRef.MoveAnchored(new(0, Rest + Bob), BobTime).Ease(Ease.InOutSine).Yoyo();
    }

    public override void OnPopupDisable()
    {
        Count("hide");
        // Cleared only after the count above has read it; the next opening counts as "step1"
        // unless Initialize is called again.
        isSourceLobbyButton = false;
        CancelAll();
        Tweens.Kill(twoXAnimRef);
        // Collects a bonus still waiting if the player is in the lobby, then clears both flags.
        base.OnPopupDisable();
    }

    protected override void Refresh()
    {
        for (var i = 0; i < DaysCards.Length; i++)
        {
            DaysCards[i].Object.SetActive(Bonus.ProgressiveDbData.Find(i + 1) != null);
            if (Bonus.ProgressiveDbData.Find(i + 1) is { } day)
                DaysCards[i].Initialize(day, i + 1, Today, bonusAvailable, Bonus.ProgressiveDbData.IsDoubled(i + 1));
            // Shares the cards' index, so there must be a lantern for each card. On day 3, indexes
            // 0 to 2 are lit and index 2 is enlarged.
            Lanterns[i].Art = i < Today ? "Art/lantern" : "Art/lantern-off";
            Lanterns[i].Frame.Scale = new(i == Today - 1 ? TodayScale : 1);
        }
        NumberText.Text = $"{Today}";
        Number.SetActive(Today > 0);
        // Day 0 has no lantern, and index -1 would throw.
        if (Today > 0)
        {
            Lanterns[Today - 1].Object.MoveToFront();
            Number.SetParent(Lanterns[Today - 1].Object, keepPlace: false);
        }
        ShowButtons();
        // Must follow ShowButtons, which decides whether the clip button is active.
        ButtonRoom.Set("single", !adWatchedButton.Object.ActiveSelf);
        var (more, amount) = (rewardClaimed, Bonus.AmountText());
        claimButton.Label!.UpdateTextAndRefresh(more
            ? LanguageManager.Instance.GetText("DAILY_BONUS_BACK")
            : $"{LanguageManager.Instance.GetText("COLLECT_TEXT")} {amount}");
        // Before collecting, a clip brings both shares at once, hence 2; afterwards only the
        // second is left, hence 1.
        adWatchedButton.Label!.UpdateTextAndRefresh(LanguageManager.Instance.GetText(more ? "DAILY_BONUS_WATCH_MORE" : "DAILY_BONUS_WATCH",
            ("NUM", Bonus.AmountText(more ? 1 : 2))));
        CloseBtn.SetActive(!bonusAvailable);
        Tell();
        ShowOffer();
    }

    private void Tell()
    {
        TimerLayer.SetActive(!bonusAvailable && !rewardClaimed);
        TimerText.UpdateTokenAndRefresh("DAILY_BONUS_NEXT", ("TIME", LobbyCard.TimeText(Math.Max(0, Bonus.TimeToBonus()))));
        // Midnight has come, and with it the next one.
        if (!bonusAvailable && Bonus.IseligibleForBonus) OnPopupEnable();
    }

    /// <summary>Keeps the popup open as long as a bonus waits to be collected.</summary>
    public override bool OnBack() => bonusAvailable;

    private void OnClaimPressed()
    {
        if (bonusAvailable)
            TW.StatsController.CountV2("button", 1, "DailyBonusPopUp", $"day_{Today}", DailyBonusController.isEligibleFor2xReward ? "2xEnabled" : "", "step1");
        // Remembered first, because Collect clears bonusAvailable before CollectOrHide returns.
        var isFirst = bonusAvailable;
        CollectOrHide();
        if (isFirst) CountAds("adWatchedButtonExtra");
    }

    /// <summary>Counts clips that can double the bonus on the spot.</summary>
    private static void CountAds(string button)
    {
        if (DailyBonusController.isEligibleFor2xReward)
            TW.StatsController.CountV2("button", 1, "DailyBonusPopUp", button, Bonus.CanDouble ? "ad_available" : "ad_not_available");
    }

    private void OnAdWatchClicked(Button button) => DoubleUp(button);
    private void OnClosePressed() => Hide();

    private void OnHelpPressed()
    {
        TW.StatsController.CountV2("button", 1, "DailyBonusPopUp", "info");
        ActionShowPopup.Create(POPUPS.DAILY_BONUS_INFO_POPUP).RunAction();
    }

    protected override void OnRectChanged() => ShowOffer();

    /// <summary>Shows the offer below the days; a low upright window has no room for it.</summary>
    private void ShowOffer()
    {
        var isBroad = PopupLayer.IsBroad(Frame.Size);
        // A broad window shows the offer at any height; otherwise the height must reach 2480.
        var isShown = hasOffer_ && (isBroad || Frame.Height >= LeastHeightForOffer);
        gemsDropDailyBonusCard.SetActive(isShown);
        Mascot.Set("besideOffer", isBroad && isShown);
    }
}

/// <summary>The days of the bonus, row by row; the last day takes what is left of its row.</summary>
public sealed class DaySheet : Component
{
    private const float Side = 48, Top = 96, Foot = 60, Gap = 24;
    private DailyBonusProgressiveCard[] days_ = [];

    /// <summary>
    /// Must be at least 1, as Arrange divides by it. The initial 1 goes straight to the backing
    /// field without running Arrange.
    /// </summary>
    public int Columns
    {
        get;
        set
        {
            field = value;
            Arrange();
        }
    } = 1;

    protected override void OnCreated()
    {
        days_ = [.. Object.GetComponentsInChildren<DailyBonusProgressiveCard>(true)];
        Arrange();
    }

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        // Rounds up: seven cards in four columns need (7 + 3) / 4 = 2 rows.
        var rows = (days_.Length + Columns - 1) / Columns;
        // These are steps from card to card, gap included. A width of 1080 in four columns gives
        // (1080 - 96 + 24) / 4 = 252, so a card is 228 wide.
        var (width, height) = ((Frame.Width - 2 * Side + Gap) / Columns, (Frame.Height - Top - Foot + Gap) / rows);
        foreach (var (i, day) in days_.Index())
        {
            var (column, row) = (i % Columns, i / Columns);
            // The seventh of seven cards in four columns stands in column 2 and spans 4 - 2 = 2
            // columns.
            day.Frame.Put(Side + column * width, Top + row * height, (i == days_.Length - 1 ? Columns - column : 1) * width - Gap, height - Gap);
        }
    }
}
