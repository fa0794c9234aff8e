/*
 * Reads quest data out of JSON: the state of a starter quest, with defaults for whatever is
 * missing, and a flag for each event in a map.
 */
using System.Text.Json.Serialization;

namespace Duzu;

/// <summary>
/// Deserialize matches these names against the JSON text, so renaming one changes which texts are
/// understood.
/// </summary>
public enum StarterQuestLifecycleState { NONE = 0, PENDING = 1, ACTIVE = 2, COMPLETED = 3, EXPIRED = 4 }

/// <summary>How the quest of a player's first days stands.</summary>
public sealed class StarterQuestStatus
{
    public StarterQuestLifecycleState State;
    public string EventId = "-1";
    public long Revision;

    public static StarterQuestStatus Deserialize(JSONNode node)
    {
        var status = new StarterQuestStatus();
        if (!node.IsObject) return status;
        // Case doesn't matter: "active" gives ACTIVE. An unknown name keeps NONE.
        if (Enum.TryParse<StarterQuestLifecycleState>(node["state"].Text, true, out var state)) status.State = state;
        if (node["eventId"].Exists) status.EventId = node["eventId"].Text;
        status.Revision = node["revision"].Long;
        return status;
    }
}

public sealed record QuestEventClientMeta(bool InGameSurfacingAllowed)
{
    /// <summary>By event.</summary>
    public static Dictionary<string, QuestEventClientMeta> DeserializeMap(JSONNode node) => Maps.Of(node, meta => new QuestEventClientMeta(meta["InGameSurfacingAllowed"].Bool));
}
