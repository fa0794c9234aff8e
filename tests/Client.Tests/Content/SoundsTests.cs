namespace Duzu.Tests;

public class SoundsTests
{
    [Fact]
    public void EverySoundIsHeardAndNoneIsClipped()
    {
        static string? Fault(string path)
        {
            var clip = SoundRecipe.Load(path)!;
            var (peak, offset) = (clip.Samples.Max(MathF.Abs), MathF.Abs(clip.Samples.Average()));
            return peak is not (> .03f and < .95f) || offset > .005f || clip.Length > 3 && !path.Contains("music")
                ? $"{path}: peak {peak}, offset {offset}, {clip.Length} seconds" : null;
        }
        Assert.Empty(Resources.List("Sounds", SoundRecipe.Ending).AsParallel().Select(Fault).OfType<string>());
    }

    [Fact]
    public void EverySoundThatTheGamePlaysExists() =>
        Sources.AssertExist("\"(Sounds/[^\"{]+)\"", name => Resources.Exists(name, SoundRecipe.Ending));
}
