/*
 * Starts the roll of one seat's die, and decides how long the queue is held. Start first rules out
 * the cases with nothing to roll, then clears the hand and highlights, names the player and sets
 * the die going. As the step is queueable, each way out of Start must call OnComplete, at once or
 * by a timer, or the steps behind it would wait on.
 */
namespace Duzu;

/// <summary>Rolls the die of a seat. Without a value it tumbles on; with one the queue waits until it has landed.</summary>
public sealed class ActionDiceRoll : BoardAction
{
    private int index_, diceVal_;

    public static ActionDiceRoll Create(int index, int diceVal) => new() { index_ = index, diceVal_ = diceVal };

    public override bool IsQueueable() => true;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        if (index_ == -1 || !PersistentComponent.Exists() || Game is not { } game)
        {
            OnComplete();
            return;
        }
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.DiceRoll);
        if (Seat(index_) is not { } seat)
        {
            TWLogger.Log($"ActionDiceRoll:start:playerComponent null: instance id {game.InstanceId} roomid {game.RoomId} curindex {game.CurrentIndex} "
                + $"counter {GameController.Instance.DiceProcessCounter} index {index_} ");
            // Seats are empty after a game; during one they must not be.
            if (!game.IsGameOver) TWLogger.LogException(new InvalidOperationException("Dice :: ActionDiceRoll playerComponent null"));
            OnComplete();
            return;
        }
        var dice = seat.DiceRef;
        if (!dice.IsRunning)
        {
            OnComplete();
            return;
        }
        seat.HideHand();
        Run(ActionStopPowerupHighlight.Create());
        ShowTurn(index_);
        var isPowered = seat.CheckAndEnablePoweredRollAnim(dice.PowerId);
        if (index_ == MyIndex) PersistentComponent.PowerupLayer.ClearSelectedPowerup();
        dice.TryRolling(isPowered, true);
        dice.DiceValue = diceVal_;
        // -1 means that no value is given: the step ends at once while the die tumbles.
        if (diceVal_ == -1)
        {
            OnComplete();
            return;
        }
        // The wait grows with DiceSpeed: .2 would hold the queue for .6 seconds.
        After(3 * dice.DiceSpeed, OnComplete);
        dice.AddOnDiceRollCompleteListener(dice.DisableRoll);
        if (diceVal_ == 6) dice.ShowDiceLogo(false);
    }
}
