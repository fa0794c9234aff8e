namespace Duzu;

/// <summary>Where a tool that measures memory steps in. Without one, nothing is held up for it.</summary>
public static class MemorySnapshotAutomationController
{
    public static bool IsEnabled => false;
    public static bool IsNewUser => false;
    public static bool IsLoadingHoldRequested() => false;
}
