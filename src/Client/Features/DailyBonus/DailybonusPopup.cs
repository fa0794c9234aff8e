namespace Duzu;

/// <summary>A popup with today's bonus. The player has the bonus however the popup is closed in the lobby.</summary>
public abstract class DailyBonusView : PopupBase, IPopupEnable, IPopupDisable
{
    protected static DailyBonusController Bonus => DailyBonusController.Instance;
    protected bool bonusAvailable { get; private set; }
    /// <summary>Whether the day's bonus has been collected here; a clip may bring more.</summary>
    internal bool rewardClaimed { get; private set; }
    /// <summary>Where the prize flies from.</summary>
    protected abstract Frame Prize { get; }
    /// <summary>The button that collects the bonus, and the one that brings it once more for a clip.</summary>
    protected abstract (Button Claim, Button Double) Buttons { get; }

    public virtual void OnPopupEnable()
    {
        bonusAvailable = Bonus.IseligibleForBonus;
        Refresh();
    }

    protected abstract void Refresh();

    protected void ShowButtons()
    {
        Buttons.Double.Object.SetActive(Bonus.CanDouble && (bonusAvailable || rewardClaimed));
        Buttons.Claim.Object.SetActive(bonusAvailable || rewardClaimed);
    }

    protected void CollectOrHide()
    {
        if (bonusAvailable) Log.Watch(Collect());
        else Hide();
    }

    /// <summary>Collects the bonus. All of it flies from here; what has more to show, such as a chest, opens then.</summary>
    private async Task Collect()
    {
        var arrival = Bonus.Collect();
        (bonusAvailable, rewardClaimed) = (false, true);
        if (Bonus.HasOnlyAmounts && !DailyBonusController.isEligibleFor2xReward && arrival != null)
        {
            Hide();
            ActionShowDBProgressiveRewardPopup.Create(arrival).RunAction();
            return;
        }
        if (Bonus.Reward is { } granted && !DailyBonusController.isEligibleFor2xReward)
        {
            Hide();
            Bonus.ShowReward(granted, arrival);
            return;
        }
        if (Bonus.Reward is { HasThings: true } reward)
        {
            Refresh();
            await ActionFlyNewRewardToHud.Create(null, GetComponent<PopupComponent>(),
                [.. reward.GetRewards().Where(one => !one.IsMoney).Select(one => FlyingReward.Of(one, Prize))])
                .Fly();
            if (IsRunning) Hide();
            reward.IsSeen = true;
            DuzuRewardController.Instance.TriggerRewardFlow(reward, arrival);
            return;
        }
        Refresh();
        using (arrival)
            if (arrival != null) await ActionFlyNewRewardToHud.Create(arrival, GetComponent<PopupComponent>(), FlyingReward.Of(Bonus.Money, Prize)).Fly();
        if (IsRunning && !Bonus.CanDouble) Hide();
    }

    /// <summary>Collects the double bonus; both at once, when the first hasn't been collected yet.</summary>
    protected void DoubleUp(Button button) => Bonus.DoubleUpReward(button, Prize, () =>
    {
        OnDoubled();
        if (bonusAvailable) Log.Watch(Collect());
        else if (IsRunning) Hide();
    });

    protected virtual void OnDoubled() { }

    public virtual void OnPopupDisable()
    {
        // Whoever is called to a table sees it after the game.
        if (bonusAvailable && SceneController.Instance.IsInLobby()) Bonus.Collect()?.Dispose();
        (bonusAvailable, rewardClaimed) = (false, false);
    }
}

/// <summary>The plain bonus: coins, or how long until the next ones.</summary>
public sealed class DailybonusPopup : DailyBonusView
{
    [Bound] private Label RewardText = null!, TimerText = null!;
    [Bound] private SceneObject InactiveLayer = null!;
    [Bound] private Button CollectBtn = null!, DailyBonusBtn = null!;
    [Bound] private Frame Bag = null!;
    private bool isDoubled_;

    protected override Frame Prize => Bag;
    protected override (Button Claim, Button Double) Buttons => (CollectBtn, DailyBonusBtn);

    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        isDoubled_ = false;
        Schedule(Tell, 1, 1);
    }

    private void OnCollectPressed()
    {
        TW.StatsController.CountV2("button", 1, "dailybonus", "collect", DailyBonusController.QuizTag);
        CollectOrHide();
    }

    protected override void OnDoubled()
    {
        isDoubled_ = true;
        TW.StatsController.CountV2("popup", 1, "DailyBonusReward", "open", DailyBonusController.QuizTag);
    }

    private void OnDoubleUpPressed(Button button)
    {
        TW.StatsController.CountV2("button", 1, "dailybonus", "doubleup", DailyBonusController.QuizTag);
        DoubleUp(button);
    }

    public override void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, isDoubled_ ? "DailyBonusReward" : "DailyBonusPopUp", "close");
        CancelAll();
        base.OnPopupDisable();
    }

    protected override void Refresh()
    {
        RewardText.UpdateTokenAndRefresh("GOT_COINS", ("NUM", Utils.GetNewLocaleNumber(Bonus.GetCoinsReward())));
        DailyBonusBtn.Label!.UpdateTokenAndRefresh(rewardClaimed ? "DAILY_BONUS_WATCH_MORE" : "DAILY_BONUS_WATCH",
            ("NUM", Bonus.AmountText(rewardClaimed ? 1 : 2)));
        ShowButtons();
        Tell();
    }

    private void Tell()
    {
        var isThere = bonusAvailable || rewardClaimed;
        RewardText.Object.SetActive(isThere);
        InactiveLayer.SetActive(!isThere);
        TimerText.UpdateTokenAndRefresh("DAILY_BONUS_NEXT", ("TIME", LobbyCard.TimeText(Math.Max(0, Bonus.TimeToBonus()))));
        if (!bonusAvailable && Bonus.IseligibleForBonus) OnPopupEnable();
    }
}
