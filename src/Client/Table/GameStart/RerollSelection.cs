namespace Duzu;

/// <summary>Asks before a game whether the player wants re-rolls, and confirms it.</summary>
public sealed class RerollSelection : Component
{
    private const float FeedbackStays = .85f;

    [Bound] public RerollToggleComponent RerollToggle = null!;
    [Bound] private Label feedBackLayerRef = null!;

    private Routine? feedBack_;

    protected override void OnCreated() => RerollToggle.feedBackActionOnToggle += SetFeedBack;

    /// <summary>Hides the confirmation at once: the routine that would do so later has been stopped.</summary>
    protected override void OnDisabled() => feedBackLayerRef.Object.Parent!.SetActive(false);

    public void SetFeedBack(string token, IReadOnlyDictionary<string, string>? args = null)
    {
        feedBackLayerRef.UpdateTokenAndRefresh(token, args);
        feedBack_?.Stop();
        feedBack_ = StartRoutine(UiAnimations.ShowAndFadeRoutine(feedBackLayerRef.Object.Parent!, FeedbackStays));
    }
}
