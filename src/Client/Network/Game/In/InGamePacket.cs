using Engine;

namespace Duzu;

/// <summary>A message from a game server. Each class reads itself from the message's parameters.</summary>
public abstract class InGamePacket
{
    /// <summary>What the logs show of the message.</summary>
    [NonSerialized] public JSONNode debugData = JSONNode.Object();

    public abstract void Deserialize(JSONNode mp);

    protected void AddDataToDebug(JSONNode data, params string[] excludeKeys)
    {
        foreach (var (key, value) in data.Entries)
            if (!excludeKeys.Contains(key)) debugData[key] = value;
    }
}

/// <summary>The message id that a packet class decodes. This attribute is its row in the decoder's table.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class GameMessageAttribute(string id) : Attribute
{
    public string Id => id;
}
