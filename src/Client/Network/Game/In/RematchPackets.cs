/*
 * Decodes the three messages of a rematch: the request from another player, the refusal and the
 * start. Each packet stands alone and copies its message's parameters into fields with
 * Deserialize. The start also brings talk keys and mute states, which RoomJoinAckPacket reads from
 * the same keys, so a change to their format concerns both classes.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The rematch starts.</summary>
[GameMessage("RMA")]
public sealed class RematchAckPacket : InGamePacket
{
    public string RoomId = "";
    public string InstanceId = "";
    public bool IsRematchAvailable;
    public long Timer;
    public List<string> Pids = [];
    public Dictionary<string, string>? CurrentPlayerAvlTalkKeys;
    public bool showInterstitialAds;
    public Dictionary<string, bool>? selfMuteState;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(INSTANCE_ID, ref InstanceId);
        mp.Read(IS_REMATCH, ref IsRematchAvailable);
        mp.Read(TIMER, ref Timer);
        // PID holds a list here, while RematchDeclineAckPacket reads a single id under the same
        // key.
        Pids = [.. mp[PID].Texts()];
        // Without the node the field stays null, so a reader can tell that nothing was sent from
        // an empty map. The mute states below follow the same rule.
        if (mp.Pick(AVCONFIG, nameof(CurrentPlayerAvlTalkKeys)) is { Exists: true } keys) CurrentPlayerAvlTalkKeys = keys.TextMap();
        mp.Read(SHOW_INTERSTITIAL_ADS, ref showInterstitialAds);
        if (mp.Pick(SELF_MUTE_STATE, nameof(selfMuteState)) is { Exists: true } own) selfMuteState = own.FlagMap();
    }
}

/// <summary>Another player asks for a rematch.</summary>
[GameMessage("RMI")]
public sealed class RematchRequestAckPacket : InGamePacket
{
    public string Snuid = "";
    public string RoomId = "";
    /// <summary>
    /// Starts at -1, so an avatar numbered 0 can be told from one that was never read.
    /// </summary>
    public int Avatar = -1;
    public long BetAmount;
    /// <summary>Seconds that the request stays open.</summary>
    public long Timer;
    public string Name = "";
    public int GType;
    public int RType;
    public int CommunicationAddOn;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(TIMER, ref Timer);
        mp.Read(BET_AMOUNT, ref BetAmount);
        mp.Read(FIRST_NAME, ref Name);
        mp.Read(PacketConstants.FID.SNUID, ref Snuid);
        mp.ReadStrict(AVATAR, ref Avatar);
        mp.Read(GAME_TYPE, ref GType);
        mp.Read(RULE_TYPE, ref RType);
        mp.Read(COMMUNICATION_ADD_ON, ref CommunicationAddOn);
    }
}

/// <summary>A player refused a rematch, or let the offer lapse ("timeout_decline").</summary>
[GameMessage("RMD")]
public sealed class RematchDeclineAckPacket : InGamePacket
{
    public string RoomId = "";
    public string Pid = "";
    public string declineSource = "";

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(ROOM_ID, ref RoomId);
        mp.Read(PID, ref Pid);
        mp.Read(FLOWID, ref declineSource);
    }
}
