/*
 * Shows the players' boards as a row of icons, lets a frame run over them and reveals whose board
 * was chosen. PlaySelection with a match stores the callback and passes the board ids to the other
 * overload, which makes the icons and starts the Select routine. Select invokes the callback after
 * the reveal; if the selection is cut off before that, ResetAndHide does so.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

public partial class ComponentHolder
{
    private BoardSelector? boardSelector_;

    /// <summary>Made for the first game whose players have different boards.</summary>
    public BoardSelector BoardSelector => boardSelector_ ??= Views.Create<BoardSelector>("Board/BoardSelector", WorldCanvas);
    /// <summary>
    /// Reads the field because the property would create a selector just to hide it.
    /// </summary>
    public void EndBoardSelection() => boardSelector_?.ResetAndHide();
}

/// <summary>While the game counts down, a frame runs over the boards of all players and stops on the one that is played on.</summary>
public sealed class BoardSelector : Component
{
    private const float othersFadeTime = .5f, moveToCenterTime = .81f, selectorMoveTime = .3f, selectorRestDelay = .35f, SlideTime = .5f, SlideBy = 567;

    [Bound] private SceneObject iconContainer = null!;
    [Bound] private BoardIcon IconTemplate = null!;
    [Bound] private Frame selectorFrame = null!;
    [Bound] private CanvasGroup Layer = null!;
    [Bound] private Label OwnerText = null!;
    private readonly List<BoardIcon> icons = [];
    /// <summary>
    /// Where the layer stood at the first reset. Select slides the layer away at its end, and
    /// ResetViews brings it back here.
    /// </summary>
    private Vector2? home_;
    private Action? onSelectionComplete;

    /// <param name="match">Whose players have boards.</param>
    /// <param name="onSelection">The frame has stopped, or the selection was cut off: the board can be laid. Called once.</param>
    public void PlaySelection(Game match, Action onSelection)
    {
        // Completes an earlier selection before the new callback is stored; the other way round,
        // the new callback would be invoked at once.
        ResetAndHide();
        onSelectionComplete = onSelection;
        var owner = match.GetSelectedBoardUserName();
        if (owner == match.GetMyPlayer()?.Name) OwnerText.UpdateTokenAndRefresh("PLAYER_BOARD_YOUR");
        else OwnerText.UpdateTokenAndRefresh("PLAYER_BOARD", new Dictionary<string, string> { ["NAME"] = Label.Quote(owner) });
        PlaySelection(match.GetAllPlayerBoardIds(), match.GetSelectedBoardIdToApply());
    }

    /// <summary>
    /// Needs at least one board, because Select begins at the first icon.
    /// </summary>
    public void PlaySelection(IReadOnlyList<string> boardIds, string selectedBoardId)
    {
        ResetViews();
        Object.SetActive(true);
        foreach (var board in boardIds)
        {
            var icon = Views.Copy(IconTemplate, iconContainer);
            icon.SetBoardIcon(board);
            icons.Add(icon);
        }
        // IndexOf gives -1 for an id that isn't among the boards, which becomes 0, the first icon.
        // If two players have the same board, the frame stops on the first of them.
        StartRoutine(Select(Math.Max(0, boardIds.ToList().IndexOf(selectedBoardId))));
    }

    public void ResetAndHide()
    {
        ResetViews();
        Object.SetActive(false);
        CompleteSelection();
    }

    private void CompleteSelection()
    {
        // The field is emptied before the call, so a callback that itself ends the selection isn't
        // invoked a second time.
        var complete = onSelectionComplete;
        onSelectionComplete = null;
        complete?.Invoke();
    }

    private void ResetViews()
    {
        // Select holds on to the icons between its waits, so it has to stop before they are
        // destroyed.
        StopAllRoutines();
        foreach (var icon in icons) icon.Object.Destroy();
        icons.Clear();
        Layer.Opacity = 1;
        Layer.Frame.AnchoredPosition = home_ ??= Layer.Frame.AnchoredPosition;
        selectorFrame.Object.SetActive(false);
        OwnerText.Object.SetActive(false);
    }

    private IEnumerator Select(int chosen)
    {
        // The row is laid out by the end of the frame.
        yield return Wait.EndOfFrame;
        selectorFrame.Object.SetActive(true);
        selectorFrame.Position = icons[0].Frame.Position;
        yield return Wait.Seconds(.1f);
        // Once over all of them, then on to the one.
        for (var step = 0; step <= icons.Count + chosen; step++)
        {
            // With 4 icons and 2 as the chosen index, step runs from 0 to 6 and the remainder
            // visits 0, 1, 2, 3, 0, 1, 2. A move takes .3 seconds and the wait .35, so the frame
            // rests briefly on each icon.
            selectorFrame.Move(icons[step % icons.Count].Frame.Position, selectorMoveTime).Ease(Ease.OutCubic);
            SoundManager.Instance.PlaySound(SOUNDS.SINGLE_NUMBER_TICK, SOUNDPOOL.COMMON);
            yield return Wait.Seconds(selectorRestDelay);
        }
        yield return selectorFrame.PunchScale(new(.1f), .25f, 1, .5f);
        selectorFrame.Object.SetActive(false);
        yield return Wait.Seconds(.2f);
        foreach (var icon in icons)
            if (icon != icons[chosen]) icon.FadeOut(othersFadeTime);
        yield return Wait.Seconds(othersFadeTime);
        OwnerText.Object.SetActive(true);
        // The game may go on from here, while the icon still moves to the centre and the layer
        // slides out.
        CompleteSelection();
        icons[chosen].Frame.IsFree = true;
        yield return icons[chosen].Frame.Move(iconContainer.Frame.Position, moveToCenterTime).Ease(Ease.OutCubic);
        Layer.Fade(0, SlideTime);
        yield return Layer.Frame.MoveBy(new(0, SlideBy), SlideTime);
        Object.SetActive(false);
    }
}

/// <summary>One player's board, small.</summary>
public sealed class BoardIcon : Component
{
    [Bound] private Picture BoardImage = null!;

    public void SetBoardIcon(string boardId) => BoardImage.Art = Art.Pictures.Find("board", boardId) ?? "Art/board-classic";

    public void FadeOut(float seconds)
    {
        BoardImage.Fade(0, seconds);
        Frame.Scale(.85f, seconds);
    }
}
