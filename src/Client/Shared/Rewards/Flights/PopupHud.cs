namespace Duzu;

/// <summary>The purse on top of full-screen popups. Coins and cash fly to it, and a tap on it leads to the store.</summary>
public sealed class PopupHud : Component, IPurseDisplay, IOverShade
{
    private const float CountingTime = 2.7f, popupHudSlideDuration_ = .35f, Above = 300;

    [Bound] public SceneObject EconomyLayer = null!;
    [Bound] private Label hudCoins = null!, hudCash = null!;
    [Bound] private SceneObject hudCoinIcon = null!, hudCashIcon = null!;
    [Bound] private Button backButton = null!;
    private Action? m_backBtnClicked;
    private long coin_, cash_;
    private int flights_;
    private float popupHudVisibleY_, popupHudHiddenY_;

    /// <summary>Whether something flies to the purse.</summary>
    public bool IsRewardAnimating => flights_ > 0;
    /// <summary>Told when all that flew has arrived, and the purse has gone again.</summary>
    public News SlidOut { get; } = new();

    /// <summary>Whether the purse is there only while something flies to it, and not at all where the lobby's is in sight.</summary>
    public bool SlidesIn { get; set; }

    protected override void OnCreated()
    {
        (popupHudVisibleY_, popupHudHiddenY_) = (Object.Frame.AnchoredPosition.Y, Object.Frame.AnchoredPosition.Y + Above);
        // The purse may be open while the language changes, and other languages write numbers in other ways.
        Follow(LanguageManager.OnLanguageSet, ShowNumbers);
    }


    protected override void OnEnabled()
    {
        Follow(UserController.Instance.EconomyUpdated, OnEconomyUpdated);
        if (UserController.GetCurrentUser() is { } user) SetHUdCoinAndCash(user.Coins, user.Cash);
        ResetPopupHud();
    }


    private void OnEconomyUpdated(EconomyUpdateEventArgs change)
    {
        if (UserController.GetCurrentUser() is { } user) CountTo(user.Coins, user.Cash, change.Duration);
    }

    Frame IPurseDisplay.GetCoinsPosition() => hudCoinIcon.Frame;
    Frame IPurseDisplay.GetCashPosition() => hudCashIcon.Frame;

    void IPurseDisplay.PrepareHudAnimation()
    {
        if (SlidesIn && flights_++ == 0) SlidePopupHudIn();
    }

    void IPurseDisplay.AnimateHudBack()
    {
        if (SlidesIn && this.Exists() && flights_ > 0 && --flights_ == 0) SlidePopupHudOut();
    }

    private void SlidePopupHudIn() => SlidePopupHudTo(popupHudVisibleY_, popupHudSlideDuration_, Ease.OutBack);
    private void SlidePopupHudOut() => SlidePopupHudTo(popupHudHiddenY_, popupHudSlideDuration_, Ease.InBack).OnComplete(() => SlidOut.Tell());
    private Tween SlidePopupHudTo(float targetY, float duration, Ease ease) =>
        Frame.MoveAnchored(new(Frame.AnchoredPosition.X, targetY), duration).Ease(ease).CompleteWhenStopped();

    private void ResetPopupHud()
    {
        flights_ = 0;
        if (SlidesIn) SlidePopupHudTo(popupHudHiddenY_, 0, Ease.Linear);
    }

    public void SetHUdCoinAndCash(long coins, long cash)
    {
        (coin_, cash_) = (coins, cash);
        ShowNumbers();
    }

    private void ShowNumbers()
    {
        hudCoins.Text = Utils.GetLocaleNumber(coin_, maxDecimalPoints: 2);
        hudCash.Text = Utils.GetLocaleNumber(cash_, maxDecimalPoints: 2);
    }

    /// <summary>Lets the purse count from the amounts that it shows to these.</summary>
    public void UpdateCurrencyValues(long coins, long cash) => CountTo(coins, cash, CountingTime);

    private void CountTo(long coins, long cash, float duration)
    {
        if (coins != coin_) Utils.ScrollingNumberAction(hudCoins, coin_, coins, duration);
        if (cash != cash_) Utils.ScrollingNumberAction(hudCash, cash_, cash, duration);
        (coin_, cash_) = (coins, cash);
    }

    public void SetBackButton(Action? backBtnClicked)
    {
        m_backBtnClicked = backBtnClicked;
        backButton.Object.SetActive(true);
    }

    private void OnBackButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        m_backBtnClicked?.Invoke();
    }

    private void OnCoinsPressed() => OpenStore("coins", "coins");
    private void OnCashPressed() => OpenStore("gems", "cash");

    private void OpenStore(string counted, string section)
    {
        TW.StatsController.CountV2("dcPopup", 1, counted);
        TW.StatsController.CountV2("button", 1, "store", section);
        SoundManager.Instance.PlayClickSound();
        ActionShowStore.Create(section, source: "popup").RunAction();
    }
}
