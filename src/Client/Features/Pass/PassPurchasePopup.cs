namespace Duzu;

/// <summary>Sells the passes of the season, and closes when the player has got what it sells.</summary>
public abstract class PassPurchasePopup : SeasonPopup
{
    [Bound] protected Label TimerText = null!;
    [Bound] private SceneObject InfoButton = null!, TokkaraPassPurchaseInfoPopup = null!;

    protected abstract Button[] BuyButtons { get; }

    /// <summary>The place where the player was, for statistics.</summary>
    protected string calledFrom { get; private set; } = "";
    /// <summary>Whether only the larger pass is sold.</summary>
    protected bool _isDiamond { get; private set; }

    /// <summary>The card's name in statistics; none where there is only one pass.</summary>
    private string Card => !Pass.IsDiamondFeatureActive() ? "" : _isDiamond ? "diamond_card" : "gold_card";

    public void SetCalledFrom(bool isDiamond, string popupName) => (_isDiamond, calledFrom) = (isDiamond, popupName);

    public virtual void OnPopupInitialize()
    {
        TW.StatsController.CountV2("button", 1, "tokkara_pass", calledFrom, Card, Pass.TokkaraPassData!.eventId);
        UpdateTimerEverySecond();
        InfoButton.SetActive(Pass.TokkaraPassData.ShowInfoButton);
        TokkaraPassPurchaseInfoPopup.SetActive(false);
        FreeButtons();
    }

    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        Follow(Pass.OnTokkaraPassActivated, OnTokkaraPassActivated);
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchaseCompleted);
        Schedule(UpdateTimerEverySecond, 1, 1);
    }

    /// <summary>Closes the popup: a checkout that was opened from here would pay for the next season.</summary>
    protected override void OnTokkaraPassSeasonEnded()
    {
        PopupController.Instance.HidePopup(POPUPS.TEST_CHECKOUT_POPUP);
        base.OnTokkaraPassSeasonEnded();
    }

    protected abstract void OnTokkaraPassActivated(TokkaraPassData season);
    protected abstract void UpdateTimerEverySecond();

    protected static Dictionary<string, string> TimeLeft =>
        new() { ["TIME"] = LobbyCard.TimeText(Math.Max(0, (long)(Pass.TokkaraPassData!.endTime - Clock.UtcNow).TotalSeconds)) };

    /// <summary>The tracks that a pass opens: the diamond one opens the gold track, too.</summary>
    protected static SEASONREWARDS[] TracksOf(SEASONREWARDS pass) =>
        pass == SEASONREWARDS.DIAMOND && !Pass.TokkaraPassData!.isPaidUser ? [SEASONREWARDS.GOLD, SEASONREWARDS.DIAMOND] : [pass];

    /// <summary>The rewards on these tracks; things come before money, chests and pieces.</summary>
    protected static TokkaraPassReward[] RewardsOf(SEASONREWARDS[] tracks)
    {
        var all = (from track in tracks from tier in Enumerable.Range(1, Pass.TokkaraPassData!.LastTier) select Pass.RewardOf(track, tier))
            .OfType<TokkaraPassReward>();
        // Servers may say themselves what it's worth.
        TokkaraPassReward[] headline = [.. tracks.SelectMany(track => Describe(track == SEASONREWARDS.DIAMOND
            ? Pass.GetDiamondRewardMeta()
            : Pass.GetRewardMeta()))];
        if (headline.Length > 0) all = all.Where(reward => !reward.IsMoney && reward.type != TokkaraPassReward.RewardType.fragments).Concat(headline);
        return [.. TokkaraPassReward.MergeRewards(all)
            .OrderBy(reward => reward.IsMoney || reward.type is TokkaraPassReward.RewardType.chest or TokkaraPassReward.RewardType.fragments)];
    }

    /// <summary>Adds a reward that can be looked at more closely, and leads to the next.</summary>
    internal static GenericRewardIconCard AddReward(SceneObject template, SceneObject list, TokkaraPassReward[] all, int index)
    {
        var place = template.Copy(list);
        place.SetActive(true);
        place.GetComponent<Button>()!.Clicked += () => RewardPreviewHandler.TryShowPreviewSequence(all, index);
        var card = place.GetComponentInChildren<GenericRewardIconCard>(true)!;
        card.SetReward(all[index]);
        return card;
    }

    private static IEnumerable<TokkaraPassReward> Describe(TokkaraPassRewardMeta? worth)
    {
        if (worth == null) return [];
        var pieces = new[] { ("COMMON", worth.fragments?.common), ("RARE", worth.fragments?.rare), ("EPIC", worth.fragments?.epic) };
        return [.. TokkaraPassReward.Money(worth.coins, worth.cash),
            .. pieces.Where(kind => kind.Item2 > 0)
                .Select(kind => new TokkaraPassReward(TokkaraPassReward.RewardType.fragments, kind.Item1, kind.Item2!.Value))];
    }

    private void OnInfoClicked()
    {
        var shows = !TokkaraPassPurchaseInfoPopup.ActiveSelf;
        TokkaraPassPurchaseInfoPopup.SetActive(shows);
        SoundManager.Instance.PlayClickSound();
        if (shows) TW.StatsController.CountV2("button", 1, "tokkara_pass", _isDiamond ? "diamondpass_card_info" : "goldpass_card_info");
    }

    private void OnPurchaseCompleted(string packId, bool status) => FreeButtons();

    private void FreeButtons()
    {
        foreach (var button in BuyButtons) Utils.HideSpinner(button.Object);
    }

    /// <summary>Buys a pass. Until the payment is answered, nothing else can be bought here.</summary>
    /// <param name="card">The pass on whose card the button was pressed: "gold", "diamond".</param>
    /// <param name="source">The place of the purchase, for the statistics of payments.</param>
    protected void Buy(SEASONREWARDS pass, Button pressed, string card, string source)
    {
        if (!Pass.IsTokkaraPassRunning()) return;
        var package = Pass.TokkaraPassData!.PriceOf(pass).pkgId;
        TW.StatsController.CountV2("button", 1, "tokkara_pass", calledFrom + "_pay", Pass.TokkaraPassData.eventId, package,
            Card.Length > 0 ? $"{Card}_{card}" : "");
        Pass.LogPackageId($"{GetType().Name}_PP_buy_click");
        Pass.PurchasedFrom = calledFrom;
        foreach (var button in BuyButtons) button.Interactable = false;
        Utils.ShowSpinner(pressed.Object);
        PaymentController.Instance.Purchase(package, source);
    }
}
