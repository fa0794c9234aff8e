namespace Duzu;

/// <summary>What the player has earned for the pass, as receipts tell.</summary>
public sealed class TokkaraPassProgression
{
    /// <summary>Below 0 when nothing was earned.</summary>
    public int milestone = -1, luckyDropMilestone = -1;
    public int dayProgress, luckyDropsLeft;
    public string season = "";
}

public static partial class LoginSteps
{
    public static readonly bool PassProgress = Receipt.Add(receipt =>
    {
        if (receipt.Node["taskProgress"]["tokkaraPass"].As(Records.Read<TokkaraPassProgression>) is { milestone: >= 0 } progress) TokkaraPassController.Instance.OnTaskProgress(progress);
    });
}
