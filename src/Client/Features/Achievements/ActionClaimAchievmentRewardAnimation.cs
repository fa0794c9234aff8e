namespace Duzu;

/// <summary>Lets a medal shine in the middle, and shrink into its card.</summary>
public sealed class ActionClaimAchievmentRewardAnimation : AbstractAction
{
    private const float UntilNextLook = .05f;

    private Picture badgeObject = null!;
    private string taskId_ = "";
    private int stars_;

    /// <param name="badgeObject">The medal on the card.</param>
    /// <param name="stars">How many stars it has, with the new one.</param>
    public static ActionClaimAchievmentRewardAnimation Create(Picture badgeObject, string taskId, int stars) => new()
    {
        badgeObject = badgeObject, taskId_ = taskId, stars_ = stars,
    };

    public override bool IsQueueable() => false;
    public override void Start() => Log.Watch(Play());
    public override void ForceStop() { }

    /// <summary>Plays the animation, and ends when the medal is back on its card.</summary>
    internal async Task Play()
    {
        TW.StatsController.CountV2("debug", stars_, "medals_added", taskId_, "", $"{stars_}");
        if (PopupPool.instance?.HUDLayer is not { } layer || badgeObject.Object.GetComponentInParent<PopupComponent>()?.Showing is not { } popup) return;
        // One after the other; whoever closes the popup meanwhile has seen enough.
        while (layer.GetComponentInChildren<CenterClaimBadge>() != null) await Tween.Call(UntilNextLook, static () => { });
        if (!popup.IsOpen) return;
        var badge = Views.Create("Widgets/CenterClaimBadge", layer).GetComponent<CenterClaimBadge>()!;
        try { await badge.Shine(badgeObject, stars_, popup); }
        finally { if (badge.Exists()) badge.Object.Destroy(); }
    }
}

/// <summary>Lets the reward of a star fly from its card, with few pictures of each kind.</summary>
public sealed class ActionFlyAchievmentRewardToHud : RewardFlight
{
    private const int noOfObj_ = 3;
    private const float delayPerFly_ = .2f, Spread = 25, Scale = .75f;

    protected override Flight Flight { get; } = new(noOfObj_, Spread, .75f, delayPerFly_);
    protected override float SizeOfMoney => base.SizeOfMoney * Scale;

    private string taskId_ = "";
    private int stars_;

    /// <param name="stars">How many stars the task has, with the new one.</param>
    internal static ActionFlyAchievmentRewardToHud Create(AchievementCard achievementCard, Purse.Arrival arrival, string taskId, int stars) => new()
    {
        arrival_ = arrival, rewards_ = achievementCard.GetFlyingRewards(arrival.Amount), taskId_ = taskId, stars_ = stars,
    };

    protected override void Count(int kinds) => TW.StatsController.CountV2("debug", 1, "task_reward_fly_animation", taskId_, "", $"{stars_}");
}
