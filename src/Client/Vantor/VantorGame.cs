/*
 * Passes each message received under its feature key to the controller.
 */
using Vantor;

namespace Duzu;

/// <summary>Brings the library what games say of live events.</summary>
internal sealed class VantorGame : IGameFeatureDataHandler
{
    public string FeatureKey => PacketConstants.FID.VANTOR_ACTION;
    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType) => "";

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        // A lone object becomes a list of one; the flag is true only for data from a
        // GameEndPacket.
        foreach (var told in featureData.IsObject ? [featureData] : featureData.ToArray()) VantorController.Instance.OnActionResultV2(told, sourcePacketType == typeof(GameEndPacket));
    }
}
