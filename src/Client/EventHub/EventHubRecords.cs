namespace Duzu;

/// <summary>How the event hub is arranged for a player.</summary>
public sealed class EventHubClientData
{
    public EventHubConfig eventHubConfig { get; set; } = new();
    public bool ShowFtue { get; set; }
}

/// <summary>When the hub's chest can be claimed next: seconds since 1970.</summary>
public sealed record EventHubChestLoginData(long nextClaimAt)
{
    public static EventHubChestLoginData Deserialize(JSONNode node) => new(node["LoginData"]["nextClaimAt"].Long);
}

public sealed class EventHubConfig
{
    /// <summary>By the name of an <see cref="EventsType"/>; smaller ones come first.</summary>
    public Dictionary<string, int> EventPriorities { get; set; } = [];
}
