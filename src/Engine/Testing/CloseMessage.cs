using System.Globalization;
using System.Runtime.InteropServices;

namespace Engine.Testing;

/// <summary>Asks an X window to close, as the cross in its title bar does; a virtual screen has no title bars.</summary>
internal static unsafe partial class CloseMessage
{
    private const int ClientMessage = 33;

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XOpenDisplay(string name);

    [LibraryImport("libX11.so.6", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint XInternAtom(nint display, string name, int onlyIfExists);

    [LibraryImport("libX11.so.6")]
    private static partial int XSendEvent(nint display, nint window, int propagate, nint mask, nint* message);

    [LibraryImport("libX11.so.6")]
    private static partial int XCloseDisplay(nint display);

    public static void Send(string displayName, string window)
    {
        var display = XOpenDisplay(displayName);
        if (display == 0) throw new InvalidOperationException($"There is no screen {displayName}");
        var id = nint.Parse(window, CultureInfo.InvariantCulture);
        // Type, serial, sent, display, window, kind of message, bits of an item, items.
        var message = stackalloc nint[24];
        (message[0], message[3], message[4], message[5], message[6]) = (ClientMessage, display, id, XInternAtom(display, "WM_PROTOCOLS", 0), 32);
        message[7] = XInternAtom(display, "WM_DELETE_WINDOW", 0);
        _ = XSendEvent(display, id, 0, 0, message);
        _ = XCloseDisplay(display);
    }
}
