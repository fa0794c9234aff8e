using Vantor.ExposedInterface;

namespace Vantor;

/// <summary>The player as the library knows him.</summary>
public sealed record VantorSession(string PlayerId, string DeviceId, string AccessToken, long ClientVersion, string Name, string Snuid);

/// <summary>The live-ops library as the game sees it. Every reload makes a new one.</summary>
public sealed partial class VantorController : Singleton<VantorController>
{
    private VantorController() { }

    /// <summary>What the library has of the game; null until the game has started.</summary>
    public IVantorBridge? VantorBridge { get; private set; }

    /// <summary>The first bridge stays.</summary>
    public void Init(IVantorBridge bridge) => VantorBridge ??= bridge;

    /// <summary>Who plays; null until somebody is signed in.</summary>
    public VantorSession? Session { get; private set; }
    public void InitializeSession(VantorSession session) => Session = session;
}
