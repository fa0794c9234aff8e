namespace Duzu;

public sealed class PlayerScoreInfo
{
    [Key("rank")] public int Rank;
    [Key("gameScore")] public int Score;
    /// <summary>What part of a team's is the player's own.</summary>
    [Key("ownScore")] public int OwnScore;
    [Key("lastUpdatedTime")] public long LastScoreUpdatedTime;
}
