/*
 * Checks where boards put their cells, how cell numbers lead to them, and how pawns share one.
 * Build sets up a real board for a seat, with SeatedAt standing in for the game, and Place
 * measures a cell from the middle of the tiles. The expected numbers are therefore offsets in
 * board units, with the local player's corner below the middle. The stacking test needs no board
 * and asks PawnStacks directly.
 */
using System.Numerics;
using SkiaSharp;

namespace Duzu.Tests;

public sealed class BoardGeometryTests : ClientWorld
{
    /// <summary>A table as it looks from one seat; the colours go round with the corners.</summary>
    private sealed class SeatedAt(int shift) : IGameControllerToBoard
    {
        /// <summary>
        /// Turns player numbers so that the local player gets seat 0: with shift 1, player 1 gives
        /// 4 % 4 = 0 and player 0 gives 3. Adding 4 keeps the remainder from being negative, and
        /// -1, no player, passes through.
        /// </summary>
        public int getSeatIndex(int playerIndex) => playerIndex == -1 ? -1 : (playerIndex - shift + 4) % 4;
        public SKColor GetColorOfPlayer(int index, bool useSeatIndex) => ConstantsDuzu.GameColorOrder[useSeatIndex ? getSeatIndex(index) : index];
    }

    /// <summary>
    /// The order matters: the board is initialised before it is turned to the seat and given its
    /// safe cells, and coloured last.
    /// </summary>
    private static T Build<T>(RuleType rule, int seat, params int[] safe) where T : AbstractBoard, new()
    {
        DuzuCache.Init();
        var root = new SceneObject("Board");
        var board = root.AddComponent<T>();
        board.Init(TempController.Instance.GetRuleConfig(rule), new SeatedAt(seat), root);
        board.RearrangeBoard(seat, safe);
        board.UpdateBaseAndArrowWithPlayerColors();
        return board;
    }

    /// <summary>Where a cell is, from the middle of the board.</summary>
    private static Vector2 Place(AbstractBoard board, int cell, int player) =>
        Vector2.Round(board.GetCell(cell, player, 0)!.Frame.Position - board.Object.GetComponentInChildren<BoardComponents>()!.BoardTiles.Frame.Position);

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void The_player_of_this_device_sits_in_the_first_corner(int me)
    {
        // Start cells are 13 apart, so player 2 starts at 27. Home lanes follow the 52 track cells
        // with five numbers each: player 2 has 62 to 66.
        var classic = Build<ClassicBoard>(RuleType.CLASSIC, me, 1, 9);
        // The start cell, the mouth and the end of the lane, the home and a place in the yard.
        Assert.Equal(new(-80, -480), Place(classic, 1 + 13 * me, me));
        Assert.Equal(new(0, -480), Place(classic, 52 + 5 * me, me));
        Assert.Equal(new(0, -160), Place(classic, 56 + 5 * me, me));
        Assert.True(Place(classic, -2, me) is { X: 0, Y: < 0 and > -120 });
        Assert.True(Place(classic, -1, me) is { X: < 0, Y: < 0 });
        // The next player sits clockwise.
        Assert.Equal(new(-480, 80), Place(classic, (1 + 13 * (me + 1)) % 52, (me + 1) % 4));
        // The colours turn with the seats, so the local lane has the first colour whoever plays.
        Assert.Equal(ConstantsDuzu.GameColorOrder[0], classic.GetCellColor(52 + 5 * me));
        Assert.Equal([1, 9], classic.GetSafeTiles().Select(cell => cell.index_));

        // Bolt's track has 36 cells, so starts are 9 apart and lanes begin 3 apart from 36: player
        // 3 starts at 28 and has its lane from 45.
        var bolt = Build<BoltBoard>(RuleType.BOLT, me);
        Assert.Equal(new(-108, -432), Place(bolt, 1 + 9 * me, me));
        Assert.Equal(new(0, -432), Place(bolt, 36 + 3 * me, me));
    }

    [Fact]
    public void Consecutive_cells_of_the_track_are_neighbours()
    {
        foreach (var (board, ring, pitch) in new (AbstractBoard, int, float)[]
        {
            (Build<ClassicBoard>(RuleType.CLASSIC, 2), 52, 80), (Build<BoltBoard>(RuleType.BOLT, 1), 36, 108),
        })
            for (var cell = 0; cell < ring; cell++)
            {
                // The remainder closes the ring, so 51 is compared with 0. The larger of the two
                // axes is measured, which lets a diagonal step of (80, 80) pass as one pitch; the
                // extra 1 allows for rounding in Place.
                var step = Place(board, (cell + 1) % ring, 0) - Place(board, cell, 0);
                // Round the inner corners the track goes on diagonally.
                Assert.True(MathF.Max(MathF.Abs(step.X), MathF.Abs(step.Y)) <= pitch + 1, $"{cell}: {step}");
            }
    }

    [Fact]
    public void Rush_cells_are_found_by_the_numbers_of_the_larger_board()
    {
        // The numbers don't shift by a fixed amount: 2 becomes 0, 53 becomes 35 and 58 becomes 8.
        var rush = Build<RushBoard>(RuleType.RUSH, 0, 2, 58);
        Assert.Equal(0, rush.GetCell(2, 0, 0)!.index_);
        Assert.Equal(35, rush.GetCell(53, 0, 0)!.index_);
        Assert.Null(rush.GetCell(54, 0, 0));
        Assert.Equal([0, 8], rush.GetSafeTiles().Select(cell => cell.index_));
    }

    [Fact]
    public void Cell_numbers_beyond_the_board_find_nothing()
    {
        var classic = Build<ClassicBoard>(RuleType.CLASSIC, 0);
        // The last lane ends at 56 + 5 * 3 = 71, so 72 is the first number beyond the board.
        Assert.Null(classic.GetCell(72, 0, 0));
        Assert.Null(classic.GetCell(-5, 0, 0));
        // A yard has places 0 to 3, so place 4 finds nothing.
        Assert.Null(classic.GetCell(-1, 0, 4));
        Assert.Equal([1, 2, 3], classic.GetNTilesFromBase(3, 0).Select(cell => cell.index_));
        // Player 0's lane is 52 to 56, and its last two come in walking order.
        Assert.Equal([55, 56], classic.GetLastNHomeLaneTiles(2, 0).Select(cell => cell.index_));
    }

    [Fact]
    public void Up_to_seven_pawns_on_a_cell_stand_apart()
    {
        for (var count = 2; count <= 7; count++)
        {
            var places = Enumerable.Range(0, count).Select(slot => PawnStacks.Slot(count, slot, new(80, 80))).ToArray();
            // Rounding makes places less than about a unit apart count as the same, so the pawns
            // must be visibly separate.
            Assert.Equal(count, places.Select(place => Vector2.Round(place.Place)).Distinct().Count());
            // Half of the cell is 40, so a pawn may reach a little over the edge but not into the
            // neighbour's middle.
            Assert.All(places, place => Assert.InRange(place.Place.Length(), 0, 45));
        }
        // There is no arrangement for eight: the slot falls back to the middle of the cell.
        Assert.Equal((default, 1, 0), PawnStacks.Slot(8, 3, new(80, 80)));
    }
}
