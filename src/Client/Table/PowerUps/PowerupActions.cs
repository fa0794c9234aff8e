namespace Duzu;

/// <summary>Gives the player's die its power-ups, when a game begins or goes on.</summary>
public sealed class ActionEnablePowerup : BoardAction
{
    /// <summary>With fewer power-ups than this, those that a booster has brought are used up.</summary>
    private const int FewestOfBooster = 6;
    private int index_;

    public static ActionEnablePowerup Create(int index) => new() { index_ = index };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (PersistentComponent.Exists() && Game is { IsOfflineGame: false, RuleType: not RuleType.PARCHEESI } game
            && GameController.Instance.LeaveLesson == null && game.GetMyPlayer() is { } me && me.Index == index_)
        {
            PersistentComponent.PowerupLayer.UpdateBoosterPowerUpState(forceUpdate: me.PowerupCount < FewestOfBooster);
            if (PersistentComponent.PowerupLayer.IsBoosterPowerUpActive()) TW.StatsController.CountV2("debug", 1, "powerup_booster", game.RoomId);
            Run(ActionUpdatePowerUp.Create(me));
        }
        OnComplete();
    }
}

/// <summary>Shows what the player's power-ups cost now, and how many are left.</summary>
public sealed class ActionUpdatePowerUp : BoardAction
{
    private int userIndex_, powerUpCashLeft_, powerUpCount_;
    private bool freePowerupPerkClaimed_;

    public static ActionUpdatePowerUp Create(GamePlayer player) =>
        new()
        {
            userIndex_ = player.Index, powerUpCashLeft_ = player.PowerupPrice, powerUpCount_ = player.PowerupCount,
            freePowerupPerkClaimed_ = player.freePowerupPerkClaimed,
        };

    public override void Start()
    {
        if (Game is null or { IsOfflineGame: true } || !PersistentComponent.Exists() || userIndex_ != MyIndex) return;
        var tray = PersistentComponent.PowerupLayer;
        var isKnown = tray.Shows(powerUpCashLeft_, powerUpCount_);
        tray.RefreshPowerupAvailability();
        tray.SetCashLeft(powerUpCashLeft_);
        tray.SetPowerLeft(powerUpCount_);
        // Whoever is choosing isn't disturbed by news of other things, unless they can't pay for their choice any more.
        if (!isKnown || tray.GetPowerup() != "0" && Game.GetMyPlayer() is { CanPayPowerup: false }) tray.ToggleReset();
        tray.SetFreePowerupPerk(freePowerupPerkClaimed_ && powerUpCashLeft_ == 0 && powerUpCount_ > 0);
        PersistentComponent.InGameHudComponent.RefreshValues();
    }
}

/// <summary>Clears the choice of a power-up after a plain roll.</summary>
public sealed class ActionResetPowerUp : BoardAction
{
    private int userIndex_;

    public static ActionResetPowerUp Create(int userIndex) => new() { userIndex_ = userIndex };

    public override void Start()
    {
        if (Game == null) TW.StatsController.CountV2("debug", 1, "reset_powerup", "game_null");
        else if (!Game.IsOfflineGame && !PersistentComponent.Exists())
            TW.StatsController.CountV2("debug", 1, "reset_powerup", "PlayerController_null", $"userindex_{userIndex_}", $"myIndex_{MyIndex}");
        if (Game is null or { IsOfflineGame: true } || !PersistentComponent.Exists() || userIndex_ != MyIndex) return;
        if (PersistentComponent.PowerupLayer.GetPowerup() != "0") PersistentComponent.PowerupLayer.ToggleReset();
    }
}

/// <summary>Shows what comes between the tap on the die and the roll.</summary>
public sealed class ActionHandlePowerupBeforeDiceRoll : BoardAction
{
    private int index_;
    private string powerupId_ = "";

    public static ActionHandlePowerupBeforeDiceRoll Create(int index, string powerupId) => new() { index_ = index, powerupId_ = powerupId };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (index_ == MyIndex && PersistentComponent.Exists() && Game?.GetMyPlayer() is { } me)
        {
            PowerupController.Instance.getController(powerupId_).HandleBeforeDiceRoll(me);
            Seat(index_)?.HideHand();
            PersistentComponent.PowerupLayer.ToggleReset();
        }
        OnComplete();
    }
}

/// <summary>Ends the advice about power-ups: somebody rolls.</summary>
public sealed class ActionStopPowerupHighlight : BoardAction
{
    public static ActionStopPowerupHighlight Create() => new();

    public override void Start()
    {
        if (!PersistentComponent.Exists()) return;
        PersistentComponent.PawnNudge.Stop();
        PersistentComponent.PowerupLayer.DisableButtonShineAnimation();
    }
}

/// <summary>Charges the player's die while a power-up waits for the roll.</summary>
public sealed class DiceChargeAnimAction : BoardAction
{
    private bool enableCharge_;

    public static DiceChargeAnimAction Create(bool enableCharge) => new() { enableCharge_ = enableCharge };
    public override void Start() => Seat(MyIndex)?.EnableChargeAnim(enableCharge_);
}

public sealed class DisableChargeAnimSound : BoardAction
{
    public static DisableChargeAnimSound Create() => new();
    public override void Start() => Seat(MyIndex)?.SetDiceChargeSound(false);
}
