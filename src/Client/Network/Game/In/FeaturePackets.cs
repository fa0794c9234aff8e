using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The answer of a feature that plays inside the game; only that feature can read it.</summary>
[GameMessage("IGFA")]
public sealed class InGameFeatureAckPacket : InGamePacket
{
    public string FeatureKey = "";
    public JSONNode? Data;

    public override void Deserialize(JSONNode mp)
    {
        FeatureKey = mp[IN_GAME_FEATURE_KEY].Text;
        if (mp.Has(GAME_FEATURE_DATA)) Data = mp[GAME_FEATURE_DATA];
    }
}

/// <summary>Results of live-ops features; the decoder hands them to the library.</summary>
[GameMessage("VTR")]
public sealed partial class VantorActionResultPacket : InGamePacket
{
    public JSONNode? actionResult;

    public override void Deserialize(JSONNode mp)
    {
        if (!mp.Has("VTR")) return;
        actionResult = mp["VTR"];
        ReadAnimations(actionResult);
    }

    partial void ReadAnimations(JSONNode results);
}

/// <summary>The answer to the choice of an item that the player doesn't own, with an offer to buy it.</summary>
[GameMessage("ASA")]
public sealed class AssetSelectAckPacket : InGamePacket
{
    public string RoomId = "";
    public string Pid = "";
    public BundleData? bundleData;

    public override void Deserialize(JSONNode mp)
    {
        RoomId = mp[ROOM_ID].Text;
        Pid = mp[PID].Text;
        if (!mp.Has(ASSET_SELECT_RESPONSE)) return;
        bundleData = new();
        bundleData.Deserialize(mp[ASSET_SELECT_RESPONSE]);
    }
}

/// <summary>A bundle offered inside a game; the bundles read it.</summary>
public sealed partial class BundleData
{
    public void Deserialize(JSONNode node) => ReadBundle(node);

    partial void ReadBundle(JSONNode node);
}

/// <summary>A player changed items during the game.</summary>
[GameMessage("EAU")]
public sealed class EquippedAssetUpdatePacket : InGamePacket
{
    public string RoomId = "";
    public string Pid = "";
    public Dictionary<string, string> QuestAssetUsed = [];
    public Dictionary<string, int> Levels = [];

    public override void Deserialize(JSONNode mp)
    {
        RoomId = mp[ROOM_ID].Text;
        Pid = mp[PID].Text;
        QuestAssetUsed = mp[QUEST_ASSET_USED].TextMap();
        Levels = mp[QUEST_ASSET_USED_LEVEL].NumberMap();
    }
}

/// <summary>What came with a result afterwards: the events' multipliers, and live-ops results.</summary>
[GameMessage("WMED")]
public sealed class WinMetaExtraDataPacket : InGamePacket
{
    public string RoomId = "";
    public JSONNode? VantorActionResult;
    public Dictionary<string, float>? FeatureMultipliers;

    public override void Deserialize(JSONNode mp)
    {
        RoomId = mp[ROOM_ID].Text;
        var extra = mp[EVENT_MULTIPLIER];
        if (extra.Has(VANTOR_ACTION)) VantorActionResult = extra[VANTOR_ACTION];
        if (extra.Has(FEATURE_MULTIPLIER_DATA))
            FeatureMultipliers = extra[FEATURE_MULTIPLIER_DATA].Entries.ToDictionary(e => e.Key, e => e.Value[MULTIPLIER_VALUE].Float);
    }
}

/// <summary>A popup that the server wants shown over the game; its content waits in the cache for the popup to start.</summary>
[GameMessage("CPGS")]
public sealed class CommonPopupPacket : InGamePacket
{
    public override void Deserialize(JSONNode mp) => DuzuCache.CommonPopupData = mp.Has(COMMON_POPUP_IN_GAMESCENE) ? mp[COMMON_POPUP_IN_GAMESCENE] : JSONNode.Object();
}
