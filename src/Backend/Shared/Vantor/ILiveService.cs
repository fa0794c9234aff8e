namespace Duzu.Backend.Vantor;

/// <summary>A service of the live-ops library that speaks in a form of its own.</summary>
public interface ILiveService
{
    /// <summary>The service's address, "MGT": <see cref="FEATURE_URI"/>.</summary>
    string Uri { get; }
    /// <summary>The name by which calls collect the service's rewards: "CoOp".</summary>
    string Name { get; }

    /// <summary>A text that changes whenever the service's events do: everybody who has the game open is told then.</summary>
    string Stamp { get; }

    /// <summary>Tells the player how the service's events stand.</summary>
    void Tell(string pid);
    /// <summary>Hears what a client has said to the service.</summary>
    void Hear(string pid, string uri, JSONNode asked);
    /// <summary>Told, within the same change, what the player lets others know.</summary>
    void Hear(string pid, SendClevertapEvent said) { }
    /// <summary>Gives what waits for the player, and answers.</summary>
    object Collect(ApiCall call);
    /// <summary>The players with whom this one plays in the service's events: they hear of each other although they may not be friends.</summary>
    IEnumerable<string> CompanyOf(string pid);
}
