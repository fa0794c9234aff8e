namespace Duzu;

public static partial class ConstantsDuzu
{
    private const int MostPawns = 12, MostHighlighted = 7;

    // Where each pawn of a stack stands: offset from the cell's centre, in cells, and scale.
    private static readonly (double X, double Y, double Scale)[][] stacks_ =
    [
        [(0, 0, 1)],
        [(-.15, .25, .7), (.135, -.2, .7)],
        [(-.15, .25, .6), (.225, -.2, .6), (-.15, -.2, .6)],
        [(-.15, .25, .5), (.225, -.2, .5), (-.15, -.2, .5), (.225, .25, .5)],
        .. Enumerable.Range(5, MostPawns - 4).Select(Grid),
    ];

    // The pawn that can move stands in front, the others small around it.
    private static readonly (double X, double Y, double Scale)[][] highlights_ =
    [
        [(0, 0, 1)],
        [(.1126, -.2, .8), (-.27, .18, .4)],
        [(.1126, -.2, .8), (0, .36, .4), (-.27, .135, .4)],
        [(.1126, -.2, .7), (-.315, .225, .3), (0, .225, .3), (-.315, -.225, .3)],
        .. Enumerable.Range(5, MostHighlighted - 4).Select(count => new[]
        {
            (.1126, -.2, .7), (-.315, .3, .3), (-.1, .3, .3), (-.315, -.225, .3), (.115, .3, .3), (-.315, .04, .3), (.33, .3, .3),
        }[..count]),
    ];

    private static readonly (double X, double Y, double Scale)[] aboveEachOther_ = [(0, .3, .7), (0, -.3, .7)];

    /// <summary>
    /// The place and the size of each pawn in a stack, as {"p": {"x", "y"}, "s"}: first by the number of pawns, then by the pawn's place in the stack.
    /// </summary>
    public static readonly JSONNode PawnStackConfig = Stacks(stacks_);
    public static readonly JSONNode PawnStackConfig_Parcheesi = Stacks([[(0, 0, .85)], aboveEachOther_, .. stacks_[2..]]);
    public static readonly JSONNode HighlightStackConfig = Stacks(highlights_);
    public static readonly JSONNode HighlightStackConfig_Parcheesi = Stacks([[(0, 0, 1)], aboveEachOther_, .. highlights_[2..]]);

    /// <summary>Places in three rows; the more pawns, the smaller.</summary>
    private static (double, double, double)[] Grid(int count)
    {
        double[] rows = [.22, 0, -.23];
        var columns = (count + 2) / 3;
        var scale = .5 - .15 * (count - 5) / (MostPawns - 5);
        return [.. Enumerable.Range(0, count).Select(i =>
        {
            var inRow = Math.Min(columns, count - i / columns * columns);
            var x = inRow == 1 ? 0 : -.27 + .54 * (i % columns) / (inRow - 1);
            return (Math.Round(x, 3), rows[i / columns], Math.Round(scale, 3));
        })];
    }

    private static JSONNode Stacks((double X, double Y, double Scale)[][] stacks)
    {
        var all = JSONNode.Object();
        foreach (var stack in stacks)
        {
            var places = all[$"{stack.Length}"] = JSONNode.Object();
            for (var i = 0; i < stack.Length; i++)
            {
                var place = places[$"{i + 1}"] = JSONNode.Object();
                place["p"] = JSONNode.Object();
                place["p"]["x"] = stack[i].X;
                place["p"]["y"] = stack[i].Y;
                place["s"] = stack[i].Scale;
            }
        }
        return all;
    }
}
