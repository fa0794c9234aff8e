using System.Numerics;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// The window and its loop: input, a step of the stage for every frame, and a picture only when something changed.
/// </summary>
public sealed unsafe partial class GameWindow : IDisposable
{
    private const double RestsAfter = 1, RestingFrame = .1;
    private const double LongestFrame = .25, LongestStandstill = 10, MemoryInterval = 10;

    private readonly Stage stage_;
    private Screen screen_ = null!;
    private int width_, height_;
    private readonly double start_ = Uptime.Seconds;
    private double lastFrame_, nextFrame_, nextMemoryLook_ = MemoryInterval;
    private double awakeUntil_, lastPicture_;
    private volatile bool rests_;
    private bool closes_, hidden_, isShown_, isAtWork_;
    private string? icon_;
    private System.Reflection.Assembly? code_;
    private int framesSinceDrawn_;

    /// <summary>
    /// Opens the window, calls <paramref name="start"/> before the first frame, and returns the program's exit code when the window is closed.
    /// "--size 720x1280" among the arguments sets the size in pixels.
    /// </summary>
    public static int Run(string title, string[] arguments, Action<Stage> start, string? icon = null)
    {
        FreedMemory.GiveBack();
        try
        {
            MissingParts.CheckDrawing();
            // Letters and vector art take their time to get going: they have it while the window opens.
            Task.Run(() => ShapedText.Of(title, Fonts.Inter(800), new TextStyle(48, 800), false));
            if (icon != null) Task.Run(() => Art.Image(icon, 128, 128));
            using var window = new GameWindow(title, arguments) { icon_ = icon };
            Application.Open(window, arguments);
            window.stage_.Sound.OpenDevice();
            if (arguments.Contains(Testing.Sight.Argument)) Testing.Sight.Answer(window.stage_);
            start(window.stage_);
            window.code_ = start.Method.Module.Assembly;
            window.Loop();
            return 0;
        }
        catch (Exception exception) when (MissingParts.Explain(exception, title) is { } sentence)
        {
            Console.Error.WriteLine(sentence);
            return 1;
        }
    }

    private GameWindow(string title, string[] arguments)
    {
        SDL_SetAppMetadata(title, (Utf8String)null, title.ToLowerInvariant());
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0"u8);
        // A pen is a mouse, which can also point without pressing.
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8);
        // The click that brings the window to the front counts too.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw new NoDisplayException(SDL_GetError() ?? "");
        Open(title, arguments);
        Prepare(screen_.Window);
        stage_ = new Stage { Posted = WakeUp };
        Art.CanBlur = true;
        if (Log.IsDevelopment) FailureStrip.Create(stage_);
        Measure();
        if (OperatingSystem.IsWindows() || OperatingSystem.IsMacOS()) FollowDragging();
    }

    private static void Prepare(SDL_Window* window)
    {
        SDL_SetWindowMinimumSize(window, 180, 320);
        SDL_StartTextInput(window);
    }

    /// <summary>The graphics card has given up: the game goes on in a window that needs none, in the same place.</summary>
    private void LeaveCard()
    {
        Log.Write("The graphics card has given up; from now on the processor draws");
        stage_.Renderer.Forget();
        using var failed = screen_;
        int x, y, width, height;
        SDL_GetWindowPosition(failed.Window, &x, &y);
        SDL_GetWindowSize(failed.Window, &width, &height);
        const SDL_WindowFlags states = SDL_WindowFlags.SDL_WINDOW_FULLSCREEN | SDL_WindowFlags.SDL_WINDOW_MAXIMIZED;
        screen_ = new CpuScreen(SDL_GetWindowTitle(failed.Window) ?? "", width, height, SDL_GetWindowFlags(failed.Window) & states);
        SDL_SetWindowPosition(screen_.Window, x, y);
        Prepare(screen_.Window);
        (isShown_, writing_) = (false, default);
        Measure();
    }

    private void SetIcon()
    {
        if (icon_ == null || Art.Image(icon_, 128, 128) is not { } image) return;
        using var pixels = image.PeekPixels();
        if (pixels == null) return;
        var icon = SDL_CreateSurfaceFrom(pixels.Width, pixels.Height, CpuScreen.FormatOf(pixels.ColorType), pixels.GetPixels(), pixels.RowBytes);
        SDL_SetWindowIcon(screen_.Window, icon);
        SDL_DestroySurface(icon);
    }

    private void Measure()
    {
        int width, height;
        if (!SDL_GetWindowSizeInPixels(screen_.Window, &width, &height) || width <= 0 || height <= 0) return;
        (width_, height_) = (width, height);
        stage_.Fit(new(width, height));
        stage_.Redraw();
        SDL_Rect safe;
        if (!SDL_GetWindowSize(screen_.Window, &width, &height) || !SDL_GetWindowSafeArea(screen_.Window, &safe)) return;
        NotchSafeArea.Insets = new Vector4(safe.x, safe.y, width - safe.x - safe.w, height - safe.y - safe.h) * stage_.ScreenSize.X / width;
    }

    internal void Close() => closes_ = true;

    /// <summary>Asked a second time, a program that hangs ends at once.</summary>
    private void Close(PosixSignalContext signal)
    {
        signal.Cancel = !closes_;
        Close();
    }

    internal SDL_Window* Handle => screen_.Window;
    internal Vector2 Pixels => new(width_, height_);
    internal string Card => screen_.Card;

    private void Loop()
    {
        // Ctrl+C in a terminal and the end of a session close the window as its button does: everything is saved.
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
        using var ended = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
        var wasShown = false;
        while (!closes_)
            try
            {
                Read(nextFrame_ - Now);
                ShowFrame();
                wasShown |= isShown_;
                if (screen_.HasFailed) LeaveCard();
            }
            // A program that never showed anything had better end.
            catch (Exception exception) when (wasShown) { Log.Exception(exception); }
        NotePlace();
        stage_.Quit();
    }

    /// <summary>Whether the window is hidden, or nothing in it moves: the stage then goes on in long steps, until something comes in.</summary>
    private bool Rests(double now) => isShown_ && (hidden_ || now > awakeUntil_ && !stage_.NeedsDraw);

    private void WakeUp()
    {
        if (!rests_) return;
        SDL_Event e = default;
        e.type = (uint)SDL_EventType.SDL_EVENT_USER;
        SDL_PushEvent(&e);
    }

    private double Now => Uptime.Seconds - start_;

    private void ShowFrame()
    {
        // A window that is raised or resized in the middle of a frame asks for another one.
        if (isAtWork_) return;
        isAtWork_ = true;
        try { StepAndDraw(); }
        finally { isAtWork_ = false; }
    }

    private void StepAndDraw()
    {
        var now = Now;
        var passed = now - lastFrame_;
        (lastFrame_, nextFrame_) = (now, now + 1.0 / Application.FrameRate);
        if (now > settles_) Settle();
        if (passed > LongestStandstill) stage_.WakeUp(passed - LongestFrame, hidden_);
        else if (passed > LongestFrame) Clock.Slept(passed - LongestFrame);
        for (var i = 0; i < Clock.Pace; i++) stage_.Step(Math.Min(passed, LongestFrame));
        rests_ = Rests(now);
        if (rests_) nextFrame_ = now + RestingFrame;
        // A graphics card has time for all pictures; what a test speeds up would take too long steps.
        else if (isShown_ && stage_.IsQuiet && Card.Length == 0 && Clock.Pace == 1) (rests_, nextFrame_) = (true, now + Stage.QuietFrame);
        ShowPointer();
        TellCaret();
        KeepAwake();
        if (now > nextMemoryLook_)
        {
            nextMemoryLook_ = now + MemoryInterval;
            Application.LookAtMemory();
        }
        if (++framesSinceDrawn_ < Application.DrawInterval || !stage_.NeedsDraw || hidden_ || screen_.HasFailed) return;
        framesSinceDrawn_ = 0;
        // One picture a second, as of a countdown, is no motion.
        if (now - lastPicture_ < RestsAfter / 2) awakeUntil_ = now + RestsAfter;
        lastPicture_ = now;
        var begun = Now;
        // A real screen sets the pace itself while there is something to show.
        if (screen_.Show(stage_.Renderer, (int)(width_ * Application.Sharpness), (int)(height_ * Application.Sharpness)) && Application.FrameRate >= 60)
            nextFrame_ = now;
        if (Card.Length == 0) stage_.Painted(Now - begun);
        if (isShown_) return;
        isShown_ = true;
        SetIcon();
        SDL_ShowWindow(screen_.Window);
        if (code_ is not { } code) return;
        code_ = null;
        Log.Watch(Warmth.Prepare(typeof(Stage).Assembly, code));
    }

    private static void KeepAwake()
    {
        var isKept = Application.IsKeptAwake;
        if (SDL_ScreenSaverEnabled() != isKept) return;
        if (isKept) SDL_DisableScreenSaver();
        else SDL_EnableScreenSaver();
    }

    public void Dispose()
    {
        stage_.Dispose();
        Application.Leave();
        screen_.Dispose();
        SDL_Quit();
    }
}
