namespace Duzu;

/// <summary>Knows what is particular about a kind of power-up.</summary>
public interface IPowerupController
{
    /// <summary>Whether the player has this kind of power-up, and has never tried it.</summary>
    bool isPowerupNew();
    /// <summary>Whether the power-up says what it does when the tray opens.</summary>
    bool CanShowPowerUpTooltip();
    /// <summary>Whether this kind of power-up is offered to the player.</summary>
    bool CanShow();
    /// <summary>Called when the player at this device has rolled with this kind of power-up, or the server has done so for them.</summary>
    void OnPowerUpUsed(int index, string powerupId);
    /// <summary>Whether something comes between the tap on the die and the roll.</summary>
    bool ShouldHandleBeforeDiceRoll() => false;
    void HandleBeforeDiceRoll(GamePlayer player) { }
    /// <summary>Whether the power-up is paid with the roll.</summary>
    bool CanDeductCurrecyOnPowerupUse(string powerupId) => true;
}

public sealed class BasePowerupController : IPowerupController
{
    public bool isPowerupNew() => false;
    public bool CanShowPowerUpTooltip() => false;
    public bool CanShow() => true;
    public void OnPowerUpUsed(int index, string powerupId) { }
}

/// <summary>Two dice to choose from. They are new until the player has rolled one, or has left them aside for some games.</summary>
public sealed class MultiRollController : IPowerupController
{
    private const int GamesWhileNew = 3;

    public static bool IsMultirollEnabled { get; private set; }

    /// <summary>Switches the two dice on or off. For newcomers everything is new: nobody points to it.</summary>
    public static void SetMultirollEnabled(bool enabled)
    {
        IsMultirollEnabled = enabled;
        if (enabled && !DuzuCache.HasMultiRollNews) DuzuCache.IsMultiRollFeatureNew = UserController.GetCurrentUser() is { GamesPLayed: > 0 };
    }

    public static bool CanShowPromo() => IsMultirollEnabled && DuzuCache.IsMultiRollFeatureNew;
    public bool isPowerupNew() => !DuzuCache.IsMultiRollUsed && DuzuCache.GamesPlayedWithMultirollOn <= GamesWhileNew && DuzuCache.IsMultiRollFeatureNew;
    public bool CanShowPowerUpTooltip() => IsMultirollEnabled && isPowerupNew();
    public bool CanShow() => IsMultirollEnabled;
    public bool ShouldHandleBeforeDiceRoll() => true;
    public bool CanDeductCurrecyOnPowerupUse(string powerupId) => false;

    /// <summary>Asks the server for two dice. The request names the one that is rolled if the player lets the time pass.</summary>
    public void HandleBeforeDiceRoll(GamePlayer player)
    {
        player.PayAhead();
        PowerupController.NotifyPowerupSelected((Random.Shared.Next(2) == 0 ? Powers.MULTIROLL1 : Powers.MULTIROLL2).Id(), player);
    }

    public void OnPowerUpUsed(int index, string powerupId) =>
        ActionController.Instance.componentHolder_?.PowerupLayer.GetMultirollLayer().OnMultiRollUserTimeout(powerupId);
}

/// <summary>Finds the <see cref="IPowerupController"/> for a power-up.</summary>
public sealed class PowerupController : WeakSingleTon<PowerupController>
{
    private readonly Dictionary<Powers, IPowerupController> controllers_ = [];
    private readonly BasePowerupController _basePowerupController = new();

    public PowerupController() => controllers_[Powers.MULTIROLL1] = controllers_[Powers.MULTIROLL2] = new MultiRollController();

    public IPowerupController getController(string powerupId) => controllers_.GetValueOrDefault(powerupId.ToPower(), _basePowerupController);

    /// <summary>Whether the player sees a power-up: who hasn't reached its level yet doesn't.</summary>
    public static bool CanShowPowerup(string powerupId, GamePlayer player) =>
        Instance.getController(powerupId).CanShow()
            && (player.PowerUps == null
                || player.PowerUps.TryGetValue(powerupId, out var level) && (!int.TryParse(level, out var needed) || player.Level >= needed));

    public bool ShouldRunActionBeforePowerup(string powerupId) => getController(powerupId).ShouldHandleBeforeDiceRoll();
    public static void NotifyPowerupSelected(string powerupId, GamePlayer player) =>
        GameController.Instance.SendPacket(new PowerupSelectPacket(player.Pid, powerupId), player.Index);
}

/// <summary>Reads what the server says of power-ups.</summary>
public sealed class PowerUpsFeature : Feature
{
    internal static PowerUpsLogin Told { get; private set; } = new();
    /// <summary>The number of games after which another power-up can be a present.</summary>
    internal static int FreePowerupCooldown { get; private set; }

    public override void OnLogin(UserGetResponse answer)
    {
        Told = answer.user.Part<PowerUpsLogin>();
        MultiRollController.SetMultirollEnabled(Told.showMultirollPowerup);
        RerollToggleController.Instance.RerollPopupCooldown = Told.rerollPopupCooldown;
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer) => FreePowerupCooldown = answer.Part<PowerUpsExtendedLogin>().free_powerup_cooldown;
}
