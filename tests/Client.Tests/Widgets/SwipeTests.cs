/*
 * Drags a finger over a detector with a threshold of 80 and compares, in order, the directions it
 * reports.
 */
namespace Duzu.Tests;

public sealed class SwipeTests
{
    /// <summary>
    /// A drag of 70 stays below 80 and is silent. Without waiting for release, 300 reports three
    /// times, since 300 / 80 holds three whole thresholds.
    /// </summary>
    [Theory]
    [InlineData(70, 0, true, "")]
    [InlineData(100, 0, true, "right ")]
    [InlineData(-100, 20, true, "left ")]
    [InlineData(0, -300, true, "down ")]
    [InlineData(300, 0, false, "right right right ")]
    public void A_swipe_has_one_way_and_a_length(float x, float y, bool afterRelease, string ways)
    {
        using var stage = new TestStage();
        stage.ShowXml("<object name='ground' component='SwipeDetector TouchArea' swipeThreshold='80' w='800' h='800'/>");
        var (swipes, heard) = (stage.Find<SwipeDetector>("ground"), "");
        swipes.DetectSwipeOnlyAfterRelease = afterRelease;
        swipes.OnSwipeLeft += () => heard += "left ";
        swipes.OnSwipeRight += () => heard += "right ";
        swipes.OnSwipeDown += () => heard += "down ";
        stage.Drag("ground", new(x, y), 1);
        Assert.Equal(ways, heard);
    }
}
