/*
 * Shows either one line of text or a run over the players' boards, chosen by the message token and
 * by whether the current game can play a selection. Both public ways in, showing and hiding, first
 * go through ResetViews, which stops running tweens, restores the resting look and settles a
 * selection that was cut off. A selection then runs on callbacks from the board selector: the
 * first names the owner and lays the board, the second slides the layer away. The pending board
 * waits in layBoard_ between these steps.
 */
using System.Numerics;

namespace Duzu;

/// <summary>
/// Lies over the board while a table fills and counts down: a message, or the boards of all players with a frame that runs over
/// them and stops on the one that is played on.
/// </summary>
public sealed class WaitingLayerComponent : Component
{
    private const string Starting = "GAME_STARTING_GAME";
    private const float SlideTime = .5f, SlideBy = 567, AppearTime = .28f, AppearFrom = .86f;

    [Bound] private CanvasGroup canvasGroup = null!;
    [Bound] private SceneObject Message = null!;
    [Bound] private Label LocalizeText = null!;
    [Bound] private SceneObject BoardSelection = null!;
    [Bound] private SceneObject DownMessage = null!;
    [Bound] private SceneObject boardNameParent = null!;
    [Bound] private SceneObject SelectedBoardMessageBG = null!;
    [Bound] private Label SelectedBoardMessageLocalize = null!;
    [Bound] private BoardSelector boardSelector = null!;
    private Vector2 intialPosition;
    /// <summary>Lays the table on the board that was chosen: once, also when the selection is cut off.</summary>
    private Action? layBoard_;

    /// <summary>
    /// Read before any slide moves the frame, since SlideAway aims from the frame's position and
    /// ResetViews returns to this one.
    /// </summary>
    protected override void OnCreated() => intialPosition = canvasGroup.Frame.AnchoredPosition;

    /// <param name="message">The name of a text.</param>
    /// <param name="parentGo">Where the owner of the chosen board is named during the game.</param>
    public void ShowAndAnimate(string message, SceneObject? parentGo)
    {
        // Has to be read before ResetViews, which turns Message on. After a selection Message is
        // still off, so the next text pops in; a text that replaces another just changes.
        var isShown = Object.ActiveSelf && Message.ActiveSelf;
        ResetViews();
        if (GameController.Instance.IsComputerMode() || GameController.Instance.IsOffline() || GameController.Instance.HasBlockedGameScene())
        {
            Object.SetActive(false);
            return;
        }
        Object.SetActive(true);
        if (message == Starting && GameController.Instance.Game is { } game && game.CanPlayBoardSelection())
        {
            PlayBoardSelection(game, parentGo);
            return;
        }
        UpdateMessage(message);
        if (isShown) return;
        Message.Frame.Scale = new(AppearFrom);
        Message.Frame.Scale(1, AppearTime).Ease(Ease.OutBack);
    }

    public void ResetAndHide()
    {
        ResetViews();
        Object.SetActive(false);
    }

    /// <summary>
    /// Changes the words only: during a selection Message stays hidden, and the new text with it.
    /// </summary>
    public void UpdateMessage(string token) => LocalizeText.UpdateTokenAndRefresh(token);

    private void ResetViews()
    {
        // Tweens end before the values are set, or a slide still running would overwrite them.
        Tweens.Kill(canvasGroup);
        Tweens.Kill(canvasGroup.Frame);
        canvasGroup.Opacity = 1;
        canvasGroup.Frame.AnchoredPosition = intialPosition;
        Message.SetActive(true);
        BoardSelection.SetActive(false);
        SelectedBoardMessageBG.SetActive(false);
        boardSelector.ResetViews();
        LayBoard();
    }

    private void LayBoard()
    {
        // The field is emptied before the call, so the board is laid once: after a finished
        // selection the next ResetViews finds null here.
        var lay = layBoard_;
        layBoard_ = null;
        lay?.Invoke();
    }

    private void PlayBoardSelection(Game game, SceneObject? parentGo)
    {
        PopupController.Instance.HideAllActivePopups();
        var chosen = game.GetSelectedBoardIdToApply();
        void Count(string what, string moment) => TW.StatsController.CountV2("debug", 1, "board_selection", what, chosen, moment, game.InstanceId);

        Message.SetActive(false);
        BoardSelection.SetActive(true);
        DownMessage.SetActive(true);
        // The last selection may have left the name plate under the parent that SlideAway gave it.
        SelectedBoardMessageBG.SetParent(boardNameParent, false);
        Count("selection_made", "start");
        // Set before the selector starts, so that a reset at any moment of the run still lays the
        // board.
        layBoard_ = () =>
        {
            ActionController.Instance.RunActionInNextFrame(ActionInitNewBoard.Create());
            // Counted when the action has been queued for the next frame, not when the board is
            // laid.
            Count("selection_made", "end");
        };
        boardSelector.PlaySelection(game.GetAllPlayerBoardIds(), chosen, () =>
        {
            DownMessage.SetActive(false);
            NameOwner(game);
            LayBoard();
        }, () =>
        {
            Count("animation_complete", "start");
            SlideAway(parentGo);
            Count("animation_complete", "end");
        });
    }

    private void NameOwner(Game game)
    {
        var owner = game.GetSelectedBoardUserName();
        // Without a name the plate stays hidden, as ResetViews left it, and SlideAway then doesn't
        // move it.
        if (owner.Length == 0) return;
        SelectedBoardMessageBG.SetActive(true);
        if (owner == game.GetMyPlayer()?.Name) SelectedBoardMessageLocalize.UpdateTokenAndRefresh("PLAYER_BOARD_YOUR");
        else SelectedBoardMessageLocalize.UpdateTokenAndRefresh("PLAYER_BOARD", ("NAME", Label.Quote(owner)));
    }

    private void SlideAway(SceneObject? parentGo)
    {
        if (parentGo != null && SelectedBoardMessageBG.ActiveSelf)
        {
            SelectedBoardMessageBG.SetParent(parentGo, true);
            SelectedBoardMessageBG.Frame.Move(parentGo.Frame.Position, SlideTime);
        }
        // Only the position is put back at the end; the opacity returns to 1 with the next
        // ResetViews.
        UiAnimations.MoveAndFadeOut(canvasGroup, canvasGroup.Frame.AnchoredPosition + new Vector2(0, SlideBy), SlideTime,
            () => canvasGroup.Frame.AnchoredPosition = intialPosition);
    }
}
