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
    public AssetSelectPacket(string assetId, string assetType) => MP = new() { ASN = assetType, ASV = assetId };
}

public sealed class AssetSelectPacketParams() : InGameActionParams(PlayerAction.AssetSelect)
{
    public string ASN = "";
    public string ASV = "";
}

/// <summary>What the player could have of it.</summary>
[GameMessage("ASA")]
public sealed class AssetSelectAckPacket : RoomPacket
{
    [Key("PD")] public string Pid = "";
    /// <summary>A bundle, and in the same object how it stands for the player.</summary>
    [Key("ASR")] public JSONNode? Bundle;
}

public sealed class InGameFeaturePacket : InGameAction<InGameFeatureParams>
{
    public InGameFeaturePacket() { }
    public InGameFeaturePacket(string featureKey, string instanceId, string data) => MP = new() { II = instanceId, IGFK = featureKey, GFPD = data };
}

public sealed class InGameFeatureParams() : InGameActionParams(PlayerAction.InGameFeature)
{
    public string II = "";
    public string IGFK = "";
    public string GFPD = "";
}
