/*
 * Renders recipes written as text and measures the samples: pitch by counting waves, timing by the
 * last loud place, loudness by the peak. Each test goes through Render, which parses the text,
 * supplies the recipes that "play" asks for by name, and returns a clip with left and right
 * samples in turn. Mistakes must surface as a FormatException on the same path.
 */
namespace Engine.Tests;

public class SoundRecipeTests
{
    [Theory]
    [InlineData("flute A4 length .5", 440)]
    [InlineData("flute A4 length .5 pitch 12", 880)]
    [InlineData("flute Bb3 length .5", 233)]
    [InlineData("flute 300 length .5", 300)]
    [InlineData("play other", 330)]
    [InlineData("play other pitch -12", 165)]
    [InlineData("# words\ntempo 60\n\nflute\n  A4\n  length 1/2", 440)]
    public void Notes_have_their_pitch(string text, double pitch)
    {
        var clip = Render(text);
        // Over the middle, where the tone stands still.
        var (from, to) = (clip.Frames / 4, clip.Frames / 2);
        // Each step of the left side from below or at zero to above it is one wave. Waves cut off
        // at the edges of the stretch make the count inexact, hence 3 percent: 440 in .125 s is 55
        // waves, and one more or less is under 2.
        var turns = Enumerable.Range(from, to - from).Count(i => clip.Samples[2 * i] <= 0 && clip.Samples[2 * i + 2] > 0);
        Assert.Equal(pitch, turns * (double)clip.Rate / (to - from), pitch * .03);
    }

    /// <summary>
    /// A rest takes a step as a note does, so after (A4 -)*2 the last note is fifth and comes at 4
    /// * .5 = 2. In the last case the knock at normal speed ends later, .2 + .5, than the fast one,
    /// .2 + .25.
    /// </summary>
    [Theory]
    [InlineData("wood A4 step .5 length .1", 0)]
    [InlineData("wood A4 - A4 step .5 length .1", 1)]
    [InlineData("wood (A4 -)*2 A4 step .5 length .1", 2)]
    [InlineData("tempo 120\nwood A4 A4 step 1 length .2", .5)]
    [InlineData("wood A4 at .3 length .1", .3)]
    [InlineData("play knock at .2\nplay knock at .2 speed 2", .7)]
    public void The_last_note_comes_at_its_time(string text, double time)
    {
        var clip = Render(text);
        // The threshold is 30 percent of the peak. The last frame above it lies shortly after the
        // start of the last note, since the wood dies away quickly; hence the margin of .1.
        var loudest = clip.Samples.Max(MathF.Abs) * .3f;
        // Back from the end to the last silence before the note.
        var place = Array.FindLastIndex(clip.Samples, s => MathF.Abs(s) > loudest) / 2;
        Assert.InRange((double)place / clip.Rate, time, time + .1);
    }

    [Fact]
    public void Sounds_of_one_volume_are_equally_loud_whatever_their_mix()
    {
        double Level(string text) => Render(text).Samples.Max(MathF.Abs);
        // A volume within the only line of a mix changes nothing, as the whole is brought to one
        // level. On a line of its own it counts: -6 halves the peak, and 30 is held below .95.
        Assert.Equal(Level("flute A4 length .6"), Level("flute A4 length .6 volume -20"), .001);
        Assert.Equal(Level("flute A4 length .6\nvolume -6") * 2, Level("flute A4 length .6"), .01);
        Assert.InRange(Level("wood A4 length .02\nvolume 30"), .5, .95);
    }

    [Fact]
    public void A_loop_has_no_seam()
    {
        // A tone that rings on beyond the end comes in again at the start.
        var clip = Render("bell 300 at .9 length 1.5\nroom .3\nloop 1");
        // The note would ring until 2.4 s, but the loop is exactly one second long.
        Assert.Equal(clip.Rate, clip.Frames);
        // The index wraps round, so Left(-1) is the last frame and the step from it to Left(0) is
        // the seam.
        float Left(int i) => clip.Samples[2 * ((i + clip.Frames) % clip.Frames)];
        var steepest = Enumerable.Range(100, 10000).Max(i => MathF.Abs(Left(i + 1) - Left(i)));
        Assert.InRange(MathF.Abs(Left(0) - Left(-1)), 0, steepest * 1.5f);
        // The note begins at .9, so sound at the very start can only be its tail. Two places are
        // added, in case one of them falls on a zero crossing.
        Assert.True(MathF.Abs(Left(0)) + MathF.Abs(Left(50)) > .001f);
    }

    [Fact]
    public void The_same_recipe_gives_the_same_sound() =>
        Assert.Equal(Render("noise 500>900 length .2\nwood A4 B4 loose .02\nroom .2").Samples,
            Render("noise 500>900 length .2\nwood A4 B4 loose .02\nroom .2").Samples);

    [Theory]
    [InlineData("trumpet A4", "trumpet")]
    [InlineData("wood H4", "H4")]
    [InlineData("wood A4 length", "length")]
    [InlineData("wood A4 length long", "long")]
    [InlineData("wood step .1", "no notes")]
    [InlineData("echo .2", "number of values")]
    [InlineData("play endless", "without end")]
    public void A_mistake_is_named_with_its_line(string text, string said)
    {
        // The recipes are single lines, so the message must hold the whole text as well as the
        // detail.
        var error = Assert.Throws<FormatException>(() => Render(text));
        Assert.Contains(text, error.Message);
        Assert.Contains(said, error.Message);
    }

    /// <summary>
    /// A name that isn't known here gives a recipe that plays itself, which is how "play endless"
    /// runs in a circle.
    /// </summary>
    private static SoundClip Render(string text) => SoundRecipe.Parse(text, name => name switch
    {
        "other" => "flute 330 length .5",
        "knock" => "wood A4 A4 step .5 length .1",
        _ => $"play {name}",
    }).Render();
}
