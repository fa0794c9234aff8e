/*
 * Checks the client's sounds: that their samples keep within bounds, and that those named in code
 * and views exist.
 */
namespace Duzu.Tests;

public class SoundsTests
{
    [Fact]
    public void Every_sound_is_loud_enough_and_none_is_clipped()
    {
        static string? Fault(string path)
        {
            var clip = SoundRecipe.Load(path)!;
            // The offset is the distance of the mean from zero. More than 3 seconds are allowed
            // only where the path contains "music".
            var (peak, offset) = (clip.Samples.Max(MathF.Abs), MathF.Abs(clip.Samples.Average()));
            return peak is not (> .03f and < .95f) || offset > .005f || clip.Length > 3 && !path.Contains("music")
                ? $"{path}: peak {peak}, offset {offset}, {clip.Length} seconds" : null;
        }
        Assert.Empty(Resources.List("Sounds", SoundRecipe.Ending).AsParallel().Select(Fault).OfType<string>());
    }

    [Fact]
    public void Every_sound_that_the_game_plays_exists() =>
        Sources.AssertExist("\"(Sounds/[^\"{]+)\"", name => Resources.Exists(name, SoundRecipe.Ending));
}
