namespace Duzu;

public abstract partial class Feature
{
    /// <summary>The player has set something, maybe in the middle of a game.</summary>
    public virtual void OnSettings() { }
}
