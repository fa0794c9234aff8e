namespace Duzu.Tests;

public sealed class FeedbackTests : OnlineLobby
{
    [Fact]
    public void What_players_think_reaches_the_back_end_once()
    {
        Tap("Settings");
        play.Tap(stage.Scenes.FindComponents<Engine.Button>().First(button => button.Object.GetComponentsInChildren<Engine.Label>().Any(label => label.Text == "Tell us what you think")).Object);
        play.Advance(1);
        Assert.False(play.Find<Engine.Button>("SendButton").Interactable);
        play.Tap(stage.Scenes.FindComponents<FeedbackPopup>().First().Object.GetComponentsInChildren<Engine.Picture>().Where(picture => picture.Art == "Art/star-empty").ElementAt(3).Object);
        play.Find<Engine.TextField>("FeedbackInput").Text = " More boards! ";
        Tap("SendButton");
        Await(() => !IsShown(POPUPS.FEEDBACK_POPUP));
        Assert.Equal(["4 More boards!"], backend.Database.Query("SELECT rating, text FROM feedback", row => $"{row.GetInt32(0)} {row.GetString(1)}"));
    }
}
