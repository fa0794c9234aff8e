/*
 * Carries a player's rank and scores to and from JSON, with the same four keys in both directions;
 * a key renamed in one method has to be renamed in the other.
 */
namespace Duzu;

public sealed class PlayerScoreInfo
{
    public int Rank;
    public int Score;
    public int OwnScore;
    public long LastScoreUpdatedTime;

    public void Deserialize(JSONNode node)
    {
        node.Read("rank", ref Rank);
        node.Read("gameScore", ref Score);
        node.Read("ownScore", ref OwnScore);
        node.Read("lastUpdatedTime", ref LastScoreUpdatedTime);
    }

    public JSONNode Serialize()
    {
        var node = JSONNode.Object();
        node["rank"] = Rank;
        node["gameScore"] = Score;
        node["ownScore"] = OwnScore;
        node["lastUpdatedTime"] = LastScoreUpdatedTime;
        return node;
    }
}
