using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>Lets what was won fly from its pictures to where it's kept. Cash that comes from where coins do follows them, so that both are seen to grow.</summary>
internal sealed class ActionFlyNewRewardToHud : AbstractAction
{
    private const float CountingTime = .7f, CashWaits = .8f, StaysInSight = .45f;

    private Purse.Arrival? arrival_;
    private PopupComponent? popup_;
    private IReadOnlyList<FlyingReward> rewards_ = [];

    /// <param name="arrival">Of whose amount that much lands; what is in the purse already has none.</param>
    /// <param name="popup">Its own purse comes before the lobby's.</param>
    /// <param name="rewards">From anywhere.</param>
    internal static ActionFlyNewRewardToHud Create(Purse.Arrival? arrival, PopupComponent? popup, IReadOnlyList<FlyingReward> rewards) => new() { arrival_ = arrival, popup_ = popup, rewards_ = rewards };

    public override bool IsQueueable() => false;
    public override void Start() => Log.Watch(Fly());
    public override void ForceStop() { }

    /// <summary>Ends when it has arrived, and been seen there.</summary>
    internal async Task Fly()
    {
        var own = popup_?.Object.GetComponentInChildren<PopupHud>();
        var lobby = ActionController.Instance.GetLobbyComponentHolder()?.GetLobbyHudComponent();
        var display = own is { SlidesIn: false } ? own : lobby ?? (IPurseDisplay?)own;
        if (display == null || PopupPool.instance?.HUDLayer is not { } layer) return;
        display.PrepareHudAnimation();
        try
        {
            var flying = (from reward in rewards_ where reward.Amount > 0 select (Reward: reward, To: TargetOf(reward, display))).ToLookup(one => one.Reward.Type == RewardType.cash && rewards_.Any(other => other is { Type: RewardType.coins, Amount: > 0 } && other.From == one.Reward.From));
            await Fly(layer, flying[false]);
            if (flying[true].Any())
            {
                await Tween.Call(CashWaits, static () => { });
                if (layer.Exists()) await Fly(layer, flying[true]);
            }
        }
        // Also when the motion is cut short.
        finally { _ = Tween.Call(CountingTime, static () => { }).OnKill(display.AnimateHudBack); }
        TW.StatsController.CountV2("debug", 1, "task_reward_fly_animation");
        await Tween.Call(StaysInSight, static () => { });
    }

    private static Frame? TargetOf(FlyingReward reward, IPurseDisplay display) => reward.Type switch
    {
        RewardType.coins => display.GetCoinsPosition(), RewardType.cash => display.GetCashPosition(), RewardType.xp => display.GetXPPosition(), _ => display.GetThingsPosition(),
    };

    private async Task Fly(SceneObject layer, IEnumerable<(FlyingReward Reward, Frame? To)> flying)
    {
        SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
        Tween? first = null;
        foreach (var (reward, to) in flying)
            if (to != null && reward.From.Object.Exists()) first = CoinFlight.Start(layer, reward.Art, reward.From.ToWorld(reward.From.Box.Center), to, reward.Amount, reward.Size);
        foreach (var place in flying.Select(one => one.Reward.From.Object).Distinct().Where(place => place.Exists())) Utils.PunchScale(place, .15f, .4f);
        if (first != null) await first;
        SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
        arrival_?.Land(flying.Aggregate(new Money(), (sum, one) => sum + one.Reward.Money), CountingTime);
    }
}
