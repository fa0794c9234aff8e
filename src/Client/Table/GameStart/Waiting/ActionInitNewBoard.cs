namespace Duzu;

/// <summary>Lays the table anew on the board that has been chosen.</summary>
public sealed class ActionInitNewBoard : BoardAction
{
    public static ActionInitNewBoard Create() => new();
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (HasBoard && Game is { } game)
        {
            // The pawns stand on cells that go with the old board.
            Pawns!.RemoveAllPawns();
            Board!.InitBoard();
            Board.RearrangePlayers();
            Board.SetupGameStartState();
            foreach (var player in game.SeatedPlayers.ToList()) Run(ActionAddPlayerToGame.Create(player.Index));
            if (game.IsActive()) ActionController.Instance.RunActionInNextFrame(ActionStartGame.Create(false));
        }
        OnComplete();
    }
}
