namespace Duzu;

/// <summary>Shows what the player owns after the game: coins fly in, experience grows, and both end where the server says.</summary>
public sealed class ResultPurse : Component
{
    private const float CountTime = .9f, GrowTime = .8f;

    [Bound] private Label CoinsValue = null!;
    [Bound] private Picture CoinTarget = null!;
    [Bound] private Label LevelText = null!;
    [Bound] private Label XpText = null!;
    [Bound] private ProgressBar LevelSlider = null!;
    [Bound] private SceneObject CoinsLayer = null!;
    [Bound] private SceneObject LevelLayer = null!;
    [Bound] private SceneObject FlightLayer = null!;
    [Bound] private RecoverCoinSection recoverCoinInner = null!, recoverCoinOuter = null!;
    [Bound] private GameClip Clip = null!;

    private ResultCard? myCard_;
    private long shownCoins_, shownXp_, levelCoins_, clipCoins_;
    private FinishedGame? result_;
    /// <summary>The new level on the stall: its coins come from there.</summary>
    private ResultCell? level_;
    private bool isFlying_, isRising_, isSettled_, hasWon_;
    private string game_ = "";
    /// <summary>Whether the coins of this game have been seen to arrive: whoever wins and watches on to the end isn't paid again.</summary>
    private bool isPaid_;

    /// <summary>Whether the server may have a clip for this game.</summary>
    internal bool IsClipDue { get; private set; }

    private RecoverCoinSection[] Offers => [recoverCoinInner, recoverCoinOuter];

    protected override void OnCreated()
    {
        foreach (var offer in Offers) offer.Recovered += coins => Fly(offer.Coins, coins);
        Clip.Paid += coins => Fly(Clip.Frame, coins);
    }

    protected override void OnDestroyed() => Close();

    /// <summary>Shows or hides the purse: games on this device are worth nothing.</summary>
    public void Show(bool isWorthSomething)
    {
        CoinsLayer.SetActive(isWorthSomething);
        LevelLayer.SetActive(isWorthSomething);
    }

    /// <summary>Ends the offers, as the next game is on its way: what the last one has cost stays lost.</summary>
    public void EndOffers()
    {
        // The server may answer only now.
        IsClipDue = false;
        Clip.Object.SetActive(false);
        HideResultPopupEventRecoverCoins();
    }

    /// <summary>Hides the offer of lost coins, where something else stands now.</summary>
    private void HideResultPopupEventRecoverCoins()
    {
        Cancel(nameof(RecoverCoinSection));
        foreach (var offer in Offers) offer.Object.SetActive(false);
    }

    /// <summary>Ends what is still seen when the result isn't shown any more.</summary>
    public void Close()
    {
        if (UserController.NullableInstance is { } users)
        {
            users.OnUserReceiptGetResponse.Remove(OnReceipt);
            users.RemoveEconomyUpdateListener(OnPurseChanged);
        }
        CancelAll();
        EndOffers();
        foreach (var coin in FlightLayer.Children.ToArray()) coin.Destroy();
        isFlying_ = isRising_ = isSettled_ = false;
        level_ = null;
    }

    /// <param name="game">The finished game, which gets a new level, too.</param>
    /// <param name="mine">The player's line of the result; null for somebody who only watched.</param>
    /// <param name="myCard">The card from where the coins fly.</param>
    /// <param name="delay">Seconds in which the result can be read.</param>
    /// <param name="isGameOver">Whether nobody plays on.</param>
    public void Receive(FinishedGame game, PlayerEndMeta? mine, ResultCard? myCard, float delay, bool isGameOver)
    {
        Close();
        if (UserController.GetCurrentUser() is not { } user) return;
        UserController.Instance.OnUserReceiptGetResponse.Add(OnReceipt);
        UserController.Instance.AddEconomyUpdateListener(OnPurseChanged);
        (result_, level_, myCard_, hasWon_) = (game, null, myCard, mine is { Reward: > 0 });
        IsClipDue = isGameOver && !Match.Last.IsTournamentRoom();
        clipCoins_ = mine == null ? 0 : GameClip.FindCoins(mine.Reward);
        var me = GameController.Instance.GetMyPlayer();
        var id = GameController.Instance.getCurrentGameInstanceId();
        if (id != game_) (game_, isPaid_) = (id, false);
        var won = isPaid_ ? 0 : mine?.Reward ?? 0;
        levelCoins_ = isPaid_ ? 0 : me?.LevelUpCoins ?? 0;
        // The seat's purse holds everything already.
        shownCoins_ = me == null ? user.Coins : me.Coins - levelCoins_ - won;
        me?.OnResultTold();
        CoinsValue.Text = Utils.GetLocaleNumber(shownCoins_);
        ShowLevel(GameController.Instance.XpBeforeGame, 0);
        if (won > 0 && myCard != null)
        {
            isFlying_ = true;
            Schedule(nameof(Fly), () => Fly(myCard.CoinImg.Frame, won), delay);
        }
        // Most servers have answered by then, and may have a clip for it.
        Schedule(nameof(RecoverCoinSection), OfferLostCoins, delay);
        // Whoever has a rank is paid at once, while the others play on.
        UserController.Instance.Purse.EndForesight();
        UserController.Instance.FetchPlayerReceipt(true);
    }

    private void OfferLostCoins()
    {
        RecoverCoinController.Instance.SetRecoverySection(recoverCoinInner, recoverCoinOuter);
        foreach (var offer in Offers) offer.ShowInitialAnimation();
    }

    /// <summary>Ends all flights: the purse is what the player owns.</summary>
    public void Hurry()
    {
        if (result_ == null || UserController.GetCurrentUser() is not { } user) return;
        var isOfferDue = IsScheduled(nameof(RecoverCoinSection));
        CancelAll();
        if (isOfferDue) OfferLostCoins();
        foreach (var coin in FlightLayer.Children.ToArray()) coin.Destroy();
        (isFlying_, isRising_, isPaid_, levelCoins_) = (false, false, true, 0);
        shownCoins_ = isSettled_ ? user.Coins : GameController.Instance.GetMyPlayer()?.Coins ?? user.Coins;
        Tweens.Kill(CoinsValue.Object);
        CoinsValue.Text = Utils.GetLocaleNumber(shownCoins_);
        if (isSettled_) ShowLevel(user.Xp, 0);
    }

    /// <summary>Writes the experience that was told already on the player's card, which has been filled anew.</summary>
    public void Refresh(ResultCard? myCard)
    {
        myCard_ = myCard;
        if (myCard_.Exists() && shownXp_ > GameController.Instance.XpBeforeGame) myCard_.AddXp(shownXp_ - GameController.Instance.XpBeforeGame);
    }

    private void Fly(Frame from, long coins)
    {
        isFlying_ = true;
        SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
        CoinFlight.Start(FlightLayer, "Art/coin", from.Position, CoinTarget.Frame, coins).OnComplete(() =>
        {
            isPaid_ = true;
            SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
            CountTo(shownCoins_ + coins);
            Schedule(nameof(Settle), () =>
            {
                isFlying_ = false;
                Settle();
            }, CountTime);
        });
    }

    private void CountTo(long coins)
    {
        Utils.ScrollingNumberAction(CoinsValue, shownCoins_, coins, CountTime);
        shownCoins_ = coins;
        // A line that is opened anew stops all motion.
        Schedule(nameof(CountTo), () => CoinsValue.Text = Utils.GetLocaleNumber(shownCoins_), CountTime + .05f);
    }

    private void OnReceipt(ReceiptGetResponse receipt)
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        // Nobody needs to pay for what a clip brings.
        var coins = receipt.Node["gameClip"] is { Exists: true } told ? told.Long : clipCoins_;
        if (!isSettled_ && IsClipDue && Clip.SetAdsLayer(coins, hasWon_)) HideResultPopupEventRecoverCoins();
        isSettled_ = true;
        // The next game here is paid from the seat's purse, which hasn't heard of all that came during this one.
        Utils.ShowPurseAtTheTable();
        if (user.Xp > shownXp_)
        {
            if (myCard_.Exists()) myCard_.AddXp(user.Xp - shownXp_);
            if (LevelProgress.Of(user.Xp).Level > LevelProgress.Of(shownXp_).Level) RiseTo(user.Xp);
            else ShowLevel(user.Xp, GrowTime);
        }
        Settle();
    }

    /// <summary>Shows what was collected beside the result.</summary>
    private void OnPurseChanged(EconomyUpdateEventArgs change) => Settle();

    /// <summary>Fills up the bar before the new level begins. The level is also put on the stall, from where its coins fly.</summary>
    private void RiseTo(long xp)
    {
        isRising_ = true;
        var level = LevelProgress.Of(xp).Level;
        // The seat knows only of levels that its table has paid, and nothing after a line was cut. Not every server says what a level brings.
        var coins = Math.Max(levelCoins_, (UserController.GetCurrentUser()?.LevelUpCoins ?? 0) * (level - LevelProgress.Of(shownXp_).Level));
        if (levelCoins_ > 0) levelCoins_ = coins;
        shownXp_ = xp;
        LevelSlider.Run(1, GrowTime);
        Schedule(nameof(RiseTo), () =>
        {
            LevelSlider.Value = 0;
            ShowLevel(xp, GrowTime);
            Utils.PunchScale(LevelText.Object);
            SoundManager.Instance.PlaySound(SOUNDS.LEVEL_UP_POPUP_OPEN, SOUNDPOOL.COMMON);
        }, GrowTime);
        result_?.Bring(new(0, "Art/level", coins > 0 ? "+" + Utils.GetLocaleNumber(coins) : "", "LEVEL_UP_TOKEN")
        {
            Title = $"{level}", Sign = coins > 0 ? "Art/coin" : "", Missed = EndRise,
            Arrived = cell =>
            {
                // Who leaves before that is told in the lobby.
                LevelUpPopup.ToldAfterGame(level);
                level_ = cell;
                EndRise();
                return null;
            },
        });

        void EndRise()
        {
            isRising_ = false;
            Settle();
        }
    }

    /// <summary>Shows what a new level brings, after the prize; the server has the last word.</summary>
    private void Settle()
    {
        if (isFlying_ || isRising_ || !isSettled_ || UserController.GetCurrentUser() is not { } user) return;
        if (levelCoins_ > 0 && level_.Exists())
        {
            Fly(level_.Shown.Frame, levelCoins_);
            levelCoins_ = 0;
        }
        else if (user.Coins != shownCoins_) CountTo(user.Coins);
    }

    private void ShowLevel(long xp, float seconds)
    {
        var progress = LevelProgress.Of(xp);
        shownXp_ = xp;
        LevelText.Text = $"{progress.Level}";
        if (progress.IsHighest) XpText.UpdateTokenAndRefresh("CC_MAX_LEVEL_TOKEN");
        else progress.ShowOn(XpText);
        if (seconds > 0) LevelSlider.Run(progress.Part, seconds);
        else LevelSlider.Value = progress.Part;
    }
}
