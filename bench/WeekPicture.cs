/*
 * Draws five charts and a legend into one image, in a grid of three columns and two rows, and
 * writes it to disk. Save turns the days into one set of numbers per chart, indexed by kind of
 * player, then day, then low, middle and high value. Draw picks the scale and draws in the
 * coordinates of a single cell, since Save has moved the canvas to that cell beforehand. The sixth
 * cell, which no chart takes, holds the legend.
 */
using System.Globalization;
using SkiaSharp;

/// <summary>One small chart for each thing that players have, by day and kind of player.</summary>
public static class WeekPicture
{
    private const int Width = 420, Height = 300, Left = 62, Top = 52, Right = 18, Bottom = 34;
    private static readonly SKColor paper_ = SKColor.Parse("#FFF8EC"), ink_ = SKColor.Parse("#4A3B5C"), faint_ = SKColor.Parse("#E6DACB");
    /// <summary>
    /// Indexed by kind of player, here and in the legend, so there can be no more kinds than
    /// colours.
    /// </summary>
    private static readonly SKColor[] colours_ = [SKColor.Parse("#3E8FD0"), SKColor.Parse("#3DA35D"), SKColor.Parse("#E2574C")];

    public static void Save(string path, string[] names, List<WeekDay[]> days)
    {
        (string Title, Func<WeekDay, double[]> What)[] charts =
        [
            ("Coins", day => day.Coins), ("Cash", day => day.Cash), ("Level", day => day.Levels), ("Things owned", day => day.Things),
            ("Chests opened", day => day.Chests),
        ];
        using var surface = SKSurface.Create(new SKImageInfo(Width * 3, Height * 2));
        var canvas = surface.Canvas;
        canvas.Clear(paper_);
        for (var i = 0; i < charts.Length; i++)
        {
            // Restoring the canvas after each chart keeps the shifts from adding up. Chart 4 goes
            // to column 1 of row 1, counted from zero.
            using (new SKAutoCanvasRestore(canvas))
            {
                canvas.Translate(Width * (i % 3), Height * (i / 3));
                Draw(canvas, charts[i].Title, [.. names.Select((_, kind) => days.Select(day => charts[i].What(day[kind])).ToArray())]);
            }
        }
        for (var kind = 0; kind < names.Length; kind++)
        {
            Text(canvas, names[kind], Width * 2 + Left + 26, Height + Top + 30 + 34 * kind, 20, colours_[kind]);
            using var paint = new SKPaint { Color = colours_[kind], StrokeWidth = 4 };
            canvas.DrawLine(Width * 2 + Left - 6, Height + Top + 23 + 34 * kind, Width * 2 + Left + 16, Height + Top + 23 + 34 * kind, paint);
        }
        Text(canvas, "The line is the middle player;", Width * 2 + Left - 6, Height + Top + 150, 15, ink_);
        Text(canvas, "a tenth have less than the shade, a tenth more.", Width * 2 + Left - 6, Height + Top + 172, 15, ink_);
        using var file = File.Create(path);
        // The ending is compared with its case, so ".WEBP" gives a PNG.
        surface.Snapshot().Encode(path.EndsWith(".webp", StringComparison.Ordinal) ? SKEncodedImageFormat.Webp : SKEncodedImageFormat.Png, 90).SaveTo(file);
    }

    private static void Draw(SKCanvas canvas, string title, double[][][] lines)
    {
        var most = lines.SelectMany(line => line).Max(spread => spread[2]);
        // The largest power of ten that isn't above the highest value. At least 1 goes into the
        // logarithm, so a chart of zeros has a step too.
        var step = Math.Pow(10, Math.Floor(Math.Log10(Math.Max(1, most))));
        // Keeps the number of grid lines small: 730 begins with 100, is 7.3 of those and gets
        // steps of 200, while 1500 begins with 1000, is 1.5 of those and gets 500.
        step = most / step > 5 ? step * 2 : most / step > 2 ? step : step / 2;
        // Rounds up to a whole step, so 730 ends at 800. At least one step is kept, or Y would
        // divide by zero when all values are zero.
        var top = Math.Max(1, Math.Ceiling(most / step)) * step;
        float X(int day) => Left + (float)day / (lines[0].Length - 1) * (Width - Left - Right);
        float Y(double value) => Height - Bottom - (float)(value / top) * (Height - Top - Bottom);
        Text(canvas, title, Left - 6, Top - 20, 20, ink_);
        using var grid = new SKPaint { Color = faint_, StrokeWidth = 1 };
        for (var value = 0.0; value <= top; value += step)
        {
            canvas.DrawLine(Left, Y(value), Width - Right, Y(value), grid);
            Text(canvas, value.ToString("#,0.#", CultureInfo.InvariantCulture), Left - 8, Y(value) + 5, 13, ink_, SKTextAlign.Right);
        }
        for (var day = 0; day < lines[0].Length; day++) Text(canvas, $"{day + 1}", X(day), Height - Bottom + 20, 13, ink_, SKTextAlign.Center);
        for (var kind = 0; kind < lines.Length; kind++)
        {
            using var shade = new SKPaint { Color = colours_[kind].WithAlpha(40), IsAntialias = true };
            using var line = new SKPaint { Color = colours_[kind], StrokeWidth = 3, IsStroke = true, IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
            var days = lines[kind];
            // Goes along the low values and back along the high ones, which makes a ring around
            // the band between them.
            canvas.DrawPath(Path([.. days.Select((day, i) => new SKPoint(X(i), Y(day[0]))), .. days.Select((day, i) => new SKPoint(X(i), Y(day[2]))).Reverse()]), shade);
            canvas.DrawPath(Path([.. days.Select((day, i) => new SKPoint(X(i), Y(day[1])))]), line);
        }
    }

    private static SKPath Path(SKPoint[] points)
    {
        using var path = new SKPathBuilder();
        // Left open for the middle line, which would otherwise run back to its first day. Filling
        // closes the shade's outline by itself.
        path.AddPoly(points, false);
        return path.Detach();
    }

    private static void Text(SKCanvas canvas, string text, float x, float y, float size, SKColor colour, SKTextAlign align = SKTextAlign.Left)
    {
        using var font = new SKFont(SKTypeface.Default, size);
        using var paint = new SKPaint { Color = colour, IsAntialias = true };
        canvas.DrawText(text, x, y, align, font, paint);
    }
}
