namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Told when the player has watched the last clip that it takes to own or to borrow a thing.</summary>
    /// <param name="kind">"dice" or "frame".</param>
    public virtual void OnUnlockedByClips(string kind) { }
    /// <summary>Told when a thing was bought for coins or cash; the server's answer may hold the feature's part.</summary>
    public virtual void OnThingBought(SharedAnswer answer) { }
}
