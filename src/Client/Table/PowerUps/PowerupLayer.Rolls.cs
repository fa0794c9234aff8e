namespace Duzu;

/// <summary>What the table offers: power-ups before a roll, re-rolls after it, both, or nothing.</summary>
public enum PowerupVariant { NO_POWERUP = -1, PRE_POWERUP_ONLY = 0, PRE_POWERUP_REROLL = 2, REROLL_ONLY = 3 }

// A roll that can be taken back for a while, and the choice between two dice.
public sealed partial class PowerupLayer
{
    /// <summary>Seconds by which the time for a re-roll ends earlier here than for the server, which the request still has to reach.</summary>
    private const double OnTheWay = .7;

    [Bound] private MultiRollLayer multiRollLayer = null!;

    private const string RerollTip = "reroll";

    private double reRollStartTimer, rerollUntil_, reRollToolTipStartTime;
    private bool reRollToolTipEnabled;

    private bool isInReRollTimer => Clock.Time < rerollUntil_;
    /// <summary>The part of the time that is left to take a roll back, from 1 to 0.</summary>
    private float RerollTimeLeft => isInReRollTimer ? (float)((rerollUntil_ - Clock.Time) / (rerollUntil_ - reRollStartTimer)) : 0;

    /// <summary>Whether two dice have been asked for, and the player hasn't rolled one yet.</summary>
    private static bool HasDice => Game!.HasDice;

    /// <summary>
    /// The experiment with two buttons: above 1, re-rolls have a button of their own. While a re-roll can be had, the button for power-ups can be pressed (2),
    /// is locked (3), or is gone (4).
    /// </summary>
    private static int BothButtons => ExperimentController.Variant(ExperimentNames.DUZU_REROLL_UX_BOTH_BUTTON);
    private const int MainButtonLocked = 3;
    private static bool HasBothButtons => BothButtons > 1 && Variant == PowerupVariant.PRE_POWERUP_REROLL;

    private static PowerupVariant Variant => (PowerupVariant)(Game?.RerollConf.Variant ?? (int)PowerupVariant.NO_POWERUP);

    private void SetState(PowerupState state)
    {
        stopRerollTimer();
        if (state == PowerupState.SELF_ROLL_RECIEVED && Variant >= PowerupVariant.PRE_POWERUP_REROLL) startRerollTimer();
    }

    private void startRerollTimer()
    {
        reRollStartTimer = Clock.Time;
        rerollUntil_ = Clock.Time + Math.Max(0, Game!.RerollConf.RerollTimer / 1000.0 - OnTheWay);
        if (!isInReRollTimer) return;
        ToggleReset();
        DisableButtonShineAnimation();
        CountWindow(1);
        SetReRollNudge(Game.RerollNudge || !ToolTipFtueHandler.IsCompleted(RerollTip));
        ToolTipFtueHandler.MarkTooltipComplete(RerollTip);
    }

    /// <summary>Tells the player of the re-roll when the server says that it would help, and the first time that they can have one.</summary>
    private void SetReRollNudge(bool shouldNudge)
    {
        if (reRollToolTipEnabled || shouldNudge)
            (HasBothButtons ? Own?.RerollShineAnimation : Own?.ButtonShineAnimation)?.Play(shouldNudge ? "PowerUpAnim" : "IdlePowerUpAnim");
        if (reRollToolTipEnabled && !shouldNudge)
            TW.StatsController.CountV2("powerups", (int)(1000 * (Clock.Time - reRollToolTipStartTime)), "reroll_tooltip_duration", "", "",
                "", Game?.InstanceId ?? "");
        (reRollToolTipEnabled, reRollToolTipStartTime) = (shouldNudge, Clock.Time);
        // A bubble at the button would cover the roll that it's about.
        if (shouldNudge) holder_.InGameHudComponent.Mention("POWERUP_REROLL_TIP", words: [("PRICE",
            powerupPrice_ > 0 ? $"<sprite name=\"cash\"> {Utils.GetLocaleNumber(powerupPrice_)}" : LanguageManager.Instance.GetText("FREE_TOKEN"))]);
    }

    private void stopRerollTimer()
    {
        if (rerollUntil_ > 0) CountWindow(0);
        SetReRollNudge(false);
        rerollUntil_ = 0;
    }

    /// <summary>Counts what the button leads to: a re-roll, or back to the power-ups.</summary>
    private void CountWindow(int open)
    {
        var (now, elapsed) = ($"{Utils.SecondsNow()}", $"{(long)(Clock.Time - reRollStartTimer)}");
        if (HasBothButtons && (open == 0 || BothButtons <= MainButtonLocked)) CountButton("RR", open);
        if (HasBothButtons && BothButtons == MainButtonLocked) CountButton("PU", 1 - open);
        TW.StatsController.CountV2("powerups", open, "purr_state", now, open > 0 ? "" : elapsed);

        void CountButton(string button, int canBePressed) =>
            TW.StatsController.CountV2("powerups", canBePressed, "purr_state", button, open > 0 ? now : elapsed, "", Game?.InstanceId ?? "");
    }

    private void OnDiceReRollClicked()
    {
        if (Game is not { } game || game.GetMyPlayer() is not { } me) return;
        if (!me.CanPayPowerup)
        {
            ActionShowInsufficientFundsPopup.Create("cash", me.PowerupPrice, false, "Re Roll").RunAction();
            return;
        }
        stopRerollTimer();
        if (!HasBothButtons) Own?.Offer(SeatPower.Offers.Nothing);
        GameController.Instance.InputDispatcher.OnDiceReroll(game.MyIndex);
    }

    private void TakeDice(OfferedDice packet)
    {
        if (!this.Exists() || Game is not { } game) return;
        if (packet.Index != game.MyIndex)
        {
            if (At(holder_.PlayerController.GetPlayerComponent(packet.Index)) is not { } theirs) return;
            theirs.ShowUse(Powers.MULTIROLL1.Id(), game.TurnTimer / 1000f);
            return;
        }
        game.ProcessPowerupSelectAck(packet);
        RefreshPowerupAvailability();
        holder_.InGameHudComponent.RefreshValues();
        // Nothing was bought: the tap on the die was for a plain roll, then.
        if (!HasDice) GameController.Instance.InputDispatcher.OnDiceClick(game.MyIndex, "0");
    }
}
