using Engine;

namespace Duzu.Tests.Content;

public class SoundsTests
{
    [Fact]
    public void EverySoundIsHeardAndNoneIsClipped()
    {
        var faults = new List<string>();
        foreach (var path in Resources.List("Sounds", SoundRecipe.Ending))
        {
            var clip = SoundRecipe.Load(path)!;
            var (peak, offset) = (clip.Samples.Max(MathF.Abs), MathF.Abs(clip.Samples.Average()));
            if (peak is not (> .03f and < .95f) || offset > .005f || clip.Length > 3 && !path.Contains("music"))
                faults.Add($"{path}: peak {peak}, offset {offset}, {clip.Length} seconds");
        }
        Assert.Empty(faults);
    }

    [Fact]
    public void EverySoundThatTheGamePlaysExists() =>
        Assert.Empty(Sources.Missing("\"(Sounds/[^\"{]+)\"", name => Resources.Exists(name, SoundRecipe.Ending)));
}
