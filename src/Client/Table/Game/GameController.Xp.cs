namespace Duzu;

// Experience is seen to grow during a game. The server keeps the account, and the next receipt has it.
public sealed partial class GameController
{
    /// <summary>The experience that the player had before this game: the result shows all that it brought.</summary>
    public long XpBeforeGame { get; private set; }

    private void RememberXp()
    {
        UserController.Instance.Purse.EndForesight();
        XpBeforeGame = UserController.GetCurrentUser()?.Xp ?? 0;
    }

    /// <summary>The experience that boosters add to the given amount.</summary>
    public long GetBoosterXp(long inXp) => Game == null ? 0 : inXp * Math.Max(0, Game.RoomInfo.BoosterXpFactor - 1);

    /// <summary>Counts the experience for rivals captured, or own pawns brought home.</summary>
    /// <param name="pawns">How many pawns.</param>
    public void GainXp(int pawns)
    {
        if (Game is not { RoomInfo.PawnXp: var xp } game) return;
        // Once the player's own game is over, the server's account includes what is still to be seen here.
        if (game.IsGameOver || game.HasPlayerWon(MyIndex)) UserController.Instance.Purse.EndForesight();
        else UserController.Instance.Purse.Foresee(pawns * (xp + GetBoosterXp(xp)));
    }
}
