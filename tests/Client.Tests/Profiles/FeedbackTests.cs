/*
 * Drives the lobby through its two ways of giving feedback, stars followed by words and then words
 * alone, and reads the back end's table to see what arrived.
 */
namespace Duzu.Tests;

public sealed class FeedbackTests : OnlineLobby
{
    [Fact]
    public void What_players_think_reaches_the_back_end_once()
    {
        Tap("Settings");
        Tap("RateUsLabel");
        Assert.False(play.Find<Engine.Button>("RatingSubmitButton").Interactable);
        play.Tap(stage.Scenes.FindComponents<RateUs>().First().Object.GetComponentsInChildren<Engine.Picture>()
            .Where(picture => picture.Art == "Art/star-empty").ElementAt(2).Object);
        Tap("RatingSubmitButton");
        Assert.False(play.Find<Engine.Button>("SendButton").Interactable);
        play.Find<Engine.TextField>("FeedbackInput").Text = " More boards! ";
        Tap("SendButton");
        Await(() => !IsShown(POPUPS.FEEDBACK_POPUP));
        // Index 2 is the third star, hence the 3; the text has lost its outer spaces, and the list
        // of one allows no second row.
        Assert.Equal(["3 More boards!"], backend.Database.Query("SELECT rating, text FROM feedback", row => $"{row.GetInt32(0)} {row.GetString(1)}"));
        // Stars are given once: from now on there are words alone.
        Tap("RateUsLabel");
        Assert.True(IsShown(POPUPS.FEEDBACK_POPUP));
    }
}
