namespace Duzu;

/// <summary>Tells friends what the player has reached.</summary>
public sealed class SendClevertapEvent
{
    public const string Path = "/user/sendClevertapEvent";

    [AsText] public Dictionary<string, string> meta = [];
    public string eventName = "";
    /// <summary>The friends' ids, with commas between them.</summary>
    public string triggerPids = "";
}

/// <summary>Says that a friend has reached something.</summary>
[RouterMessage("CT", "EV")]
public sealed class FriendEventNews
{
    public string pid = "", eventName = "";
    public Dictionary<string, string> meta = [];
}
