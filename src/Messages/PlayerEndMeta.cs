/*
 * Holds a player's result and fills it from a JSON node with short keys, such as "rw" for Reward.
 * It only reads; nothing here writes the node back.
 */
using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>One seat's line of the result.</summary>
public sealed class PlayerEndMeta
{
    public string UserId = "";
    public string Name = "";
    public string Snuid = "";
    public int Avatar;
    public int Snid;
    public int SnAvatarId;
    /// <summary>
    /// Deserialize doesn't set this, so it stays 0 until other code does.
    /// </summary>
    public int Index;
    public int Rank;
    public long Reward;
    public long RecoverCoin;
    public int GameScore;
    public string FrameId = "";
    public string PicUrlID = "";

    public void Deserialize(JSONNode node)
    {
        node.Read("p", ref UserId);
        node.Read("n", ref Name);
        node.Read("s", ref Snuid);
        node.Read("a", ref Avatar);
        node.Read("snid", ref Snid);
        node.Read("sa", ref SnAvatarId);
        node.Read("r", ref Rank);
        node.Read("rw", ref Reward);
        node.Read("gs", ref GameScore);
        node.Read("frameId", ref FrameId);
        node.Read("rc", ref RecoverCoin);
        // Assigned outright, unlike the fields above, so an earlier value is always replaced.
        PicUrlID = node[PIC_URL_ID].Text;
    }
}
