namespace Duzu;

/// <summary>A present for one player, such as that for coming back.</summary>
public sealed class UserReward
{
    public long Coin { get; set; }
    public long Cash { get; set; }
    public long Hearts { get; set; }
    public string DiceId { get; set; } = "";
    public string FrameId { get; set; } = "";
    public string ChestType { get; set; } = "";
    public string PawnId { get; set; } = "";
    public string EmojiPackId { get; set; } = "";
    public string BoardId { get; set; } = "";
}
