using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>What the running program can ask of the machine. Without a window everything still answers.</summary>
public static unsafe class Application
{
    private static GameWindow? window_;
    private static string clipboard_ = "";

    /// <summary>The link that the program was started with, such as "tokkara://...", or empty.</summary>
    public static string LaunchLink { get; private set; } = "";

    /// <summary>Most frames a second.</summary>
    public static int FrameRate { get; set => field = Math.Clamp(value, 1, 240); } = 60;

    /// <summary>At most one frame in this many is drawn; the game itself goes on in all of them.</summary>
    public static int DrawInterval { get; set => field = Math.Max(1, value); } = 1;
    /// <summary>How many of the window's pixels are drawn along each side, from 0 to 1; the rest is stretched.</summary>
    public static float Sharpness { get; set => field = Math.Clamp(value, .1f, 1); } = 1;
    /// <summary>The graphics card's name; empty where the processor draws.</summary>
    public static string GraphicsCard => window_?.Card ?? "";

    /// <summary>The place of the window. When this is set before the window opens, the window opens there.</summary>
    public static WindowPlace? WindowPlace { get; set; }

    /// <summary>The player has put the window elsewhere, or has given it another size.</summary>
    public static News<WindowPlace> WindowPlaced { get; } = new();

    internal static void TellPlace(WindowPlace place) => WindowPlaced.Tell(WindowPlace = place);

    public static News LowMemory { get; } = new();

    /// <summary>A link of the game's own kind was opened while it runs. The one that started it is <see cref="LaunchLink"/>.</summary>
    public static News<string> LinkOpened { get; } = new();

    internal static void Open(GameWindow window, string[] arguments)
    {
        window_ = window;
        LaunchLink = Links.In(arguments);
        Log.Watch(Links.Listen(link => Stage.Current.Post(() => Take(link)), CancellationToken.None));
    }

    /// <summary>The window closes: from now on everything answers without one.</summary>
    internal static void Leave() => window_ = null;

    private static void Take(string link)
    {
        ComeForward();
        if (link != Links.Show) LinkOpened.Tell(link);
    }

    /// <summary>Whether the player's keys go to the window: it is the one in use.</summary>
    public static bool HasFocus => window_ != null && SDL_GetWindowFlags(window_.Handle).HasFlag(SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS);

    /// <summary>Shows the window before all others, also when it was minimised.</summary>
    public static void ComeForward()
    {
        if (window_ == null) return;
        if (SDL_GetWindowFlags(window_.Handle).HasFlag(SDL_WindowFlags.SDL_WINDOW_MINIMIZED)) SDL_RestoreWindow(window_.Handle);
        SDL_RaiseWindow(window_.Handle);
    }

    private static bool isShort_;

    /// <summary>
    /// Tells <see cref="LowMemory"/> when the machine's memory is nearly full. Phones do that themselves; on a desktop the garbage collector knows.
    /// </summary>
    internal static void LookAtMemory()
    {
        var memory = GC.GetGCMemoryInfo();
        var isShort = memory.MemoryLoadBytes > memory.HighMemoryLoadThresholdBytes;
        if (isShort && !isShort_) TellLowMemory();
        isShort_ = isShort;
    }

    internal static void TellLowMemory()
    {
        Art.DropIdle();
        LowMemory.Tell();
    }

    /// <summary>Ends the program after this frame.</summary>
    public static void Quit() => window_?.Close();

    public static string Clipboard
    {
        get => window_ == null ? clipboard_ : SDL_GetClipboardText() ?? "";
        set
        {
            clipboard_ = value;
            if (window_ != null) SDL_SetClipboardText(value);
        }
    }

    /// <summary>Shows a page in the browser, or begins a mail; other kinds of links could start any program and are refused.</summary>
    public static bool OpenLink(string link)
    {
        if (!Uri.TryCreate(link, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https" or "mailto")) return false;
        return window_ != null && SDL_OpenURL(uri.AbsoluteUri);
    }

    /// <summary>Shows a message in a box of the system's own, which needs no window. Waits until it's closed.</summary>
    public static void ShowMessage(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_WARNING, title, text, null);

    /// <summary>The window's size in pixels; without a window, that of the canvas in its units.</summary>
    public static Vector2 ScreenPixels => window_?.Pixels ?? Stage.Current.ScreenSize;

    /// <summary>Pictures a second that the screen can show.</summary>
    public static float RefreshRate
    {
        get
        {
            var mode = window_ == null ? null : SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window_.Handle));
            return mode != null && mode->refresh_rate > 0 ? mode->refresh_rate : 60;
        }
    }

    /// <summary>Pixels an inch, as far as the system tells: 160 where it doesn't.</summary>
    public static float Dpi => window_ == null ? 160 : 160 * Math.Max(.5f, SDL_GetWindowDisplayScale(window_.Handle));

    /// <summary>The language and country that the player set on the machine, such as "en-US"; empty when unknown.</summary>
    public static string Locale
    {
        get
        {
            int count;
            var locales = SDL_GetPreferredLocales(&count);
            if (locales == null) return "";
            try
            {
                if (count == 0) return "";
                var (language, country) = (Marshal.PtrToStringUTF8((nint)locales[0]->language), Marshal.PtrToStringUTF8((nint)locales[0]->country));
                return string.IsNullOrEmpty(country) ? language ?? "" : $"{language}-{country}";
            }
            finally { SDL_free(locales); }
        }
    }

    /// <summary>The memory that the program can have, in megabytes.</summary>
    public static int MemorySize => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    private static bool staysAwake_;

    /// <summary>Keeps the screen from going dark while the window is in use.</summary>
    public static void StayAwake(bool awake) => staysAwake_ = awake;

    /// <summary>Whether the screen mustn't go dark now: a laptop that is left open behind other windows needn't be lit all night.</summary>
    public static bool IsKeptAwake => staysAwake_ && Stage.Current.IsInUse;
}
