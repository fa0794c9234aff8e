using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>A place that shows what the player owns, and to which it flies.</summary>
internal interface IPurseDisplay
{
    Frame GetCoinsPosition();
    Frame GetCashPosition();
    Frame? GetXPPosition() => null;
    /// <summary>For whatever isn't counted there.</summary>
    Frame? GetThingsPosition() => null;
    /// <summary>Above the popups, until <see cref="AnimateHudBack"/> was called as often.</summary>
    void PrepareHudAnimation() { }
    void AnimateHudBack() { }
}

/// <summary>The way of what was won from its pictures to where it's kept.</summary>
internal static class PurseFlight
{
    private const float CountingTime = .7f, StaysInSight = .45f, ThingSize = 190;

    /// <param name="Art">What flies.</param>
    /// <param name="From">Where it's seen now.</param>
    internal readonly record struct Cargo(RewardType Type, string Art, long Amount, Frame From)
    {
        private bool IsMoney => Type is RewardType.coins or RewardType.cash or RewardType.xp;
        internal float Size => IsMoney ? 76 : ThingSize;
        internal Money Money => Type switch { RewardType.coins => new(Amount, 0, 0), RewardType.cash => new(0, Amount, 0), RewardType.xp => new(0, 0, Amount), _ => default };

        internal static Cargo[] Of(Money money, Frame from) =>
            [new(RewardType.coins, "Art/coin", money.Coins, from), new(RewardType.cash, "Art/cash", money.Cash, from), new(RewardType.xp, "Art/xp", money.Xp, from)];

        internal static Cargo Of(TokkaraPassReward reward, Frame from) =>
            reward.IsMoney ? Of(new Money(reward.point, reward.point, reward.point), from).First(money => money.Type == reward.type) : new(reward.type, RewardRendererHelper.GetRenderValues(reward).Art, 1, from);
    }

    /// <summary>Ends when it has arrived, and been seen there.</summary>
    /// <param name="arrival">Of whose amount that much lands; what is in the purse already has none.</param>
    /// <param name="popup">Its own purse comes before the lobby's.</param>
    internal static async Task Start(Purse.Arrival? arrival, PopupComponent? popup, IReadOnlyList<Cargo> cargo)
    {
        var own = popup?.Object.GetComponentInChildren<PopupHud>();
        var lobby = ActionController.Instance.GetLobbyComponentHolder()?.GetLobbyHudComponent();
        var display = own is { SlidesIn: false } ? own : lobby ?? (IPurseDisplay?)own;
        if (display == null || PopupPool.instance?.HUDLayer is not { } layer) return;
        display.PrepareHudAnimation();
        try
        {
            SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
            Tween? first = null;
            foreach (var one in cargo)
            {
                var target = one.Type switch { RewardType.coins => display.GetCoinsPosition(), RewardType.cash => display.GetCashPosition(), RewardType.xp => display.GetXPPosition(), _ => display.GetThingsPosition() };
                if (one.Amount > 0 && target != null) first = CoinFlight.Start(layer, one.Art, one.From.ToWorld(one.From.Box.Center), target, one.Amount, one.Size);
            }
            foreach (var place in cargo.Select(one => one.From.Object).Distinct()) Utils.PunchScale(place, .15f, .4f);
            if (first != null) await first;
            SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
            arrival?.Land(cargo.Aggregate(new Money(), (sum, one) => sum + one.Money), CountingTime);
        }
        // Also when the motion is cut short.
        finally { _ = Tween.Call(CountingTime, static () => { }).OnKill(display.AnimateHudBack); }
        await Tween.Call(StaysInSight, static () => { });
    }
}
