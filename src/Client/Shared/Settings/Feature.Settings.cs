namespace Duzu;

public abstract partial class Feature
{
    /// <summary>Told when the player has set something, maybe in the middle of a game.</summary>
    public virtual void OnSettings() { }
}
