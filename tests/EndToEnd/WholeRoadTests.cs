using System.Globalization;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Microsoft.Extensions.Logging.Abstractions;

namespace Duzu.EndToEnd;

/// <summary>
/// From the first start to the second, with mouse and keyboard only. Everything runs eight times as fast as life, the rules
/// and the number of pawns are those that everybody plays with. The pictures are in artifacts/end-to-end.
/// </summary>
public sealed class WholeRoadTests() : RealGame(speed: 8)
{
    private int pictureCount_;

    private ContentFiles Content => new(new(BackendData), NullLogger<ContentFiles>.Instance);

    private void Picture(WindowDriver game, string name) => Picture(game, $"{++pictureCount_:00}-{name}", 0);

    private static long Coins(WindowDriver game) => Number(game.Read("CoinsValue"));
    private static long Number(string text) => long.Parse(text, NumberStyles.AllowThousands, CultureInfo.InvariantCulture);

    /// <summary>Waits for the player's coins, which are counted up to their new number.</summary>
    private static void WaitForCoins(WindowDriver game, long coins) =>
        game.Until(seen => seen.Any(s => s.Is("CoinsValue") && Number(s.Text) == coins), $"{coins} coins");

    /// <summary>What the back end has written down about the only player there is.</summary>
    private Player Stored()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        var pid = Assert.Single(database.Query("SELECT pid FROM players", row => row.GetString(0)));
        return new PlayerStore(database, Content).Find(pid)!;
    }

    /// <summary>Captures bring experience, and new levels bring coins. So do flames of good moves.</summary>
    private long EarnedByTheWay(Player player)
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return (PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) - 1) * Content.Open<GameSettings>("games").Always.LevelUpCoins
            + database.Query("SELECT coins FROM ledger WHERE reason = 'streak'", row => row.GetInt64(0)).Sum();
    }

    [WindowFact]
    public void A_guest_plays_online_and_against_the_computer_and_is_the_same_after_a_restart()
    {
        string name;
        long coins;
        using (var game = Start())
        {
            var hand = new Hand(game);
            Picture(game, "first-start");
            game.Tap("LanguageCard", "English");
            name = game.Read("PlayerName");
            coins = Coins(game);
            Assert.Equal((Stored().Name, Stored().Coins), (name, coins));
            Picture(game, "lobby");

            // Somebody new is asked nothing: the first table is the cheapest one.
            const long bet = 100;
            var prize = Number(game.Read("OnlinePrize"));
            game.Tap("OnlineButton");
            hand.Roll(3);
            Picture(game, "online-game");
            Assert.Equal(coins - bet, Stored().Coins);
            hand.PlayToTheEnd();
            var player = Stored();
            coins += player.GamesWon == 1 ? prize - bet : -bet;
            var earned = EarnedByTheWay(player);
            coins += earned;
            Assert.Equal((1, coins), (player.GamesPlayed, player.Coins));
            WaitForCoins(game, coins);
            Picture(game, "result");

            game.Tap("NextBtn");
            hand.Roll(2);
            Picture(game, "next-game");
            Leave(game, hand);
            coins += EarnedByTheWay(Stored()) - earned - bet;
            WaitForCoins(game, coins);
            Assert.Equal(coins, Stored().Coins);

            // A new level may be celebrated first.
            Open(game, "ComputerButton", "StartButton");
            game.Tap("StartButton");
            hand.Roll(5);
            Picture(game, "computer-game");
            Leave(game, hand);
            Assert.Equal(coins, Coins(game));
            Assert.Equal(0, game.Close());
        }
        using (var game = Start())
        {
            Assert.Equal((name, coins), (game.Read("PlayerName"), Coins(game)));
            Picture(game, "second-start");
            Assert.Equal(coins, Stored().Coins);
            Assert.Equal(0, game.Close());
        }
        Assert.True(SpinWait.SpinUntil(() => !Answers(), 10_000), "The back end ends with the last game");
    }

    private bool Answers()
    {
        try
        {
            using var http = new HttpClient();
            return http.GetStringAsync(server_ + "/alive").Result == "yes";
        }
        catch (AggregateException) { return false; }
    }

    private static void Leave(WindowDriver game, Hand hand)
    {
        // The menu closes when one's turn comes.
        hand.WaitForDie();
        game.Press("Escape");
        game.Tap("LeaveButton");
        game.Tap("GenericPopUp/PrimaryButton", "Leave game");
        game.Read("PlayerName");
    }
}
