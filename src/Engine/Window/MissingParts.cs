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
        for (var inner = exception; inner != null; inner = inner.InnerException)
            switch (inner)
            {
                case NoDisplayException when OperatingSystem.IsLinux() && !HasDisplay:
                    return $"{title} needs a desktop to open its window on; without one, start it on a virtual screen: xvfb-run -s '-screen 0 720x1280x24' COMMAND";
                case NoDisplayException when OperatingSystem.IsLinux() && !Has("libX11.so.6", "libXext.so.6", "libXcursor.so.1", "libXi.so.6", "libXrandr.so.2"):
                    return $"{title} needs the desktop's libraries: sudo apt install libx11-6 libxext6 libxcursor1 libxi6 libxrandr2 (or your system's packages of that name)";
                case NoDisplayException:
                    return $"{title} could not open a window: {inner.Message}";
                case DllNotFoundException when OperatingSystem.IsLinux() && !Has("libfontconfig.so.1"):
                    return $"{title} needs fontconfig: sudo apt install libfontconfig1 (or your system's package of that name)";
                case DllNotFoundException:
                    return $"{title} lacks a system library: {inner.Message.Split('\n')[0]}";
            }
        return null;
    }

    private static bool HasDisplay => !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY")) || !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("WAYLAND_DISPLAY"));

    private static bool Has(params string[] libraries) => Array.TrueForAll(libraries, l => NativeLibrary.TryLoad(l, out _));
}
