/*
 * Carries one seat's power-up price, count and free-perk flag to the tray found under that seat,
 * then has the in-game display refresh its values.
 */
namespace Duzu;

/// <summary>Where a seat's power-ups are shown.</summary>
public interface IPowerUpTray
{
    void Show(int cashPrice, int count, bool isFreePerkClaimed);
}

/// <summary>What a seat's power-ups cost and how many are left has changed.</summary>
public sealed class ActionUpdatePowerUp : BoardAction
{
    private int userIndex_, powerUpCashLeft_, powerUpCount_;
    private bool freePowerupPerkClaimed_;

    public static ActionUpdatePowerUp Create(int userIndex, int powerUpCashLeft, int powerUpCount, bool freePowerupPerkClaimed) =>
        new() { userIndex_ = userIndex, powerUpCashLeft_ = powerUpCashLeft, powerUpCount_ = powerUpCount, freePowerupPerkClaimed_ = freePowerupPerkClaimed };

    public override bool IsQueueable() => false;

    public override void Start()
    {
        // Without a game, or in an offline one, nothing happens; a missing seat or tray skips only
        // the tray, and the display is still refreshed.
        if (Game is null or { IsOfflineGame: true }) return;
        Seat(userIndex_)?.Object.GetComponentInChildren<IPowerUpTray>()?.Show(powerUpCashLeft_, powerUpCount_, freePowerupPerkClaimed_);
        PersistentComponent?.InGameHudComponent.RefreshValues();
    }
}
