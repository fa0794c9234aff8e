using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The server's sign of life.</summary>
[GameMessage("HB")]
public sealed class HeartBeatPacket : InGamePacket
{
    public string RoomId = "";

    public override void Deserialize(JSONNode mp) => mp.Read(ROOM_ID, ref RoomId);
}

/// <summary>The answer after a lost link: the whole room again, when the server takes the player back.</summary>
[GameMessage("RK")]
public sealed class ReconnectAckPacket : RoomJoinAckPacket
{
    public bool Success;

    public override void Deserialize(JSONNode mp)
    {
        base.Deserialize(mp);
        mp.Read(RESULT, ref Success);
    }
}

/// <summary>The room as it stands, for a client that lost track; or a seat that a computer player took over.</summary>
[GameMessage("RIA")]
public sealed class ReinitializeAckPacket : InGamePacket, ICollectionEventInitPacket
{
    public sealed class ReplaceData
    {
        public string PrevPid = "";
        public string NewPid = "";
    }

    public string RoomId = "";
    public string InstanceId = "";
    public int State = (int)RoomState.UNINITIALIZED;
    public int CurrentIndex = -1;
    public long Timer;
    public StringToPlayerInfoDictionary? PlayerInfoMap;
    public Dictionary<string, int> PowerupDiceMeta = [];
    public Dictionary<string, List<int>> NextDiceMeta = [];
    public Dictionary<string, List<int>> NextDiceReRollMeta = [];
    public Dictionary<string, PlayerScoreInfo> PlayerScoreInfoMap = [];
    public long TimerLeft;
    public ReplaceData? ReplaceInfo;
    public RerollConfig? RerollConf;
    public int RerollValue;
    public JSONNode? collectionEvent { get; set; }

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(INSTANCE_ID, ref InstanceId);
        mp.Read(INDEX, ref CurrentIndex);
        mp.Read(TIMER, ref Timer);
        mp.Read(GAME_TIMER, ref TimerLeft);
        mp.Read(ROOM_STATE, ref State);
        if (mp.Pick(PLAYER_INFO, nameof(PlayerInfoMap)) is { Kind: not JSONKind.None } players)
            PlayerInfoMap = StringToPlayerInfoDictionary.From(players);
        PlayerScoreInfoMap = mp[PLAYER_SCORES].Scores();
        mp.ReadDiceMeta(RunningMatch.RoomNumber(""), PowerupDiceMeta, NextDiceMeta);
        if (mp.Pick(REPLACED_WITH_BOT, nameof(ReplaceInfo)) is { Kind: not JSONKind.None } replaced)
            ReplaceInfo = new() { PrevPid = replaced["prevPid"].Text, NewPid = replaced["newId"].Text };
        mp.Read(REROLL_VAL, ref RerollValue);
        // Here the configuration comes as a text with JSON in it, not as an object as in the join answer.
        if (JSONNode.ParseOrNone(mp[REROLL_CONF].Text) is { IsObject: true } config) RerollConf = RerollConfig.From(config);
        debugData = mp;
        if (mp.Has("CE")) collectionEvent = mp["CE"];
    }
}

/// <summary>The game that the player wanted can't go on.</summary>
[GameMessage("RP")]
public sealed class RejoinPacket : InGamePacket
{
    public override void Deserialize(JSONNode mp) { }
}
