/*
 * Opens the window and brings each picture into it, by way of OpenGL or of SDL's window surface.
 * Screen.Create tries GpuScreen first and falls back to CpuScreen. On each Show the screen has the
 * renderer draw, gets the surface and the changed areas back, and copies them to the window;
 * IsLost makes it copy even when nothing changed. When HasFailed turns true, GameWindow's loop
 * replaces the screen with a CpuScreen.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>Brings the renderer's picture into the window.</summary>
internal abstract unsafe class Screen : IDisposable
{
    public SDL_Window* Window { get; protected init; }
    /// <summary>The window no longer shows what was drawn last.</summary>
    public bool IsLost { get; set; } = true;
    /// <summary>Whether the screen can't draw any more, and what it has drawn is gone.</summary>
    public virtual bool HasFailed => false;
    /// <summary>The name of the graphics card that draws; empty when the processor does.</summary>
    public virtual string Card => "";

    /// <summary>
    /// Windows start hidden; GameWindow shows them after the first picture, so that no empty window
    /// appears.
    /// </summary>
    protected const SDL_WindowFlags Flags =
        SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY | SDL_WindowFlags.SDL_WINDOW_HIDDEN;

    /// <summary>Opens a window, drawn by the graphics card where there is one, otherwise by the processor: software GL would only be slower.</summary>
    public static Screen Create(string title, int width, int height) =>
        Environment.GetEnvironmentVariable("DUZU_CPU") != "1" && GpuScreen.TryCreate(title, width, height) is { } gpu
            ? gpu
            : new CpuScreen(title, width, height);

    /// <summary>
    /// Draws what changed in a picture of that size and shows it, stretched where the window has another size; true when that waited for the screen.
    /// </summary>
    public abstract bool Show(Renderer renderer, int width, int height);

    /// <summary>
    /// Destroys the window, so a derived class must first release whatever depends on it.
    /// </summary>
    public virtual void Dispose() => SDL_DestroyWindow(Window);
}

internal sealed unsafe class CpuScreen : Screen
{
    /// <summary>
    /// The state adds flags to the common ones: after the card has failed, the new window is full
    /// screen or maximised like the old one.
    /// </summary>
    public CpuScreen(string title, int width, int height, SDL_WindowFlags state = 0)
    {
        Window = SDL_CreateWindow(title, width, height, Flags | state);
        if (Window == null) throw new NoDisplayException(SDL_GetError() ?? "");
        // Otherwise the pixels make a detour through software GL.
        if (SDL_GetCurrentVideoDriver() == "x11") SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8);
    }

    /// <summary>
    /// SDL names the channels from the highest bits down, Skia in the order of the bytes: on a
    /// little-endian machine the bytes B, G, R, A make the number 0xAARRGGBB, hence ARGB. Any type
    /// but Bgra8888 is taken for RGBA.
    /// </summary>
    public static SDL_PixelFormat FormatOf(SKColorType type) =>
        type == SKColorType.Bgra8888 ? SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888 : SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888;

    public override bool Show(Renderer renderer, int width, int height)
    {
        var (surface, changed) = renderer.Draw(width, height);
        // The window's content can't be relied on, so one rectangle over the whole picture
        // replaces the list of changes.
        if (IsLost) changed = [SKRectI.Create(width, height)];
        if (changed.Count == 0) return false;
        var target = SDL_GetWindowSurface(Window);
        if (target == null)
        {
            // These changes never reached the window; the flag makes the next call copy
            // everything.
            IsLost = true;
            return false;
        }
        using var pixels = surface.PeekPixels();
        // SDL doesn't copy the pixels here but points at Skia's memory, which must stay valid
        // until the surface is destroyed below.
        var picture = SDL_CreateSurfaceFrom(width, height, FormatOf(pixels.ColorType), pixels.GetPixels(), pixels.RowBytes);
        // Copies the pixels as they are, instead of blending them with the previous picture by
        // their alpha.
        SDL_SetSurfaceBlendMode(picture, SDL_BlendMode.SDL_BLENDMODE_NONE);
        if (target->w != width || target->h != height)
        {
            // The changed areas are measured in the picture, not in the window. So all of it is
            // stretched, say from 360x640 to 720x1280, and IsLost stays set, to have the whole
            // picture copied next time too.
            SDL_BlitSurfaceScaled(picture, null, target, null, SDL_ScaleMode.SDL_SCALEMODE_LINEAR);
            SDL_UpdateWindowSurface(Window);
            IsLost = true;
        }
        else
        {
            var areas = stackalloc SDL_Rect[changed.Count];
            for (var i = 0; i < changed.Count; i++)
            {
                areas[i] = new SDL_Rect { x = changed[i].Left, y = changed[i].Top, w = changed[i].Width, h = changed[i].Height };
                SDL_BlitSurface(picture, &areas[i], target, &areas[i]);
            }
            // If the update fails, the next call starts over with the whole picture.
            IsLost = !SDL_UpdateWindowSurfaceRects(Window, areas, changed.Count);
        }
        SDL_DestroySurface(picture);
        return false;
    }
}

internal sealed unsafe class GpuScreen : Screen
{
    /// <summary>
    /// Parts of the names by which software drawing gives itself away, compared without regard to
    /// case.
    /// </summary>
    private static readonly string[] software_ = ["llvmpipe", "softpipe", "swrast", "swiftshader", "software", "gdi generic"];

    private readonly SDL_GLContextState* gl_;
    private readonly GRContext context_;
    private SKSurface? window_;
    private int width_, height_;
    /// <summary>
    /// Whether the driver agreed to wait for the screen on each swap. Show returns it, and at 60
    /// frames a second or more GameWindow then leaves the pace to the swap.
    /// </summary>
    private readonly bool waits_;
    /// <summary>
    /// Stays null where the extension is missing; Show then doesn't ask about resets.
    /// </summary>
    private readonly delegate* unmanaged<uint> getResetStatus_;

    public override bool HasFailed => context_.IsAbandoned;
    public override string Card => Name();

    private GpuScreen(SDL_Window* window, SDL_GLContextState* gl, GRContext context)
    {
        Window = window;
        gl_ = gl;
        context_ = context;
        // 256 << 20 is 268,435,456 bytes, or 256 MiB.
        context.SetResourceCacheLimit(256 << 20);
        waits_ = SDL_GL_SetSwapInterval(1);
        if (SDL_GL_ExtensionSupported("GL_ARB_robustness"u8)) getResetStatus_ = (delegate* unmanaged<uint>)SDL_GL_GetProcAddress("glGetGraphicsResetStatusARB");
    }

    /// <summary>
    /// Returns null when any step fails, having destroyed what it made, the context before its
    /// window. The attributes must be set before the window is created, since SDL picks its pixel
    /// format by them.
    /// </summary>
    public static GpuScreen? TryCreate(string title, int width, int height)
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        var window = SDL_CreateWindow(title, width, height, Flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        if (window == null) return null;
        var gl = CreateContext(window);
        if (gl != null)
        {
            if (IsReal() && GRGlInterface.Create() is { } api && GRContext.CreateGl(api) is { } context) return new(window, gl, context);
            SDL_GL_DestroyContext(gl);
        }
        SDL_DestroyWindow(window);
        return null;
    }

    /// <summary>Makes a context that outlives a reset of the driver, and can tell of it; otherwise some drivers end the whole program.</summary>
    private static SDL_GLContextState* CreateContext(SDL_Window* window)
    {
        const int robust = 4, tells = 1;
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, robust);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_RESET_NOTIFICATION, tells);
        var context = SDL_GL_CreateContext(window);
        if (context != null) return context;
        // SDL keeps attributes until they are changed, so both go back to 0 before the second try,
        // for drivers that refuse such a context.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, 0);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_RESET_NOTIFICATION, 0);
        return SDL_GL_CreateContext(window);
    }

    /// <summary>
    /// Needs a current context, which SDL_GL_CreateContext has just made. A card without a name
    /// counts as software, unless DUZU_GPU is 1, which skips the check.
    /// </summary>
    private static bool IsReal()
    {
        if (Environment.GetEnvironmentVariable("DUZU_GPU") == "1") return true;
        var name = Name();
        return name.Length > 0 && !Array.Exists(software_, s => name.Contains(s, StringComparison.OrdinalIgnoreCase));
    }

    private static string Name()
    {
        const uint renderer = 0x1F01;
        var getString = (delegate* unmanaged<uint, sbyte*>)SDL_GL_GetProcAddress("glGetString");
        return getString == null ? "" : new string(getString(renderer));
    }

    public override bool Show(Renderer renderer, int width, int height)
    {
        // The function lets the renderer create its surface in this context, so that the picture
        // can go to the window without leaving the card.
        var (surface, changed) = renderer.Draw(width, height,
            (w, h) => SKSurface.Create(context_, false, new SKImageInfo(w, h, SKColorType.Rgba8888, SKAlphaType.Premul)));
        // One change is enough to draw the whole picture again: after a swap, OpenGL doesn't
        // promise what the back buffer holds.
        if (changed.Count == 0 && !IsLost) return false;
        int across, along;
        SDL_GetWindowSizeInPixels(Window, &across, &along);
        if (window_ == null || width_ != across || height_ != along)
        {
            // The surface wraps the window's own framebuffer, number 0, at a fixed size, so it's
            // made anew when the window's size in pixels changes. The 8 stencil bits match those
            // asked for in TryCreate.
            window_?.Dispose();
            const uint rgba8 = 0x8058;
            using var target = new GRBackendRenderTarget(across, along, 0, 8, new GRGlFramebufferInfo(0, rgba8));
            window_ = SKSurface.Create(context_, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
            (width_, height_) = (across, along);
        }
        if (window_?.Canvas is { } canvas)
        {
            canvas.ResetMatrix();
            // Stretches the picture over the window: one 720 wide in a window of 1080 pixels is
            // scaled by 1.5.
            canvas.Scale((float)across / width, (float)along / height);
            canvas.DrawSurface(surface, 0, 0);
        }
        // Skia collects its drawing commands; they must reach OpenGL before the swap shows the
        // buffer.
        context_.Flush();
        SDL_GL_SwapWindow(Window);
        IsLost = false;
        // Without anything to draw on, the card is as good as gone.
        if (window_ == null || getResetStatus_ != null && getResetStatus_() != 0) context_.AbandonContext();
        return waits_;
    }

    public override void Dispose()
    {
        // The order matters: the surface belongs to Skia's context, which needs the GL context to
        // free its objects, and that one belongs to the window, destroyed last.
        window_?.Dispose();
        context_.Dispose();
        SDL_GL_DestroyContext(gl_);
        base.Dispose();
    }
}
