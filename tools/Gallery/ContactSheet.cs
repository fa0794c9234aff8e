/*
 * Lays all SVG pictures whose path matches a pattern onto a grid and saves it as one PNG. Write
 * selects and encodes, while Draw sizes the sheet and gives each picture a cell with its name
 * beneath. A picture that can't be loaded keeps its cell and says so in its name, so one bad
 * drawing doesn't stop the sheet.
 */
using System.IO.Enumeration;
using SkiaSharp;
using Svg.Skia;

namespace Gallery;

/// <summary>Draws every picture there is, with its name, onto one PNG: the way to judge whether pieces belong together.</summary>
public static class ContactSheet
{
    private const int Columns = 12;
    private const int Cell = 150;
    private const int Label = 34;
    private const int Margin = 24;

    /// <param name="dusk">Whether plum lies behind the pieces instead of wood: for lights, white pieces and whatever lies on the backdrop.</param>
    public static void Write(string pngFile, string search = "*", bool dusk = false)
    {
        // The pattern is matched against the whole path without regard to case, and its star also
        // spans slashes, so "*" takes in subfolders.
        using var picture = Draw([.. Resources.List("Art", ".svg").Where(path => FileSystemName.MatchesSimpleExpression("Art/" + search, path))], dusk);
        using var data = picture.Encode(SKEncodedImageFormat.Png, 90);
        using var output = File.Create(pngFile);
        data.SaveTo(output);
    }

    private static SKImage Draw(string[] pictures, bool dusk)
    {
        // Rounds up: 13 pictures give (13 + 11) / 12 = 2 rows. Without any pictures one empty row
        // remains, so the surface still has room.
        var rows = Math.Max(1, (pictures.Length + Columns - 1) / Columns);
        using var surface = SKSurface.Create(new SKImageInfo(Columns * Cell + 2 * Margin, rows * (Cell + Label) + 2 * Margin));
        var canvas = surface.Canvas;
        canvas.Clear(SKColor.Parse(dusk ? "#4A1A40" : "#E7C18B"));
        using var ink = new SKPaint { Color = SKColor.Parse(dusk ? "#FFF9EC" : "#3B1631"), IsAntialias = true };

        for (var i = 0; i < pictures.Length; i++)
        {
            var left = Margin + i % Columns * Cell;
            var top = Margin + i / Columns * (Cell + Label);
            var name = pictures[i]["Art/".Length..];
            using var svg = new SKSvg();
            if (svg.Load(Resources.Find(pictures[i], ".svg")!) is { } drawing)
                DrawFitted(canvas, drawing, SKRect.Create(left + 8, top, Cell - 16, Cell - 8));
            else
                name = "cannot be read: " + name;
            DrawName(canvas, name, left + Cell / 2f, top + Cell + 12, ink);
        }
        return surface.Snapshot();
    }

    private static void DrawName(SKCanvas canvas, string name, float x, float y, SKPaint ink)
    {
        using var font = new SKFont(SKTypeface.Default, 13);
        var width = font.MeasureText(name);
        // Text width grows with font size, so a name 288 wide is drawn at 13 * 144 / 288 = 6.5.
        if (width > Cell - 6) font.Size *= (Cell - 6) / width;
        canvas.DrawText(name, x, y, SKTextAlign.Center, font, ink);
    }

    private static void DrawFitted(SKCanvas canvas, SKPicture drawing, SKRect place)
    {
        var size = drawing.CullRect;
        var scale = Math.Min(place.Width / size.Width, place.Height / size.Height);
        canvas.Save();
        // Moves before scaling, so the offset is in the sheet's units. Using the middle of the
        // drawing also centres one whose bounds don't begin at zero.
        canvas.Translate(place.MidX - size.MidX * scale, place.MidY - size.MidY * scale);
        canvas.Scale(scale);
        canvas.ClipRect(size);
        canvas.DrawPicture(drawing);
        canvas.Restore();
    }
}
