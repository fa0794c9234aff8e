namespace Duzu;

// When the player is told of power-ups.
public sealed partial class GameController
{
    /// <summary>
    /// The number of the player's own turns in a match on which power-ups could be advised. It's kept here, since a reconnection makes the match's players
    /// anew.
    /// </summary>
    private (string Match, int Count) powerupHighlightCounter_ = ("", 0);

    internal int PowerupHighlightCounter
    {
        get => powerupHighlightCounter_.Match == Game?.InstanceId ? powerupHighlightCounter_.Count : 0;
        private set => powerupHighlightCounter_ = (Game?.InstanceId ?? "", value);
    }

    public void IncrementHighlightCounter() => PowerupHighlightCounter++;

    /// <summary>Whether to tell the player of power-ups now: when one would help, or from time to time while they have used none.</summary>
    public bool CanShowPowerupHelp()
    {
        if (LeaveLesson == null && PowerUpsFeature.Told.eligible_for_powerup_adoption && Game?.PowerupHighlight is { Nudge: not PowerUpNudge.NONE })
            return true;
        if (LeaveLesson != null || !CanShowPowerupHighlight() || Game!.GetMyPlayer()!.IsPowerupUsed) return false;
        if (Game.PowerupHighlight!.Nudge != PowerUpNudge.NONE) return true;
        var after = PowerupHighlightCounter - PowerUpsFeature.Told.powerup_help_start;
        if (after < 0 || after > 0 && after < PowerUpsFeature.Told.powerup_help_interval) return false;
        PowerupHighlightCounter = PowerUpsFeature.Told.powerup_help_start;
        return true;
    }
}
