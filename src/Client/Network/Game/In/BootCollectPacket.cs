/*
 * Reads the message that opens a game: room, turn, timers, players, dice promised to power-ups,
 * and tutorial data. Deserialize runs once on a fresh packet and relies on RunningMatch already
 * knowing the room and the kind of game. Several values are looked up under a protocol key and
 * under the field's own name. Nullable fields stay null when the message lacks them.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The game starts: bets are collected and the first turn is given.</summary>
[GameMessage("BC")]
public sealed class BootCollectPacket : InGamePacket, ICollectionEventInitPacket, IFTUEV2GamePacket
{
    public string InstanceId = "";
    public string RoomId = "";
    public int CurrentIndex;
    public long TimerLeft;
    public long Timer;
    public RoomInfo? RInfo;
    /// <summary>
    /// ReadDiceMeta fills one of these two: this one in games with one die, NextDiceMeta in
    /// Parcheesi.
    /// </summary>
    public Dictionary<string, int> PowerupDiceMeta = [];
    public Dictionary<string, List<int>> NextDiceMeta = [];
    public StringToPlayerInfoDictionary? PlayerInfoMap;
    public Dictionary<string, string>? CurrentPlayerAvlTalkKeys;
    public Dictionary<string, bool>? selfMuteState;
    public Dictionary<string, bool>? localMuteState;
    public Dictionary<string, string>? uxCamProperties;
    public int RerollValue;
    public string gamePlayerToken = "";
    public JSONNode? collectionEvent { get; set; }
    /// <summary>The cells that introduce power-ups and safe tiles; -1 for none.</summary>
    public int PowerupTileCell = -1;
    public int SafeTileIntroCell = -1;
    public int MatchCount;
    public bool ShowFreePowerupGrantedPopup;
    /// <summary>
    /// Filled by a default method of IFTUEV2GamePacket, which can be called just through the
    /// interface, hence the cast in Deserialize. Null when no steps were sent.
    /// </summary>
    public FtueStepData? FtueStepsData { get; set; }

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(INSTANCE_ID, ref InstanceId);
        mp.Read(INDEX, ref CurrentIndex);
        mp.Read(GAME_TIMER, ref TimerLeft);
        mp.Read(TIMER, ref Timer);
        RInfo = RoomInfo.From(mp[ROOM_INFO]) ?? RoomInfo.From(mp[nameof(RInfo)]);
        // Adds to the dictionaries in place, so reading twice into one packet would double the
        // Parcheesi lists.
        mp.ReadDiceMeta(RunningMatch.RoomNumber(""), PowerupDiceMeta, NextDiceMeta);
        if (mp.Pick(PLAYER_INFO, nameof(PlayerInfoMap)) is { Kind: not JSONKind.None } players)
            PlayerInfoMap = StringToPlayerInfoDictionary.From(players);
        if (mp.Pick(AVCONFIG, nameof(CurrentPlayerAvlTalkKeys)) is { Exists: true } keys) CurrentPlayerAvlTalkKeys = keys.TextMap();
        if (mp.Pick(SELF_MUTE_STATE, nameof(selfMuteState)) is { Exists: true } own) selfMuteState = own.FlagMap();
        if (mp.Pick(LOCAL_MUTE_STATE, nameof(localMuteState)) is { Exists: true } local) localMuteState = local.FlagMap();
        mp.Read(REROLL_VAL, ref RerollValue);
        if (mp.Has("CE")) collectionEvent = mp["CE"];
        // The check keeps -1, meaning none, when the key is missing.
        if (mp[POWERUP_TILE_CELL].Exists) PowerupTileCell = mp[POWERUP_TILE_CELL].Int;
        if (mp[SAFE_TILE_INTRO].Exists) SafeTileIntroCell = mp[SAFE_TILE_INTRO].Int;
        ((IFTUEV2GamePacket)this).DeserialiseFtueData(mp);
        mp.Read(GAME_PLAYER_TOKEN, ref gamePlayerToken);
        mp.Read(MATCH_COUNT, ref MatchCount);
        ShowFreePowerupGrantedPopup = mp[FREE_POWERUP_GRANTED].Bool;
        if (mp[UX_CAM_PROPERTIES].Exists) uxCamProperties = mp[UX_CAM_PROPERTIES].TextMap();
    }
}
