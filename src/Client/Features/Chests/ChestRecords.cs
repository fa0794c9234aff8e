namespace Duzu;

/// <summary>The limits of the lucky chest.</summary>
public sealed class LuckyUserMeta
{
    /// <summary>-1 for no limit.</summary>
    public int maxOpenPerDay;
    public int dayOpenProgress;
    public bool showFbLoginPopup;
}
