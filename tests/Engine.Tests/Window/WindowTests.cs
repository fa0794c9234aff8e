using static SDL.SDL3;

namespace Engine.Tests;

/// <summary>A real window, on a screen that isn't there.</summary>
public sealed class WindowTests : IDisposable
{
    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;

    public void Dispose()
    {
        Art.CanBlur = false;
        Duzu.Folders.Remove(folder_);
    }

    private void Open(int width, int height, Action<Stage> start)
    {
        AppFolder.Path = folder_;
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "dummy"u8);
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        Assert.Equal(0, GameWindow.Run("Test", ["--size", $"{width}x{height}"], start));
    }

    /// <summary>No pen can be pressed here, but the system says how it would tell of one.</summary>
    [Fact]
    public void A_press_of_finger_mouse_or_pen_is_told_once()
    {
        static bool IsOn(ReadOnlySpan<byte> setting) => SDL_GetHintBoolean(setting, true);
        Open(720, 1280, _ =>
        {
            Assert.False(IsOn(SDL_HINT_TOUCH_MOUSE_EVENTS) || IsOn(SDL_HINT_MOUSE_TOUCH_EVENTS));
            Assert.NotEqual(IsOn(SDL_HINT_PEN_MOUSE_EVENTS), IsOn(SDL_HINT_PEN_TOUCH_EVENTS));
            Application.Quit();
        });
    }
}
