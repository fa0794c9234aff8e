namespace Vantor;

/// <summary>The player as the library knows them; empty until somebody is signed in.</summary>
public sealed class VantorSharedData : Singleton<VantorSharedData>
{
    private VantorSharedData() { }

    public string Pid { get; internal set; } = "";
    public string Name { get; internal set; } = "";
    public long ClientVersion { get; internal set; }
}
