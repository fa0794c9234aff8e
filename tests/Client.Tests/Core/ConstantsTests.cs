/*
 * Checks that tables in ConstantsDuzu agree with themselves: the two position maps undo each
 * other, and the stack layouts keep pawns apart. The data is static, so no stage is needed.
 */
namespace Duzu.Tests;

public sealed class ConstantsTests
{
    [Fact]
    public void Rush_cells_convert_both_ways()
    {
        Assert.Equal(50, ConstantsDuzu.ServerPosToBoardPosMap.Count);
        Assert.All(ConstantsDuzu.ServerPosToBoardPosMap, cell => Assert.Equal(cell.Key, ConstantsDuzu.BoardToServerPosMap[cell.Value]));
        // The server positions run from -2 to 47, 50 in all, without a gap.
        Assert.Equal(Enumerable.Range(-2, 50), ConstantsDuzu.BoardToServerPosMap.Keys);
        Assert.DoesNotContain(ConstantsDuzu.ServerPosToBoardPosMap.Keys, k => k is 0 or 1 or >= 10 and <= 14 or >= 49 and <= 52 or 57 or 62 or 64);
    }

    [Fact]
    public void Every_stack_keeps_its_pawns_apart_and_within_the_cell()
    {
        foreach (var stacks in new[]
        {
            ConstantsDuzu.PawnStackConfig, ConstantsDuzu.PawnStackConfig_Parcheesi, ConstantsDuzu.HighlightStackConfig,
            ConstantsDuzu.HighlightStackConfig_Parcheesi,
        })
            foreach (var (count, stack) in stacks.Entries)
            {
                // Each key is the number of pawns as text, and its entry holds that many places:
                // "p" is the offset, "s" the scale. Offsets stay below half a cell in both
                // directions.
                var places = stack.Entries.Select(p => (X: p.Value["p"]["x"].Float, Y: p.Value["p"]["y"].Float, Scale: p.Value["s"].Float)).ToArray();
                Assert.Equal(int.Parse(count), places.Distinct().Count());
                Assert.All(places, p => Assert.True(Math.Abs(p.X) < .5f && Math.Abs(p.Y) < .5f && p.Scale is > .2f and <= 1));
            }
        Assert.Equal(.225f, ConstantsDuzu.PawnStackConfig["3"]["2"]["p"]["x"].Float);
        Assert.Equal((12, 7), (ConstantsDuzu.PawnStackConfig.Count, ConstantsDuzu.HighlightStackConfig.Count));
    }
}
