namespace Duzu.Backend.Rewards;

/// <summary>Something that a player is being given.</summary>
public sealed class Grant(Grants grants, string pid, string reason, JSONNode told)
{
    public string Pid => pid;
    public string Reason => reason;

    /// <summary>Adds to a number that the client is told: 100, "coins".</summary>
    public void Count(long amount, params ReadOnlySpan<string> path) => Parent(path)[path[^1]] = Parent(path)[path[^1]].Long + amount;

    /// <summary>Tells the client how something stands now: "assets.dice.questInventory".</summary>
    public void Set(string path, JSONNode state)
    {
        var keys = path.Split('.');
        Parent(keys)[keys[^1]] = state;
    }

    public bool Has(string key) => told.Has(key);

    /// <summary>Adds to a list that the client is told: 7, "assets", "dice", "assetId".</summary>
    public void Add(JSONNode what, params ReadOnlySpan<string> path)
    {
        var parent = Parent(path);
        if (!parent.Has(path[^1])) parent[path[^1]] = JSONNode.Array();
        parent[path[^1]].Add(what);
    }

    private JSONNode Parent(ReadOnlySpan<string> path)
    {
        var node = told;
        foreach (var key in path[..^1])
        {
            if (!node.Has(key)) node[key] = JSONNode.Object();
            node = node[key];
        }
        return node;
    }

    /// <summary>Gives something else in place of what the player has no use for.</summary>
    public void Give(Reward other) => grants.Give(this, other);
}
