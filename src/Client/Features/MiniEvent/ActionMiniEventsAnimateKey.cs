/*
 * Plays the trail of won keys at one player's seat. It does nothing when the event isn't both
 * running and unlocked, or when the seat has no trail to play.
 */
namespace Duzu;

/// <summary>The keys that somebody has won at the table rise from their seat.</summary>
public sealed class ActionMiniEventsAnimateKey : AbstractAction
{
    private int keyCounts_, playerIndex_;

    public static ActionMiniEventsAnimateKey Create(int count, int playerIndex) => new() { keyCounts_ = count, playerIndex_ = playerIndex };

    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        if (MiniEventController.Instance is not { IsMiniEventRunning: true, IsMiniEventsUnlocked: true } events) return;
        if (PersistentComponent?.PlayerController.GetPlayerComponent(playerIndex_)?.miniEventsTrail is not { } trail) return;
        // The count and the theme's picture must be set before the animation starts.
        trail.Init(keyCounts_, events.Theme.Key);
        trail.AnimateGameSceneTrail();
    }
}
