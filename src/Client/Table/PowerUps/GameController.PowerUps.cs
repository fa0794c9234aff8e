namespace Duzu;

// When the player is told of power-ups.
public sealed partial class GameController
{
    /// <summary>
    /// The number of own turns in a match on which the player could have been told. A connection that was lost brings new players, but not another match.
    /// </summary>
    private (string Match, int Count) powerupHighlightCounter_ = ("", 0);

    internal int PowerupHighlightCounter
    {
        get => powerupHighlightCounter_.Match == Game?.InstanceId ? powerupHighlightCounter_.Count : 0;
        private set => powerupHighlightCounter_ = (Game?.InstanceId ?? "", value);
    }

    public void IncrementHighlightCounter() => PowerupHighlightCounter++;

    /// <summary>Whether the player could use a power-up, and hasn't used any.</summary>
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
