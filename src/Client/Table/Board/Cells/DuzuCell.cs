using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>One cell of a board: of the track, of a home lane, in a base, or the home itself. It knows the pawns on it.</summary>
public sealed class DuzuCell : Component
{
    private const float TouchThreshold = 1.0160639f * Board.Unit;
    private const int DepthPerRow = 20;
    private const byte Dimmest = 70;
    private const float Brightest = .85f;

    private string look_ = "";
    private Picture? safeZoneObj;

    public int index_ { get; set; } = -1;
    public bool safeZone_ { get; private set; }
    /// <summary>Depth of the pawns on this cell; some room is left for stacks.</summary>
    public int GlobalZ { get; set; } = DepthPerRow;
    public SKColor savedCellColor { get; private set; } = SKColors.White;
    /// <summary>The lit copy above the cell, while it's highlighted.</summary>
    public SceneObject? HighlightLayer { get; private set; }
    public List<Pawn> pawns_ { get; } = new(16);

    /// <param name="row">The number of the row, counted from the bottom.</param>
    public static int DepthOfRow(int row) => (row + 1) * DepthPerRow;

    private Picture? Sprite => GetComponent<Picture>();

    public void Initialize(int index, bool safeZone, SKColor cellColor)
    {
        (index_, safeZone_) = (index, safeZone);
        SetCellColor(cellColor);
        MakeSafeZone(safeZone, !IsPlain(cellColor));
        StopHighlightAnimation();
    }

    private static bool IsPlain(SKColor cellColor) => cellColor == SKColors.White || cellColor == PlayerColours.Grey;

    /// <summary>Paints a plain cell anew, for another board; cells of a player's colour are the same on all.</summary>
    internal void Repaint()
    {
        if (!IsPlain(savedCellColor)) return;
        Paint(savedCellColor);
        MakeSafeZone(safeZone_, false);
    }

    public void SetCellColor(SKColor cellColor)
    {
        savedCellColor = cellColor;
        Paint(cellColor);
    }

    /// <summary>The shade in which a cell shows a player's colour.</summary>
    public static SKColor getLaneColor(SKColor cellColor) => PlayerColours.NameOf(cellColor) switch
    {
        "red" => PlayerCellColor.RED,
        "green" => PlayerCellColor.GREEN,
        "blue" => PlayerCellColor.BLUE,
        "yellow" => PlayerCellColor.YELLOW,
        _ => cellColor == PlayerColours.Grey ? SKColors.White : cellColor,
    };

    private void Paint(SKColor cellColor)
    {
        if (Sprite is not { } sprite || sprite.Art.Length == 0) return;
        Paint(sprite, cellColor);
        look_ = sprite.Art;
    }

    /// <summary>Paints the cell. The players' colours have pictures of their own; any other tints a white one.</summary>
    public static void Paint(Picture sprite, SKColor cellColor)
    {
        var name = PlayerColours.NameOf(cellColor);
        var isPlain = IsPlain(cellColor);
        sprite.Art = name.Length > 0 ? $"Art/cell-{name}" : isPlain ? ArtOf(sprite, "cell-plain") : "Art/cell-tint";
        sprite.Color = name.Length > 0 || isPlain ? SKColors.White : getLaneColor(cellColor);
    }

    /// <summary>A cell's picture: boards that players collect have their own.</summary>
    private static string ArtOf(Picture sprite, string piece) => sprite.Object.GetComponentInParent<BoardComponents>()?.ArtOf(piece) ?? $"Art/{piece}";

    /// <summary>Puts a star on the cell, where no pawn can be captured, or takes it away.</summary>
    public void MakeSafeZone(bool safeZone, bool colorType)
    {
        if (safeZoneObj.Exists()) safeZoneObj.Object.Destroy();
        safeZoneObj = null;
        if (!safeZone) return;
        safeZoneObj = new SceneObject("Safe", Object).AddComponent<Picture>();
        safeZoneObj.Frame.Stretch();
        safeZoneObj.CatchesPointer = false;
        safeZoneObj.Art = colorType ? $"Art/cell-{PlayerColours.NameOf(savedCellColor)}-start" : ArtOf(safeZoneObj, "cell-safe");
    }

    /// <param name="cellColor">The colour that it shows.</param>
    /// <param name="ignoreLane">False gives the cell its own colour back.</param>
    public void ForceUpdateColor(SKColor cellColor, bool ignoreLane)
    {
        if (Sprite is not { } sprite || look_.Length == 0 && sprite.Art.Length == 0) return;
        if (!ignoreLane) Paint(savedCellColor);
        else if (cellColor == PlayerColours.Grey) sprite.Art = "Art/cell-locked";
        else Paint(cellColor);
    }

    public void StartHighlightAnimation(SKColor highlightColor)
    {
        StopHighlightAnimation();
        // A home has a light of its own; any other cell shines itself.
        var light = Object.Find("Light");
        var copy = (light ?? Object).Copy((light ?? Object).Parent);
        copy.Name = "Highlight";
        copy.GetComponent<DuzuCell>()?.DestroyNow();
        if (copy.GetComponent<Picture>() is not { } picture)
        {
            copy.Destroy();
            return;
        }
        if (light == null) copy.Frame.Position = Frame.Position;
        copy.SetActive(true);
        HighlightLayer = copy;
        if (light == null)
        {
            foreach (var child in copy.Children.ToArray()) child.DestroyNow();
            picture.Art = "Art/cell-tint";
        }
        // What the cell shows is seen through it.
        picture.Color = highlightColor.WithAlpha(Dimmest);
        picture.Fade(Brightest, .5f).Ease(Ease.InOutSine).Yoyo();
    }

    public void StopHighlightAnimation()
    {
        if (!HighlightLayer.Exists()) return;
        Tweens.Kill(HighlightLayer);
        HighlightLayer.Destroy();
        HighlightLayer = null;
    }

    public float GetDistance(Vector2 pos) => Vector2.Distance(Frame.Position, pos);
    /// <summary>How near to the cell a tap counts: newcomers may tap anywhere in the yard.</summary>
    public float GetTouchThreshold() => (index_ == -1 && GameController.Instance.IsLessonLeading() ? 2 : 1) * TouchThreshold * Frame.World.M11;

    public void AddPawn(Pawn pawn) => pawns_.Add(pawn);
    public bool RemovePawn(Pawn pawn) => pawns_.Remove(pawn);
    public int PawnCount() => pawns_.Count;
}
