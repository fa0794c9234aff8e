namespace Duzu;

/// <summary>When the hub's chest can be claimed next: seconds since 1970.</summary>
public sealed record EventHubChestLoginData(long nextClaimAt)
{
    public static EventHubChestLoginData Deserialize(JSONNode node) => new(node["LoginData"]["nextClaimAt"].Long);
}
