namespace Duzu;

public enum InboxTabType { Requests, Announcements }

public enum InboxDataType { FriendRequest, FriendRequestAcceptedNotif, GemsDrop, ZederuTournament, Letter, Heading }

/// <summary>An item that may leave the inbox while its card still shows it.</summary>
public interface IInboxFeatureData { bool IsDeleted { get; } }

/// <param name="Type">The type of the item, which decides on its card.</param>
/// <param name="Id">The item's id, unique within its type.</param>
/// <param name="Data">What its card shows.</param>
public sealed record InboxListItem(InboxDataType Type, string Id, object Data)
{
    public bool IsDeleted => Data is IInboxFeatureData { IsDeleted: true };
    public bool IsSame(InboxListItem other) => Type == other.Type && Id == other.Id;
}

/// <summary>What a feature writes to players.</summary>
public interface IInboxFeature
{
    /// <summary>The token of the heading above the feature's items.</summary>
    string Heading { get; }
    /// <summary>Whether the feature's items are known.</summary>
    bool InboxDataInitialized() => true;
    List<InboxListItem> GetInboxData();
    /// <summary>How many of the items wait for the player.</summary>
    int GetNotifCount();
    /// <summary>Told when the player has the items before their eyes.</summary>
    void OnTabView() { }
    /// <summary>Registers what the feature calls whenever its items come, go or change.</summary>
    void RegisterUpdateCallback(Action onFeatureDataUpdate);
}

/// <summary>A row of the feature's that puts it into the inbox.</summary>
/// <param name="Order">The place within its tab: the smallest comes first.</param>
public sealed record InboxFeatureEntry(InboxTabType Tab, Func<IInboxFeature> Feature, int Order = 0);

/// <summary>The heading above the items of a feature.</summary>
public sealed class InboxHeading : Component, IInboxCardView
{
    public void SetData(object data, Action onRemoveComplete) => GetComponent<Label>()!.UpdateTokenAndRefresh((string)data);
}
