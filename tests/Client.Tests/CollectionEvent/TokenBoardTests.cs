/*
 * Empties token boards wave by wave for four rules and 50 random seeds each, until 20 tokens have
 * lain there.
 */
using Duzu.Backend.CollectionEvent;

namespace Duzu.Tests;

public sealed class TokenBoardTests
{
    [Theory, InlineData(RuleType.CLASSIC), InlineData(RuleType.BOLT), InlineData(RuleType.RUSH), InlineData(RuleType.DASH_DEATH)]
    public void Every_wave_is_as_far_from_each_player_and_leaves_stars_and_pawns_alone(RuleType rule)
    {
        for (var seed = 0; seed < 50; seed++)
        {
            var room = new Table(rule, [0, 1, 2, 3]).Place(0, 3, 4, 20, 21).Room;
            var board = new TokenBoard(room, 5, new Random(seed));
            for (var laid = 0; laid < 20;)
            {
                var cells = board.Cells.Select(room.ConvertToActualCellIndex).Order().ToArray();
                laid += cells.Length;
                var quarter = room.StartIndexes[1] - room.StartIndexes[0];
                // Turned by a quarter of the round, the sorted cells must stay the same. A token
                // at cell c thus needs others at c + quarter, c + 2 * quarter and c + 3 * quarter,
                // or one player would have a shorter way.
                Assert.Equal(cells, cells.Select(cell => (cell + quarter) % (4 * quarter)).Order());
                Assert.DoesNotContain(cells, room.IsLocationASafeZone);
                Assert.Empty(cells.Intersect([3, 4, 20, 21]));
                foreach (var cell in cells) Assert.True(board.Take(cell));
                Assert.Equal(laid < 20, board.Lay());
            }
            Assert.Equal(0, board.Left);
        }
    }
}
