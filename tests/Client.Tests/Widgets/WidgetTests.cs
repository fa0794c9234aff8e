using System.Numerics;
using Engine;
using SkiaSharp;

namespace Duzu.Tests;

public sealed class WidgetTests : ClientWorld
{
    private sealed class Host : Component;

    [Theory]
    [InlineData(768, 1024, "4:3", 1.5, 1670)]
    [InlineData(1600, 2560, "16:10", 1.2, 1400)]
    [InlineData(1200, 1950, "16:10 16:9", 1.2, 1400)]
    [InlineData(1080, 1920, "16:9", 1, 1280)]
    [InlineData(1080, 2400, "19:9 20:9 21:9", 1, 1280)]
    [InlineData(1000, 1230, "", 1, 1280)]
    [InlineData(1000, 1000, "5:6", 1, 1857)]
    public void Screens_are_known_by_their_shape(float width, float height, string shapes, float factor, float canvas)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        (string, bool)[] all =
        [
            ("5:6", CanvasScaleController.IsTab5by6), ("4:3", CanvasScaleController.IsTab4by3), ("16:10", CanvasScaleController.IsTab16by10),
            ("16:9", CanvasScaleController.Is16by9), ("19:9", CanvasScaleController.Is19By9), ("20:9", CanvasScaleController.Is20By9), ("21:9", CanvasScaleController.Is21By9),
        ];
        Assert.Equal(shapes, string.Join(' ', all.Where(s => s.Item2).Select(s => s.Item1)));
        Assert.Equal(factor, CanvasScaleController.GetPixelMoveFactor);
        // However broad a window is, a whole phone's height fits in.
        Assert.Equal((canvas, true), (stage.ScreenSize.X, stage.ScreenSize.Y >= 2276));
    }

    [Theory]
    [InlineData(1080, 1920, 11.38)]
    [InlineData(1080, 2400, 14.22)]
    [InlineData(1000, 1000, 11)]
    public void The_table_is_seen_whole_on_every_screen(float width, float height, float size)
    {
        stage.Fit(new(width, height));
        var camera = new SceneObject("camera").AddComponent<CanvasCamera>();
        camera.AddComponent<CamResluHandler>();
        stage.Step(.01);
        Assert.Equal(size, camera.Size, .001);
        Assert.Contains(FormattableString.Invariant($"debug/gameCamSize/{camera.Size}///"), counted);
    }

    [Fact]
    public void A_countdown_shows_every_second_and_ends_with_the_last()
    {
        var label = new SceneObject("t").AddComponent<Label>();
        var ended = "";
        UiAnimations.RunTimer(new SceneObject("h").AddComponent<Host>(), label, 2, () => ended = label.Text);
        var first = label.Text;
        stage.Advance(1.01);
        var second = label.Text;
        Assert.Equal("", ended);
        stage.Advance(1);
        Assert.Equal(("2s", "1s", "0s"), (first.Trim(), second.Trim(), ended.Trim()));
    }

    [Fact]
    public void A_bounce_ends_when_told_and_a_glow_follows_its_target()
    {
        var item = new SceneObject("i");
        var done = false;
        UiAnimations.PlayBounceRoutine(item, stopAfter: 1, onComplete: () => done = true);
        stage.Advance(.4);
        Assert.Equal(30, item.Frame.AnchoredPosition.Y, .5);
        stage.Advance(.7);
        Assert.Equal((true, false, 0), (done, item.IsActive, Tweens.Running));

        var (target, glow) = (new SceneObject("t"), new SceneObject("g").AddComponent<Shape>());
        target.Frame.Size = new(100, 50);
        glow.Frame.Size = new(50, 50);
        var breath = UiAnimations.PlayBreathingWithGlow(target.Frame, glow, 1.2f, 1, 1, 1);
        Assert.Equal(0, glow.Color.Alpha);
        stage.Advance(1);
        Assert.Equal((255, 2.4f, 1.2f), ((int)glow.Color.Alpha, MathF.Round(glow.Frame.Scale.X, 2), MathF.Round(glow.Frame.Scale.Y, 2)));
        UiAnimations.StopBreathingWithGlow(breath, target.Frame, glow, Vector2.One, 1);
        Assert.Equal((0, 1f), ((int)glow.Color.Alpha, target.Frame.Scale.X));
    }

    [Theory]
    [InlineData("#FFD700", 255, 215, 0, 255)]
    [InlineData("#a6a6a680", 166, 166, 166, 128)]
    [InlineData("gold", 255, 255, 255, 255)]
    [InlineData(null, 255, 255, 255, 255)]
    public void Colours_are_read_as_web_pages_write_them(string? text, byte red, byte green, byte blue, byte alpha) =>
        Assert.Equal(new SKColor(red, green, blue, alpha), ViewExtension.ConvertStringToColor(text));

    [Fact]
    public void An_item_of_a_long_row_comes_into_focus()
    {
        var view = new SceneObject("view").AddComponent<ScrollView>();
        (view.Horizontal, view.Vertical, view.Frame.Size) = (true, false, new(500, 100));
        var row = new SceneObject("row", view.Object).AddComponent<Row>();
        view.Content = row.Frame;
        row.Frame.Pivot = new(0, .5f);
        row.Frame.AnchorMin = row.Frame.AnchorMax = new(0, .5f);
        row.Frame.Size = new(2000, 100);
        for (var i = 0; i < 20; i++) new SceneObject($"{i}", row.Object).Frame.Size = new(100, 100);
        var focus = view.AddComponent<HorizontalScrollToTop>();
        stage.Step(.01);
        focus.ScrollImmediate(9);
        stage.Step(.01);
        Assert.Equal(0, row.Object.Children[9].Frame.WorldBounds.Right, .5);
        focus.ScrollToTargetObject(14);
        focus.ScrollToTargetObject(3);
        stage.Advance(3);
        Assert.True(focus.IsScrolling);
        stage.Advance(4);
        Assert.Equal((14, false), (focus.LastFocus, focus.IsScrolling));
        Assert.Equal(0, row.Object.Children[14].Frame.WorldBounds.Right, .5);
        focus.ScrollToTargetObject(20);
        Assert.False(focus.IsScrolling);
    }

    [Fact]
    public void A_group_looks_disabled_as_a_whole()
    {
        var view = Engine.Views.Read("""
            <shape component="UIComponent" w="9" h="9"><object><shape component="UIComponent" w="9" h="9"/></object><shape component="UIComponent" overRideParentState="true" w="9" h="9"/></shape>
            """);
        view.MoveTo(stage.Scenes.Active);
        var group = view.GetComponent<UIComponent>()!;
        (group.colors, group.interactable) = (ColorBlock.Default with { FadeDuration = 0 }, false);
        stage.Advance(.2);
        Assert.Equal([0x80, 0x80, 0xff], view.GetComponentsInChildren<Shape>().Select(s => (int)s.Color.Alpha));
        group.interactable = true;
        stage.Advance(.2);
        Assert.Equal(255, view.GetComponent<Shape>()!.Color.Alpha);
    }

    [Fact]
    public void A_greyed_button_gets_its_colours_back()
    {
        var view = Engine.Views.Read("""<object component="ButtonDisabler"><button id="TargetButton" text="Go"/></object>""");
        view.MoveTo(stage.Scenes.Active);
        stage.Step(.02);
        var (disabler, graphics) = (view.GetComponent<ButtonDisabler>()!, view.GetComponentsInChildren<Graphic>(true).ToArray());
        var before = graphics.Select(g => g.Color).ToArray();
        disabler.DisableButtonWithVisualSync(new(128, 128, 128), false);
        Assert.False(disabler.targetButton!.Interactable);
        Assert.All(graphics, g => Assert.True(g.Color.Red <= 128));
        disabler.DisableButtonWithVisualSync(SKColors.White, true);
        stage.Advance(1);
        Assert.Equal(before, graphics.Select(g => g.Color));
    }
}
