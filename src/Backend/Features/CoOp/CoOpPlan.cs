using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Events;
using Duzu.Backend.Vantor;

namespace Duzu.Backend.CoOp;

/// <summary>What holds for every event: Content/coOp.json.</summary>
/// <param name="AnnouncedHours">How many hours before an event begins teams can be formed.</param>
/// <param name="CooldownHours">The last hours of an event, in which players only see what has become of it.</param>
/// <param name="Seats">The seats in a team.</param>
/// <param name="Suggestions">The most people who are suggested to a player to be invited.</param>
/// <param name="FreeCurrency">How much of the event's currency everybody begins with.</param>
public sealed record CoOpRules(Recurring When, int Games, string[] Order, double AnnouncedHours, double CooldownHours, int Seats, int Suggestions,
    string BaseBundle, int FreeCurrency,
    CoOpEarnings Currency, CoOpComputers Computers) : LiveRules(When, Games, Order)
{
    protected override double OpenBefore => AnnouncedHours;

    public override void OnDeserialized()
    {
        base.OnDeserialized();
        if (AnnouncedHours < 0 || CooldownHours < 0 || CooldownHours >= When.Hours) throw new JsonException("An event lasts longer than its end is shown");
        if (Seats < 2 || Computers.Count >= Seats || Computers.EveryMinutes <= 0 || Computers.Names.Length < Computers.Count)
            throw new JsonException("A team has a seat for a friend, and computer players have names");
    }
}

/// <summary>How much of the event's currency an online game brings.</summary>
public sealed record CoOpEarnings(int Win, int Finish);

public sealed record CoOpComputers(int Count, double EveryMinutes, string[] Names);

/// <summary>One event.</summary>
/// <param name="Name">The event's name in English, for clients that don't have its bundle.</param>
/// <param name="Bundle">The bundle with the event's look and texts.</param>
public sealed record CoOpPlan(string Name, string Bundle, int Version, CoOpMilestone[] Milestones, CoOpWheel Wheel) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Milestones.Length == 0 || Milestones.Prepend(new(0, Reward.Of())).Zip(Milestones).Any(pair => pair.First.Target >= pair.Second.Target))
            throw new JsonException("Each milestone is farther than the one before");
        if (Wheel.Cost <= 0 || Wheel.Fields.Length == 0 || Wheel.Multipliers.Length == 0 || Wheel.Multipliers.Any(times => times <= 0))
            throw new JsonException("A wheel has a price and fields");
    }

    public int Last => Milestones[^1].Target;
}

/// <param name="Target">The team's points at which the milestone is reached.</param>
public sealed record CoOpMilestone(int Target, Reward Reward);

/// <param name="Multipliers">The factors that players can choose for a turn: they multiply its cost, and its points.</param>
public sealed record CoOpWheel(int Cost, int[] Multipliers, CoOpField[] Fields);

public sealed record CoOpField(string Colour, int Points);

/// <summary>A computer player that takes a seat beside somebody who plays alone, and turns the wheel now and then.</summary>
internal sealed class ComputerTeammate(CoOpRules rules, long team, int seat)
{
    /// <summary>What the ids of computer teammates begin with: those of players are numbers.</summary>
    public const string Pids = "BOT_";

    private readonly ComputerPlayer player_ = new(rules.Computers.Names, team, seat);

    public string Pid => $"{Pids}{seat}";
    public TeamPlayer Info => new() { Name = player_.Name, Avatar = player_.Avatar };

    /// <summary>The points that the computer player has brought after a time.</summary>
    /// <param name="wheel">The event's wheel.</param>
    /// <param name="played">The time since the event began.</param>
    public int PointsAfter(CoOpWheel wheel, TimeSpan played)
    {
        var points = 0;
        // Not all at the same moment.
        var waits = player_.Random.NextDouble();
        for (var turns = played.TotalMinutes / rules.Computers.EveryMinutes - waits; turns > 0; turns--)
            points += wheel.Fields[player_.Random.Next(wheel.Fields.Length)].Points;
        return points;
    }
}
