using System.Collections;

namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Finds out what a finished game has brought for the feature, and brings it to the result; null for nothing.</summary>
    public virtual IEnumerator? Show(FinishedGame game) => null;
}
