/*
 * Plays an endless mock game on a classic board with the requested look: four pawns, one for each
 * seat, take turns walking along the track. Play prepares the board, puts the pawns on their cells
 * and starts TakeTurns, which moves them and keeps their cells in places_.
 */
using System.Collections;
using SkiaSharp;

namespace Duzu;

/// <summary>A whole board with four players on it.</summary>
public sealed class BoardPreview : Component, IItemPreview, IGameControllerToBoard
{
    private const int Corners = 4;
    /// <summary>The number of cells from a start to the star in its quarter.</summary>
    private const int ToStar = 8;

    [Bound] private SceneObject Ground = null!;
    [Bound] private MockGameScene mockGameScene = null!;
    private PreviewedBoard? board_;
    /// <summary>The cell of each seat's pawn.</summary>
    private int[] places_ = [];

    public void Play(ItemPreviewRequest request, bool disableSound, Action onPreviewFinish)
    {
        // TakeTurns never ends by itself; without this, an earlier run would go on moving pawns
        // beside the new one.
        StopAllRoutines();
        board_ ??= AddComponent<PreviewedBoard>();
        if (board_.BoardId != request.AssetId)
        {
            var rule = TempController.Instance.GetRuleConfig(RuleType.CLASSIC);
            // Set before Init, since CreateBoardInstance picks the board to clone by it.
            board_.BoardId = request.AssetId;
            board_.Init(rule, this, Ground);
            // Two safe cells for each corner, the start and its star: with a QuadrantLength of 6,
            // corner 1 gives QuadrantStartIdx + 13 and + 21.
            board_.RearrangeBoard(0,
                [.. Enumerable.Range(0, Corners)
                    .SelectMany(corner => new[] { 0, ToStar }, (corner, step) => corner * (2 * rule.QuadrantLength + 1) + rule.QuadrantStartIdx + step)]);
            board_.UpdateBaseAndArrowWithPlayerColors();
        }
        mockGameScene.Lay(board_.Track);
        // The sound of so many steps is tiring.
        mockGameScene.SetSuppressPreviewSounds(true);
        mockGameScene.ResetActions();
        mockGameScene.ResetCells();
        mockGameScene.IntializePawns(Enumerable.Range(0, Corners).ToDictionary(seat => seat, _ => new[] { 0 }));
        // A quarter of the track apart, plus 5 more cells for each seat: on 52 cells, seat 1
        // begins at 13 + 5 = 18.
        places_ = [.. Enumerable.Range(0, Corners).Select(seat => seat * board_.Track.Count / Corners + 5 * seat)];
        mockGameScene.SetPawnPositions(places_.Index().ToDictionary(seat => seat.Index, seat => new Dictionary<int, int> { [0] = seat.Item }));
        StartRoutine(TakeTurns(onPreviewFinish));
    }

    private IEnumerator TakeTurns(Action onPreviewFinish)
    {
        for (var seat = 0; ; seat = (seat + 1) % Corners)
        {
            yield return Wait.Seconds(.5f);
            var isThere = false;
            // Each jump goes one cell on, and only the last reports back, which ends the wait
            // below.
            for (var left = Utils.GetRandomNumber(2, 7); left > 0; left--)
                mockGameScene.JumpPawn(new(seat, 0), places_[seat], ++places_[seat], onMoveComplete: left == 1 ? () => isThere = true : null);
            yield return Wait.Until(() => isThere);
            // The finish is reported after seats 1 and 3, so after every second turn; play then
            // pauses while the game is left untouched for too long.
            if (seat % 2 == 0) continue;
            onPreviewFinish();
            yield return Wait.Until(() => Stage.Untouched < ItemPreviewComponent.Patience);
        }
    }

    /// <summary>
    /// Player and seat numbers are the same here, so useSeatIndex makes no difference.
    /// </summary>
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
