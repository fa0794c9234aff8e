namespace Duzu.Backend.Vantor;

/// <summary>A service of the library's that speaks in a form of its own.</summary>
public interface ILiveService
{
    /// <summary>The service's address, "MGT": <see cref="FEATURE_URI"/>.</summary>
    string Uri { get; }
    /// <summary>The name of whose rewards it collects: "CoOp".</summary>
    string Name { get; }

    /// <summary>Stands for what there is: when it changes, everybody who has the game open is told.</summary>
    string Stamp { get; }

    /// <summary>Tells the player how everything stands.</summary>
    void Tell(string pid);
    /// <summary>Hears what a client has said to it.</summary>
    void Hear(string pid, string uri, JSONNode asked);
    /// <summary>Hears what the player has to say to others; within that change.</summary>
    void Hear(string pid, SendClevertapEvent said) { }
    /// <summary>Gives what waits for the player, and answers.</summary>
    object Collect(ApiCall call);
    /// <summary>The players with whom this one has something to do there: they hear of each other although they may not be friends.</summary>
    IEnumerable<string> CompanyOf(string pid);
}
