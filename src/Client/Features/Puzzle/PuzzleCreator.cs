using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Duzu;

/// <summary>The way pictures are cut into pieces: it comes with the event's pictures.</summary>
public sealed class PuzzleAsset
{
    /// <summary>How far one piece reaches into the next.</summary>
    public float seamOverlap;
    public PuzzleSetConfig[] puzzleSets = [];

    /// <summary>Finds the cut for a number of rows and columns; false when there is none.</summary>
    public bool TryGetGridLayoutConfig(int rows, int columns, [NotNullWhen(true)] out PuzzleSetConfig? config) =>
        (config = Array.Find(puzzleSets, set => set.row == rows && set.col == columns && set.pieceConfigs.Length == rows * columns)) != null;
}

public sealed class PuzzleSetConfig
{
    public string puzzleSetId = "";
    public int row, col;
    /// <summary>The scale of the price that stands on a piece.</summary>
    public float tokenScale = 1;
    /// <summary>The scale of the animation with which a piece goes.</summary>
    public float animationScale = 1;
    /// <summary>The pieces, row by row.</summary>
    public PuzzlePieceSlotConfig[] pieceConfigs = [];
}

/// <summary>One piece, and the outline that stays when it has gone.</summary>
public sealed class PuzzlePieceSlotConfig
{
    public int pieceId;
    /// <summary>Names of pictures.</summary>
    public string filledSpriteId = "", borderSpriteId = "";
    /// <summary>The outline's rotation, in degrees.</summary>
    public int rotation;
}

/// <summary>Lays the pieces over a picture, edge to edge. Each is as large as it was drawn, and all of them together fill their box.</summary>
public sealed class PuzzleCreator : Component
{
    [Bound] private Picture pieceBorder = null!, piece = null!;
    private readonly List<Picture> pieces_ = [], piecesBorder = [];

    /// <summary>The pieces row by row; empty without an <see cref="Initialize"/>.</summary>
    public IReadOnlyList<Picture> Pieces => pieces_;

    public void Initialize(PuzzleSetConfig config, float seamOverlap, Func<string, string?> artOf)
    {
        Clear();
        foreach (var (i, slot) in config.pieceConfigs.Index()) piecesBorder.Add(Create(pieceBorder, $"PieceBorder_{i + 1}", slot.borderSpriteId));
        foreach (var (i, slot) in config.pieceConfigs.Index()) pieces_.Add(Create(piece, $"Piece_{i + 1}", slot.filledSpriteId));
        ApplyFit(ApplyLayout(config, seamOverlap));

        Picture Create(Picture template, string name, string sprite)
        {
            var picture = Views.Copy(template, Object);
            (picture.Object.Name, picture.Art) = (name, artOf(sprite) ?? "");
            picture.SetNativeSize();
            return picture;
        }
    }

    public void Clear()
    {
        foreach (var picture in pieces_.Concat(piecesBorder)) picture.Object.Destroy();
        pieces_.Clear();
        piecesBorder.Clear();
    }

    /// <returns>The size of all pieces together.</returns>
    private Vector2 ApplyLayout(PuzzleSetConfig config, float seamOverlap)
    {
        var (sizes, corners) = (new Vector2[pieces_.Count], new Vector2[pieces_.Count]);
        for (var i = 0; i < pieces_.Count; i++)
        {
            sizes[i] = pieces_[i].NativeSize is var filled && filled != default
                ? filled
                : GetVisualSize(piecesBorder[i].NativeSize, config.pieceConfigs[i].rotation);
            corners[i] = new(i % config.col == 0 ? 0 : corners[i - 1].X + sizes[i - 1].X - seamOverlap,
                i < config.col ? 0 : corners[i - config.col].Y + sizes[i - config.col].Y - seamOverlap);
        }
        var all = new Vector2(corners.Zip(sizes, (corner, size) => corner.X + size.X).Max(), corners.Zip(sizes, (corner, size) => corner.Y + size.Y).Max());
        for (var i = 0; i < pieces_.Count; i++)
        {
            var middle = corners[i] + sizes[i] / 2 - all / 2;
            pieces_[i].Frame.AnchoredPosition = piecesBorder[i].Frame.AnchoredPosition = middle with { Y = -middle.Y };
            piecesBorder[i].Frame.Rotation = config.pieceConfigs[i].rotation;
        }
        return all;
    }

    private static Vector2 GetVisualSize(Vector2 nativeSize, int rotation) => rotation % 180 == 0 ? nativeSize : new(nativeSize.Y, nativeSize.X);

    private void ApplyFit(Vector2 layout) => Frame.Scale = layout.X > 0 && layout.Y > 0 && Frame.Size is { X: > 0, Y: > 0 } box ? box / layout : Vector2.One;
}
