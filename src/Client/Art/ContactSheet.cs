/*
 * Collects the SVG files of a folder and its subfolders, lays them out in rows of twelve and
 * writes the sheet as a PNG. Write finds and sorts the files and saves the result; Draw gives each
 * file a cell with its name below, and DrawFitted scales a drawing into its cell.
 */
using SkiaSharp;
using Svg.Skia;

namespace Duzu.Art;

/// <summary>Draws every picture of a folder, with its name, onto one PNG: the way to judge whether pieces belong together.</summary>
public static class ContactSheet
{
    const int Columns = 12;
    const int Cell = 150;
    const int Label = 34;
    const int Margin = 24;

    public static void Write(string folder, string pngFile, string search = "*")
    {
        var files = Directory.GetFiles(folder, search + ".svg", SearchOption.AllDirectories);
        // The file system promises no order; an ordinal sort gives the same sheet under any
        // culture.
        Array.Sort(files, StringComparer.Ordinal);
        using var picture = Draw(folder, files);
        using var data = picture.Encode(SKEncodedImageFormat.Png, 90);
        using var output = File.Create(pngFile);
        data.SaveTo(output);
    }

    static SKImage Draw(string folder, string[] files)
    {
        // Rounds up: 13 files give 24 / 12 = 2 rows. An empty folder still gets one, so the sheet
        // keeps a cell's height.
        var rows = Math.Max(1, (files.Length + Columns - 1) / Columns);
        var info = new SKImageInfo(Columns * Cell + 2 * Margin, rows * (Cell + Label) + 2 * Margin);
        using var surface = SKSurface.Create(info);
        var canvas = surface.Canvas;
        canvas.Clear(new SKColor(0xE7, 0xC1, 0x8B));
        using var ink = new SKPaint { Color = new SKColor(0x3B, 0x16, 0x31), IsAntialias = true };
        using var font = new SKFont(SKTypeface.Default, 13);

        for (var i = 0; i < files.Length; i++)
        {
            var left = Margin + i % Columns * Cell;
            var top = Margin + i / Columns * (Cell + Label);
            var name = Path.ChangeExtension(Path.GetRelativePath(folder, files[i]), null);
            using var svg = new SKSvg();
            // A file without a drawing keeps its cell, and its label says so.
            if (svg.Load(files[i]) is { } drawing)
                DrawFitted(canvas, drawing, SKRect.Create(left + 8, top, Cell - 16, Cell - 8));
            else
                name = "cannot be read: " + name;
            canvas.DrawText(name, left + Cell / 2f, top + Cell + 12, SKTextAlign.Center, font, ink);
        }
        return surface.Snapshot();
    }

    static void DrawFitted(SKCanvas canvas, SKPicture drawing, SKRect place)
    {
        var size = drawing.CullRect;
        // The smaller ratio keeps the proportions: a 512 x 512 drawing in the 134 x 142 place
        // becomes 134 x 134.
        var scale = Math.Min(place.Width / size.Width, place.Height / size.Height);
        canvas.Save();
        // Matching the middles also centres drawings whose bounds don't start at zero.
        canvas.Translate(place.MidX - size.MidX * scale, place.MidY - size.MidY * scale);
        canvas.Scale(scale);
        // Clipped in the drawing's own units, after scaling, so nothing spills into neighbouring
        // cells.
        canvas.ClipRect(size);
        canvas.DrawPicture(drawing);
        canvas.Restore();
    }
}
