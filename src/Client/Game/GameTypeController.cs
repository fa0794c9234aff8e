namespace Duzu;

/// <summary>Which of the two board games the lobby is set to.</summary>
public sealed class GameTypeController : AbstractController<GameTypeController>
{
    public enum GameViewType { DUZU = 0, PARCHEESI = 1 }

    private GameViewType gameType_;

    public GameViewType GetGameType() => gameType_;
    public void SetGameType(GameViewType gameType) => gameType_ = gameType;
    public bool GameTypeIsDuzu() => gameType_ == GameViewType.DUZU;
}
