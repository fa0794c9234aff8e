using System.Collections;
using Duzu.Art;

namespace Duzu;

/// <summary>A row of boards with a frame that runs over them and stops on one.</summary>
public sealed class BoardSelector : Component
{
    private const float othersFadeTime = .5f, moveToCenterTime = .81f, selectorMoveTime = .3f, selectorRestDelay = .35f;
    private const float StartDelay = .1f, PunchTime = .25f, StopDelay = .2f;

    [Bound] private SceneObject iconContainer = null!;
    [Bound] private BoardIcon IconTemplate = null!;
    [Bound] private Frame selectorFrame = null!;
    private readonly List<BoardIcon> icons = [];

    /// <param name="boardIds">The boards, of which two can be the same.</param>
    /// <param name="selectedBoardId">The board on which the frame stops; on the first one when it isn't among them.</param>
    /// <param name="onSelectionComplete">Called when the other boards have gone.</param>
    /// <param name="onAllComplete">Called when the chosen board stands in the middle.</param>
    public void PlaySelection(IReadOnlyList<string> boardIds, string selectedBoardId, Action? onSelectionComplete = null, Action? onAllComplete = null)
    {
        Init(boardIds);
        StartRoutine(Select(Math.Max(0, boardIds.ToList().IndexOf(selectedBoardId)), onSelectionComplete, onAllComplete));
    }

    private void Init(IReadOnlyList<string> boardIds)
    {
        ResetViews();
        foreach (var board in boardIds)
        {
            var icon = Views.Copy(IconTemplate, iconContainer);
            icon.SetBoardIcon(board);
            icons.Add(icon);
        }
    }

    public void ResetViews()
    {
        StopAllRoutines();
        ClearIcons();
        selectorFrame.Object.SetActive(false);
    }

    private void ClearIcons()
    {
        foreach (var icon in icons) icon.Object.Destroy();
        icons.Clear();
    }

    private void SnapToIcon(int index) => selectorFrame.Position = icons[index].Frame.Position;
    private void MoveToIcon(int index, float duration) => selectorFrame.Move(icons[index].Frame.Position, duration).Ease(Ease.OutCubic);

    private IEnumerator Select(int chosen, Action? onSelectionComplete, Action? onAllComplete)
    {
        // The row is laid out by the end of the frame.
        yield return Wait.EndOfFrame;
        selectorFrame.Object.SetActive(true);
        SnapToIcon(0);
        yield return Wait.Seconds(StartDelay);
        // Once over all boards, then on to the chosen one.
        for (var step = 0; step <= icons.Count + chosen; step++)
        {
            MoveToIcon(step % icons.Count, selectorMoveTime);
            SoundManager.Instance.PlaySound(SOUNDS.SINGLE_NUMBER_TICK, SOUNDPOOL.COMMON);
            yield return Wait.Seconds(selectorRestDelay);
        }
        yield return selectorFrame.PunchScale(new(.1f), PunchTime, 1, .5f);
        selectorFrame.Object.SetActive(false);
        StartRoutine(FinalizeSelection(chosen, onSelectionComplete, onAllComplete));
    }

    private IEnumerator FinalizeSelection(int selectedIndex, Action? onSelectionComplete, Action? onAllComplete)
    {
        yield return Wait.Seconds(StopDelay);
        AnimateOthersOut(selectedIndex, othersFadeTime);
        yield return Wait.Seconds(othersFadeTime);
        onSelectionComplete?.Invoke();
        icons[selectedIndex].Frame.IsFree = true;
        yield return icons[selectedIndex].Frame.Move(iconContainer.Frame.Position, moveToCenterTime).Ease(Ease.OutCubic);
        onAllComplete?.Invoke();
    }

    private void AnimateOthersOut(int selectedIndex, float duration)
    {
        foreach (var icon in icons)
            if (icon != icons[selectedIndex]) icon.FadeOut(duration);
    }
}

/// <summary>One player's board, small.</summary>
public sealed class BoardIcon : Component
{
    private const string Default = "default";

    [Bound] private Picture BoardImage = null!;

    /// <summary>Shows the picture that came with the board, or the one that the game has for it. Nothing is fetched for it.</summary>
    public void SetBoardIcon(string boardId)
    {
        var bundle = boardId == Default ? "" : ConfigurationController.Instance.BoardConfiguration.GetBoardInfo(boardId).BoardIcon;
        if (bundle.Length > 0 && AssetController.Instance.GetAssetBundle(bundle)?.Picture(bundle + ".png") is { } picture) BoardImage.Image = picture;
        else BoardImage.Art = (boardId == Default ? null : Pictures.Find("board", BoardLoader.LookOf(boardId))) ?? "Art/board-classic";
    }

    public void FadeOut(float seconds)
    {
        BoardImage.Fade(0, seconds);
        Frame.Scale(.85f, seconds);
    }
}
