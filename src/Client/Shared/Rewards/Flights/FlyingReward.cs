using System.Numerics;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>Something that was won, on its way to where it's kept.</summary>
/// <param name="Art">What flies.</param>
/// <param name="From">Where it's seen now.</param>
internal readonly record struct FlyingReward(RewardType Type, string Art, long Amount, Frame From)
{
    internal const float MoneySize = 64, ThingSize = 190;

    /// <summary>The place in the world where the flight starts. It's kept, as the picture may have gone before the flight.</summary>
    internal Vector2 Start { get; } = From.ToWorld(From.Box.Center);
    internal bool IsMoney => Type is RewardType.coins or RewardType.cash or RewardType.xp;
    internal Money Money => Type switch
    {
        RewardType.coins => new(Amount, 0, 0),
        RewardType.cash => new(0, Amount, 0),
        RewardType.xp => new(0, 0, Amount),
        _ => default,
    };

    internal static FlyingReward[] Of(Money money, Frame from) =>
        [new(RewardType.coins, "Art/coin", money.Coins, from), new(RewardType.cash, "Art/cash", money.Cash, from),
            new(RewardType.xp, "Art/xp", money.Xp, from)];

    internal static FlyingReward Of(TokkaraPassReward reward, Frame from) =>
        reward.IsMoney
            ? Of(new Money(reward.point, reward.point, reward.point), from).First(money => money.Type == reward.type)
            : new(reward.type, RewardRendererHelper.GetRenderValues(reward).Art, 1, from);
}
