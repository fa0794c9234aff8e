namespace Duzu;

/// <summary>What the player's power-ups cost and how many are left has changed.</summary>
public sealed class ActionUpdatePowerUp : BoardAction
{
    public static ActionUpdatePowerUp Create() => new();

    public override bool IsQueueable() => false;

    public override void Start()
    {
        if (Game is null or { IsOfflineGame: true } || !PersistentComponent.Exists()) return;
        PersistentComponent.PowerupLayer.RefreshPowerupAvailability();
        PersistentComponent.InGameHudComponent.RefreshValues();
    }
}
