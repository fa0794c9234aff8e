namespace Duzu;

public abstract partial class Feature
{
    /// <summary>A game online is left, and the server has been asked what it was worth.</summary>
    public virtual void OnGameLeft() { }
}
