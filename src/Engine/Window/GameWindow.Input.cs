/*
 * Turns SDL's events into calls on the stage and its inputs, and tells SDL of the pointer's shape,
 * the caret and full screen. Read gathers events until the next frame is due and hands them to
 * Take, which converts positions to the world's and picks the call. The fields for the mouse
 * button and the fingers keep state between events, so that an up matches its down. While an edge
 * is dragged, SDL calls OnExposed directly instead, and that draws the frame itself.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

public sealed unsafe partial class GameWindow
{
    /// <summary>
    /// Keys that aren't listed are ignored as presses; what they write still comes as text input.
    /// </summary>
    private static readonly Dictionary<SDL_Keycode, Key> keys_ = new()
    {
        [SDL_Keycode.SDLK_ESCAPE] = Key.Escape, [SDL_Keycode.SDLK_AC_BACK] = Key.Escape,
        [SDL_Keycode.SDLK_RETURN] = Key.Enter, [SDL_Keycode.SDLK_KP_ENTER] = Key.Enter,
        [SDL_Keycode.SDLK_TAB] = Key.Tab, [SDL_Keycode.SDLK_BACKSPACE] = Key.Backspace, [SDL_Keycode.SDLK_DELETE] = Key.Delete,
        [SDL_Keycode.SDLK_LEFT] = Key.Left, [SDL_Keycode.SDLK_RIGHT] = Key.Right, [SDL_Keycode.SDLK_UP] = Key.Up, [SDL_Keycode.SDLK_DOWN] = Key.Down,
        [SDL_Keycode.SDLK_HOME] = Key.Home, [SDL_Keycode.SDLK_END] = Key.End, [SDL_Keycode.SDLK_PAGEUP] = Key.PageUp,
        [SDL_Keycode.SDLK_PAGEDOWN] = Key.PageDown,
        [SDL_Keycode.SDLK_SPACE] = Key.Space, [SDL_Keycode.SDLK_A] = Key.A, [SDL_Keycode.SDLK_C] = Key.C, [SDL_Keycode.SDLK_V] = Key.V,
        [SDL_Keycode.SDLK_X] = Key.X, [SDL_Keycode.SDLK_Z] = Key.Z,
        [SDL_Keycode.SDLK_F1] = Key.F1, [SDL_Keycode.SDLK_F2] = Key.F2, [SDL_Keycode.SDLK_F3] = Key.F3, [SDL_Keycode.SDLK_F4] = Key.F4,
        [SDL_Keycode.SDLK_F5] = Key.F5, [SDL_Keycode.SDLK_F6] = Key.F6, [SDL_Keycode.SDLK_F7] = Key.F7, [SDL_Keycode.SDLK_F8] = Key.F8,
        [SDL_Keycode.SDLK_F9] = Key.F9, [SDL_Keycode.SDLK_F10] = Key.F10, [SDL_Keycode.SDLK_F11] = Key.F11, [SDL_Keycode.SDLK_F12] = Key.F12,
    };

    /// <summary>
    /// The touches by place: a finger's number is its index plus one, and a default entry is a
    /// place free for the next touch.
    /// </summary>
    private readonly List<SDL_FingerID> fingers_ = [];
    private bool mouseDown_;
    /// <summary>Within so many nanoseconds after a click, another one is only its echo: no finger is that fast, and a window manager can be slow.</summary>
    private const ulong EchoTime = 25_000_000;
    /// <summary>
    /// SDL's timestamp of the last left release, in nanoseconds like EchoTime.
    /// </summary>
    private ulong mouseUp_;

    /// <summary>Reads the window's input until the next frame is due.</summary>
    private void Read(double seconds)
    {
        SDL_Event e;
        while (SDL_PollEvent(&e)) Take(e);
        // In milliseconds: .016 seconds wait 16, while a negative time waits for nothing and only
        // the events already queued are read.
        var end = (long)SDL_GetTicks() + (long)Math.Max(0, seconds * 1000);
        while (!closes_ && end - (long)SDL_GetTicks() is var left and > 0)
        {
            if (!SDL_WaitEventTimeout(&e, (int)left)) continue;
            Take(e);
            // Normally an event doesn't shorten the wait, which keeps the frames evenly spaced. At
            // rest the wait may be long, so the first event ends it and keeps the window awake for
            // RestsAfter.
            if (!rests_) continue;
            awakeUntil_ = Now + RestsAfter;
            return;
        }
    }

    private void Take(in SDL_Event e)
    {
        var inputs = stage_.Inputs;
        switch (e.Type)
        {
            // Window managers that look at a click first pass it on twice.
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.timestamp - mouseUp_ < EchoTime: break;
            // Stands after the echo case, as the first match wins. With a release at
            // 1,000,000,000, a press at 1,010,000,000 is dropped, one at 1,030,000,000 counts.
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.Button == SDLButton.SDL_BUTTON_LEFT:
                mouseDown_ = true;
                inputs.Down(FromMouse(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION when mouseDown_:
                inputs.Move(FromMouse(e.motion.x, e.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                inputs.Hover(FromMouse(e.motion.x, e.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE: inputs.Hover(null); break;
            // The release of a dropped press finds mouseDown_ false and is ignored too, so it
            // neither sends an Up without a Down nor moves mouseUp_.
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.Button == SDLButton.SDL_BUTTON_LEFT && mouseDown_:
                mouseDown_ = false;
                mouseUp_ = e.button.timestamp;
                inputs.Up(FromMouse(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                inputs.Wheel(FromMouse(e.wheel.mouse_x, e.wheel.mouse_y), new(e.wheel.x, e.wheel.y));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                inputs.Down(FromTouch(e.tfinger), Finger(e.tfinger.fingerID));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                inputs.Move(FromTouch(e.tfinger), Finger(e.tfinger.fingerID));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP or SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                inputs.Up(FromTouch(e.tfinger), Finger(e.tfinger.fingerID));
                // Finger has just looked the touch up, or added it, so the index can't be -1.
                // Freeing the place must come after that call, which needs the number.
                fingers_[fingers_.IndexOf(e.tfinger.fingerID)] = default;
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                // The first press of F11 is used up here and isn't passed to the inputs.
                if (e.key.key == SDL_Keycode.SDLK_F11 && !e.key.repeat) ToggleFullScreen();
                // A key that is held down goes on moving and erasing, but presses nothing again.
                else if (keys_.TryGetValue(e.key.key, out var key) && !(e.key.repeat && key is Key.Escape or Key.Enter or Key.Space))
                    inputs.Press(key, (e.key.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0, (e.key.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_GUI)) != 0);
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                if (e.text.GetText() is { Length: > 0 } text) inputs.Type(text);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EventType.SDL_EVENT_WINDOW_SAFE_AREA_CHANGED:
                screen_.IsLost = true;
                FollowLater();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOVED:
                FollowLater();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                // The system may have lost the picture though nothing in the scene has changed, so
                // a redraw is asked for.
                screen_.IsLost = true;
                stage_.Redraw();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_DID_ENTER_BACKGROUND:
                Hide(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED or SDL_EventType.SDL_EVENT_DID_ENTER_FOREGROUND:
                Hide(false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED: stage_.Focus(true); break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST: stage_.Focus(false); break;
            case SDL_EventType.SDL_EVENT_LOW_MEMORY: Application.TellLowMemory(); break;
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED: Close(); break;
        }
    }

    private readonly SDL_Cursor*[] pointers_ = new SDL_Cursor*[3];
    private PointerShape pointer_;

    private void ShowPointer()
    {
        var shape = stage_.Pointers.Shape;
        if (pointer_ == shape) return;
        pointer_ = shape;
        // Each shape's cursor is made when first needed and kept for later. The shape's number is
        // the index, so a fourth shape needs a longer array.
        ref var cursor = ref pointers_[(int)shape];
        if (cursor == null)
            cursor = SDL_CreateSystemCursor(shape switch
            {
                PointerShape.Hand => SDL_SystemCursor.SDL_SYSTEM_CURSOR_POINTER,
                PointerShape.Text => SDL_SystemCursor.SDL_SYSTEM_CURSOR_TEXT,
                _ => SDL_SystemCursor.SDL_SYSTEM_CURSOR_DEFAULT,
            });
        SDL_SetCursor(cursor);
    }

    private SDL_Rect writing_;

    /// <summary>Tells the system where the player writes: letters that are still being composed stand there.</summary>
    private void TellCaret()
    {
        if (stage_.Pointers.Focus is not TextField { Caret.WorldBounds: var caret }) return;
        int width, height;
        SDL_GetWindowSize(screen_.Window, &width, &height);
        // Measured against the window's size and not its pixels, since SDL wants the text area in
        // window coordinates. The caret's top left and bottom right corners give the place and the
        // size.
        var place = stage_.Renderer.ToPixel(new(caret.X, caret.Top), new(width, height));
        var size = stage_.Renderer.ToPixel(new(caret.Right, caret.Y), new(width, height)) - place;
        // Rounded up, so that a caret 1.2 wide becomes 2, and a thin one doesn't shrink to
        // nothing.
        var area = new SDL_Rect { x = (int)place.X, y = (int)place.Y, w = (int)MathF.Ceiling(size.X), h = (int)MathF.Ceiling(size.Y) };
        if ((area.x, area.y, area.w, area.h) == (writing_.x, writing_.y, writing_.w, writing_.h)) return;
        writing_ = area;
        SDL_SetTextInputArea(screen_.Window, &area, 0);
    }

    private static GameWindow? dragged_;
    private (int, int) dragSize_;

    // These systems keep the loop waiting while the window's edge is dragged, but tell of every exposed picture.
    private void FollowDragging()
    {
        // The callback is static, as native code calls it, and finds its window here. Set before
        // the watch is added, so it is there at the first event.
        dragged_ = this;
        SDL_AddEventWatch(&OnExposed, IntPtr.Zero);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool OnExposed(IntPtr _, SDL_Event* e)
    {
        if (e->Type != SDL_EventType.SDL_EVENT_WINDOW_EXPOSED || dragged_ is not { isShown_: true } window) return true;
        int width, height;
        SDL_GetWindowSizeInPixels(window.screen_.Window, &width, &height);
        // Exposures also come without a new size; only a changed one needs the layout followed.
        // The picture is drawn either way.
        if (window.dragSize_ != (width, height)) window.FollowLater();
        window.dragSize_ = (width, height);
        Log.Guard(window.ShowFrame);
        return true;
    }

    private void Hide(bool hidden)
    {
        // Minimising and going to the background can both be told for one change; the second does
        // nothing. Nor does maximising a window that wasn't hidden.
        if (hidden_ == hidden) return;
        hidden_ = hidden;
        if (!hidden)
        {
            stage_.Greet();
            stage_.Redraw();
        }
        stage_.Pause(hidden);
    }

    private void ToggleFullScreen() =>
        SDL_SetWindowFullscreen(screen_.Window, (SDL_GetWindowFlags(screen_.Window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) == 0);

    // The mouse is finger 0; a touch keeps its number until it ends.
    private int Finger(SDL_FingerID id)
    {
        var at = fingers_.IndexOf(id);
        if (at >= 0) return at + 1;
        // The lowest free place is taken first: with fingers 1 and 2 down, lifting 1 gives the
        // next touch number 1, while 2 stays 2.
        at = fingers_.IndexOf(default);
        if (at >= 0) fingers_[at] = id;
        else fingers_.Add(id);
        return fingers_.IndexOf(id) + 1;
    }

    private Vector2 FromMouse(float x, float y)
    {
        // The mouse comes in window coordinates, the renderer wants pixels: at density 2, (100,
        // 50) becomes (200, 100).
        var density = SDL_GetWindowPixelDensity(screen_.Window);
        return stage_.Renderer.ToWorld(new(x * density, y * density), Pixels);
    }

    /// <summary>
    /// Touches come as parts of the window from 0 to 1, so they're scaled by its pixels and need no
    /// density: .5 of 1920 is 960.
    /// </summary>
    private Vector2 FromTouch(in SDL_TouchFingerEvent touch) => stage_.Renderer.ToWorld(new Vector2(touch.x, touch.y) * Pixels, Pixels);
}
