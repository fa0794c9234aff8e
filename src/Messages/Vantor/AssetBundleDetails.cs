namespace Vantor;

/// <summary>A bundle as the live-ops library names it.</summary>
public sealed class AssetBundleDetails
{
    public string name = "";
    /// <summary>0 ships with the game; less than 0 is a resource of that name instead of a bundle.</summary>
    public int version;
    public string type = "";
}
