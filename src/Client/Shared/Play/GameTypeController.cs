namespace Duzu;

/// <summary>Which of the two board games the lobby is set to. Every session begins with Duzu.</summary>
public sealed class GameTypeController : AbstractController<GameTypeController>
{
    public enum GameViewType { DUZU = 0, PARCHEESI = 1 }

    private GameViewType gameType_;
    private bool _isAlreadyInGame;
    public bool GameTypeIsDuzu() => gameType_ == GameViewType.DUZU;

    /// <summary>Sets the lobby to Duzu at its first visit.</summary>
    public void CheckForCurrentGameType()
    {
        if (!_isAlreadyInGame) gameType_ = GameViewType.DUZU;
        _isAlreadyInGame = true;
    }
}
