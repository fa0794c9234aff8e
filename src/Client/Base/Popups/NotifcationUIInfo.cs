namespace Duzu;

/// <summary>What a banner at the top edge says.</summary>
public abstract class NotifcationUIInfo
{
    internal abstract int Popup { get; }
    /// <summary>Asked again when its turn comes.</summary>
    public Func<bool> CanStillShow { get; init; } = () => true;
}
