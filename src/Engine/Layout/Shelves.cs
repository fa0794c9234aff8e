/*
 * Fills columns from the top down and starts a new one to the right when the next child would pass
 * the lower edge. Spots works out the places for both Measure and Arrange, from preferred sizes
 * and the present Frame.Height, so even the measured width depends on the height.
 */
using System.Numerics;

namespace Engine;

/// <summary>Children from left to right; low ones stand below one another while there is room.</summary>
public class Shelves : LayoutGroup
{
    private Vector2 spacing_;

    public Vector2 Spacing { get => spacing_; set => Set(ref spacing_, value); }

    private IEnumerable<(SceneObject Item, Vector2 Start, Vector2 Size)> Spots()
    {
        var room = Frame.Height - Both(Padding, 1);
        var at = Vector2.Zero;
        var column = 0f;
        foreach (var item in Items)
        {
            var size = new Vector2(Wish(item, 0).Preferred, Wish(item, 1).Preferred);
            // The first child of a column stays even if it is too tall; otherwise it would leave
            // an empty column behind.
            if (at.Y > 0 && at.Y + size.Y > room + .01f) (at, column) = (new(at.X + column + spacing_.X, 0), 0);
            yield return (item, at, size);
            at.Y += size.Y + spacing_.Y;
            column = Math.Max(column, size.X);
        }
    }

    private float Used(int axis) => Spots().Select(spot => Extent.Of(spot.Start + spot.Size, axis)).DefaultIfEmpty().Max();

    internal override Extent Measure(int axis)
    {
        var length = Used(axis) + Both(Padding, axis);
        return new(length, length, 0);
    }

    protected override void Arrange(int axis)
    {
        var point = Align.Point();
        // The block of columns is aligned as a whole.
        var start = Start(Padding, axis) + (Extent.Of(Frame.Size, axis) - Both(Padding, axis) - Used(axis)) * (axis == 0 ? point.X : 1 - point.Y);
        foreach (var (item, at, size) in Spots().ToArray()) Place(item, axis, start + Extent.Of(at, axis), Extent.Of(size, axis));
    }
}
