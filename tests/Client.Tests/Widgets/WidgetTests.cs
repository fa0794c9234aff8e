/*
 * Checks single widgets and screen rules of the client on the stage that ClientWorld provides.
 * Some tests add one component to a bare SceneObject, others read markup through a TestStage laid
 * over the same stage. Input is queued on the stage and time passes through Step or Advance, so
 * what moves or lays itself out is read after one of these. The expected numbers mostly follow
 * from the sizes given in the same test.
 */
namespace Duzu.Tests;

public sealed class WidgetTests : ClientWorld
{
    [Fact]
    public void A_card_that_was_brought_to_the_front_keeps_its_place()
    {
        var rows = new SceneObject("rows").AddComponent<CardRows>();
        rows.Frame.Size = new(900, 900);
        void Add() => new SceneObject("card", rows.Object).Frame.Size = new(200, 200);
        for (var i = 0; i < 4; i++) Add();
        rows.Arrange();
        // The card and its place are kept before the move, because MoveToFront changes the order
        // of Children and index 0 then means another card.
        var (first, place) = (rows.Object.Children[0], rows.Object.Children[0].Frame.AnchoredPosition);
        first.MoveToFront();
        rows.Arrange();
        Assert.Equal(place, first.Frame.AnchoredPosition);
        // A new one comes last.
        Add();
        rows.Arrange();
        // Y grows upwards, so the smallest Y is the lowest row. The new card has to be there
        // although the first one has also moved within Children.
        Assert.Equal(rows.Object.Children.Min(card => card.Frame.AnchoredPosition.Y), rows.Object.Children[^1].Frame.AnchoredPosition.Y);
    }

    /// <summary>
    /// The shapes may overlap: 1950 / 1200 is 1.625, between 1.6 and 1.78, and counts as both 16:10
    /// and 16:9. A shape that is none of the three gives an empty string and factor 1.
    /// </summary>
    [Theory]
    [InlineData(768, 1024, "4:3", 1.5, 1670)]
    [InlineData(1600, 2560, "16:10", 1.2, 1400)]
    [InlineData(1200, 1950, "16:10 16:9", 1.2, 1400)]
    [InlineData(1080, 1920, "16:9", 1, 1280)]
    [InlineData(1080, 2400, "", 1, 1280)]
    [InlineData(1000, 1230, "", 1, 1280)]
    [InlineData(1000, 1000, "", 1, 1857)]
    public void Screens_are_known_by_their_shape(float width, float height, string shapes, float factor, float canvas)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        (string, bool)[] all =
        [
            ("4:3", CanvasScaleController.IsTab4by3), ("16:10", CanvasScaleController.IsTab16by10), ("16:9", CanvasScaleController.Is16by9),
        ];
        Assert.Equal(shapes, string.Join(' ', all.Where(s => s.Item2).Select(s => s.Item1)));
        Assert.Equal(factor, CanvasScaleController.GetPixelMoveFactor);
        // However broad a window is, a whole phone's height fits in.
        Assert.Equal((canvas, true), (stage.ScreenSize.X, stage.ScreenSize.Y >= 2276));
    }

    /// <summary>
    /// The size grows with height over width, by about 6.4: 1920 / 1080 gives 11.38 and 2400 / 1080
    /// gives 14.22. A square would get 6.4, but 11 is the least.
    /// </summary>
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
        // The handler also counts the size it has chosen. The invariant format keeps the decimal
        // point whatever culture the tests run in.
        Assert.Contains(FormattableString.Invariant($"debug/gameCamSize/{camera.Size}///"), counted);
    }

    /// <summary>
    /// The scale is the screen's height over width, divided by that of 1240 x 2772, and kept
    /// between .85 and 1. For 1080 x 2340 that is 2.167 / 2.235 = .969; 1080 x 1920 would give .795
    /// and is raised to .85, and 1080 x 2520 would exceed 1.
    /// </summary>
    [Theory]
    [InlineData(1240, 2772, 1)]
    [InlineData(1080, 1920, .85)]
    [InlineData(1080, 2340, .969)]
    [InlineData(1080, 2520, 1)]
    public void What_was_laid_out_for_a_tall_screen_is_smaller_on_a_lower_one(float width, float height, float scale)
    {
        stage.Fit(new(width, height));
        var content = new SceneObject("content").AddComponent<PopupScaleOtherResolution>();
        stage.Step(.01);
        Assert.Equal(scale, content.Frame.Scale.X, .001);
    }

    [Fact]
    public void A_list_brings_into_focus_what_has_that_place()
    {
        var play = new TestStage(stage);
        var list = play.ShowXml($"""
            <scrollView component="HorizontalScrollToTop" animationDuration="2" horizontal="true" vertical="false" w="400" h="100">
                <row id="Content" at="left" h="100">{string.Concat(Enumerable.Repeat("<shape w=\"100\" h=\"100\"/>", 10))}</row></scrollView>
            """).GetComponentInChildren<HorizontalScrollToTop>()!;
        // Scrolls, lets the given time pass and returns the offset. The calls below build on each
        // other, since each starts where the one before has left the list.
        float Seen(Action scroll, float after)
        {
            scroll();
            stage.Advance(after);
            return MathF.Round(list.GetComponent<ScrollView>()!.Offset.X);
        }
        // Places count from one: the fifth of the shapes, each 100 wide, begins at 400. Asking for
        // 10 afterwards leaves the list where it is.
        Assert.Equal(400, Seen(() => list.ScrollImmediate(5), .1f));
        Assert.Equal(400, Seen(() => list.ScrollImmediate(10), .1f));
        // One second is half of the animation from 400 to 0, so the offset is somewhere between.
        Assert.InRange(Seen(() => list.ScrollToTargetObject(1), 1), 100, 300);
        // It is still on its way.
        Assert.Equal(0, Seen(() => list.ScrollToTargetObject(9), 1.5f));
        // The earlier request for 9 came during an animation and had no effect, so it is made
        // again. The ninth shape begins at 800, but ten shapes in a view of 400 can scroll no
        // farther than 1000 - 400 = 600.
        Assert.Equal(600, Seen(() => list.ScrollToTargetObject(9), 2.5f));
    }

    /// <summary>
    /// Press and release may both arrive before the next frame, and the step must still complete,
    /// exactly once.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_lesson_hears_the_press_that_it_asks_for(bool endsWithinFrame)
    {
        var play = new TestStage(stage);
        var view = play.ShowXml("""<object w="800" h="800"><shape id="Lit" at="center" w="200" h="200"/><object id="Lesson" component="TapOverlayHandler" w="*" h="*"/></object>""");
        var presses = 0;
        play.Find<TapOverlayHandler>("Lesson").InitializeStep(new()
        {
            Mode = FTUEMode.TapOnCutout, CutoutRects = [view.Find("Lit")!.Frame], OnStepComplete = () => presses++,
        });
        // The default point is the middle of the stage, where Lit is.
        stage.Inputs.Down(default);
        if (endsWithinFrame) stage.Inputs.Up(default);
        // A hand is never quite still.
        else stage.Inputs.Move(new(1, 0));
        stage.Step(1 / 60.0);
        Assert.Equal(1, presses);
    }

    [Theory]
    [InlineData(FTUEMode.TapOnCutout)]
    [InlineData(FTUEMode.TapAnywhere)]
    public void A_lesson_hears_keys(FTUEMode mode)
    {
        var play = new TestStage(stage);
        var view = play.ShowXml("""<object w="800" h="800"><shape id="Lit" component="Button" at="center" w="200" h="200"/><object id="Lesson" component="TapOverlayHandler" w="*" h="*"/></object>""");
        var (lesson, log) = (play.Find<TapOverlayHandler>("Lesson"), new List<string>());
        play.Find<Button>("Lit").Clicked += () => log.Add("lit");
        void Begin(string step, Action? then = null) => lesson.InitializeStep(new()
        {
            Mode = mode, CutoutRects = [view.Find("Lit")!.Frame], OnStepComplete = () => { log.Add(step); then?.Invoke(); },
        });
        // The first step begins the second from within its own callback. The same Enter must not
        // complete that one too, or "second" would be in the log.
        Begin("first", () => Begin("second"));
        play.Press(Key.Tab);
        play.Press(Key.Enter);
        stage.Advance(.5);
        // With a cutout the key also reaches the button beneath, after the step has been told.
        // With TapAnywhere the lesson keeps the key to itself.
        Assert.Equal(mode == FTUEMode.TapOnCutout ? ["first", "lit"] : ["first"], log);
    }

    [Fact]
    public void A_lesson_does_not_hear_what_is_pressed_in_a_question_above_it()
    {
        var play = new TestStage(stage);
        var view = play.ShowXml("""<object w="800" h="800"><shape id="Lit" at="center" w="200" h="200"/><object id="Lesson" component="TapOverlayHandler" w="*" h="*"/></object>""");
        // The popup's shape is 400 wide and covers Lit, which is 200, so the press at the centre
        // belongs to the popup although it is also within the cutout.
        play.ShowXml("""<popup component="PopupComponent"><shape at="center" w="400" h="400"/></popup>""");
        var presses = 0;
        play.Find<TapOverlayHandler>("Lesson").InitializeStep(new()
        {
            Mode = FTUEMode.TapOnCutout, CutoutRects = [view.Find("Lit")!.Frame], OnStepComplete = () => presses++,
        });
        stage.Inputs.Down(default);
        stage.Step(1 / 60.0);
        Assert.Equal(0, presses);
    }

    /// <summary>
    /// Pages write the alpha last and ToString writes it first: "#FFD70080" becomes "#80ffd700".
    /// Without alpha the colour is opaque, and text that is no colour, or null, gives null.
    /// </summary>
    [Theory]
    [InlineData("#ffd700", "#ffffd700")]
    [InlineData("#FFD70080", "#80ffd700")]
    [InlineData("gold?", null)]
    [InlineData(null, null)]
    public void Servers_write_colours_as_pages_do(string? written, string? color) =>
        Assert.Equal(color, ViewExtension.ConvertStringToColor(written)?.ToString());

    [Fact]
    public void A_switch_says_what_holds_and_its_knob_slides_there()
    {
        var play = new TestStage(stage);
        var slider = play.ShowXml("<switch id=\"Sound\"/>").GetComponent<ToggleSlider>()!;
        (string, float) Seen() =>
            (slider.Object.FindDeep("StatusText")!.GetComponent<Label>()!.Text, MathF.Round(slider.Object.FindDeep("ToggleButtonTransform")!.Frame.X));
        Assert.Equal(("Off", -slider.ButtonOffset), Seen());
        play.Tap("Sound");
        stage.Advance(.5);
        Assert.Equal(("On", slider.ButtonOffset), Seen());
        // No time passes between this and the next check, so the knob has to jump to its place and
        // not slide as it does after a tap.
        slider.SetSilently(false);
        Assert.Equal(("Off", -slider.ButtonOffset), Seen());
    }

    [Fact]
    public void What_flies_to_the_purse_is_in_nobodys_way()
    {
        var (play, taps) = (new TestStage(stage), 0);
        var button = play.ShowXml("<button id=\"Play\" text=\"Play\"/>");
        button.GetComponent<Engine.Button>()!.Clicked += () => taps++;
        CoinFlight.Start(button.Parent!, "Art/coin", button.Frame.Position, button.Frame, 12, 200);
        // The flight has to be under way when the button is tapped. If the coins took input, the
        // tap would end at them and the count would stay 0.
        stage.Advance(.3);
        play.Tap("Play");
        Assert.Equal(1, taps);
    }

    /// <summary>
    /// The least that a carousel can carry: it remembers whether it was told to be in focus, and
    /// its rest is set by the test.
    /// </summary>
    private sealed class Passer : Component, ICarouselItem
    {
        public Frame ItemRect => Frame;
        public float FocusDuration { get; set; }
        public bool IsFocused { get; private set; }
        public void UpdateFocusStatus(bool focused) => IsFocused = focused;
    }

    [Fact]
    public void Things_pass_by_one_after_the_other_and_rest_as_long_as_they_want()
    {
        var row = new SceneObject("row").AddComponent<CarouselEffect>();
        var passers = Enumerable.Range(0, 3).Select(i => new SceneObject($"{i}", row.Object).AddComponent<Passer>()).ToArray();
        // The others keep a FocusDuration of 0, so a long rest can come only from this one.
        passers[1].FocusDuration = 5;
        var fronts = new List<string>();
        row.OnCarouselFocusChange += item => fronts.Add(item.ItemRect.Object.Name);
        row.StartEffect(passers);
        stage.Advance(1.5);
        // The passers stand 450 apart, and the one in the middle, at 450, is the only one in
        // focus.
        Assert.Equal([900, 0, 450], passers.Select(passer => MathF.Round(passer.Frame.AnchoredPosition.X)));
        Assert.Equal([false, false, true], passers.Select(passer => passer.IsFocused));
        stage.Advance(4);
        Assert.Equal(["1"], fronts);
        stage.Advance(5);
        // In 5.5 seconds one change was announced, and in the five after that two more. The order
        // follows the passers and begins again at "0" after the last.
        Assert.Equal(["1", "2", "0"], fronts);
        row.StopEffect();
        stage.Advance(5);
        // A count that stays at three shows that StopEffect also ends what was still to come.
        Assert.Equal(3, fronts.Count);
    }

    [Fact]
    public void Only_the_links_in_a_sentence_can_be_pressed()
    {
        var text = new SceneObject("text");
        text.Frame.Size = new(900, 100);
        text.AddComponent<Label>().Text = "You accept our <link=\"terms\">terms</link> by this.";
        var links = text.AddComponent<TextClickHandler>();
        stage.Step(.01);
        var bounds = text.Frame.WorldBounds;
        // Probes the label's middle line at 90 points, 10 units apart, which covers its width of
        // 900.
        var shapes = Enumerable.Range(0, 90).Select(step => links.ShapeAt(new(bounds.X + step * 10, text.Frame.Position.Y))).ToArray();
        var (first, last) = (Array.IndexOf(shapes, PointerShape.Hand), Array.LastIndexOf(shapes, PointerShape.Hand));
        // The link is neither at the start nor at the end of the sentence, so the hand may appear
        // only in between, and the stretch it covers has no gap.
        Assert.True(first > 10 && last < 80 && last - first > 3);
        Assert.DoesNotContain(PointerShape.Arrow, shapes[first..last]);
    }

    [Fact]
    public void Light_passes_from_outside_to_outside()
    {
        var button = Engine.Views.Read("""<object w="300" h="100"><shape component="ShineMover" rest="2" at="center" w="40" h="100"/></object>""");
        button.MoveTo(stage.Scenes.Active);
        var (light, seen) = (button.GetComponentInChildren<ShineMover>(true)!.Frame, new List<float>());
        for (var i = 0; i < 400; i++)
        {
            stage.Step(.01);
            seen.Add(light.AnchoredPosition.X);
        }
        // Just outside means half the button and half the light: 150 + 20 = 170 to either side.
        // The first five frames are left out of the minimum, and each end may be 5 units off.
        Assert.Equal((-170, 170), (seen.Skip(5).Min(), seen.Max()), (a, b) => Math.Abs(a.Item1 - b.Item1) < 5 && Math.Abs(a.Item2 - b.Item2) < 5);
        // It rests outside, and comes again.
        Assert.InRange(seen.Count(x => x < 169 && x > -169), 120, 240);
        Assert.InRange(seen[^1], -160, 160);
    }

    [Fact]
    public void Light_that_rests_stays_outside_when_the_window_or_only_its_button_becomes_broader()
    {
        var strip = Engine.Views.Read("""<object w="*" h="100"><shape component="ShineMover" delay=".5" rest="9" at="center" w="40" h="100"/></object>""");
        strip.MoveTo(stage.Scenes.Active);
        // First the window grows and the strip with it, then the strip alone. Both rounds together
        // take 4.4 seconds, well within the rest of 9, so the light has no reason to move of its
        // own accord.
        foreach (var (width, widen) in new (float, Action)[] { (2400, () => stage.Resize(new(2400, 1200))), (3000, () => strip.Frame.Width = 3000) })
        {
            stage.Advance(2);
            widen();
            stage.Advance(.2);
            var (room, light) = (strip.Frame.WorldBounds, strip.GetComponentInChildren<ShineMover>()!.Frame.WorldBounds);
            Assert.Equal(width, room.Width);
            Assert.False(light.Overlaps(room), $"{light} is in {room}");
        }
    }
}
