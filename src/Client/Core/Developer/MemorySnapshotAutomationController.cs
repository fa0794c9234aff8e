namespace Duzu;

/// <summary>Where a tool that measures memory steps in. Without one, nothing is held up for it.</summary>
public sealed class MemorySnapshotAutomationController : Component
{
    public static bool IsEnabled => false;
    public static bool IsNewUser => false;
    public static bool IsLoadingHoldRequested() => false;
    public static void EnsureInstance() { }
    public static void NotifyEnglishSelectionHandled() { }
}
