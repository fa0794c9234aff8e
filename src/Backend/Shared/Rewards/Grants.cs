namespace Duzu.Backend.Rewards;

/// <summary>Gives players whatever a feature has promised them.</summary>
[Service]
public sealed class Grants(IServiceProvider services, Database database)
{
    // Created only when something is given: kinds may need services that give rewards.
    private readonly Lazy<Dictionary<string, RewardKind>> kinds_ = new(() => RewardKind.All.ToDictionary(kind => kind.Key,
        kind => (RewardKind)ActivatorUtilities.CreateInstance(services, kind.Value)));

    /// <summary>Gives rewards to the player who asks, exactly when the call's change happens. The call's answer tells the client of them by itself.</summary>
    /// <param name="reason">For the ledger: "daily bonus".</param>
    public void Give(ApiCall call, string reason, params IEnumerable<Reward> rewards) => Give(call.Pid, reason, call.Granted, rewards);

    /// <summary>Begins a grant for a call that gives something in a way of its own: what is added to the grant is told in the call's answer.</summary>
    internal Grant Begin(ApiCall call, string reason) => new(this, call.Pid, reason, call.Granted);

    /// <summary>Gives something to somebody who hasn't asked and may not even be there: the client shows it as soon as the player is in the lobby.</summary>
    /// <param name="title">The name of a text that says why.</param>
    public void Send(string pid, string reason, string title, params IEnumerable<Reward> rewards) => database.Change(() =>
    {
        var told = Give(pid, reason, rewards);
        told["title"] = title;
        database.Execute("INSERT INTO unseenGrants (pid, told) VALUES ($pid, $told)", ("$pid", pid), ("$told", told.ToString()));
        services.GetRequiredService<Routers>().Tell(pid, new GrantNews());
    });

    /// <summary>Gives something of which no answer tells by itself, and returns what the client has to be told.</summary>
    public JSONNode Give(string pid, string reason, params IEnumerable<Reward> rewards) => Give(pid, reason, JSONNode.Object(), rewards);

    private JSONNode Give(string pid, string reason, JSONNode told, IEnumerable<Reward> rewards) => database.Change(() =>
    {
        var grant = new Grant(this, pid, reason, told);
        foreach (var reward in rewards) Give(grant, reward);
        return told;
    });

    internal JSONNode Unseen(string pid) =>
        Records.ToNode(database.Query("SELECT id, told FROM unseenGrants WHERE pid = $pid ORDER BY id",
            row => Describe(row.GetString(0), JSONNode.Parse(row.GetString(1))), ("$pid", pid)));

    private static PurchaseMeta Describe(string id, JSONNode told)
    {
        string First(string kind) => told["assets"][kind]["assetId"][0].Text;
        return new()
        {
            PackageId = told["title"].Text, Type = "bundle", TransactionId = id, Rewards = told,
            Assets = new()
            {
                Chips = told["coins"].Long, Gems = told["cash"].Long, Dice = First("dice"), Frame = First("frame"), Board = First("board"),
                Pawn = First("pawn"), EmojiPack = First("emojiPack"),
            },
        };
    }

    internal void See(string pid, string transaction) =>
        database.Execute("DELETE FROM unseenGrants WHERE pid = $pid AND id = $id", ("$pid", pid), ("$id", transaction));

    internal void Give(Grant grant, Reward reward)
    {
        foreach (var (key, value) in reward.Parts) kinds_.Value[key].Give(grant, value);
    }
}
