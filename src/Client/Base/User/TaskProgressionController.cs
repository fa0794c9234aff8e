namespace Duzu;

/// <summary>Hands what an answer says of the player's tasks to the features that count them.</summary>
public static class TaskProgressionController
{
    private static readonly AnswerSteps<TaskProgress> steps_ = new();

    static TaskProgressionController() => FeatureList.Join((feature, name) => steps_.Add(feature.OnTaskProgress, name: name));

    public static void ProcessTaskProgress(TaskProgress taskProgress) => steps_.Run(taskProgress);
}
