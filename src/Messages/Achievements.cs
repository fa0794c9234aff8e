using static Duzu.PacketConstants.FID;

namespace Duzu;

// Servers may tell at the table how many stars everybody has.
public sealed partial class PlayerInfo
{
    public string? achievementId;
    public JSONNode achievementData = JSONNode.None;
    public int? achievementVariant;
}

public sealed partial class RoomJoinUpdatePacket
{
    /// <summary>The id of the medals' task list. The message doesn't carry it, as the tasks are the same for every player who joins.</summary>
    public const string AchievementId = "2";
    [Key(ACHIEVEMENTS_DATA)] public JSONNode AchievementData = JSONNode.None;
    [Key(ACHIEVEMENTS_VARIANT)] public int? AchievementVariant;
}

/// <summary>Collects the next star of a medal.</summary>
public sealed class CollectAchievementReward
{
    public string task_id = "";
    /// <summary>How many of the medal's stars the player had collected before.</summary>
    [WhichOne] public int? stars;
}
