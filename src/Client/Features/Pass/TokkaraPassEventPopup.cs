using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>Shows the season: a way of tiers, and on each of them something for everybody and for the owners of the passes.</summary>
public sealed class TokkaraPassEventPopup : SeasonPopup
{
    private const float TierAnimDuration = .4f, LongestWay = 4, UntilOpen = 3, TierWidth = 232, DropWidth = 560;
    /// <summary>How many tiers stand before one that is scrolled to, and how many lie below the button at the foot of an upright window.</summary>
    private const int Before = 2, Covered = 2;

    [Bound] private Label SeasonName = null!, TimerText = null!, Tier = null!, NextMilestoneText = null!, CurrentMilestone = null!;
    [Bound] private ProgressBar ProgressBar = null!;
    [Bound] private SceneObject CommonTier = null!, SkipButton = null!, CommonGrandTier = null!, InfoButton = null!;
    [Bound] private CellList verticalScrollRect = null!, horizontalScrollRect = null!;
    [Bound] private Picture NextMilestoneRewardImage = null!, PaidTier = null!, ProgressBarTicketIcon = null!;
    [Bound] private Label MilestoneRewardText = null!;
    private int nextMilestoneTier;
    private PassLayout layout_ = null!;
    private Tween? walking_;
    /// <summary>The place from which the popup was opened.</summary>
    private string popupOpenSource_ = "";
    /// <summary>The points that are shown; while the bar fills they are fewer than the player has.</summary>
    private float points_;

    private static TokkaraPassData Season => Pass.TokkaraPassData!;

    private CellList List => layout_.IsBroad ? horizontalScrollRect : verticalScrollRect;

    protected override void OnCreated()
    {
        layout_ = Object.GetComponentInChildren<PassLayout>(true)!;
        Follow(layout_.Turned, GoOnThere);
        foreach (var list in new[] { verticalScrollRect, horizontalScrollRect })
        {
            // As a session ends, the tiers are there a little longer than their season.
            list.Fill = (index, cell) =>
            {
                if (Pass.TokkaraPassData is { } season) cell.GetComponent<PassCell>()!.Init(season, index + 1, Place);
            };
            list.View.Scrolled += OnScrollViewValueChanged;
        }
        horizontalScrollRect.LengthOf = index => index == Pass.TokkaraPassData?.LastTier ? DropWidth : TierWidth;
        layout_.Track[(int)SEASONREWARDS.GOLD].Buying += onActivateTokkaraPassClicked;
        layout_.Track[(int)SEASONREWARDS.DIAMOND].Buying += onActivateDiamondPassClicked;
    }

    /// <summary>Scrolls the list that is seen now to where the other one stood, after the layout has turned. Whoever was at the end stays there.</summary>
    private void GoOnThere()
    {
        // What has been collected or bought since was drawn only where it was seen.
        RefreshStageCards();
        var seen = (layout_.IsBroad ? verticalScrollRect : horizontalScrollRect).Visible.Select(tier => tier.Index).ToArray();
        if (seen.Length > 0) List.ScrollTo(seen[^1] == List.Count - 1 ? seen[^1] : seen[0]);
    }

    private static void onActivateTokkaraPassClicked()
    {
        TW.StatsController.CountV2("button", 1, "tokkara_pass", "activate", Season.eventId, Season.isDiamondFeatureActive ? "gold_pass" : "");
        ActionShowTokkaraPassPurchasePopup.Create("gp_card_info", false).RunAction();
    }

    private static void onActivateDiamondPassClicked()
    {
        TW.StatsController.CountV2("button", 1, "tokkara_pass", "activate", Season.eventId, "diamond_pass");
        ActionShowTokkaraPassPurchasePopup.Create("gp_card_info", true).RunAction();
    }

    public void SetOpenSource(string source) => popupOpenSource_ = source;

    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        Follow(Pass.OnProgressPointsUpdate, OnTokkaraPassProgressUpdate);
        Follow(UserController.Instance.OnPlayerProfileUpdated, RefreshStageCards);
        TW.StatsController.CountV2("popup", 1, "tokkara_pass", "show", Season.isDiamondFeatureActive ? "diamond_card" : "gold_card",
            Season.eventId, popupOpenSource_);
        points_ = Pass.oldProgressPoints;
        Schedule(OnTick, 0, 1);
        OnTokkaraPassProgressUpdate();
        autoScrollCard(0);
        CheckForEntryPopUps();
    }

    private void CheckForEntryPopUps()
    {
        if (!DuzuCache.TokkaraPassFirstVist)
        {
            // Whoever has bought a pass before they were ever here sees it open first.
            if (Season.Offered.Contains(SEASONREWARDS.GOLD)) Introduce();
            else Schedule(Introduce, UntilOpen);
        }
        else if (Season.dayProgress >= Season.dayProgressLimit) Tell("TOKKARA_LIMIT_REACHED_TITLE", "TOKKARA_LIMIT_REACHED_DESC");
        else if (Pass.HasClaimedLastTierReward && (!Pass.IsLuckyDropActiveAndUnlocked() || Season.luckyDrop!.left == 0))
            Tell("TOKKARA_CLAIMED_ALL_TITLE", Season.isDiamondFeatureActive ? "SEASON_PASS_CLAIMED_ALL_DESC" : "TOKKARA_CLAIMED_ALL_DESC");
    }

    private void Introduce()
    {
        DuzuCache.TokkaraPassFirstVist = true;
        OnInfoButtonClicked();
    }

    private static void Tell(string title, string text) => ActionShowGenericPopup.Create(title, text, primaryButtonText: "PRIVACY_OKAY").RunAction();

    /// <summary>Scrolls to what the player can take next; behind the last tier that is the lucky drop.</summary>
    private void autoScrollCard(float seconds)
    {
        if (Pass.IsLuckyDropActiveAndUnlocked() && Pass.NextTier == Season.LastTier && !Season.IsReady(SEASONREWARDS.FREE, Season.LastTier))
            List.ScrollTo(List.Count - 1, seconds);
        else ScrollToCard(Pass.NextTier, seconds);
    }

    internal void ScrollToCard(int tier, float seconds = 0) => List.ScrollTo(Math.Max(0, tier - 1 - Before), seconds);

    private void OnScrollViewValueChanged()
    {
        if (!IsRunning || !List.Visible.Any()) return;
        var last = List.Visible.Last().Index + 1;
        var seen = last == List.Count ? int.MaxValue : last - (layout_.IsBroad ? 0 : Covered);
        var next = Season.milestones.FirstOrDefault(tier => tier > seen);
        if (next != nextMilestoneTier || layout_.NextMileStoneLayer.Object.ActiveSelf != next > 0) UpdateNextTierReward(next);
    }

    /// <summary>Shows in the shortcut the next tier with a great reward that isn't in view yet.</summary>
    /// <param name="next">The tier; 0 when there is none.</param>
    private void UpdateNextTierReward(int next)
    {
        nextMilestoneTier = next;
        layout_.ShowShortcut(next > 0);
        if (next == 0 || Pass.RewardOf(Season.isDiamondFeatureActive ? SEASONREWARDS.DIAMOND : SEASONREWARDS.GOLD, next) is not { } reward) return;
        NextMilestoneRewardImage.Art = RewardRendererHelper.GetRenderValues(reward).Art;
        MilestoneRewardText.Text = $"{next}";
    }

    private void GoToNextMilestoneOnClick()
    {
        SoundManager.Instance.PlayClickSound();
        ScrollToCard(nextMilestoneTier, TierAnimDuration);
    }

    public override void OnPopupDisable()
    {
        base.OnPopupDisable();
        TW.StatsController.CountV2("popup", 1, "tokkara_pass", "hide", Pass.IsDiamondFeatureActive() ? "diamond_card" : "gold_card", "-1", popupOpenSource_);
        walking_?.Kill();
    }

    /// <summary>Draws the stages anew: they show the player's name.</summary>
    private void RefreshStageCards() => List.Refresh();

    private void OnTick()
    {
        TimerText.UpdateTokenAndRefresh("SEASON_TIME_LEFT", ("TIME", LobbyCard.TimeText(Math.Max(0, (long)(Season.endTime - Clock.UtcNow).TotalSeconds))));
        OnScrollViewValueChanged();
    }

    private void OnTokkaraPassProgressUpdate()
    {
        SeasonName.UpdateTokenAndRefresh(Pass.SeasonTitle);
        InfoButton.SetActive(Season.ShowInfoButton);
        Pass.ShowScene(layout_.EventImageNode);
        activateHeadLine();
        setBoughtState();
        // The lucky drop comes behind the last tier; with the gold track alone there is none.
        var hasDrop = Season.luckyDrop is { config.dropCount: > 0 } drop && (Season.isDiamondFeatureActive || drop.isUnlocked);
        var count = Season.LastTier + (hasDrop ? 1 : 0);
        foreach (var list in new[] { verticalScrollRect, horizontalScrollRect })
            if (list.Count != count) list.Count = count;
        ShowPoints();
        if (points_ < Season.MilestoneProgress && walking_ is not { IsDone: false }) OnTokkaraPassProgressUpdateWithAnim();
    }

    /// <summary>Shows which tracks the player owns, and what the other ones cost.</summary>
    private void activateHeadLine()
    {
        var (gold, diamond) = (Pass.GetPriceForTokkaraPass(), Pass.GetPriceForDiamondPass());
        layout_.Track[(int)SEASONREWARDS.FREE].Show(true, null, "");
        layout_.Track[(int)SEASONREWARDS.GOLD].Show(Season.isPaidUser, gold.Price, gold.OfferPercent);
        layout_.Track[(int)SEASONREWARDS.DIAMOND].Show(Season.isDiamondUser, diamond.Price, diamond.OfferPercent);
        layout_.Track[(int)SEASONREWARDS.DIAMOND].Object.SetActive(Season.isDiamondFeatureActive);
        layout_.Arrange();
    }

    private void setBoughtState()
    {
        PaidTier.Object.SetActive(Season.isPaidUser || Season.isDiamondUser);
        ProgressBarTicketIcon.Art = Pass.TicketIcon;
        PaidTier.Art = Season.isDiamondUser ? "Art/tier-diamond" : "Art/tier-gold";
    }

    /// <summary>How far the player is, in tiers, with the part of the next one.</summary>
    private float Place => Season.StepAt((int)points_) is var (tier, points, needed) && needed > 0 ? tier + (float)points / needed : tier;

    private void ShowPoints()
    {
        var (tier, points, needed) = Season.StepAt((int)points_);
        Tier.Text = $"{tier}";
        // Behind the last tier every lucky drop is a way of its own, until all are earned.
        var isDrop = needed == 0 && Season.luckyDrop is { isUnlocked: true, Missing: > 0, config.pointsRequiredPerDrop: > 0 };
        if (isDrop)
            (points, needed) = (Season.luckyDrop!.progressPoints % Season.luckyDrop.config.pointsRequiredPerDrop,
                Season.luckyDrop.config.pointsRequiredPerDrop);
        ProgressBar.Max = Math.Max(1, needed);
        ProgressBar.Value = needed == 0 ? 1 : points;
        CurrentMilestone.Text = needed == 0 ? "" : $"{points} / {needed}";
        if (needed == 0) NextMilestoneText.UpdateTokenAndRefresh("SEASON_ALL_TIERS");
        else
            NextMilestoneText.UpdateTokenAndRefresh(isDrop ? "LUCKY_DROP_POINTS_INFO" : "SEASON_POINTS_TO_TIER",
                ("NUM", $"{needed - points}"), ("TIER", $"{tier + 1}"));
        SkipButton.SetActive(tier < Season.LastTier);
        CommonGrandTier.SetActive(Season.milestones.Contains(tier + 1));
        RefreshStageCards();
        var ready = Pass.ReadyCount;
        if (ready == 0) layout_.CollectButton.Label!.UpdateTokenAndRefresh("PLAY_NOW_TOKEN");
        else layout_.CollectButton.Label!.UpdateTokenAndRefresh("PASS_COLLECT", ("NUM", $"{ready}"));
    }

    /// <summary>Shows the points that have come since the player was here last, tier by tier.</summary>
    private void OnTokkaraPassProgressUpdateWithAnim()
    {
        var tier = Season.StepAt((int)points_).Tier;
        var steps = Season.CurrentMilestone - tier;
        Pass.oldProgressPoints = Season.MilestoneProgress;
        walking_ = Tween.Number(points_, (float)Season.MilestoneProgress, Math.Min(LongestWay, 1 + steps * TierAnimDuration), points =>
        {
            points_ = points;
            ShowPoints();
            if (Season.StepAt((int)points).Tier is var now && now == tier) return;
            tier = now;
            ScrollToCard(tier, TierAnimDuration);
            Utils.PunchScale(CommonTier, .3f, .4f);
            SoundManager.Instance.PlaySound(SOUNDS.TOKKARA_PASS_BUTTON, SOUNDPOOL.COMMON);
        }).Delay(.5f).Ease(Ease.InOutQuad).OnKill(() =>
        {
            points_ = Season.MilestoneProgress;
            if (!IsRunning) return;
            ShowPoints();
            autoScrollCard(TierAnimDuration);
        }).Target(this);
    }

    private async Task OnCollect()
    {
        if (Pass.IsClaimRewardAvailable())
        {
            await Pass.CollectAll(layout_.CollectButton);
            if (IsRunning) autoScrollCard(TierAnimDuration);
        }
        else
        {
            Hide();
            ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
        }
    }

    internal static IEnumerator ShowOpening(DuzuRewards bought)
    {
        if (!bought.tokkaraPassData.Exists || !Pass.IsTokkaraPassRunning()) yield break;
        PopupController.Instance.HidePopup(POPUPS.STORE_POPUP_NEW);
        if (!PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_POPUP)) ActionShowTokkaraPassUI.Create(Pass.PurchasedFrom).RunAction();
        yield return Wait.Seconds(.3f);
        if (PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_POPUP, true)?.GetComponent<TokkaraPassEventPopup>() is { IsRunning: true } popup)
            popup.lockAnimation();
    }

    private void lockAnimation()
    {
        SoundManager.Instance.PlaySound(SOUNDS.TOKKARA_PASS_UNLOCK, SOUNDPOOL.COMMON);
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        layout_.Track[(int)(Season.isDiamondUser ? SEASONREWARDS.DIAMOND : SEASONREWARDS.GOLD)].Celebrate();
        autoScrollCard(TierAnimDuration);
    }

    private void OnInfoButtonClicked() => Open(POPUPS.TOKKARA_PASS_INFO_POPUP, "info");
    private void onSkipInfoButtonClicked() => Open(POPUPS.TOKKARA_PASS_SKIP_TIER_POPUP, "tier_skip", $"{Season.CurrentMilestone + 1}");

    private static void Open(int popup, string name, string tier = "")
    {
        TW.StatsController.CountV2("button", 1, "tokkara_pass", name, Season.eventId, "", tier);
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(popup).RunAction();
    }

    private void onClose()
    {
        TW.StatsController.CountV2("button", 1, "tokkara_pass", "back", Season.eventId);
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}
