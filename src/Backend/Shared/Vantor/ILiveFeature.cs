namespace Duzu.Backend.Vantor;

/// <summary>A kind of live events, as the router's service knows it. Most are a <see cref="LiveEvent{TRules,TPlan,TState}"/>.</summary>
public interface ILiveFeature
{
    /// <summary>The feature's address, "MSC": <see cref="FEATURE_URI"/>.</summary>
    string Uri { get; }
    /// <summary>The feature's name: "streak".</summary>
    string Name { get; }

    /// <summary>Stands for what there is: when it changes, everybody who has the game open is told.</summary>
    string Stamp { get; }

    /// <summary>What there is for the player.</summary>
    /// <param name="pid">The player.</param>
    /// <param name="known">Versions of the configurations that their game has, by event.</param>
    FeaturePayload PayloadFor(string pid, IReadOnlyDictionary<string, int> known);

    /// <summary>Takes in a player who has asked to begin. Most events begin by themselves.</summary>
    void Join(string pid) { }

    /// <summary>Gives what waits for the player.</summary>
    /// <param name="call">The call of the player who asks.</param>
    /// <param name="key">The key of a season, or of an event alone.</param>
    void Collect(ApiCall call, string key);

    /// <summary>What the player who has just collected is told; mostly how they stand now.</summary>
    object Answer(ApiCall call, CollectReward asked)
    {
        var now = PayloadFor(call.Pid, LiveOps.NoVersions);
        return new VantorResponse
        {
            FUR = Uri, FID = asked.fid.Split('_')[0], PID = call.Pid,
            data = Records.ToNode(new VantorRewardResponsePayload
            {
                featureId = asked.fid, pid = call.Pid, PE = now.EVI.Values.FirstOrDefault(node => node.EC != null)?.PE ?? JSONNode.None,
                RE = Records.ToNode(now.RE),
            }),
        };
    }

    /// <summary>What the player hears who has asked to begin, or for more than everybody is told.</summary>
    JSONNode Get(string pid, IReadOnlyDictionary<string, int> known) => Records.ToNode(PayloadFor(pid, known));
    /// <summary>Adds what is known of the player beside the events.</summary>
    void AddTo(VantorPlayerMeta player, string pid) { }
    /// <summary>Hears what the player has to say to others; within that change.</summary>
    void Hear(string pid, SendClevertapEvent said) { }

    /// <summary>How the player stands before a game that counts; null when it doesn't.</summary>
    object? Remember(string pid, TableKind table) => null;
    /// <summary>What the game has changed, by event; none when it hasn't.</summary>
    JSONNode Compare(string pid, object before) => JSONNode.None;
    /// <summary>Takes that the player has left such a game for good.</summary>
    void Leave(string pid) { }
}
