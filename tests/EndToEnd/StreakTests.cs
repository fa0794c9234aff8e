/*
 * Plays an online game one roll at a time until the coins at the table change, to see that a full
 * streak pays during the game.
 */
namespace Duzu.EndToEnd;

public sealed class StreakTests() : RealGame("streak-", speed: 3)
{
    [WindowFact]
    public void Good_moves_light_flames_and_a_full_row_pays_at_once()
    {
        using var game = Start(720, 1280);
        game.Tap("LanguageCard", "English");
        PlayOnline(game);
        game.Tap("infoButton");
        game.Until(seen => seen.Any(sight => sight.Text == "Hot streak"), "what streaks are");
        Picture(game, "info");
        game.Tap(text: "OK");
        var hand = new Hand(game);
        while (game.Read("CoinLabel") == "4,900") hand.Roll(1, 90);
        Picture(game, "paid");
        // The loop ends at any change from 4,900, so this pins the payment to 5 coins.
        Assert.Equal("4,905", game.Read("CoinLabel"));
    }
}
