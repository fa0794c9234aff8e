namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Told when the last clip that a thing takes was watched, to have it or to borrow it.</summary>
    /// <param name="kind">"dice" or "frame".</param>
    public virtual void OnUnlockedByClips(string kind) { }
    /// <summary>Told when a thing was bought for coins or cash; its answer may have the feature's part.</summary>
    public virtual void OnThingBought(SharedAnswer answer) { }
}
