/*
 * Builds what a player does to others at the table: sending a gift, viewing a profile, blocking,
 * muting and liking. Each packet has a parameter class that hands its PlayerAction to the base
 * InGameActionParams, so the type of the parameters already fixes the action. The longer
 * constructors only fill MP with such an object.
 */
namespace Duzu;

public sealed class SendGiftActionPacket : InGameAction<SendGiftActionPacketParams>
{
    public SendGiftActionPacket() { }
    /// <summary>
    /// Both giftAll and giftUserId are stored as given, so the caller has to keep them in step.
    /// </summary>
    public SendGiftActionPacket(string rewardId, bool giftAll, string giftUserId) => MP = new() { RD = rewardId, GA = giftAll, GU = giftUserId };
}

public sealed class SendGiftActionPacketParams() : InGameActionParams(PlayerAction.SendGift)
{
    public string RD = "";
    /// <summary>Whether the gift goes to everybody at the table.</summary>
    public bool GA;
    public string GU = "";
}

public sealed class ViewProfileActionPacket : InGameAction<ViewProfilePacketParams>
{
    public ViewProfileActionPacket() { }
    /// <summary>
    /// Takes a seat index, where blocking, muting and liking take a pid.
    /// </summary>
    public ViewProfileActionPacket(int userIndex) => MP = new() { IN = userIndex };
}

public sealed class ViewProfilePacketParams() : InGameActionParams(PlayerAction.ViewProfile)
{
    public int IN;
}

public sealed class BlockUserActionPacket : InGameAction<BlockUserActionPacketParams>
{
    public BlockUserActionPacket() { }
    public BlockUserActionPacket(string pid, bool isBlocked) => MP = new() { PI = pid, UB = isBlocked };
}

public sealed class BlockUserActionPacketParams() : InGameActionParams(PlayerAction.BlockUser)
{
    public string PI = "";
    public bool UB;
}

public sealed class SendMuteStatePacket : InGameAction<SendMuteStatePacketParam>
{
    public SendMuteStatePacket() { }
    /// <summary>
    /// The flag comes before the pid, the reverse of BlockUserActionPacket's order.
    /// </summary>
    public SendMuteStatePacket(bool mute, string pid) => MP = new() { MS = mute, MU = pid };
}

public sealed class SendMuteStatePacketParam() : InGameActionParams(PlayerAction.MuteState)
{
    public bool MS;
    public string MU = "";
}

public sealed class PlayerGamePlayLikeActionPacket : InGameAction<LikeParams>
{
    public PlayerGamePlayLikeActionPacket() { }
    public PlayerGamePlayLikeActionPacket(string pid) => MP = new() { PD = pid };
}

public sealed class LikeParams() : InGameActionParams(PlayerAction.Like)
{
    public string PD = "";
}
