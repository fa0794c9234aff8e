/*
 * Runs the whole game window on SDL's dummy video and audio drivers and checks what it tells the
 * system about text input and pointers. Open blocks until the started code calls Application.Quit,
 * so what is to be checked has to be gathered or asserted from inside the run. Told asks SDL for
 * the input area, Seen finds the caret's pixels in a capture, and the two are compared.
 */
using System.Collections;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine.Tests;

/// <summary>A real window, on a screen that isn't there.</summary>
public sealed class WindowTests : IDisposable
{
    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;

    /// <summary>
    /// Has nothing of its own; it is there to start a routine on.
    /// </summary>
    private sealed class Writer : Component;

    public void Dispose()
    {
        Art.CanBlur = false;
        Duzu.Folders.Remove(folder_);
    }

    private void Open(int width, int height, Action<Stage> start)
    {
        AppFolder.Path = folder_;
        // The drivers are chosen when SDL starts, so the hints must come before Run.
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "dummy"u8);
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        Assert.Equal(0, GameWindow.Run("Test", ["--size", $"{width}x{height}"], start));
    }

    /// <summary>Where the system thinks that the player writes.</summary>
    private static unsafe SKRectI Told()
    {
        int count, cursor;
        SDL_Rect area;
        var windows = SDL_GetWindows(&count);
        SDL_GetTextInputArea(windows[0], &area, &cursor);
        // SDL hands the list over to the caller, who must free it.
        SDL_free(windows);
        return SKRectI.Create(area.x, area.y, area.w, area.h);
    }

    /// <summary>Where the window shows a colour.</summary>
    private static SKRectI Seen(Stage stage, int width, SKColor color)
    {
        // Captured at the window's own width, so that pixels and window coordinates match.
        using var picture = SKBitmap.FromImage(stage.Capture(width));
        var seen = SKRectI.Empty;
        for (var y = 0; y < picture.Height; y++)
            for (var x = 0; x < picture.Width; x++)
                if (picture.GetPixel(x, y) == color) seen = seen.IsEmpty ? SKRectI.Create(x, y, 1, 1) : SKRectI.Union(seen, SKRectI.Create(x, y, 1, 1));
        return seen;
    }

    [Theory]
    [InlineData(720, 1280)]
    [InlineData(1280, 720)]
    public void The_system_knows_where_one_writes(int width, int height)
    {
        var places = new List<(SKRectI Told, SKRectI Seen)>();
        IEnumerator Write(Stage stage, TextField field)
        {
            field.Focus();
            foreach (var text in new[] { "a", "bcd" })
            {
                stage.Inputs.Type(text);
                // Gives the window some frames to lay out the text and pass on the new area.
                for (var frame = 0; frame < 3; frame++) yield return null;
                places.Add((Told(), Seen(stage, width, SKColors.Magenta)));
            }
            Application.Quit();
        }
        Open(width, height, stage =>
        {
            var view = Views.Read("""
                <shape component="TextField Writer" at="top" y="-200" w="600" h="80" color="#FFFFFF">
                  <object w="580"><text id="Label" w="*" h="*"/><shape id="Caret" at="left" w="10" h="50" color="#FF00FF"/></object>
                </shape>
                """);
            view.MoveTo(stage.Scenes.Active);
            view.GetComponent<Writer>()!.StartRoutine(Write(stage, view.GetComponent<TextField>()!));
        });
        // Two places show that the routine got through both texts.
        Assert.Equal(2, places.Count);
        // The edges of the caret may be blurred.
        Assert.All(places, place => Assert.True(!place.Seen.IsEmpty && SKRectI.Inflate(place.Told, 1, 1).Contains(place.Seen)
            && SKRectI.Inflate(place.Seen, 2, 2).Contains(place.Told), $"{place}"));
        // The added letters must push the caret right past the whole of the first area.
        Assert.True(places[1].Told.Left > places[0].Told.Right);
    }

    /// <summary>No pen can be pressed here, but the system says how it would tell of one.</summary>
    [Fact]
    public void A_press_of_finger_mouse_or_pen_is_told_once()
    {
        // A setting that nobody made counts as on here, so the two between touch and mouse must be
        // turned off outright, and of the two for pens exactly one must be.
        static bool IsOn(ReadOnlySpan<byte> setting) => SDL_GetHintBoolean(setting, true);
        Open(720, 1280, _ =>
        {
            Assert.False(IsOn(SDL_HINT_TOUCH_MOUSE_EVENTS) || IsOn(SDL_HINT_MOUSE_TOUCH_EVENTS));
            Assert.NotEqual(IsOn(SDL_HINT_PEN_MOUSE_EVENTS), IsOn(SDL_HINT_PEN_TOUCH_EVENTS));
            Application.Quit();
        });
    }
}
