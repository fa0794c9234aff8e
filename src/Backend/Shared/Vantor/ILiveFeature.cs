namespace Duzu.Backend.Vantor;

/// <summary>A kind of live events, as the router's service knows it. Most are a <see cref="LiveEvent{TRules,TPlan,TState}"/>.</summary>
public interface ILiveFeature
{
    /// <summary>The feature's address, "MSC": <see cref="FEATURE_URI"/>.</summary>
    string Uri { get; }
    /// <summary>The feature's name: "streak".</summary>
    string Name { get; }

    /// <summary>A text that changes whenever the feature's events do: everybody who has the game open is told then.</summary>
    string Stamp { get; }

    /// <summary>What the player is told of the feature's events.</summary>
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

    /// <summary>The answer to a player who has asked to begin, or for more than everybody is told.</summary>
    JSONNode Get(string pid, IReadOnlyDictionary<string, int> known) => Records.ToNode(PayloadFor(pid, known));
    /// <summary>Adds what is known of the player beside the events.</summary>
    void AddTo(VantorPlayerMeta player, string pid) { }
    /// <summary>Told, within the same change, what the player lets others know.</summary>
    void Hear(string pid, SendClevertapEvent said) { }

    /// <summary>How the player stands before a game that counts; null when it doesn't.</summary>
    object? Remember(string pid, TableKind table) => null;
    /// <summary>What the game has changed, by event; none when it hasn't.</summary>
    JSONNode Compare(string pid, object before) => JSONNode.None;
    /// <summary>Told when the player has left a game that counts, and won't come back to it.</summary>
    void Leave(string pid) { }
}
