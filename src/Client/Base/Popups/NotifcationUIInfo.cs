namespace Duzu;

/// <summary>What a banner at the top edge says.</summary>
public abstract class NotifcationUIInfo
{
    internal abstract int Popup { get; }
    /// <summary>News of what the player has done: it doesn't wait until somebody else has their answer.</summary>
    internal virtual bool IsProgress => false;
    /// <summary>Asked again when its turn comes.</summary>
    public Func<bool> CanStillShow { get; init; } = () => true;
}
