namespace Vantor;

/// <summary>A bundle as the live-ops library names it.</summary>
public sealed class AssetBundleDetails
{
    public string name = "";
    /// <summary>The bundle's version: 0 ships with the game, and less than 0 is a resource of that name instead of a bundle.</summary>
    public int version;
    public string type = "";
}
