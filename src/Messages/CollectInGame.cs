namespace Duzu;

/// <summary>Asks for a reward that can also be collected during an online game. The request names that game.</summary>
public abstract class CollectInGame
{
    public string? reward_room_id, reward_instance_id, reward_session_key;
}
