/*
 * Checks that a banner at the table makes room for itself by moving the board down, and gives the
 * room back once the player no longer sees ads.
 */
namespace Duzu.Tests;

public sealed class BannerAdTests : BoardWorld
{
    [Fact]
    public void A_banner_stands_above_the_table_and_covers_nothing_of_it()
    {
        UserController.GetCurrentUser()!.ShowAds = true;
        Start(RuleType.CLASSIC, 4);
        // Seeing ads isn't enough; the strip comes with the experiment.
        Assert.Null(screen.Find("Strip"));
        var before = Table.boardComponent.Frame.Position.Y;
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_BANNER_V1, 2);
        stage.Advance(1);
        screen.KeepPicture("banner");
        var strip = screen.Find("Strip")!.Frame.WorldBounds;
        // Y grows upwards, so an upper edge at or below the strip's Y means no overlap.
        Assert.True(Table.InGameHudComponent.Layout.Head.WorldBounds.Top <= strip.Y);
        Assert.True(Table.boardComponent.Frame.Position.Y < before);
        var streak = Table.Object.GetComponentInChildren<InGameStreakPlace>(true)!.Frame.WorldBounds;
        Assert.All(Table.PlayerController.playerComponents_, seat => Assert.True(seat.Frame.WorldBounds.Top <= streak.Y));
        // Whoever pays for it has the room back.
        UserController.GetCurrentUser()!.ShowAds = false;
        stage.Advance(1);
        Assert.Null(screen.Find("Strip"));
        Assert.Equal(before, Table.boardComponent.Frame.Position.Y, .5);
    }
}
