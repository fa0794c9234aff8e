using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Vantor;

namespace Duzu.Backend.WinStreak;

/// <summary>What holds for every event: Content/winStreak.json.</summary>
/// <param name="Shields">The shields that everybody begins with.</param>
/// <param name="GameConfigs">The games that count, and for how much.</param>
public sealed record WinStreakRules(Recurring When, int Games, int Shields, StreakGameConfigs GameConfigs, string[] Order) : LiveRules(When, Games, Order);

/// <summary>The way of one event.</summary>
public sealed record WinStreakPlan(WinStreakStep[] Milestones) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Milestones.Length == 0 || Milestones.Prepend(new(0, Reward.Of(), new())).Zip(Milestones).Any(pair => pair.First.Target >= pair.Second.Target))
            throw new JsonException("Each milestone is farther than the one before");
    }
}

/// <param name="Target">The points that reach the milestone.</param>
/// <param name="Recovery">The price for restoring a streak that broke on the way to this milestone.</param>
public sealed record WinStreakStep(int Target, Reward Reward, ItemPrice Recovery);
