using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>A reward on the way of a mini event.</summary>
/// <param name="Point">The keys that the reward takes, counted from the beginning.</param>
/// <param name="Items">What the reward consists of.</param>
public sealed record MiniEventStep(int Point, IReadOnlyList<TokkaraPassReward> Items)
{
    /// <summary>All steps of an event; the chest is the last.</summary>
    public static IReadOnlyList<MiniEventStep> AllOf(MiniEventsData data) =>
        [.. data.Rewards.Select(reward => new MiniEventStep(reward.point, Defined(data, reward) is { Count: > 0 } items ? items : Named(reward))),
            .. data.FinalReward is { } last ? new[] { new MiniEventStep(last.point, Chest(data, last)) } : []];

    private static List<TokkaraPassReward> Defined(MiniEventsData data, MiniEventReward reward) =>
        data.rewardDefinitions.GetValueOrDefault(reward.rewardId)?.reward is { IsObject: true } defined ? DeserializeBulk(defined) : [];

    private static List<TokkaraPassReward> Named(MiniEventReward reward) => reward.type.ToUpperInvariant() switch
    {
        "COINS" => [new(RewardType.coins, reward.quantity)],
        "CASH" => [new(RewardType.cash, reward.quantity)],
        "COMMON" or "RARE" or "EPIC" => [new(RewardType.fragments, reward.type.ToUpperInvariant(), reward.quantity)],
        _ => [new(RewardType.chest, "GOLD", 1)],
    };

    /// <summary>The last reward: a chest, its contents and whatever the event defines besides. A definition that has a chest itself stands alone.</summary>
    private static List<TokkaraPassReward> Chest(MiniEventsData data, MiniEventReward last)
    {
        var items = Defined(data, last);
        if (items.Exists(item => item.type == RewardType.chest)) return items;
        List<TokkaraPassReward> chest = [new(RewardType.chest, "GOLD", 1)];
        foreach (var money in new[] { RewardType.coins, RewardType.cash })
            if (last.rewards[$"{money}"].Int is var amount and > 0) chest.Add(new(money, amount));
        foreach (var (rarity, count) in last.rewards["fragmentGuarantee"].Entries)
            if (count.Int > 0) chest.Add(new(RewardType.fragments, rarity, count.Int));
        return [.. chest, .. items];
    }
}
