namespace Duzu;

// A throw that can be taken back for a while, and the choice between two dice.
public sealed partial class PowerupLayer
{
    /// <summary>The server's answer must arrive within the window.</summary>
    private const double OnTheWay = .7;

    [Bound] private MultiRollLayer multiRollLayer = null!;

    private const string RerollTip = "reroll";

    private double rerollFrom_, rerollUntil_;

    private bool isInReRollTimer => Clock.Time < rerollUntil_;
    /// <summary>From 1 to 0.</summary>
    private float RerollTimeLeft => isInReRollTimer ? (float)((rerollUntil_ - Clock.Time) / (rerollUntil_ - rerollFrom_)) : 0;

    /// <summary>Two have been asked for, and the player hasn't thrown one yet.</summary>
    private static bool HasDice => Game!.PowerupDiceMeta.Count > 0;

    private void SetState(PowerupState state)
    {
        rerollUntil_ = 0;
        if (state != PowerupState.SELF_ROLL_RECIEVED || Game is not { } game) return;
        rerollFrom_ = Clock.Time;
        rerollUntil_ = Clock.Time + Math.Max(0, game.RerollConf.RerollTimer / 1000.0 - OnTheWay);
        if (!isInReRollTimer || ToolTipFtueHandler.IsCompleted(RerollTip)) return;
        // A bubble at the button would cover the throw that it's about.
        holder_.InGameHudComponent.Mention("POWERUP_REROLL_TIP");
        Own?.Shine();
    }

    private void OnDiceReRollClicked()
    {
        if (Game is not { } game || game.GetMyPlayer() is not { } me) return;
        if (!me.CanPayPowerup)
        {
            ActionShowInsufficientFundsPopup.Create("cash", me.PowerupPrice, false, "Re Roll").RunAction();
            return;
        }
        rerollUntil_ = 0;
        ToolTipFtueHandler.MarkTooltipComplete(RerollTip);
        GameController.Instance.InputDispatcher.OnDiceReroll(game.MyIndex);
    }

    private void TakeDice(OfferedDice packet)
    {
        if (!this.Exists() || Game is not { } game) return;
        if (packet.Index != game.MyIndex)
        {
            if (At(holder_.PlayerController.GetPlayerComponent(packet.Index)) is not { } theirs) return;
            theirs.ShowUse(Powers.MULTIROLL1.Id(), game.TurnTimer / 1000f);
            theirs.Shine();
            return;
        }
        game.ProcessPowerupSelectAck(packet);
        RefreshPowerupAvailability();
        holder_.InGameHudComponent.RefreshValues();
        // Nothing was bought: the tap on the die was for a plain throw, then.
        if (!HasDice) GameController.Instance.InputDispatcher.OnDiceClick(game.MyIndex, "0");
    }
}
