namespace Duzu;

/// <summary>The order in which waiting news cards are shown: the first of these ranks comes first.</summary>
public enum NewsRank { Waits, Asks, Tells }

/// <summary>The content of a news card.</summary>
public abstract class NotifcationUIInfo
{
    internal abstract int Popup { get; }
    internal virtual NewsRank Rank => NewsRank.Tells;
    /// <summary>When the message was first shown, by <see cref="Clock.Time"/>; null before.</summary>
    internal double? SpokeAt { get; set; }
    internal bool HasSpoken => SpokeAt != null;
    /// <summary>Seconds for which the card can still be seen: other cards may cover it again and again.</summary>
    internal float Left { get; set; } = float.MaxValue;
    /// <summary>Whether the card's time has run out while others were shown.</summary>
    internal virtual bool IsOver => false;
    /// <summary>Whether the card still makes sense: asked again when its turn comes.</summary>
    public Func<bool> CanStillShow { get; init; } = () => true;
}
