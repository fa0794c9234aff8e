/*
 * Checks the XP label at both ends: no XP counts towards 20, and long.MaxValue, past the last
 * level, shows words in place of a fraction.
 */
namespace Duzu.Tests;

public sealed class LevelProgressTests : ClientWorld
{
    [Theory]
    [InlineData(0, "0 / 20 XP")]
    [InlineData(long.MaxValue, "Highest level")]
    public void The_highest_level_has_no_next_one_to_count_to(long xp, string expected)
    {
        // The expected texts are English, so the language is fixed first.
        DuzuCache.Language = Languages.ENGLISH;
        var label = new SceneObject("Xp").AddComponent<Label>();
        LevelProgress.Of(xp).ShowOn(label);
        Assert.Equal(expected, label.Text);
    }
}
