namespace Duzu;

/// <summary>How the event hub is arranged for a player.</summary>
public sealed class EventHubClientData
{
    public EventHubConfig eventHubConfig { get; set; } = new();
    public bool ShowFtue { get; set; }
}

public sealed class EventHubConfig
{
    /// <summary>By the name of an <see cref="EventsType"/>; smaller ones come first.</summary>
    public Dictionary<string, int> EventPriorities { get; set; } = [];
}
