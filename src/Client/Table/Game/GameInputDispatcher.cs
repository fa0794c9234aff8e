namespace Duzu;

public interface IGameInputHandler
{
    void OnPawnClick(int userIdx, int pawnIdx);
    /// <param name="userIdx">The seat that rolls.</param>
    /// <param name="powerup_id">"0" or nothing for a plain roll.</param>
    void OnDiceClick(int userIdx, string? powerup_id);
    /// <summary>Asks for a re-roll in place of the value that the die shows.</summary>
    void OnDiceReroll(int userIdx);
}

/// <summary>Passes taps on the board to the present match's handler. Without a match they are dropped.</summary>
public sealed class GameInputDispatcher : IGameInputHandler
{
    private IGameInputHandler? gameInputHandler;

    public void SetInputHandler(IGameInputHandler handler) => gameInputHandler = handler;

    public void Clear()
    {
        TWLogger.Log("clear");
        gameInputHandler = null;
    }

    public void OnPawnClick(int userIdx, int pawnIdx)
    {
        TWLogger.Log($"OnPawnClick {userIdx} {pawnIdx}");
        gameInputHandler?.OnPawnClick(userIdx, pawnIdx);
    }

    public void OnDiceClick(int userIdx, string? powerup_id)
    {
        TWLogger.Log($"OnDiceClick {userIdx} {powerup_id}");
        gameInputHandler?.OnDiceClick(userIdx, powerup_id);
    }

    public void OnDiceReroll(int userIdx) => gameInputHandler?.OnDiceReroll(userIdx);
}
