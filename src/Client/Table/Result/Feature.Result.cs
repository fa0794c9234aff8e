using System.Collections;

namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Shows what a finished game has brought for the feature; null for nothing.</summary>
    public virtual IEnumerator? Show(FinishedGame game) => null;
    /// <summary>Where it stands among those: the smaller comes first.</summary>
    public virtual int ResultOrder => 0;
}
