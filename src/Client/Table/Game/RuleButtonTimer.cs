namespace Duzu;

/// <summary>Says on a locked rule's button from which level on it opens.</summary>
public sealed class RuleButtonTimer : Component
{
    private static readonly Dictionary<string, string> level_ = new() { ["NUM"] = "3" };

    [Bound] private Label UnlockText = null!;

    protected override void OnEnabled() => updateButtonState();
    private void updateButtonState() => UnlockText.UpdateTokenAndRefresh("UNLOCK_TEXT_TOKEN", level_);
}
