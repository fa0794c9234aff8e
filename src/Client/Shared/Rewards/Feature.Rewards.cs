using System.Collections;

namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Told when the player owns something new, which nobody has seen yet.</summary>
    public virtual void OnGranted(DuzuRewards rewards) { }
    /// <summary>Shows the feature's part of a grant to the player; null when it has nothing to show.</summary>
    public virtual IEnumerator? Show(DuzuRewards rewards) => null;
    /// <summary>The feature's place among those that show something: the smaller comes first.</summary>
    public virtual int GrantOrder => 0;
    /// <summary>What a grant leads to, once the player has seen all of it; null for nothing.</summary>
    public virtual IEnumerator? ShowNext(DuzuRewards rewards) => null;
}
