using System.Collections;
using System.Numerics;

namespace Duzu;

public abstract partial class BaseDuzuGameHandler
{
    public virtual void OnDiceClick(int userIdx, string? powerup_id)
    {
        var power = (powerup_id ?? "").ToPower();
        if (power != Powers.NONE) logMyCashAndPowerupPrice("diceRollPowerup");
        var chooses = Model.HasDice;
        if (!chooses && PowerupController.Instance.ShouldRunActionBeforePowerup(power.Id()))
        {
            // From now on a tap on the die is no plain roll.
            Model.AwaitDice();
            Run(ActionHandlePowerupBeforeDiceRoll.Create(userIdx, power.Id()));
        }
        // With two dice to choose from there is no other roll.
        else if (!chooses || Model.GetPowerupDiceOptions(power.Id()) > 0) Roll(userIdx, power.Id(), -1);
    }

    public void OnDiceReroll(int userIdx)
    {
        rollsAgain_ = true;
        Run(ActionSetPlayerTurnEvent.Create(userIdx, PowerupState.REROLL_CLICKED, true));
        logMyCashAndPowerupPrice("reroll_click");
        Run(ActionStopTileHighlight.Create());
        Run(ActionDisableAllPawns.Create(userIdx));
        // The partner's may have been marked, too.
        if (Model.IsTeamGame()) Run(ActionDisableAllPawns.Create((userIdx + 2) % SeatMap.Seats));
        Run(ActionDiceRoll.Create(userIdx, -1));
        StopTurnTimer(userIdx);
        packetHandler.SendPacket(new RerollAction(), userIdx);
    }

    private void Roll(int seat, string powerupId, int shownValue)
    {
        Run(ActionStopTileHighlight.Create());
        Run(ActionDiceRoll.Create(seat, shownValue));
        StopTurnTimer(seat);
        packetHandler.SendPacket(new DiceRollActionPacket(seat, powerupId), seat);
        GameController.Instance.SendFreezeStats("dice_roll_powerup", powerupId);
    }

    private static void Count(string kingdom, string phylum = "", string classs = "", string family = "", string genus = "", long count = 1) =>
        TW.StatsController.CountV2("debug", (int)count, kingdom, phylum, classs, family, genus);

    private void logMyCashAndPowerupPrice(string phylum)
    {
        if (Model.GetMyPlayer() is { Index: >= 0 } me) Count("player_game_cash", phylum, $"{me.PowerupPrice}", "", Model.InstanceId, me.Cash);
    }

    /// <summary>Updates the player's power-up buttons after a change of their power-ups. Changes of other players are ignored: theirs aren't shown.</summary>
    public void OnAnyPlayerPowerupStateChanged(string pid)
    {
        if (Model.GetPlayerById(pid) is { } player && player.Index >= 0 && player.Index == MyIndex)
            Run(ActionUpdatePowerUp.Create(player));
    }

    private void ResetPowerupLayer(int seat, string powerupId)
    {
        if (seat == MyIndex && powerupId is ("" or "0") && Model.GetMyPlayer()?.PowerUps != null) Run(ActionResetPowerUp.Create(seat));
    }

    /// <param name="seat">The seat that rolled.</param>
    /// <param name="powerupId">What the roll was made with.</param>
    /// <param name="type">The kind of roll: a re-roll costs a power-up, too.</param>
    /// <param name="highlightedRoll">The value whose cells are shown; -1 when the turn has gone on.</param>
    private void OnSelfPowerupUsed(int seat, string powerupId, DiceRollType type, int highlightedRoll)
    {
        if (seat < 0 || seat != MyIndex || Model.GetMyPlayer() is not { } me) return;
        if (type != DiceRollType.REROLL_USED && me.PowerUps?.ContainsKey(powerupId) != true) return;
        Run(ActionUpdatePowerUp.Create(me));
        if (highlightedRoll > 0) Run(ActionTileHighlight.Create([highlightedRoll]));
        logMyCashAndPowerupPrice(Model.IsGameOver ? "gameEnd" : "postPowerup");
    }

    public virtual void OnPawnClick(int userIdx, int pawnIdx)
    {
        // Who has finished in a team game moves the partner's pawns.
        var player = Model.CurrentIndex;
        StopTurnTimer(player);
        Run(ActionSetPlayerTurnEvent.Create(player, PowerupState.REROLL_TIMEOUT, true));
        packetHandler.SendPacket(new PawnMoveActionPacket(userIdx, pawnIdx, 0), player);
        Run(ActionDisableAllPawns.Create(userIdx));
        GameController.Instance.SendFreezeStats("pawn_select", $"{pawnIdx}_{userIdx}_0");
    }

    public bool HasReachedHome(int position) => RuleConfig.HomePosition is [var home, ..] && home.Contains(position);

    private static List<PawnIdentifier> GetKilledPawns(List<CaptureMetaInfo> captures) =>
        captures.ConvertAll(capture => new PawnIdentifier(capture.UserIndex, capture.PawnId));

    private void AddHomeInfo(List<PawnProgressInfo> progress)
    {
        foreach (var movement in progress) movement.HasReachedHome = HasReachedHome(movement.FinalPos);
    }

    private void OnPawnProgress(List<PawnProgressInfo> progress, List<CaptureMetaInfo> captures)
    {
        if (progress.Count == 0) return;
        AddHomeInfo(progress);
        Run(ActionPawnMovement.Create(progress, GetKilledPawns(captures)));
        if (captures.Count > 0) OnPawnCapture(progress[0].UserIndex, captures);
    }

    protected virtual void OnPawnCapture(int seat, List<CaptureMetaInfo> captures)
    {
        if (seat == MyIndex) GameController.Instance.GainXp(captures.Count);
        Run(ActionKillAction.Create(captures, true, CaptureAction(seat, captures)));
    }

    private List<List<IAction>> CaptureAction(int seat, List<CaptureMetaInfo> captures) =>
        [.. captures.Select(capture => SingleCaptureAction(seat, capture)).Where(actions => actions.Count > 0)];

    /// <summary>The steps that a variant adds while a pawn is captured.</summary>
    protected virtual List<IAction> SingleCaptureAction(int seat, CaptureMetaInfo capture) =>
        seat == MyIndex && capture.MovementArray is [var cell, ..] ? PawnCaptureXpActions(cell) : [];

    private List<IAction> PawnCaptureXpActions(int cell) =>
        Model.RoomInfo.PawnXp is > 0 and var xp ? [ActionXpAnimationForPawnKill.Create(cell, xp, GameController.Instance.GetBoosterXp(xp), MyIndex)] : [];

    /// <summary>Shows what a variant adds when a seat has all its pawns home.</summary>
    protected virtual void OnSelfGameCompleted(int seat) { }

    private void OnPlayerWin(WinMeta winMeta)
    {
        foreach (var result in Model.GameEndRewardsMeta) Run(ActionHidePlayer.Create(result.Index));
        ShowConfettiForPlayerWin();
        ShowFinish(winMeta);
    }

    /// <summary>Shows that somebody is home while others play on.</summary>
    private void ShowFinish(WinMeta finish)
    {
        // Whoever is home may leave before it's shown, and finds the places in the lobby.
        if (finish.RewardsMeta.Exists(GameController.Instance.IsMine)) GameController.Instance.PlacesOf(finish).Save();
        Run(ActionShowGameResultPopup.Create(finish, isRushMode(), false, false, 0, false, false));
    }

    protected virtual void ShowConfettiForPlayerWin() => ShowConfetti(3, .66f, default);

    protected void ShowConfetti(float scale, float duration, Vector2 offset) =>
        Run(ActionShowConfettiBurst.Create(scale, duration, offset, Model.IsGameOver || Model.HasPlayerWon(MyIndex), 1.2f));

    /// <param name="packet">What the server says of the end, with the last turn.</param>
    /// <param name="isWatched">Whether the player is still at the table to see it.</param>
    public void ProcessGameEnd(GameEndPacket packet, bool isWatched)
    {
        ResetActions(false);
        Model.ProcessGameEndPacket(packet);
        if (!isWatched) return;
        // Whatever of it can't be shown, the result comes.
        Log.Guard(() => ShowLastTurn(packet));
        // The scene can be gone before its turn comes.
        ShowResult(new(packet.WinMeta, packet.IsRematchAvailable, packet.RematchTimer));
    }

    private void ShowLastTurn(GameEndPacket packet)
    {
        if (packet.IsInDiceRoll && (packet.Index != MyIndex || packet.diceRollType is DiceRollType.DEFAULT or DiceRollType.REROLL_USED))
            ShowDiceRoll(packet.Index, packet.DiceRoll);
        OnPawnProgress(packet.PawnProgressArray, packet.CaptureInfoArray);
        OnSelfPowerupUsed(packet.Index, packet.PowerupId, packet.diceRollType, -1);
        if (packet.Index >= 0 && packet.Index == MyIndex) Run(ActionSetPlayerTurnEvent.Create(packet.Index, PowerupState.TURN_END, true));
        if (packet.SelfGameCompleted) OnSelfGameCompleted(packet.Index);
    }

    private Routine? result_;

    /// <summary>Waits until features have shown what they have before the result. They begin a frame later, and go on while the winner is cheered.</summary>
    private IEnumerator WaitForGSToUnblock(RuleGameEndMeta end)
    {
        yield return null;
        if (GameController.Instance.CurrentGameHandler == this) ShowConfettiForPlayerWin();
        while (GameController.Instance.HasBlockedGameScene()) yield return null;
        if (GameController.Instance.CurrentGameHandler == this) ShowResultPopup(end);
    }

    /// <summary>Shows the result, also when the line is opened anew after the end: what is on show stays.</summary>
    public void ShowResult(RuleGameEndMeta end)
    {
        result_?.Stop();
        result_ = ApplicationController.Instance.StartRoutine(WaitForGSToUnblock(end));
        // Whoever leaves before the result comes finds the places in the lobby.
        GameController.Instance.PlacesOf(end.WinMeta).Save();
    }

    private void ShowResultPopup(RuleGameEndMeta end)
    {
        Run(ActionResetBoardViews.Create());
        var showRematch = !Model.IsOfflineGame && (!Model.IsPrivate() ? end.RematchAvailable : Model.AmIHost());
        Run(ActionShowGameResultPopup.Create(end.WinMeta, isRushMode(), true, showRematch, (int)(end.RematchTimer / 1000), false, end.RematchAvailable));
    }
}
