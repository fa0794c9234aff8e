namespace Duzu;

/// <summary>The second answer of a login: what the features around the game want to know. Each reads its own keys.</summary>
public sealed class UserGetExtendedResponse
{
    [NonSerialized] public JSONNode dataNode = JSONNode.None;

    public void Deserialize(JSONNode node) => dataNode = node;
}
