namespace Duzu;

/// <summary>Asks before a game whether the player wants second throws, and says what that means.</summary>
public sealed class RerollSelection : Component
{
    private const float FeedbackStays = 4;

    [Bound] public RerollToggleComponent RerollToggle = null!;
    [Bound] private Label feedBackLayerRef = null!;

    protected override void OnCreated() => RerollToggle.FeedBack += _ => Explain();

    private void Explain()
    {
        feedBackLayerRef.UpdateTokenAndRefresh("REROLL_SUGGEST_OFF");
        feedBackLayerRef.Object.Parent!.SetActive(true);
        CancelAll();
        Schedule(HideFeedBack, FeedbackStays);
    }

    private void HideFeedBack() => feedBackLayerRef.Object.Parent!.SetActive(false);
}
