/*
 * Plays endless turns on a board with the chosen look. Play dresses the PreviewedBoard when the
 * asset changes, lays its ring of cells under MockGameScene and sets a pawn for each seat;
 * TakeTurns then moves the pawns in seat order through JumpPawn. This component also answers for
 * the players' colours, from the same GameColorOrder that the pawns use.
 */
using System.Collections;
using SkiaSharp;

namespace Duzu;

/// <summary>A whole board with four players on it.</summary>
public sealed class BoardPreview : Component, IItemPreview, IGameControllerToBoard
{
    private const int Corners = 4;
    /// <summary>From a start to the star in its quarter.</summary>
    private const int ToStar = 8;

    [Bound] private SceneObject Ground = null!;
    [Bound] private MockGameScene mockGameScene = null!;
    private PreviewedBoard? board_;

    public void Play(string assetId, int level, bool disableSound, Action onPreviewFinish)
    {
        StopAllRoutines();
        board_ ??= AddComponent<PreviewedBoard>();
        if (board_.BoardId != assetId)
        {
            var rule = TempController.Instance.GetRuleConfig(RuleType.CLASSIC);
            // Set before Init, because CreateBoardInstance picks the board to clone by it.
            board_.BoardId = assetId;
            board_.Init(rule, this, Ground);
            // The safe cells are each corner's start and its star. With a QuadrantLength of 6 and
            // a start index of 0, corners are 13 apart, which gives 0, 8, 13, 21, 26, 34, 39 and
            // 47.
            board_.RearrangeBoard(0, [.. Enumerable.Range(0, Corners).SelectMany(corner => new[] { 0, ToStar }, (corner, step) => corner * (2 * rule.QuadrantLength + 1) + rule.QuadrantStartIdx + step)]);
            board_.UpdateBaseAndArrowWithPlayerColors();
        }
        mockGameScene.Lay(board_.Track);
        // So many steps are tiring.
        mockGameScene.SetSuppressPreviewSounds(true);
        // On a track of 52 cells the seats get 0, 18, 36 and 54; the scene wraps 54 round to cell
        // 2.
        mockGameScene.SetPawnPositions(Enumerable.Range(0, Corners).ToDictionary(seat => seat, seat => seat * board_.Track.Count / Corners + 5 * seat));
        StartRoutine(TakeTurns(onPreviewFinish));
    }

    private IEnumerator TakeTurns(Action onPreviewFinish)
    {
        for (var seat = 0; ; seat = (seat + 1) % Corners)
        {
            yield return Wait.Seconds(.5f);
            yield return StartRoutine(mockGameScene.JumpPawn(seat, Utils.GetRandomNumber(2, 7)));
            // Seats 1 and 3 report, so the callback comes after every second jump while the turns
            // go on.
            if (seat % 2 == 1) onPreviewFinish();
        }
    }

    public SKColor GetColorOfPlayer(int index, bool useSeatIndex) => ConstantsDuzu.GameColorOrder[index];
    public int getSeatIndex(int playerIndex) => playerIndex;

    private sealed class PreviewedBoard : AbstractBoard
    {
        public string BoardId = "";
        public IReadOnlyList<DuzuCell> Track => rearrangedTiles_[..Ring];
        protected override SceneObject CreateBoardInstance(SceneObject parent) => BoardLoader.CloneBoard(RuleType.CLASSIC, parent, BoardId).Object;
        public override void RearrangeBoard(int shiftIndex, IReadOnlyCollection<int> safeLocations) => Turn(shiftIndex, [.. safeLocations], true);
    }
}
