using SkiaSharp;

namespace Duzu;

/// <summary>What a board's view is made of. The four of each kind stand in the order of the corners: clockwise from the lower left.</summary>
public sealed class BoardComponents : Component
{
    public RuleType BoardType { get; set; }
    /// <summary>Its cells are the track and the home lanes.</summary>
    [Bound] public SceneObject BoardTiles = null!;
    public SceneObject[] HomeTiles = [];
    public SceneObject[] ClassicArrows = [];
    /// <summary>What the field lies on; other boards have other ones.</summary>
    public Picture? Tray;
    /// <summary>The middle, painted for the colour in the first corner.</summary>
    public Picture? Middle;
    public SKColor PlayerNameColor { get; set; } = SKColors.White;
    public SKColor OtherTextsForPlayerColor { get; set; } = SKColors.White;
    public string bottomBarHexColorCode { get; set; } = "";
}
