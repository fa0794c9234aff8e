using Vantor.ExposedInterface;

namespace Vantor;

/// <summary>The live-ops library as the game sees it.</summary>
public sealed partial class VantorController : Singleton<VantorController>
{
    private VantorController() { }

    /// <summary>What the library has of the game; null until the game has started.</summary>
    public IVantorBridge? VantorBridge { get; private set; }

    /// <summary>The first bridge stays.</summary>
    public void Init(IVantorBridge bridge) => VantorBridge ??= bridge;

    public bool IsVantorInitialized() => VantorBridge != null;
}
