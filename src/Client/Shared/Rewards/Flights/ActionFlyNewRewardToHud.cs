using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>
/// Lets rewards fly from their pictures to the purse, or to where things are kept. What comes next can show while they still fly, unless they fly to
/// the purse of a popup, which would close with it.
/// </summary>
public abstract class RewardFlight : AbstractAction
{
    private const float CountingTime = 1.85f;
    private const float UntilAllHaveLeft = .45f, UntilAllAreThere = 1.4f;

    private protected Purse.Arrival? arrival_;
    private protected PopupComponent? popup_;
    private protected IReadOnlyList<FlyingReward> rewards_ = [];

    /// <summary>Seconds until cash follows coins that come from the same place, so that both are seen to grow; 0 when they fly side by side.</summary>
    protected virtual float DelayedCash => 0;
    /// <summary>How the money flies.</summary>
    protected abstract Flight Flight { get; }
    protected virtual float SizeOfMoney => FlyingReward.MoneySize;
    /// <summary>Counts the flight for statistics.</summary>
    /// <param name="kinds">How many kinds of money have flown.</param>
    protected virtual void Count(int kinds) { }

    public override bool IsQueueable() => false;
    public override void Start() => Log.Watch(Fly());
    public override void ForceStop() { }

    /// <summary>Lets the rewards fly; ends when the next thing may be shown.</summary>
    internal async Task Fly()
    {
        var own = popup_?.Object.GetComponentInChildren<PopupHud>();
        var lobby = ActionController.Instance.GetLobbyComponentHolder()?.GetLobbyHudComponent();
        var display = own is { SlidesIn: false } ? own : lobby ?? (IPurseDisplay?)own;
        if (display == null || PopupPool.instance?.HUDLayer is not { } layer) return;
        display.PrepareHudAnimation();
        try
        {
            var flying = (from reward in rewards_ where reward.Amount > 0 select (Reward: reward, To: TargetOf(reward, display)))
                .ToLookup(one => DelayedCash > 0 && one.Reward.Type == RewardType.cash
                    && rewards_.Any(other => other is { Type: RewardType.coins, Amount: > 0 } && other.From == one.Reward.From));
            Send(layer, flying[false]);
            if (flying[true].Any())
            {
                await Tween.Call(DelayedCash, static () => { });
                // A game may have begun meanwhile: the cash is in the purse all the same.
                if (layer.Exists() && (display == own || SceneController.Instance.IsInLobby())) Send(layer, flying[true]);
            }
        }
        // Also when the motion is cut short.
        finally { _ = Tween.Call(CountingTime, static () => { }).OnKill(display.AnimateHudBack); }
        Count(rewards_.Where(reward => reward is { IsMoney: true, Amount: > 0 }).Select(reward => reward.Type).Distinct().Count());
        await Tween.Call(display == own ? UntilAllAreThere : UntilAllHaveLeft, static () => { });
    }

    private static Frame? TargetOf(FlyingReward reward, IPurseDisplay display) => reward.Type switch
    {
        RewardType.coins => display.GetCoinsPosition(),
        RewardType.cash => display.GetCashPosition(),
        RewardType.xp => display.GetXPPosition(),
        _ => display.GetThingsPosition(),
    };

    private void Send(SceneObject layer, IEnumerable<(FlyingReward Reward, Frame? To)> flying)
    {
        SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
        foreach (var (reward, to) in flying)
        {
            if (to == null) continue;
            CoinFlight.Start(layer, reward.Art, reward.Start, to, reward.IsMoney ? Flight : Flight.Burst(1),
                reward.IsMoney ? SizeOfMoney : FlyingReward.ThingSize, i =>
                {
                    if (i % 3 == 0) SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
                });
        }
        foreach (var place in flying.Select(one => one.Reward.From.Object).Distinct().Where(place => place.Exists())) Utils.PunchScale(place, .15f, .4f);
        arrival_?.Land(flying.Aggregate(new Money(), (sum, one) => sum + one.Reward.Money), CountingTime);
    }
}

/// <summary>A flight in which all of a kind leave at once, and cash follows coins.</summary>
public sealed class ActionFlyNewRewardToHud : RewardFlight
{
    private const int FlyCount = 10;

    private int flyCount_;

    protected override float DelayedCash => 1.6f;
    protected override Flight Flight => Flight.Burst(flyCount_);

    /// <param name="arrival">The money on its way into the purse, of which the rewards' part lands; null when the purse shows it already.</param>
    /// <param name="popup">A popup whose own purse is used in place of the lobby's.</param>
    /// <param name="rewards">What flies, and from where.</param>
    /// <param name="flyCount">The number of pictures of each kind of money.</param>
    internal static ActionFlyNewRewardToHud Create(Purse.Arrival? arrival, PopupComponent? popup, IReadOnlyList<FlyingReward> rewards,
        int flyCount = FlyCount) =>
        new() { arrival_ = arrival, popup_ = popup, rewards_ = rewards, flyCount_ = flyCount };
}

/// <summary>
/// A flight in which pictures leave one after the other, and all kinds of money side by side: for several rewards, each from a card of its own.
/// </summary>
public sealed class ActionFlyRewardToHud : RewardFlight
{
    protected override Flight Flight { get; } = new(6, 75, .85f, .02f);

    protected override void Count(int kinds)
    {
        for (var i = 0; i < kinds; i++) TW.StatsController.CountV2("debug", 1, "task_reward_fly_animation");
    }

    /// <inheritdoc cref="ActionFlyNewRewardToHud.Create"/>
    internal static ActionFlyRewardToHud Create(Purse.Arrival? arrival, PopupComponent? popup, IReadOnlyList<FlyingReward> rewards) =>
        new() { arrival_ = arrival, popup_ = popup, rewards_ = rewards };
}
