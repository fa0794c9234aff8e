/*
 * Pairs each in-game action with its parameters: the packet's constructor fills MP with a params
 * object, whose own constructor hands the matching PlayerAction to its base. The caller thus gives
 * only the values. AssetSelectAckPacket goes the other way: GameInMessagesFactory finds it by the
 * id ASA and fills it from a game server's message.
 */
namespace Duzu;

public sealed class PurchaseDoneActionPacket : InGameAction<PurchaseDoneParams>
{
    public PurchaseDoneActionPacket() { }
    public PurchaseDoneActionPacket(string hash, string roomId, string instanceId) => MP = new() { AT = hash, RI = roomId, II = instanceId };
}

public sealed class PurchaseDoneParams() : InGameActionParams(PlayerAction.PurchaseDone)
{
    public string AT = "";
    public string RI = "";
    public string II = "";
}

public sealed class FeatureActivateActionPacket : InGameAction<FeatureActivateParams>
{
    public FeatureActivateActionPacket() { }
    public FeatureActivateActionPacket(string hash, string roomId, string instanceId) => MP = new() { AT = hash, RI = roomId, II = instanceId };
}

public sealed class FeatureActivateParams() : InGameActionParams(PlayerAction.FeatureActivate)
{
    public string AT = "";
    public string RI = "";
    public string II = "";
}

public sealed class AssetSelectPacket : InGameAction<AssetSelectPacketParams>
{
    public AssetSelectPacket() { }
    /// <summary>
    /// The arguments come in the opposite order to the fields: assetId goes to ASV, assetType to
    /// ASN. Both are strings, so a swapped pair still compiles.
    /// </summary>
    public AssetSelectPacket(string assetId, string assetType) => MP = new() { ASN = assetType, ASV = assetId };
}

public sealed class AssetSelectPacketParams() : InGameActionParams(PlayerAction.AssetSelect)
{
    public string ASN = "";
    public string ASV = "";
}

/// <summary>Offers the player the board on which the game is played.</summary>
[GameMessage("ASA")]
public sealed class AssetSelectAckPacket : RoomPacket
{
    [Key("PD")] public string Pid = "";
    /// <summary>A <see cref="BundlePackData"/>, with the fields of its <see cref="BundlePackMetaData"/> in the same object.</summary>
    [Key("ASR")] public JSONNode? Bundle;
}

public sealed class InGameFeaturePacket : InGameAction<InGameFeatureParams>
{
    public InGameFeaturePacket() { }
    /// <summary>
    /// Here instanceId is the second argument, while the purchase and activation packets take it
    /// last.
    /// </summary>
    public InGameFeaturePacket(string featureKey, string instanceId, string data) => MP = new() { II = instanceId, IGFK = featureKey, GFPD = data };
}

public sealed class InGameFeatureParams() : InGameActionParams(PlayerAction.InGameFeature)
{
    public string II = "";
    public string IGFK = "";
    public string GFPD = "";
}
