namespace Duzu;

public enum SnapPortStatus { SUCCESS = 1, INVALID_SNAP_ID = 2, ALREADY_CLAIMED = 3, INVALID_REQUEST = 4 }

/// <summary>Asks for what the player had in the earlier version of the game.</summary>
public sealed class PortSnapUser
{
    public string snapId = "";
}

[Grants("rewards", Form = typeof(GrantItemRewards))]
public sealed class SnapPortResponse
{
    public SnapPortStatus returnCode;
    /// <summary>Tries that are left; not every server says it.</summary>
    public int? attemptsLeft;
}

/// <summary>The grant of the earlier game's things: money, ids by their kind, and anything else under "others".</summary>
public sealed class GrantItemRewards : IGrantForm
{
    public void Write(JSONNode place, JSONNode granted)
    {
        (place["coin"], place["cash"]) = (granted["coins"].Long, granted["cash"].Long);
        foreach (var (kind, things) in granted["assets"].Entries)
            PurchasedGrant.Part(place, "assets")[kind] = JSONNode.Array(things["assetId"].Select(id => (JSONNode)id.Text));
        var others = granted.Copy();
        foreach (var told in new[] { "coins", "cash", "assets" }) others.Remove(told);
        if (others.Count > 0) place["others"] = others;
    }

    public IEnumerable<JSONNode> Read(JSONNode place)
    {
        var granted = JSONNode.Object();
        if (place["coin"].Long > 0) granted["coins"] = place["coin"];
        if (place["cash"].Long > 0) granted["cash"] = place["cash"];
        foreach (var (kind, ids) in place["assets"].Entries) PurchasedGrant.Own(granted, kind, ids, JSONNode.None);
        return place["others"].IsObject ? [granted, place["others"]] : [granted];
    }
}
