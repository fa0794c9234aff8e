namespace Duzu;

/// <summary>What is written over the board: whose it is, and why nobody plays.</summary>
public sealed partial class Board
{
    private const float RematchCountDownDelay = 3;

    [Bound] private WaitingLayerComponent waitingLayer = null!;
    [Bound] private SceneObject noInternetIcon = null!;

    /// <summary>The place where the owner of the chosen board is named.</summary>
    [Bound] private SceneObject BoardOwnerFinalPos = null!;
    [Bound] private SceneObject boardOwnerTextParent = null!;
    [Bound] private Label boardOwnerTextLocalize = null!;

    /// <summary>Names the player whose board the match is played on, when it is somebody's own.</summary>
    public void UpdateBoardOwnerName()
    {
        if (GameController.Instance.Game is not { } game || !game.IsActive()) return;
        var owner = game.GetSelectedBoardUserName();
        boardOwnerTextParent.SetActive(owner.Length > 0);
        if (owner.Length == 0) return;
        if (owner == game.GetMyPlayer()?.Name) boardOwnerTextLocalize.UpdateTokenAndRefresh("PLAYER_BOARD_YOUR");
        else boardOwnerTextLocalize.UpdateTokenAndRefresh("PLAYER_BOARD", ("NAME", Label.Quote(owner)));
    }

    public void ResetBoardOwnerName() => boardOwnerTextParent.SetActive(false);

    private void initializeLoadingPlayerLayer(Game game)
    {
        if (game.IsActive() || game.IsPrivate())
        {
            changeGameMessageAndReconnectionState("", ReconnectionUIState.NONE);
            ActionShow2v2PreGameStart.Create(false).RunAction();
        }
        else if (game.IsInCountDown()) startCountdown();
        else if (game.IsTeamGame()) ActionShow2v2PreGameStart.Create(true).RunAction();
        else changeGameMessageAndReconnectionState("WAITING_FOR_PLAYERS", ReconnectionUIState.NONE);
    }

    /// <param name="message">A token; nothing clears what is shown.</param>
    /// <param name="stateToShow">How to show it.</param>
    public void changeGameMessageAndReconnectionState(string message, ReconnectionUIState stateToShow)
    {
        var isIcon = stateToShow == ReconnectionUIState.NO_INTERNET_ICON_UI;
        noInternetIcon.SetActive(message.Length > 0 && isIcon);
        if (message.Length > 0 && !isIcon) waitingLayer.ShowAndAnimate(message, BoardOwnerFinalPos);
        else waitingLayer.ResetAndHide();
    }

    /// <summary>Says that the game starts; teams see each other meanwhile.</summary>
    public void startCountdown()
    {
        changeGameMessageAndReconnectionState("GAME_STARTING_GAME", ReconnectionUIState.NONE);
        if (GameController.Instance.Game?.IsTeamGame() == true) ActionShow2v2PreGameStart.Create(true).RunAction();
    }

    /// <summary>Starts the countdown. After an agreed rematch it waits a moment, so that the players see on the result that everybody has agreed.</summary>
    public void OnCountDownStart()
    {
        if (!ResultPopups.IsShown || GameController.Instance.Game is not { IsRematchAgreed: true } game)
        {
            ReactToCountDown();
            return;
        }
        Schedule(ReactToCountDown, RematchCountDownDelay);
        // The draw isn't seen behind the result.
        if (game.CanPlayBoardSelection() && BoardLoader.Instance.IsOutdated) ActionInitNewBoard.Create().RunAction();
    }

    private void ReactToCountDown()
    {
        // The game may have begun meanwhile.
        if (GameController.Instance.Game?.IsInCountDown() != true) return;
        PopupController.Instance.HideAllActivePopups();
        startCountdown();
    }
}
