namespace Duzu;

public sealed partial class GameController
{
    /// <summary>A result has come up: whatever helps during play makes room for it.</summary>
    public static event Action? OnResultShow;

    internal static void TellResultShow() => Log.Tell(OnResultShow);
}
