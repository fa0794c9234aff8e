namespace Duzu;

/// <summary>What the player owns after the game: coins fly in, experience grows, and both end where the server says.</summary>
public sealed class ResultPurse : Component
{
    private const float CountTime = .9f, GrowTime = .8f;

    [Bound] private Label CoinsValue = null!;
    [Bound] private Picture CoinTarget = null!;
    [Bound] private Label LevelText = null!;
    [Bound] private Label LevelNote = null!;
    [Bound] private Label XpText = null!;
    [Bound] private ProgressBar LevelSlider = null!;
    [Bound] private SceneObject CoinsLayer = null!;
    [Bound] private SceneObject LevelLayer = null!;
    [Bound] private SceneObject FlightLayer = null!;

    private ResultCard? myCard_;
    private long shownCoins_, shownXp_;
    private bool isFlying_;

    protected override void OnDestroyed() => Close();

    /// <summary>Games on this device are worth nothing.</summary>
    public void Show(bool isWorthSomething)
    {
        CoinsLayer.SetActive(isWorthSomething);
        LevelLayer.SetActive(isWorthSomething);
    }

    /// <summary>The result isn't shown any more.</summary>
    public void Close()
    {
        if (UserController.NullableInstance is { } users) users.OnUserReceiptGetResponse -= OnReceipt;
        CancelAll();
        isFlying_ = false;
    }

    /// <param name="mine">The player's line of the result; null for who only watched.</param>
    /// <param name="myCard">Where the coins fly from.</param>
    /// <param name="delay">Seconds in which the result can be read.</param>
    /// <param name="isGameOver">The server has settled the game.</param>
    public void Receive(PlayerEndMeta? mine, ResultCard? myCard, float delay, bool isGameOver)
    {
        Close();
        if (UserController.GetCurrentUser() is not { } user) return;
        UserController.Instance.OnUserReceiptGetResponse += OnReceipt;
        myCard_ = myCard;
        var won = mine?.Reward ?? 0;
        // The seat's purse holds the prize already.
        var after = GameController.Instance.GetMyPlayer()?.Coins ?? user.Coins + won;
        shownCoins_ = after - won;
        CoinsValue.Text = Utils.GetLocaleNumber(shownCoins_);
        ShowLevel(user.Xp, 0);
        if (won > 0 && myCard != null)
        {
            isFlying_ = true;
            Schedule(nameof(Fly), () => Fly(myCard, won, after), delay);
        }
        if (isGameOver) UserController.Instance.FetchPlayerReceipt(true);
    }

    private void Fly(ResultCard card, long won, long after)
    {
        SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
        CoinFlight.Start(FlightLayer, "Art/coin", card.CoinImg.Position, CoinTarget.Frame.Position, won, () =>
        {
            isFlying_ = false;
            SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
            Utils.PunchScale(CoinTarget.Object);
            // A receipt may have come meanwhile: it has the last word.
            CountTo(UserController.GetCurrentUser() is { } user && user.Coins > shownCoins_ ? Math.Max(after, user.Coins) : after);
        });
    }

    private void CountTo(long coins)
    {
        Utils.ScrollingNumberAction(CoinsValue, shownCoins_, coins, CountTime);
        shownCoins_ = coins;
    }

    private void OnReceipt(ReceiptGetResponse receipt)
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        if (!isFlying_ && user.Coins != shownCoins_) CountTo(user.Coins);
        if (user.Xp <= shownXp_) return;
        if (myCard_.Exists()) myCard_.SetNote("RESULT_XP", user.Xp - shownXp_);
        ShowLevel(user.Xp, GrowTime);
    }

    private void ShowLevel(long xp, float seconds)
    {
        var (before, progress) = (LevelProgress.Of(shownXp_), LevelProgress.Of(xp));
        var isNewLevel = seconds > 0 && progress.Level > before.Level;
        shownXp_ = xp;
        LevelText.Text = $"{progress.Level}";
        LevelNote.UpdateTokenAndRefresh(isNewLevel ? "LEVEL_UP_TOKEN" : "RESULT_NEXT_LEVEL", new Dictionary<string, string> { ["NUM"] = $"{progress.Level + 1}" });
        XpText.UpdateTokenAndRefresh("XP_PLAYER_POPUP", progress.Args);
        if (isNewLevel)
        {
            LevelSlider.Value = 0;
            Utils.PunchScale(LevelText.Object);
            SoundManager.Instance.PlaySound(SOUNDS.LEVEL_UP_POPUP_OPEN, SOUNDPOOL.COMMON);
        }
        if (seconds > 0) LevelSlider.Run(progress.Part, seconds);
        else LevelSlider.Value = progress.Part;
    }
}
