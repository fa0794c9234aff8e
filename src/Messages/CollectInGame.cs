namespace Duzu;

/// <summary>Asks for a reward that can also be collected during an online game; then it names the game.</summary>
public abstract class CollectInGame
{
    public string? reward_room_id, reward_instance_id, reward_session_key;
}

public abstract class CollectedInGame : GenericReceiptGetResponse
{
    /// <summary>What the table is told, so that the reward counts in the game; empty when the player isn't in it any more.</summary>
    public string gameDataHash = "";
}
