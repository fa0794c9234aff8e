using System.Numerics;

namespace Duzu;

/// <summary>All that a pass brings in the season, and its price.</summary>
public sealed class TokkaraPassPurchasePopup : SeasonPopup
{
    [Bound] private Label PassName = null!, TimerText = null!, AtOnce = null!, CutPriceText = null!, GoldPassName = null!;
    [Bound] private SceneObject DiscountLayer = null!;
    [Bound] private SeasonPassDiscountLayer OfferPercent = null!;
    [Bound] private SceneObject Rewards = null!, Reward = null!;
    [Bound] private Button BuyButton = null!;
    private bool _isDiamond, opensBoth_;
    private string calledFrom = "";
    private SEASONREWARDS Track => _isDiamond ? SEASONREWARDS.DIAMOND : SEASONREWARDS.GOLD;

    /// <param name="isDiamond">The larger pass.</param>
    /// <param name="popupName">Where the player was, for statistics.</param>
    public void SetCalledFrom(bool isDiamond, string popupName) => (_isDiamond, calledFrom) = (isDiamond, popupName);

    public void OnPopupInitialize()
    {
        var (season, track) = (Pass.TokkaraPassData!, Track);
        TW.StatsController.CountV2("button", 1, "tokkara_pass", calledFrom, _isDiamond ? "diamond_card" : "gold_card", season.eventId);
        // The diamond pass opens the gold track, too.
        var tracks = track == SEASONREWARDS.DIAMOND && !season.isPaidUser ? new[] { SEASONREWARDS.GOLD, SEASONREWARDS.DIAMOND } : [track];
        opensBoth_ = tracks.Length > 1;
        PassName.UpdateTokenAndRefresh(track == SEASONREWARDS.GOLD ? "PASS_GOLD_NAME" : "PASS_DIAMOND_NAME");
        UpdateTimerEverySecond();

        foreach (var old in Rewards.Children.Where(child => child != Reward).ToArray()) old.Destroy();
        var all = (from pass in tracks from tier in Enumerable.Range(1, season.LastTier) select Pass.RewardOf(pass, tier)).OfType<TokkaraPassReward>();
        // Servers may say themselves what it's worth.
        TokkaraPassReward[] headline = [.. tracks.SelectMany(pass => Describe(pass == SEASONREWARDS.DIAMOND ? Pass.GetDiamondRewardMeta() : Pass.GetRewardMeta()))];
        if (headline.Length > 0) all = all.Where(reward => !reward.IsMoney && reward.type != TokkaraPassReward.RewardType.fragments).Concat(headline);
        TokkaraPassReward[] rewards = [.. TokkaraPassReward.MergeRewards(all).OrderBy(reward => reward.IsMoney || reward.type is TokkaraPassReward.RewardType.chest or TokkaraPassReward.RewardType.fragments)];
        // A broad window has less height: more than one row of them is smaller there.
        var isSmall = rewards.Length > 5 && PopupLayer.IsBroad(Frame.Size);
        var grid = Rewards.GetComponent<Grid>()!;
        (grid.Columns, grid.Cell) = isSmall ? (7, new Vector2(0, 160)) : (Math.Min(5, rewards.Length), new(0, 256));
        foreach (var reward in rewards)
        {
            var place = Reward.Copy(Rewards);
            place.SetActive(true);
            var card = place.GetComponentInChildren<GenericRewardIconCard>(true)!;
            card.Frame.Scale = new(isSmall ? .41f : .68f);
            card.SetReward(reward);
        }
        AtOnce.Object.SetActive(season.CurrentMilestone > 0);
        AtOnce.UpdateTokenAndRefresh("PASS_AT_ONCE", new Dictionary<string, string> { ["NUM"] = $"{tracks.Length * season.CurrentMilestone}" });
        var (price, before) = Pass.getPriceForPass(track);
        BuyButton.Label!.UpdateTextAndRefresh(price);
        DiscountLayer.SetActive(before.Length > 0);
        CutPriceText.Text = before;
        OfferPercent.Init(season.PriceOf(track).offerPercent);
        // As everybody sees it from then on.
        GoldPassName.Text = Utils.TruncateString(UserController.GetCurrentUser()?.Name ?? "", 13);
        GoldPassName.GetComponent<Looks>()!.Set("diamond", track == SEASONREWARDS.DIAMOND);
    }

    private static IEnumerable<TokkaraPassReward> Describe(TokkaraPassRewardMeta? worth)
    {
        if (worth == null) return [];
        var pieces = new[] { ("COMMON", worth.fragments?.common), ("RARE", worth.fragments?.rare), ("EPIC", worth.fragments?.epic) };
        return [.. TokkaraPassReward.Money(worth.coins, worth.cash), .. pieces.Where(kind => kind.Item2 > 0).Select(kind => new TokkaraPassReward(TokkaraPassReward.RewardType.fragments, kind.Item1, kind.Item2!.Value))];
    }

    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        Pass.OnTokkaraPassActivated += OnTokkaraPassActivated;
        Schedule(UpdateTimerEverySecond, 1, 1);
    }

    /// <summary>A checkout that was opened from here would pay for the next season.</summary>
    protected override void OnTokkaraPassSeasonEnded()
    {
        PopupController.Instance.HidePopup(POPUPS.TEST_CHECKOUT_POPUP);
        base.OnTokkaraPassSeasonEnded();
    }

    public override void OnPopupDisable()
    {
        base.OnPopupDisable();
        if (TokkaraPassController.NullableInstance is { } pass) pass.OnTokkaraPassActivated -= OnTokkaraPassActivated;
    }

    private void UpdateTimerEverySecond()
    {
        if (Pass.TokkaraPassData is { } season)
            TimerText.UpdateTokenAndRefresh(opensBoth_ ? "PASS_OPENS_BOTH" : "PASS_OPENS_TRACK", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Math.Max(0, (long)(season.endTime - Clock.UtcNow).TotalSeconds)) });
    }

    private void OnBuyClicked()
    {
        if (!Pass.IsTokkaraPassRunning()) return;
        var package = Pass.TokkaraPassData!.PriceOf(Track).pkgId;
        TW.StatsController.CountV2("button", 1, "tokkara_pass", calledFrom + "_pay", Pass.TokkaraPassData.eventId, package, _isDiamond ? "diamond_card_diamond" : "gold_card_gold");
        Pass.LogPackageId("TokkaraPassPurchasePopup_PP_buy_click");
        PaymentController.Instance.Purchase(package, "tokkaraPassPurchasePopup");
    }

    /// <summary>Who has just got the smaller one may still want the other.</summary>
    private void OnTokkaraPassActivated(TokkaraPassData season)
    {
        if (season.Owns(Track)) Hide();
    }
}
