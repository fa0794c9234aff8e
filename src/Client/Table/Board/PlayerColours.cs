using SkiaSharp;

namespace Duzu;

/// <summary>The pure colours by which a match tells its players apart, and how the board shows them.</summary>
public static class PlayerColours
{
    public static readonly SKColor Grey = new(128, 128, 128);

    /// <summary>The name of a player's colour in those of pictures: "red", "green", "yellow" or "blue"; empty for any other colour.</summary>
    public static string NameOf(SKColor colour) => Utils.GetColorString(colour, "");
}

/// <summary>The colours of home bases and home lanes.</summary>
public static class PlayerColor
{
    public static readonly SKColor RED = new(211, 50, 48), GREEN = new(35, 151, 70), BLUE = new(43, 145, 214), YELLOW = new(246, 197, 0);
}

/// <summary>The colours of cells, and of the arrows into the lanes.</summary>
public static class PlayerCellColor
{
    public static readonly SKColor RED = PlayerColor.RED, GREEN = PlayerColor.GREEN, BLUE = PlayerColor.BLUE, YELLOW = PlayerColor.YELLOW;
}
