using System.Numerics;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Where a player had the window. The rectangle is that of the window when it's neither maximised nor full screen.</summary>
public sealed record WindowPlace
{
    public int X, Y, Width, Height;
    public bool IsMaximised, IsFullScreen;
}

public sealed unsafe partial class GameWindow
{
    /// <summary>Seconds after which a window that was moved or resized has come to rest: whoever drags its edge pauses for less.</summary>
    private const double RestTime = .12;
    private static readonly Vector2 broad_ = new(1600, 900), upright_ = new(1240, 2772);

    private WindowPlace place_ = new();
    private double settles_ = double.PositiveInfinity;
    private bool hasOwnSize_;

    private void Open(string title, string[] arguments)
    {
        var size = SizeFrom(arguments);
        hasOwnSize_ = size != null;
        var place = place_ = Application.WindowPlace is { Width: > 0, Height: > 0 } last ? Inside(last) : DefaultPlace();
        screen_ = Screen.Create(title, (int?)size?.X ?? place.Width, (int?)size?.Y ?? place.Height);
        if (hasOwnSize_) return;
        SDL_SetWindowPosition(screen_.Window, place.X, place.Y);
        if (place.IsFullScreen) SDL_SetWindowFullscreen(screen_.Window, true);
        else if (place.IsMaximised) SDL_MaximizeWindow(screen_.Window);
    }

    private static Vector2? SizeFrom(string[] arguments)
    {
        var at = Array.IndexOf(arguments, "--size");
        if (at < 0 || at + 1 >= arguments.Length) return null;
        var parts = arguments[at + 1].Split('x');
        return parts.Length == 2 && int.TryParse(parts[0], out var width) && int.TryParse(parts[1], out var height) && width > 0 && height > 0
            ? new(width, height) : null;
    }

    /// <summary>A window as large as fits the desktop with some air around it, and broad or upright like it.</summary>
    private static WindowPlace DefaultPlace()
    {
        var (desktop, titleBar) = Desktop(SDL_GetPrimaryDisplay());
        var isBroad = desktop.w > desktop.h;
        var shape = isBroad ? broad_ : upright_;
        var scale = Math.Min(desktop.w / shape.X, (desktop.h - titleBar) / shape.Y) * (isBroad ? .9f : 1);
        var (width, height) = ((int)(shape.X * scale), (int)(shape.Y * scale));
        return new()
        {
            X = desktop.x + (desktop.w - width) / 2, Y = desktop.y + titleBar + (desktop.h - titleBar - height) / 2,
            Width = width, Height = height
        };
    }

    /// <summary>Fits a window's former place into the desktop: the screen on which it stood may be smaller now, or gone.</summary>
    private static WindowPlace Inside(WindowPlace place)
    {
        var rectangle = new SDL_Rect { x = place.X, y = place.Y, w = place.Width, h = place.Height };
        var (desktop, titleBar) = Desktop(SDL_GetDisplayForRect(&rectangle));
        var (width, height) = (Math.Min(place.Width, desktop.w), Math.Min(place.Height, desktop.h - titleBar));
        return place with
        {
            X = Math.Clamp(place.X, desktop.x, desktop.x + desktop.w - width),
            Y = Math.Clamp(place.Y, desktop.y + titleBar, desktop.y + desktop.h - height),
            Width = width,
            Height = height,
        };
    }

    private static (SDL_Rect Desktop, int TitleBar) Desktop(SDL_DisplayID display)
    {
        SDL_Rect desktop;
        if (!SDL_GetDisplayUsableBounds(display, &desktop)) desktop = new SDL_Rect { w = 720, h = 1280 };
        return (desktop, (int)(36 * SDL_GetDisplayContentScale(display)));
    }

    /// <summary>The window moves or changes its size. What it shows is stretched until it rests: to draw everything for each size would take long.</summary>
    private void FollowLater()
    {
        settles_ = Now + RestTime;
        stage_.Redraw();
    }

    private void Settle()
    {
        settles_ = double.PositiveInfinity;
        Measure();
        NotePlace();
    }

    private void NotePlace()
    {
        var state = SDL_GetWindowFlags(screen_.Window);
        if (hasOwnSize_ || state.HasFlag(SDL_WindowFlags.SDL_WINDOW_MINIMIZED)) return;
        var place = place_ with
        {
            IsMaximised = state.HasFlag(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED),
            IsFullScreen = state.HasFlag(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN),
        };
        if (place is { IsMaximised: false, IsFullScreen: false })
        {
            int x, y, width, height;
            SDL_GetWindowPosition(screen_.Window, &x, &y);
            SDL_GetWindowSize(screen_.Window, &width, &height);
            place = new() { X = x, Y = y, Width = width, Height = height };
        }
        if (place == place_) return;
        place_ = place;
        Application.TellPlace(place);
    }
}
