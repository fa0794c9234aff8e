/*
 * Plays the profile popup through taps and filled fields, with the helpers of its base class, then
 * checks the user record, the labels and the controls.
 */
namespace Duzu.Tests;

public sealed class ProfileTests : LobbyWorld
{
    [Fact]
    public void A_player_can_take_another_name_and_picture()
    {
        SessionController.Instance.OnlineLoginInProgress = true;
        Tap("ProfileTap");
        Tap("Edit");
        play.Tap(stage.Scenes.FindComponents<AvatarSelectCard>().First(card => card.Id == "5").Object);
        // The name is expected without the spaces around it.
        play.Find<TextField>("PlayerNameLabel").Text = "  Anna ";
        // There is no server: as soon as that is known, everything is as it was.
        play.Find<Button>("SaveButton").Click();
        Assert.Equal(("Anna", 5), (user.Name, user.SnAvatarId));
        // Behind the popup, the lobby knows it, too.
        Assert.Equal(2, play.Texts.Count(text => text == "Anna"));
    }

    [Fact]
    public void Nobody_is_without_a_name()
    {
        Tap("ProfileTap");
        Tap("Edit");
        // Spaces alone count as no name, and the button shows it once time has moved on a little.
        play.Find<TextField>("PlayerNameLabel").Text = "   ";
        play.Advance(.1);
        Assert.False(play.Find<Button>("SaveButton").Interactable);
    }

    [Fact]
    public void The_chosen_country_comes_first_and_is_kept()
    {
        user.SetCountry("IN");
        Tap("ProfileTap");
        Tap("Edit");
        Tap("CountryLabel");
        var cards = stage.Scenes.FindComponents<CellList>().First(list => list.Object.IsActive).Visible.ToArray();
        Assert.Equal("India", cards[0].Cell.FindDeep("CountryText")!.GetComponent<Label>()!.Text);
        play.Tap(cards[2].Cell);
        // Taken from the tapped cell before saving, so the test relies on no fixed order below the
        // first card.
        var chosen = cards[2].Cell.FindDeep("CountryText")!.GetComponent<Label>()!.Text;
        Tap("CountrySave");
        Assert.Equal(chosen, play.Text("CountryLabel"));
    }
}
