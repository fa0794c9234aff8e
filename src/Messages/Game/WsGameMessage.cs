namespace Duzu;

/// <summary>What is said to a game server: an id, and parameters whose public fields are the wire fields, in order.</summary>
public class WsGameMessage
{
    public string MI = "";

    /// <summary>The text that goes to the server, with every field in it.</summary>
    public string ToText() => Records.WriteWhole(this);
}

public class WsGameMessage<T> : WsGameMessage where T : new()
{
    public T MP = new();
}

/// <summary>A message that the on-device server writes from a record: the record is its parameters.</summary>
public class WsInGameMessage<T> : WsGameMessage<T> where T : new()
{
    public WsInGameMessage() { }
    public WsInGameMessage(string id) => MI = id;
}
