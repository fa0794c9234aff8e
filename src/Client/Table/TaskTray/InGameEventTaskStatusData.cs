namespace Duzu;

/// <summary>A task as the tray at the table shows it, whichever event it belongs to.</summary>
public sealed record InGameEventTaskStatusData
{
    /// <summary>The task's id, which no other task of the event has.</summary>
    public required string TaskId { get; init; }
    public required int CurrentProgress { get; init; }
    public required int TargetProgress { get; init; }
    /// <summary>The task's picture; <see cref="Text"/> says what the task asks.</summary>
    public required string Icon { get; init; }
    public required string Text { get; init; }
    /// <summary>What the task brings, at most two things.</summary>
    public IReadOnlyList<InGameEventTaskRewardData> Rewards { get; init; } = [];

    /// <summary>Whether the tray turns to the task when it moves on.</summary>
    public bool ShowInGameHud { get; init; } = true;

    public bool IsCompleted => CurrentProgress >= TargetProgress;
}

/// <summary>A part of what a task brings: a picture and a few letters.</summary>
public readonly record struct InGameEventTaskRewardData(string Art, string Amount)
{
    public static InGameEventTaskRewardData Of(TokkaraPassReward reward)
    {
        var look = RewardRendererHelper.GetRenderValues(reward);
        return new(look.Art, look.Text);
    }
}
