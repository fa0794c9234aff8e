/*
 * Turns a player's taps and the end of a match into actions to run and packets to send. A tap is
 * shown locally and reported for its seat. ProcessGameEnd updates Model first, then plays the last
 * turn through ShowMovements and OnPawnCapture, and closes with ShowResult. Virtual methods let
 * derived handlers change single steps.
 */
using SkiaSharp;

namespace Duzu;

public abstract partial class BaseDuzuGameHandler
{
    public virtual void OnDiceClick(int userIdx, string? powerup_id)
    {
        Run(ActionStopTileHighlight.Create());
        // The value isn't known at the tap, hence -1; the packet that asks for the throw goes out
        // last, after the roll has been started.
        Run(ActionDiceRoll.Create(userIdx, -1));
        Run(ActionStopPlayerTimer.Create(userIdx));
        packetHandler.SendPacket(new DiceRollActionPacket(userIdx, powerup_id ?? ""), userIdx);
    }

    public virtual void OnPawnClick(int userIdx, int pawnIdx)
    {
        Run(ActionStopPlayerTimer.Create(userIdx));
        Run(ActionSetPlayerTurnEvent.Create(userIdx, PowerupState.REROLL_TIMEOUT, true));
        packetHandler.SendPacket(new PawnMoveActionPacket(userIdx, pawnIdx, 0), userIdx);
        Run(ActionDisableAllPawns.Create(userIdx));
    }

    /// <summary>
    /// Looks only at the first entry of HomePosition; null or empty gives false.
    /// </summary>
    public bool HasReachedHome(int position) => RuleConfig.HomePosition is [var home, ..] && home.Contains(position);

    private void ShowMovements(List<PawnProgressInfo> progress, List<CaptureMetaInfo> captures)
    {
        // Without movements the captures are dropped too, and progress[0], which names the
        // capturing seat below, relies on this check.
        if (progress.Count == 0) return;
        foreach (var movement in progress) movement.HasReachedHome = HasReachedHome(movement.FinalPos);
        Run(ActionPawnMovement.Create(progress, captures.ConvertAll(capture => new PawnIdentifier(capture.UserIndex, capture.PawnId))));
        if (captures.Count > 0) OnPawnCapture(progress[0].UserIndex, captures);
    }

    protected virtual void OnPawnCapture(int seat, List<CaptureMetaInfo> captures)
    {
        if (Model.GetPlayerByIndex(seat) is { } player) player.Captures += captures.Count;
        // Captures with nothing extra to show are left out, so extras can be shorter than captures
        // and doesn't match it by position.
        var extras = captures.Select(capture => SingleCaptureAction(seat, capture)).Where(actions => actions.Count > 0).ToList();
        Run(ActionKillAction.Create(captures, true, extras));
    }

    /// <summary>What else is seen while that pawn is captured.</summary>
    protected virtual List<IAction> SingleCaptureAction(int seat, CaptureMetaInfo capture)
    {
        var xp = Model.RoomInfo.PawnXp;
        // XP is shown only for the player's own captures, and needs a captured pawn with a path,
        // as the animation takes its first cell.
        if (seat != MyIndex || xp <= 0 || capture.MovementArray.Count == 0) return [];
        return [ActionXpAnimationForPawnKill.Create(capture.MovementArray[0], xp, GameController.Instance.GetBoosterXp(xp), seat)];
    }

    /// <summary>A seat has all its pawns home.</summary>
    protected virtual void OnSelfGameCompleted(int seat) { }

    private void OnPlayerWin(WinMeta winMeta)
    {
        foreach (var result in Model.GameEndRewardsMeta) Run(ActionHidePlayer.Create(result.Index));
        ShowConfettiForPlayerWin();
        Run(ActionShowGameResultPopup.Create(winMeta, isRushMode(), false, false, 0, false, false));
    }

    protected virtual void ShowConfettiForPlayerWin() => ShowConfetti(3, .66f, default);

    protected void ShowConfetti(float scale, float duration, SKPoint offset) =>
        Run(ActionShowConfettiBurst.Create(scale, duration, offset, Model.IsGameOver || Model.HasPlayerWon(MyIndex), 1.2f));

    /// <param name="packet">The end, with the last turn.</param>
    /// <param name="isWatched">The player is still at the table to see it.</param>
    public void ProcessGameEnd(GameEndPacket packet, bool isWatched)
    {
        ResetActions(false);
        Model.ProcessGameEndPacket(packet);
        // Model has taken in the result by now, so leaving here skips only what is seen.
        if (!isWatched) return;
        // Another seat's last die is shown whatever its type, the player's own only for these two
        // types.
        if (packet.IsInDiceRoll && (packet.Index != MyIndex || packet.diceRollType is DiceRollType.DEFAULT or DiceRollType.REROLL_USED)) ShowDiceRoll(packet.Index, packet.DiceRoll);
        ShowMovements(packet.PawnProgressArray, packet.CaptureInfoArray);
        if (packet.Index >= 0 && packet.Index == MyIndex) Run(ActionSetPlayerTurnEvent.Create(packet.Index, PowerupState.TURN_END, true));
        if (packet.SelfGameCompleted) OnSelfGameCompleted(packet.Index);
        ShowResult(packet.WinMeta, packet.IsRematchAvailable, packet.RematchTimer);
    }

    /// <param name="winMeta">How the game ended.</param>
    /// <param name="rematchAvailable">The table can play again.</param>
    /// <param name="rematchTimer">Milliseconds left to agree on it.</param>
    public void ShowResult(WinMeta winMeta, bool rematchAvailable, long rematchTimer)
    {
        Run(ActionResetBoardViews.Create());
        ShowConfettiForPlayerWin();
        // An offline game offers no rematch, a private table only to its host, whatever
        // rematchAvailable says; other tables follow that flag.
        var showRematch = !Model.IsOfflineGame && (!Model.IsPrivate() ? rematchAvailable : Model.AmIHost());
        // Whole seconds are passed on, rounded down: 65999 milliseconds become 65.
        Run(ActionShowGameResultPopup.Create(winMeta, isRushMode(), true, showRematch, (int)(rematchTimer / 1000), false, rematchAvailable));
    }
}
