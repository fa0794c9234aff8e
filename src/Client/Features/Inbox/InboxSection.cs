namespace Duzu;

public enum InboxTabType { Requests, Announcements }

/// <summary>
/// A part of the inbox, as a row of data in the folder of the feature that writes to players. The inbox asks again twice a second, so
/// everything follows by itself; what has no items isn't there.
/// </summary>
public sealed class InboxSection
{
    /// <summary>"friend_requests", as statistics call it.</summary>
    public required string Name { get; init; }
    public required InboxTabType Tab { get; init; }
    /// <summary>Its heading.</summary>
    public required string Token { get; init; }
    /// <summary>Within its tab the smallest comes first.</summary>
    public int Order { get; init; }
    /// <summary>One for each card.</summary>
    public required Func<IEnumerable<InboxListItem>> Items { get; init; }
    /// <summary>The view of an item, with an <see cref="IInboxCardView"/> on it.</summary>
    public required string Card { get; init; }
    /// <summary>How many of them wait for the player.</summary>
    public required Func<int> Badge { get; init; }
    /// <summary>The player has had them before their eyes, and goes.</summary>
    public Action? Seen { get; init; }
}

/// <param name="Id">Tells it from the others of its section.</param>
/// <param name="Data">What its card shows.</param>
public sealed record InboxListItem(string Id, object Data);

/// <summary>What shows an item of the inbox. It's told again when there is other data for it.</summary>
public interface IInboxCardView { void SetData(object data); }

/// <summary>
/// Every feature adds its own in its folder, in a part of this class:
/// <code>public static readonly InboxSection FriendRequests = new() { Name = "friend_requests", Tab = InboxTabType.Requests, ... };</code>
/// </summary>
public static partial class InboxSections
{
    public static IReadOnlyList<InboxSection> All => field ??= [.. typeof(InboxSections).GetFields().Select(row => row.GetValue(null)).OfType<InboxSection>().Concat(FeatureList.Rows<InboxSection>()).OrderBy(section => section.Order)];
}
