using System.Globalization;
using Duzu.Backend.Store;
using Engine.Testing;

namespace Duzu.EndToEnd;

public sealed class TorchRunTests() : RealGame("torch-run-", speed: 6)
{
    private const int MostGames = 8;

    private void Publish(string name, string json) => File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName, $"{name}.json"), json);

    private string Paid()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return string.Join(", ", database.Query("SELECT coins FROM ledger WHERE reason LIKE 'streak %'", row => $"{row.GetInt64(0)}"));
    }

    /// <summary>Whoever has played before chooses the table.</summary>
    private static void Begin(WindowDriver game) => game.Until(seen =>
    {
        if (!Hand.ShowsResult(seen) && seen.Any(sight => sight.Is("StreakCounter"))) return true;
        if (seen.LastOrDefault(sight => sight.Text is "Play again" or "Start" or "OK") is { } way) game.Tap(way.Place);
        else if (seen.LastOrDefault(sight => sight.TakesTaps && sight.Is("OnlineButton")) is { } tile) game.Tap(tile.Place);
        Thread.Sleep(700);
        return false;
    }, "the badge at the own seat", 60);

    [WindowFact]
    public void Games_carry_the_torch_to_its_first_stage_which_pays_once()
    {
        Publish("torchValley", """
            { "milestones": [{ "target": 1, "reward": { "coins": 17 }, "recovery": { "purchaseWith": "cash", "amount": 1 } }, { "target": 4, "reward": { "cash": 3 }, "recovery": { "purchaseWith": "cash", "amount": 2 } }] }
            """);
        Publish("winStreak", $$"""
            { "when": { "begins": "{{DateTimeOffset.UtcNow.AddHours(-1).ToString("O", CultureInfo.InvariantCulture)}}", "hours": 96, "everyDays": 7 }, "games": 0, "shields": 1,
              "gameConfigs": { "streakPointsConfig": { "1": { "1": { "100": 1 }, "2": { "100": 1 }, "3": { "100": 1 } } } }, "order": ["torchValley"] }
            """);
        using var game = Start(720, 1280);
        game.Tap("LanguageCard", "English");
        var hand = new Hand(game);
        for (var played = 0; ; played++)
        {
            Assert.InRange(played, 0, MostGames);
            Begin(game);
            if (played == 0) Picture(game, "badge", 2000);
            hand.PlayUntil(seen => seen.Any(sight => sight.Is("NextMileStoneIn")) || Hand.ShowsResult(seen), "the torch or the result", 200);
            Picture(game, $"game-{played}", 1200);
            var hasWon = game.Look().Any(sight => sight.Text == "Your torch burns brighter!");
            game.Until(Hand.ShowsResult, "the result");
            if (hasWon) break;
        }
        hand.LeaveBy("LobbyBtn");
        Open(game, "win_streak", "MileStoneInfo");
        game.Until(_ => Paid().Length > 0, "the reward of the first stage");
        Picture(game, "popup", 3000);
        Assert.Equal("17", Paid());
    }
}
