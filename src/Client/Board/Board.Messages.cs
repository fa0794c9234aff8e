/*
 * Switches the layers over the board between a waiting message, a no-internet icon, the board
 * selection and the owner's name. The first two go through changeGameMessageAndReconnectionState,
 * which also ends a running board selection. A loading game picks its layer by its state, and a
 * countdown leads to the selection or, failing that, to a plain message.
 */
namespace Duzu;

/// <summary>What lies over the board while nobody plays.</summary>
public sealed partial class Board
{
    [Bound] private Label waitingText = null!;
    [Bound] private SceneObject waitingLayer = null!;
    [Bound] private SceneObject noInternetIcon = null!;

    [Bound] private SceneObject boardOwnerTextParent = null!;
    [Bound] private Label boardOwnerText = null!;

    /// <summary>Whose board the match is played on, when it is somebody's own.</summary>
    public void UpdateBoardOwnerName()
    {
        // Leaves the label as it was when no game is active; hiding it then is up to
        // ResetBoardOwnerName.
        if (GameController.Instance.Game is not { } game || !game.IsActive()) return;
        var owner = game.GetSelectedBoardUserName();
        boardOwnerTextParent.SetActive(owner.Length > 0);
        if (owner.Length == 0) return;
        if (owner == game.GetMyPlayer()?.Name) boardOwnerText.UpdateTokenAndRefresh("PLAYER_BOARD_YOUR");
        else boardOwnerText.UpdateTokenAndRefresh("PLAYER_BOARD", new Dictionary<string, string> { ["NAME"] = Label.Quote(owner) });
    }

    public void ResetBoardOwnerName() => boardOwnerTextParent.SetActive(false);

    private void initializeLoadingPlayerLayer(Game game)
    {
        // Tested first, so a private game that is counting down doesn't reach startCountdown from
        // here.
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
        // Runs on every call, even one that only clears the message.
        ActionController.Instance.componentHolder_?.EndBoardSelection();
        var isIcon = stateToShow == ReconnectionUIState.NO_INTERNET_ICON_UI;
        noInternetIcon.SetActive(message.Length > 0 && isIcon);
        var shows = message.Length > 0 && !isIcon;
        if (shows) waitingText.UpdateTokenAndRefresh(message);
        // A new text on a layer already showing is swapped in place, without growing again from
        // .86.
        if (waitingLayer.ActiveSelf == shows) return;
        waitingLayer.SetActive(shows);
        if (!shows) return;
        waitingLayer.Frame.Scale = new(.86f);
        waitingLayer.Frame.Scale(1, .28f).Ease(Ease.OutBack);
    }

    /// <summary>The players' boards are shown instead of the message when there is something to choose from.</summary>
    public void startCountdown()
    {
        if (GameController.Instance.Game is { } game && game.CanPlayBoardSelection() && ActionController.Instance.componentHolder_ is { } holder)
        {
            // Has to come before PlaySelection, since it calls EndBoardSelection on the same
            // holder.
            changeGameMessageAndReconnectionState("", ReconnectionUIState.NONE);
            CountSelection(game, "start");
            holder.BoardSelector.PlaySelection(game, () =>
            {
                CountSelection(game, "end");
                ActionController.Instance.RunActionInNextFrame(ActionInitNewBoard.Create());
            });
        }
        else changeGameMessageAndReconnectionState("GAME_STARTING_GAME", ReconnectionUIState.NONE);
    }

    /// <summary>
    /// Reads the selected board at the moment of the call, so "end" reports the choice as it stands
    /// when the selection calls back.
    /// </summary>
    private static void CountSelection(Game game, string moment) =>
        TW.StatsController.CountV2("debug", 1, "board_selection", "selection_made", game.GetSelectedBoardIdToApply(), moment, game.InstanceId);

    /// <summary>
    /// Closes popups before the countdown layer appears; initializeLoadingPlayerLayer calls
    /// startCountdown directly and leaves them open.
    /// </summary>
    public void OnCountDownStart()
    {
        PopupController.Instance.HideAllActivePopups();
        startCountdown();
    }
}
