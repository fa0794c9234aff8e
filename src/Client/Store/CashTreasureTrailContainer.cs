namespace Duzu;

/// <summary>The trail in the store: its prizes in a row, how far the player has come, and what is missing for the next one.</summary>
public sealed class CashTreasureTrailContainer : Component
{
    private const float FillTime = .6f;

    [Bound] private TreasureTrailCard cardReference = null!;
    [Bound] private SceneObject scrollRef = null!;
    [Bound] private Label mileStoneDescriptionText = null!, timerText = null!;

    private readonly List<TreasureTrailCard> treasureTrailCardsRef = [];
    private CashTreasureTrail? shown_;

    private static CashTreasureTrailController Trails => CashTreasureTrailController.Instance;

    protected override void OnEnabled()
    {
        Trails.Changed += Show;
        Schedule(OnTick, 0, 1);
        Show();
    }

    protected override void OnDisabled()
    {
        CancelAll();
        if (CashTreasureTrailController.NullableInstance is { } trails) trails.Changed -= Show;
    }

    private void OnTick() => timerText.Text = LobbyCard.TimeText(Trails.SecondsLeft);

    private void Show()
    {
        var trail = Trails.Trail;
        if (trail.tiers.Count != treasureTrailCardsRef.Count)
        {
            foreach (var card in treasureTrailCardsRef) card.Object.Destroy();
            treasureTrailCardsRef.Clear();
            foreach (var tier in trail.tiers) treasureTrailCardsRef.Add(Views.Copy(cardReference, scrollRef));
        }
        // What has just been bought is seen to arrive.
        var seconds = shown_ == null || shown_.totalPoints == trail.totalPoints ? 0 : FillTime;
        shown_ = trail;
        for (var i = 0; i < trail.tiers.Count; i++) treasureTrailCardsRef[i].Show(trail.tiers[i], i == 0 ? 0 : trail.tiers[i - 1].tasksPointsRequired, trail.totalPoints, seconds);
        if (trail.tiers.Find(tier => tier.tasksPointsRequired > trail.totalPoints) is { } next)
            mileStoneDescriptionText.UpdateTokenAndRefresh("TREASURE_TRAIL_NEXT", new Dictionary<string, string> { ["CASH"] = Utils.GetLocaleNumber(next.tasksPointsRequired - trail.totalPoints) });
        else mileStoneDescriptionText.UpdateTokenAndRefresh("TREASURE_TRAIL_DONE");
    }
}

/// <summary>One prize of the trail, and the way to it.</summary>
public sealed class TreasureTrailCard : Component
{
    [Bound] private Picture rewardImage = null!;
    [Bound] private Label rewardText = null!, mileStoneCash = null!;
    [Bound] private ProgressBar progressBar = null!;
    [Bound] private SceneObject Reached = null!;

    /// <param name="tier">What is there.</param>
    /// <param name="from">Where the way to it begins.</param>
    /// <param name="points">How far the player has come.</param>
    /// <param name="seconds">In which the way fills.</param>
    public void Show(CashTreasureTrailTierData tier, long from, long points, float seconds)
    {
        var reward = new TokkaraPassReward();
        reward.Deserialize(tier.reward);
        var look = RewardRendererHelper.GetRenderValues(reward);
        (rewardImage.Art, rewardText.Text) = (look.Art, look.Text);
        mileStoneCash.Text = Utils.GetLocaleNumber(tier.tasksPointsRequired);
        progressBar.Max = tier.tasksPointsRequired - from;
        var reached = Math.Clamp(points - from, 0, tier.tasksPointsRequired - from);
        if (seconds > 0) progressBar.Run(reached, seconds);
        else progressBar.Value = reached;
        Reached.SetActive(points >= tier.tasksPointsRequired);
    }
}
