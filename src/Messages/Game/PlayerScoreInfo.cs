namespace Duzu;

public sealed class PlayerScoreInfo
{
    [Key("rank")] public int Rank;
    [Key("gameScore")] public int Score;
    /// <summary>The player's own part of their team's score.</summary>
    [Key("ownScore")] public int OwnScore;
    [Key("lastUpdatedTime")] public long LastScoreUpdatedTime;
}
