namespace Duzu;

/// <summary>What a login says of power-ups.</summary>
public sealed class PowerUpsLogin
{
    /// <summary>The own turn at which somebody who has used no power-up is reminded of them, and the number of turns between two reminders.</summary>
    public int powerup_help_start = 3, powerup_help_interval = 5;
    /// <summary>Whether the player is told whenever a power-up would help now, whether or not they have used any.</summary>
    public bool eligible_for_powerup_adoption;
    /// <summary>Whether there are two dice to choose from.</summary>
    public bool showMultirollPowerup;
    /// <summary>Seconds until the lobby tells of re-rolls once more; 0 for never.</summary>
    [Key("rr_pop_cd")] public long rerollPopupCooldown;
    /// <summary>Cash for the first power-up or re-roll of a game; 0 when nobody has said.</summary>
    public int powerUpPrice;
    /// <summary>Whether power-ups cost little, or nothing, as in the first week.</summary>
    public bool isFirstWeekFreePowerUp;
}

/// <summary>What an extended login says of power-ups.</summary>
public sealed class PowerUpsExtendedLogin
{
    /// <summary>How many games lie between two free power-ups.</summary>
    public int free_powerup_cooldown;
}
