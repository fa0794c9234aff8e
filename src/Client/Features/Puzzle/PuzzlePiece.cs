using SkiaSharp;

namespace Duzu;

/// <summary>A piece that covers its part of a picture. Its knobs reach into its neighbours, and theirs into it.</summary>
public sealed class PuzzlePiece : Graphic
{
    /// <summary>Of its side.</summary>
    private const float Knob = .22f;
    private static readonly SKColor[] faces_ = [new(0xFF, 0xEC, 0xC8), new(0xF6, 0xD3, 0x9B)];
    private static readonly SKColor edge_ = new(0xB9, 0x77, 0x3F);

    private SKPath? outline_;
    private SKSize size_;
    /// <summary>Above, right, below, left: 0 at the picture's edge, 1 for a knob, -1 for the neighbour's.</summary>
    private int[] sides_ = [0, 0, 0, 0];
    private int face_;

    /// <summary>Every other piece has its knobs at the sides, the others above and below.</summary>
    public void Shape(int row, int column, int rows, int columns)
    {
        face_ = (row + column) % 2;
        var (across, down) = face_ == 0 ? (1, -1) : (-1, 1);
        sides_ = [row == 0 ? 0 : down, column == columns - 1 ? 0 : across, row == rows - 1 ? 0 : down, column == 0 ? 0 : across];
        size_ = default;
        Changed();
    }

    protected override float Overflow => Knob * Math.Max(Frame.Width, Frame.Height) + 4;
    protected override bool IsCostly => true;

    protected override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        if (outline_ == null || size_ != rect.Size) (outline_, size_) = (Outline(rect), rect.Size);
        using var brush = new SKPaint { IsAntialias = true, Color = Faded(faces_[face_], opacity) };
        canvas.DrawPath(outline_, brush);
        (brush.Style, brush.StrokeWidth, brush.Color) = (SKPaintStyle.Stroke, Math.Max(3, rect.Width / 60), Faded(edge_, opacity));
        canvas.DrawPath(outline_, brush);
    }

    private SKPath Outline(SKRect rect)
    {
        SKPoint[] corners = [new(rect.Left, rect.Top), new(rect.Right, rect.Top), new(rect.Right, rect.Bottom), new(rect.Left, rect.Bottom)];
        using var path = new SKPathBuilder();
        path.MoveTo(corners[0]);
        for (var side = 0; side < 4; side++) AddSide(path, corners[side], corners[(side + 1) % 4], sides_[side] * Knob);
        path.Close();
        return path.Detach();
    }

    /// <param name="height">Of the knob; below 0 for a hole, 0 for a straight side.</param>
    private static void AddSide(SKPathBuilder path, SKPoint from, SKPoint to, float height)
    {
        var along = to - from;
        // Clockwise, what lies to the left is outside.
        SKPoint At(float x, float y) => new(from.X + along.X * x + along.Y * y * height, from.Y + along.Y * x - along.X * y * height);
        if (height != 0)
        {
            path.LineTo(At(.36f, 0));
            path.CubicTo(At(.43f, 0), At(.41f, .22f), At(.37f, .4f));
            path.CubicTo(At(.3f, .72f), At(.39f, 1), At(.5f, 1));
            path.CubicTo(At(.61f, 1), At(.7f, .72f), At(.63f, .4f));
            path.CubicTo(At(.59f, .22f), At(.57f, 0), At(.64f, 0));
        }
        path.LineTo(to);
    }
}
