/*
 * Checks that bet cards become active at 20 games played, and that their data is left out once the
 * client names the version it has.
 */
namespace Duzu.Backend.Tests;

public sealed class BetCardsTests : RunningBackend
{
    [Theory]
    [InlineData(19, false)]
    [InlineData(20, true)]
    public async Task Who_knows_the_game_sees_all_bets_as_cards_and_hears_once_how_they_look(int games, bool areCards)
    {
        var (pid, token) = await Guest();
        Change(() => host_.Database.Execute("UPDATE players SET played = $games", ("$games", games)));
        var cards = (await Post("/user/getUserExtendedInfo", ("pid", pid), ("access_token", token))).Payload["betSelectionUI"];
        Assert.Equal(areCards, cards["featureActive"].Bool);
        Assert.NotEmpty(cards["data"]["Cards"]);
        // Sends back the version just received; whether the cards are active is still answered,
        // but the data isn't repeated.
        cards = (await Post("/user/getUserExtendedInfo", ("pid", pid), ("access_token", token), ("betSelectionUI", cards["data"]["version"].Text))).Payload["betSelectionUI"];
        Assert.Equal((areCards, false), (cards["featureActive"].Bool, cards["data"].Exists));
    }
}
