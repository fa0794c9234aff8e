/*
 * Turns a failure to start into one sentence for the terminal. GameWindow.Run calls CheckDrawing
 * first, so that a missing native library throws before any window exists, and window code throws
 * NoDisplayException with SDL's own error as its message. Explain then serves as the filter of
 * Run's catch: a sentence ends the program with exit code 1, while null lets the exception travel
 * on.
 */
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

internal sealed class NoDisplayException(string reason) : Exception(reason);

/// <summary>Says in one sentence what the machine lacks, and how to get it.</summary>
internal static class MissingParts
{
    /// <summary>Loads the drawing library before anything is shown.</summary>
    public static void CheckDrawing() => new SKPaint().Dispose();

    public static string? Explain(Exception exception, string title)
    {
        // The cause may sit deep inside: a library that fails to load in a static constructor
        // arrives wrapped in a TypeInitializationException.
        for (var inner = exception; inner != null; inner = inner.InnerException)
            switch (inner)
            {
                // The order of the cases counts, from narrow to broad: the plain
                // NoDisplayException and DllNotFoundException cases would swallow the ones above
                // them.
                case NoDisplayException when OperatingSystem.IsLinux() && Display.Length == 0:
                    return $"{title} needs a screen to open its window on; {WithoutOne}";
                case NoDisplayException when OperatingSystem.IsLinux()
                    && !Has("libX11.so.6", "libXext.so.6", "libXcursor.so.1", "libXi.so.6", "libXrandr.so.2"):
                    return $"{title} needs the desktop's libraries: sudo apt install libx11-6 libxext6 libxcursor1 libxi6 libxrandr2 "
                        + "(or your system's packages of that name)";
                case NoDisplayException when OperatingSystem.IsLinux():
                    return $"{title} can't open a window on the screen '{Display}' ({inner.Message}); {WithoutOne}";
                case NoDisplayException:
                    return $"{title} could not open a window: {inner.Message}";
                case DllNotFoundException when OperatingSystem.IsLinux() && !Has("libfontconfig.so.1"):
                    return $"{title} needs fontconfig: sudo apt install libfontconfig1 (or your system's package of that name)";
                case DllNotFoundException:
                    return $"{title} lacks a system library: {inner.Message.Split('\n')[0]}";
            }
        return null;
    }

    private const string WithoutOne = "without a desktop, start it on a virtual screen (sudo apt install xvfb): xvfb-run -s '-screen 0 720x1280x24' COMMAND";

    private static string Display =>
        string.Join(' ', new[] { "WAYLAND_DISPLAY", "DISPLAY" }.Select(Environment.GetEnvironmentVariable).Where(d => !string.IsNullOrEmpty(d)));

    /// <summary>
    /// True only when every one of the libraries loads.
    /// </summary>
    private static bool Has(params string[] libraries) => Array.TrueForAll(libraries, l => NativeLibrary.TryLoad(l, out _));
}
