namespace Duzu;

/// <summary>A feature that takes part in matches under a short key of its own.</summary>
public interface IGameFeatureDataHandler
{
    string FeatureKey { get; }

    /// <summary>What the feature adds to a join or a reconnection, as JSON text; empty for nothing.</summary>
    /// <param name="sourcePayloadType"><see cref="RoomJoinPacket"/> or <see cref="ReconnectPacket"/>.</param>
    string GetRoomJoinFeaturePayloadData(Type sourcePayloadType);

    /// <param name="featureData">What the server says to the feature.</param>
    /// <param name="sourcePacketType">The packet that brought it.</param>
    void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType);
}

/// <summary>Carries the data of the features in a match, which the match itself doesn't know.</summary>
public sealed class GameFeatureDataSystem
{
    private readonly Dictionary<string, IGameFeatureDataHandler> _handlers = [];

    public void Register(IGameFeatureDataHandler handler) => _handlers[handler.FeatureKey] = handler;

    public void DispatchGameEventServerResponse(JSONNode data, Type sourcePacketType)
    {
        foreach (var (key, part) in data[PacketConstants.FID.GAME_FEATURE_DATA].Entries)
            if (_handlers.TryGetValue(key, out var handler)) Log.Guard(() => handler.HandleServerFeatureData(part, sourcePacketType));
    }

    public void DispatchInGameFeatureAck(string featureKey, JSONNode data)
    {
        if (_handlers.TryGetValue(featureKey, out var handler)) handler.HandleServerFeatureData(data, typeof(InGameFeatureAckPacket));
    }

    /// <summary>The payloads of all features in one text.</summary>
    public string DispatchFeaturePayload(Type sourcePayloadType)
    {
        var payload = JSONNode.Object();
        foreach (var (key, handler) in _handlers)
            if (JSONNode.ParseOrNone(handler.GetRoomJoinFeaturePayloadData(sourcePayloadType)) is { Kind: not JSONKind.None } part) payload[key] = part;
        return payload.ToString();
    }
}
