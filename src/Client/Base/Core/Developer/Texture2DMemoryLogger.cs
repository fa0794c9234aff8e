using System.Globalization;

namespace Duzu;

/// <summary>Tells developers which pictures are shown, and how much memory they take.</summary>
internal static class Texture2DMemoryLogger
{
    /// <returns>The number of pictures and their memory in all. The log has each picture.</returns>
    public static string Write()
    {
        var shown = Engine.Art.Shown.Select(picture => (picture.Path, picture.Width, picture.Height, Size: picture.Width * picture.Height * 4 / 1024f))
            .OrderBy(picture => picture.Path, StringComparer.Ordinal).ToArray();
        foreach (var (path, width, height, size) in shown)
            TWLogger.Log(string.Create(CultureInfo.InvariantCulture, $"{path} | {width}x{height} | {size:F2} KB"));
        return string.Create(CultureInfo.InvariantCulture, $"{shown.Length} pictures, {shown.Sum(picture => picture.Size) / 1024:F1} MB");
    }
}
