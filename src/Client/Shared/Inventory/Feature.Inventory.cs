namespace Duzu;

public abstract partial class Feature
{
    /// <summary>The last clip that a thing takes was watched, to have it or to borrow it.</summary>
    /// <param name="kind">"dice" or "frame".</param>
    public virtual void OnUnlockedByClips(string kind) { }
}
