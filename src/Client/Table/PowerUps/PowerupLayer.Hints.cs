namespace Duzu;

// What draws the eye to power-ups at the right moment: the button shines while the player is to roll, and what would help now glows.
public sealed partial class PowerupLayer
{
    private const int TellsOfFavor = 2, IsFree = 3;
    private const float HelpStays = 5;

    private bool buttonShineAnimationEnabled_, isDiceHidden_, isHelpBubbleVisible_;
    private string powerupHightlightId_ = "";

    /// <summary>The button of the power-up that would help now.</summary>
    internal PowerToggle? HighlightedButton() => PowerUps.Find(toggle => toggle.PowerupId == Game?.PowerupHighlight?.Id);

    private void EnableButtonShineAnimation()
    {
        buttonShineAnimationEnabled_ = true;
        Own?.ButtonShineAnimation.Play("PowerUpAnim");
        EnableShine();
    }

    internal void DisableButtonShineAnimation()
    {
        if (buttonShineAnimationEnabled_)
        {
            Own?.ButtonShineAnimation.Play("IdlePowerUpAnim");
            DisablePowerupHighlight();
        }
        buttonShineAnimationEnabled_ = false;
        HidePowerupHelpBubble();
    }

    /// <summary>Shows which power-up would help, as the server says, or reminds a player who hasn't used any.</summary>
    private void EnableShine()
    {
        if (Overlay.Object.IsActive) EnablePowerupHighlight();
        else if (!ShowFtueTooltip() && !OpenByItself() && !ShowFirstWeekFavor()) ShowPowerupHelpBubble();
        GameController.Instance.IncrementHighlightCounter();
    }

    private bool ShowFtueTooltip()
    {
        if (Game?.PowerupHighlight is not { Nudge: not PowerUpNudge.NONE, ContextualFtue.IsFtue: true } advice || DuzuCache.KnowsPowerups
            || HighlightedButton() == null)
            return false;
        SoundManager.Instance.PlaySound(SOUNDS.POWER_UP_ACTIVATE, SOUNDPOOL.GAME);
        Count("dice_powerup", "show", $"{advice.Nudge}_FTUE_EXP", "ftue_exp");
        ActionStartPowerupFtue.Create(advice).RunAction();
        return true;
    }

    private bool OpenByItself()
    {
        if (Game?.PowerupHighlight is not { Nudge: not PowerUpNudge.NONE, ContextualFtue.WithTrayOpen: true } advice) return false;
        Count("dice_powerup", "show", $"{advice.Nudge}_FTUE_EXP", "with_tray_open");
        HideDice();
        ToggleOverlay();
        return true;
    }

    /// <summary>Tells some players in their first week that power-ups are cheap, or cost nothing.</summary>
    private bool ShowFirstWeekFavor()
    {
        var variant = ExperimentController.Variant(ExperimentNames.DUZU_POWERUP_FREE_1STWEEK);
        if (GameController.Instance.PowerupHighlightCounter > 0 || !PowerUpsFeature.Told.isFirstWeekFreePowerUp || variant < TellsOfFavor) return false;
        EnableHelpBubble(variant == IsFree && powerupPrice_ < 1 ? "POWERUP_FREE_FAVOR" : "POWERUP_CHEAP_FAVOR");
        return true;
    }

    private void ShowPowerupHelpBubble()
    {
        if (!GameController.Instance.CanShowPowerupHelp()) return;
        var (nudge, advised) = (Game!.PowerupHighlight!.Nudge, HighlightedButton());
        if (nudge != PowerUpNudge.NONE) Count("dice_powerup", "show", $"{nudge}");
        EnableHelpBubble(nudge == PowerUpNudge.NONE ? "POWER_TEXT1" : $"{nudge}",
            ("POWER", LanguageManager.Instance.GetText(advised?.Power.Name ?? "")));
        Count("main", "help_bubble", advised?.PowerupId ?? "");
        HideDice();
    }

    /// <summary>Tells something in the line beside the table for a while. The hand at the die waits as long.</summary>
    private void EnableHelpBubble(string token, params (string Name, string Value)[] words)
    {
        isHelpBubbleVisible_ = true;
        holder_.InGameHudComponent.ShowHint(token, words);
        Seat?.HoldHandBack();
        Cancel(nameof(HidePowerupHelpBubble));
        Schedule(HidePowerupHelpBubble, HelpStays);
    }

    private void HidePowerupHelpBubble()
    {
        Cancel(nameof(HidePowerupHelpBubble));
        if (!isHelpBubbleVisible_) return;
        isHelpBubbleVisible_ = false;
        if (!MayChoose) return;
        holder_.InGameHudComponent.ShowHint("TAP_TO_ROLL_TOKEN");
        Seat?.ShowHandAfterPowerupTooltipIfApplicable();
    }

    /// <summary>Hides the die while the player is to look at something, and so doesn't roll.</summary>
    private void HideDice()
    {
        if (Game?.PowerupHighlight?.ContextualFtue is not { HideDiceDuration: > 0 and var seconds } || Seat is not { } seat) return;
        seat.OverrideDiceHoderVisibility(false);
        isDiceHidden_ = true;
        Cancel(nameof(ShowDiceHolderAfterAutoOpenTray));
        Schedule(ShowDiceHolderAfterAutoOpenTray, seconds);
    }

    private void ShowDiceHolderAfterAutoOpenTray()
    {
        if (!isDiceHidden_) return;
        isDiceHidden_ = false;
        Cancel(nameof(ShowDiceHolderAfterAutoOpenTray));
        Seat?.OverrideDiceHoderVisibility(true);
    }

    /// <summary>Lets the power-up glow that would help, and the others step back.</summary>
    private void EnablePowerupHighlight()
    {
        var id = Game?.PowerupHighlight?.Id ?? "";
        Count("main", "help_glow", id);
        if (!GameController.Instance.CanShowPowerupHighlight() || HighlightedButton() is not { } advised || !buttonShineAnimationEnabled_) return;
        if (!advised.IsOn)
            foreach (var toggle in PowerUps) toggle.Advise(toggle == advised);
        powerupHightlightId_ = id;
    }

    private void DisablePowerupHighlight()
    {
        if (powerupHightlightId_.Length == 0) return;
        foreach (var toggle in PowerUps) toggle.Rest();
        powerupHightlightId_ = "";
    }

    private void SetGlowStats()
    {
        if (!Overlay.Object.IsActive)
        {
            TW.StatsController.CountV2("powerups", 1, "main", "hide");
            return;
        }
        Count("main", "show", $"{powerupCount_}");
        Count("main", buttonShineAnimationEnabled_ ? "select_glow" : "select_noglow", Game?.PowerupHighlight?.Id ?? "");
    }

    /// <summary>Lets a power-up that the player has never tried say what it does.</summary>
    private void ExplainNew()
    {
        if (Overlay.Object.IsActive && GetPowerup() == "0"
            && PowerUps.Find(toggle => toggle.Object.ActiveSelf
                && PowerupController.Instance.getController(toggle.PowerupId).CanShowPowerUpTooltip()) is { } toggle)
            Tooltip.Show(toggle.Object, toggle.Power.toolTipToken);
    }
}
