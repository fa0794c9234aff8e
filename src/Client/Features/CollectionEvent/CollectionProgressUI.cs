using System.Numerics;

namespace Duzu;

/// <summary>The steps of the event in a row, with what each brings.</summary>
public sealed class CollectionProgressUI : Component
{
    [Bound] private Picture TokenIcon = null!;
    [Bound] private Label Points = null!, ProgressRemainingText = null!;
    [Bound] private ScrollView TierView = null!;
    [Bound] private SceneObject layoutContainer = null!;
    [Bound] private CollectionSingleTierUI Tier = null!;
    [Bound] private CollectionEventProgressPurchaseBtn PurchaseBtn = null!;

    private readonly List<CollectionSingleTierUI> tiers_ = [];

    public CollectionSingleTierUI this[int tier] => tiers_[tier];

    public void Show(TKCollectionEventsClientConfig config, SingleTrackProgressionState state)
    {
        var steps = config.tiers;
        TokenIcon.Art = CollectionEventController.Instance.TokenArt;
        PurchaseBtn.Refresh();
        Points.Text = Utils.GetLocaleNumber(state.progress);
        ProgressRemainingText.UpdateTokenAndRefresh(state.HasTiersToComplete ? "NEXT_MILESTONE" : "COLLECTION_DONE", new Dictionary<string, string> { ["NUM"] = $"{state.remainingProgressForCurrentMs}" });
        while (tiers_.Count < steps.Length) tiers_.Add(Views.Copy(Tier, layoutContainer));
        var sum = 0;
        for (var i = 0; i < tiers_.Count; i++)
        {
            tiers_[i].Object.SetActive(i < steps.Length);
            if (i >= steps.Length) continue;
            sum += steps[i].tasksPointsRequired;
            tiers_[i].Show(config.RewardsOf(steps[i]), sum, i <= state.collected, i <= state.completedTier, i == state.completedTier + 1 ? (float)state.progressInCurrentMS / state.Target : i <= state.completedTier ? 1 : 0);
        }
    }

    public void ScrollTo(int tier, float seconds) => TierView.ScrollToTargetObject(tiers_[Math.Clamp(tier, 0, tiers_.Count - 1)].Object, seconds);

    /// <summary>Tokens fly in.</summary>
    public Tween Receive(Vector2 from, int count)
    {
        SoundManager.Instance.PlaySound(SOUNDS.COLLECTION_TOKEN, SOUNDPOOL.COMMON);
        return CoinFlight.Start(PopupPool.instance!.HUDLayer!, TokenIcon.Art, from, TokenIcon.Frame, count, 110);
    }
}

public sealed class CollectionSingleTierUI : Component
{
    [Bound] private Looks Prize = null!, Stone = null!;
    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!, Number = null!;
    [Bound] private SceneObject Check = null!;
    [Bound] private Frame Done = null!;
    private TokkaraPassReward reward_ = new();

    /// <param name="rewards">What it brings.</param>
    /// <param name="points">That reach it, counted from the first step.</param>
    /// <param name="part">How much of the way from the step before is done.</param>
    public void Show(JSONNode rewards, int points, bool isCollected, bool isReached, float part)
    {
        // The last of them is the greatest.
        reward_ = TokkaraPassReward.DeserializeBulk(rewards).Select(RewardsResolver.ResolveWithFallback).OfType<TokkaraPassReward>().LastOrDefault() ?? new();
        var look = RewardRendererHelper.GetRenderValues(reward_);
        (Icon.Art, Amount.Text, Number.Text) = (look.Art, look.Text, $"{points}");
        Check.SetActive(isCollected);
        Prize.Set("ready", isReached && !isCollected);
        Prize.Set("collected", isCollected);
        Stone.Set("reached", isReached);
        Done.Object.SetActive(part > 0);
        Done.AnchorMax = Done.AnchorMax with { X = part };
    }

    private void OnPressed()
    {
        if (!RewardPreviewHandler.TryShowPreview(reward_)) SoundManager.Instance.PlayClickSound();
    }
}

/// <summary>Tokens count more for the player: how much, and for how long.</summary>
public sealed class CollectionMultiplierActiveNotification : Component
{
    [Bound] private Label multiplierText = null!, Time = null!;

    public void Refresh()
    {
        var collection = CollectionEventController.Instance;
        Object.SetActive(collection.CEPointsModifierMetaActivated > 1);
        (multiplierText.Text, Time.Text) = ($"×{collection.CEPointsModifierMetaActivated}", collection.ModifierSecondsLeft > 0 ? Utils.FormatOneTime(collection.ModifierSecondsLeft) : "");
    }
}
