/*
 * Checks when the stage counts as quiet and when it lets large moving things rest to save work.
 * Time passes only by Advance and Step, and Painted reports how long a picture took, so no real
 * waiting is involved. Stir stands for something happening and ends the rest.
 */
namespace Engine.Tests;

public sealed class QuietTests : IDisposable
{
    private readonly Stage stage_ = new();

    public void Dispose() => stage_.Dispose();

    private static Shape Add(float size)
    {
        var shape = new SceneObject("shape").AddComponent<Shape>();
        shape.Frame.Size = new(size, size);
        return shape;
    }

    [Fact]
    public void It_is_quiet_while_only_decoration_moves()
    {
        var shape = Add(100);
        shape.Frame.Rotate(360, 2).Loop();
        stage_.Advance(5);
        Assert.True(stage_.IsQuiet);
        // A countdown changes once a second.
        shape.Color = SkiaSharp.SKColors.Red;
        stage_.Step(Stage.QuietFrame);
        Assert.True(stage_.IsQuiet);
        // A move, unlike the endless turning, counts as activity. It lasts one second, so the
        // stage is quiet again well before the five seconds are over.
        shape.Frame.MoveAnchored(new(100, 0), 1);
        stage_.Advance(.1);
        Assert.False(stage_.IsQuiet);
        stage_.Advance(5);
        Assert.True(stage_.IsQuiet);
        stage_.Stir();
        Assert.False(stage_.IsQuiet);
    }

    /// <summary>
    /// Starts a looping turn and returns a probe. Each call of the probe itself lets half a second
    /// pass and tells whether the rotation changed meanwhile.
    /// </summary>
    private Func<bool> Turn(float size)
    {
        var shape = Add(size);
        var animator = shape.Object.AddComponent<Animator>();
        animator.Clips.Add(Clip.Parse(System.Xml.Linq.XElement.Parse("""<clip name="Turn" length="6" loop="true"><track rotation="0:0 6:60"/></clip>""")));
        animator.Play("Turn");
        return () =>
        {
            var before = shape.Frame.Rotation;
            stage_.Advance(.5);
            return shape.Frame.Rotation != before;
        };
    }

    /// <summary>
    /// After about 20 seconds the large shape has stopped and the small one still turns; after
    /// about 40 both stand still.
    /// </summary>
    [Theory]
    [InlineData(100, true)]
    [InlineData(1000, false)]
    public void What_is_large_comes_to_rest_until_something_happens(float size, bool goesOn)
    {
        var turns = Turn(size);
        Assert.True(turns());
        stage_.Advance(20);
        Assert.Equal(goesOn, turns());
        stage_.Advance(20);
        Assert.False(turns());
        stage_.Stir();
        Assert.True(turns());
    }

    /// <summary>
    /// Five slow pictures in a row stop the large shape, while the small one goes on.
    /// </summary>
    [Theory]
    [InlineData(100, true)]
    [InlineData(1000, false)]
    public void What_is_large_stands_still_for_a_while_when_it_is_too_much_for_the_processor(float size, bool goesOn)
    {
        var turns = Turn(size);
        void Paint(int pictures, double seconds)
        {
            for (; pictures > 0; pictures--) stage_.Painted(seconds);
        }
        // A view that opens takes long, too.
        Paint(4, .1);
        // One fast picture breaks the run, so the four slow ones on either side don't add up to
        // eight.
        Paint(1, .01);
        Paint(4, .1);
        Assert.True(turns());
        // The fifth slow picture in a row.
        Paint(1, .1);
        Assert.Equal(goesOn, turns());
        // The long wait lets the halt run out, but by then even the small shape rests for want of
        // events, so Stir is needed too.
        stage_.Advance(300);
        stage_.Stir();
        Assert.True(turns());
    }
}
