namespace Duzu;

/// <summary>Seven days, each with its own reward and its own lantern.</summary>
public sealed class DailyBonusProgressive : DailyBonusView
{
    private const float Margin = 48, PlateHeight = 144, Gap = 24, ButtonHeight = 144, MainHeight = 176, OfferHeight = 200, LeastHeightForOffer = 2480,
        CordLength = 1300, TodayScale = 1.7f, Rest = 34, Bob = 20, BobTime = .85f;

    [Bound] private DailyBonusProgressiveCard[] DaysCards = [];
    [Bound] private Picture[] Lanterns = [];
    [Bound] private Frame Street = null!, Lights = null!, Cord = null!, Sheet = null!, Plate = null!, Mascot = null!, InfoButton = null!,
        gemsDropDailyBonusCard = null!;
    [Bound] private Label NumberText = null!, TimerText = null!;
    [Bound] private Frame Number = null!, twoXAnimRef = null!;
    [Bound] private Button claimButton = null!, adWatchedButton = null!;
    [Bound] private SceneObject TimerLayer = null!, CloseBtn = null!;
    [Bound] private Animator Motion = null!;

    private bool hasOffer_, isSourceLobbyButton;
    private System.Numerics.Vector2[] hooks_ = [];

    protected override void OnCreated() => hooks_ = [.. Lanterns.Select(lantern => lantern.Frame.AnchoredPosition)];

    private int Today => Bonus.ProgressiveDbData.CurrentDay;
    protected override Frame Prize => DaysCards[Math.Clamp(Today, 1, DaysCards.Length) - 1].RewardImage.Frame;

    protected override (Button Claim, Button Double) Buttons => (claimButton, adWatchedButton);

    /// <summary>Before it's shown: the player has asked for it.</summary>
    public void Initialize(bool isSourceLobbyButton) => this.isSourceLobbyButton = isSourceLobbyButton;

    private void Count(string phylum) =>
        TW.StatsController.CountV2("popup", 1, "DailyBonusPopUp", phylum, phylum == "show" && DailyBonusController.isEligibleFor2xReward ? "2xEnabled" : "",
            isSourceLobbyButton ? "lobby" : "step1");

    public override void OnPopupEnable()
    {
        Count("show");
        hasOffer_ = OfferCard.Fill("daily_bonus", gemsDropDailyBonusCard.Object);
        base.OnPopupEnable();
        if (bonusAvailable) CountAds("adWatchedButton");
        Motion.Play("Appear");
        Schedule(Tell, 1, 1);
        Tweens.Kill(twoXAnimRef);
        twoXAnimRef.AnchoredPosition = new(0, Rest);
        twoXAnimRef.MoveAnchored(new(0, Rest + Bob), BobTime).Ease(Ease.InOutSine).Yoyo();
    }

    public override void OnPopupDisable()
    {
        Count("hide");
        isSourceLobbyButton = false;
        CancelAll();
        Tweens.Kill(twoXAnimRef);
        base.OnPopupDisable();
    }

    protected override void Refresh()
    {
        for (var i = 0; i < DaysCards.Length; i++)
        {
            DaysCards[i].Object.SetActive(Bonus.ProgressiveDbData.Find(i + 1) != null);
            if (Bonus.ProgressiveDbData.Find(i + 1) is { } day)
                DaysCards[i].Initialize(day, i + 1, Today, bonusAvailable, Bonus.ProgressiveDbData.IsDoubled(i + 1));
            Lanterns[i].Art = i < Today ? "Art/lantern" : "Art/lantern-off";
            Lanterns[i].Frame.Scale = new(i == Today - 1 ? TodayScale : 1);
        }
        NumberText.Text = $"{Today}";
        Number.Object.SetActive(Today > 0);
        if (Today > 0) Lanterns[Today - 1].Object.MoveToFront();
        Number.Object.MoveToFront();
        ShowButtons();
        var (more, amount) = (rewardClaimed, Bonus.AmountText());
        claimButton.Label!.UpdateTextAndRefresh(more
            ? LanguageManager.Instance.GetText("DAILY_BONUS_BACK")
            : $"{LanguageManager.Instance.GetText("COLLECT_TEXT")} {amount}");
        adWatchedButton.Label!.UpdateTextAndRefresh(LanguageManager.Instance.GetText(more ? "DAILY_BONUS_WATCH_MORE" : "DAILY_BONUS_WATCH",
            ("NUM", Bonus.AmountText(more ? 1 : 2))));
        CloseBtn.SetActive(!bonusAvailable);
        Tell();
        Arrange();
    }

    private void Tell()
    {
        TimerLayer.SetActive(!bonusAvailable && !rewardClaimed);
        TimerText.UpdateTokenAndRefresh("DAILY_BONUS_NEXT", ("TIME", Utils.FormatTwoTime(Math.Max(0, Bonus.TimeToBonus()))));
        // Midnight has come, and with it the next one.
        if (!bonusAvailable && Bonus.IseligibleForBonus) OnPopupEnable();
    }

    /// <summary>What waits wants to be collected.</summary>
    public override bool OnBack() => bonusAvailable;

    private void OnCardPressed(Button button)
    {
        if (bonusAvailable && button == DaysCards[Today - 1].Object.GetComponent<Button>()) OnClaimPressed();
    }

    private void OnClaimPressed()
    {
        if (bonusAvailable)
            TW.StatsController.CountV2("button", 1, "DailyBonusPopUp", $"day_{Today}", DailyBonusController.isEligibleFor2xReward ? "2xEnabled" : "", "step1");
        var isFirst = bonusAvailable;
        CollectOrHide();
        if (isFirst) CountAds("adWatchedButtonExtra");
    }

    /// <summary>Where a clip can double it on the spot.</summary>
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

    protected override void OnRectChanged() => Arrange();

    /// <summary>Upright the street is above the days, in a broad window at their left.</summary>
    private void Arrange()
    {
        var (width, height) = (Frame.Width, Frame.Height);
        var isBroad = PopupLayer.IsBroad(Frame.Size);
        var scale = isBroad ? .62f : 1;
        Street.Put(isBroad ? 0 : Math.Min(0, (width - 1280) / 2), 0, Math.Max(width, 1280), isBroad ? 1800 : 2276);
        Lights.Scale = new(scale);
        Lights.AnchoredPosition = new(isBroad ? 280 : width / 2, isBroad ? -60 : 0);
        // The first and the last have room for the day on which they're the largest.
        var length = isBroad ? .64f : .95f;
        Cord.Width = length * CordLength;
        foreach (var (i, hook) in hooks_.Index()) Lanterns[i].Frame.AnchoredPosition = hook with { X = length * hook.X };
        var today = Lanterns[Math.Max(0, Today - 1)].Frame;
        Number.AnchoredPosition = today.AnchoredPosition with { Y = today.AnchoredPosition.Y - TodayScale * today.Height / 2 };

        var isDouble = adWatchedButton.Object.ActiveSelf;
        var isOffered = hasOffer_ && (isBroad || height >= LeastHeightForOffer);
        var buttons = (isBroad || !isDouble ? MainHeight : MainHeight + 44 + ButtonHeight) + (isOffered && !isBroad ? OfferHeight + 40 : 0);
        var (left, inner) = isBroad ? (560f, width - 560 - Margin) : ((width - 1280) / 2 + Margin, 1280 - 2 * Margin);
        var top = isBroad ? 100f : Math.Max(480, height - buttons - 60 - 1066);
        var (half, foot) = ((inner - 44) / 2, height - 48 - MainHeight);
        adWatchedButton.Frame.Put(left, isBroad ? foot : foot - 44 - ButtonHeight, isBroad ? half : inner, isBroad ? MainHeight : ButtonHeight);
        claimButton.Frame.Put(isBroad && isDouble ? left + half + 44 : left, foot, isBroad && isDouble ? half : inner, MainHeight);
        TimerLayer.Frame.Put(left + (inner - 720) / 2, foot + 28, 720, 120);
        Sheet.Put(left, top, inner, height - 48 - buttons - 40 - top);
        Plate.Put(left + (inner - 660) / 2, top - PlateHeight / 2, 660, PlateHeight);
        InfoButton.Put(left - 10, top - 56, 112, 124);
        CloseBtn.Frame.Put(left + inner - 102, top - 56, 112, 124);
        gemsDropDailyBonusCard.Object.SetActive(isOffered);
        gemsDropDailyBonusCard.Put(isBroad ? 32 : left, height - 48 - (isBroad ? OfferHeight : buttons), isBroad ? 560 - 72 : inner, OfferHeight);
        Mascot.Put(isBroad ? 160 : left + 90, (isBroad ? height - 60 - (isOffered ? OfferHeight : 0) : top - 48) - 250, 242, 250);

        var columns = isBroad ? 4 : 3;
        var rows = (DaysCards.Length - 1) / columns + 1;
        var (w, h) = ((inner - 2 * Margin + Gap) / columns, (Sheet.Height - 96 - 60 + Gap) / rows);
        // The last one takes what is left of its row.
        for (var i = 0; i < DaysCards.Length; i++)
            DaysCards[i].Frame.Put(Margin + i % columns * w, 96 + i / columns * h, (i == DaysCards.Length - 1 ? columns - i % columns : 1) * w - Gap, h - Gap);
    }
}
