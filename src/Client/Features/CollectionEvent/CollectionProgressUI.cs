using System.Numerics;

namespace Duzu;

/// <summary>The steps of the event in a row, with what each brings.</summary>
public sealed class CollectionProgressUI : Component
{
    [Bound] private Picture TokenIcon = null!;
    [Bound] private Label Points = null!, ProgressRemainingText = null!;
    [Bound] private HorizontalScrollToTop scrollHelper = null!;
    [Bound] private CollectionSingleTierUI Tier = null!;
    [Bound] private CollectionEventProgressPurchaseBtn PurchaseBtn = null!;

    private readonly List<CollectionSingleTierUI> instantiated = [];
    private bool hasOffer_;

    public CollectionSingleTierUI this[int tier] => instantiated[tier];

    public void Init(TKCollectionEventsClientConfig config)
    {
        var sum = 0;
        Views.ShowEach(config.tiers, instantiated, (tier, card) => card.Init(config.RewardsOf(tier), sum += tier.tasksPointsRequired),
            () => Views.Copy(Tier, Tier.Object.Parent!));
    }

    public void UpdateUI(SingleTrackProgressionState state)
    {
        TokenIcon.Art = CollectionEventController.Instance.TokenArt;
        ShowPurchase();
        Points.Text = Utils.GetLocaleNumber(state.progress);
        UpdateCurrentMSremaining(state.remainingProgressForCurrentMs);
        SetRewardState(state.collected, state.completedTier);
        UpdateProgressBar(state);
    }

    private static bool HasOffer => MetaOffersController.Instance.ShouldShowFeatureOffer("collectionEvent");

    /// <summary>Shows the button for more tokens, unless an offer of the event stands in its place.</summary>
    private void ShowPurchase()
    {
        hasOffer_ = HasOffer;
        PurchaseBtn.Init(hasOffer_ ? null : CollectionEventController.Instance.PurchaseViewInfo);
    }

    /// <summary>Looks whether the offer has come or gone.</summary>
    public void FollowOffer()
    {
        if (hasOffer_ != HasOffer) ShowPurchase();
    }

    /// <summary>Shows how many points the next step still takes.</summary>
    /// <param name="points">Their number; below 0 when there is no next step.</param>
    private void UpdateCurrentMSremaining(int points)
    {
        // Players who can't take part yet are told the level that unlocks the event.
        var lockedTo = CollectionEventController.Instance is { isLevelLocked: true, Config.unlockLevel: var level } ? level : 0;
        ProgressRemainingText.UpdateTokenAndRefresh(lockedTo > 0 ? "UNLOCK_TEXT_TOKEN" : points < 0 ? "COLLECTION_DONE" : "NEXT_MILESTONE",
            ("NUM", $"{(lockedTo > 0 ? lockedTo : points)}"));
    }

    private void SetRewardState(int lastClaimed, int lastCompleted)
    {
        foreach (var (i, tier) in instantiated.Index())
            tier.SetState(i <= lastClaimed ? CollectionUIState.Collected : i <= lastCompleted ? CollectionUIState.Claimable : CollectionUIState.None);
    }

    private void UpdateProgressBar(SingleTrackProgressionState state)
    {
        // The steps' numbers stand in the middle of their cells.
        var way = state.HasTiersToComplete ? (float)state.progressInCurrentMS / state.Target : 1;
        var end = state.completedTier < 0 ? way / 2 : state.completedTier + .5f + way;
        foreach (var (i, tier) in instantiated.Index()) tier.SetPart(Math.Clamp(end - i, 0, 1));
    }

    public void SetImmediateScroll(int tier) => scrollHelper.ScrollImmediate(Math.Clamp(tier, 0, instantiated.Count - 1));
    public void showFocus(int tier) => scrollHelper.ScrollToTargetObject(tier);

    /// <summary>Lets tokens fly in.</summary>
    public Tween Receive(Vector2 from, int count)
    {
        SoundManager.Instance.PlaySound(SOUNDS.COLLECTION_TOKEN, SOUNDPOOL.COMMON);
        return CoinFlight.Start(PopupPool.instance!.HUDLayer!, TokenIcon.Art, from, TokenIcon.Frame, count, 110);
    }
}

public enum CollectionUIState { None = 0, Claimable = 1, Collected = 2 }

public sealed class CollectionSingleTierUI : Component
{
    [Bound] private Looks Prize = null!, Stone = null!;
    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!, Number = null!;
    [Bound] private SceneObject Check = null!;
    [Bound] private Frame Done = null!;
    private TokkaraPassReward reward_ = new();

    /// <param name="rewards">The rewards of the step.</param>
    /// <param name="points">The points that reach it, counted from the first step.</param>
    public void Init(JSONNode rewards, int points)
    {
        // The last of them is the greatest.
        reward_ = TokkaraPassReward.DeserializeBulk(rewards).Select(RewardsResolver.ResolveWithFallback).OfType<TokkaraPassReward>().LastOrDefault() ?? new();
        var look = RewardRendererHelper.GetRenderValues(reward_);
        (Icon.Art, Amount.Text, Number.Text) = (look.Art, look.Text, $"{points}");
    }

    public void SetState(CollectionUIState state)
    {
        Check.SetActive(state == CollectionUIState.Collected);
        Prize.Set("ready", state == CollectionUIState.Claimable);
        Prize.Set("collected", state == CollectionUIState.Collected);
        Stone.Set("reached", state != CollectionUIState.None);
    }

    /// <summary>Fills a part of the step's piece of the bar.</summary>
    public void SetPart(float part)
    {
        Done.Object.SetActive(part > 0);
        Done.AnchorMax = Done.AnchorMax with { X = part };
    }

    /// <summary>Called for a tap, in place of the reward's own preview.</summary>
    internal Action? Pressed { private get; set; }

    private void OnPressed()
    {
        if (Pressed is { } show) show();
        else if (!RewardPreviewHandler.TryShowPreview(reward_)) SoundManager.Instance.PlayClickSound();
    }
}

/// <summary>Shows all that the last step brings. It opens by itself for a moment, so that everybody knows where the way leads.</summary>
public sealed class CollectionFinalReward : Component
{
    private const float PreviewTime = 3;

    [Bound] private RewardCards rewardsPreviewContainer = null!;

    private static CollectionEventController Event => CollectionEventController.Instance;

    public void OnMSIconClick()
    {
        if (Event.HasClaimedLastReward()) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, Object.ActiveSelf ? "close" : "open", "collectionEvent", "final_reward");
        if (Object.ActiveSelf) Hide();
        else Show();
    }

    public void MsShowAndHide()
    {
        if (Event.HasClaimedLastReward()) return;
        Show();
        Schedule(Hide, PreviewTime);
    }

    private void Show()
    {
        Object.SetActive(true);
        CancelAll();
        if (rewardsPreviewContainer.Show(Event.getFinalRewards())) rewardsPreviewContainer.Deal();
    }

    private void Hide()
    {
        CancelAll();
        Object.SetActive(false);
    }
}

/// <summary>Says that tokens count more for the player: how much, and for how long.</summary>
public sealed class CollectionMultiplierActiveNotification : Component
{
    [Bound] private Label multiplierText = null!, Time = null!;

    public void Refresh()
    {
        var collection = CollectionEventController.Instance;
        Object.SetActive(collection.CEPointsModifierMetaActivated > 1);
        (multiplierText.Text, Time.Text) = ($"×{collection.CEPointsModifierMetaActivated}", collection.ModifierSecondsLeft > 0
            ? Utils.FormatOneTime(collection.ModifierSecondsLeft)
            : "");
    }
}
