namespace Duzu.Backend.Vantor;

/// <summary>A service of the library's that speaks in a form of its own.</summary>
public interface ILiveService
{
    /// <summary>"MGT": <see cref="FEATURE_URI"/>.</summary>
    string Uri { get; }
    /// <summary>Whose rewards it collects: "CoOp".</summary>
    string Name { get; }

    /// <summary>When it changes, everybody who has the game open is told.</summary>
    string Stamp { get; }

    /// <summary>How everything stands for the player.</summary>
    void Tell(string pid);
    /// <summary>A client has said something to it.</summary>
    void Hear(string pid, string uri, JSONNode asked);
    /// <summary>The player has something to say to others; within that change.</summary>
    void Hear(string pid, SendClevertapEvent said) { }
    /// <summary>Gives what waits for the player, and answers.</summary>
    object Collect(ApiCall call);
    /// <summary>With whom the player has something to do there: they hear of each other although they may not be friends.</summary>
    IEnumerable<string> CompanyOf(string pid);
}
