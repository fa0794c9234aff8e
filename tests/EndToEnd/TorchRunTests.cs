using System.Globalization;
using Duzu.Backend.Store;
using Engine.Testing;

namespace Duzu.EndToEnd;

public sealed class TorchRunTests() : RealGame("torch-run-", speed: 3)
{
    private void Publish(string name, string json) => File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName, $"{name}.json"), json);

    private string Paid()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return string.Join(", ", database.Query("SELECT coins FROM ledger WHERE reason LIKE 'streak %'", row => $"{row.GetInt64(0)}"));
    }

    /// <summary>False while nobody is in the run.</summary>
    private bool Carry(int points)
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return database.Change(() => database.Execute($"UPDATE playerStates SET state = json_set(state, '$.points', {points}), version = version + 1 WHERE name = 'WinStreak.WinStreakState'")) > 0;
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
    public void A_game_carries_the_torch_on_or_costs_a_shield_and_a_stage_pays_once()
    {
        Publish("torchValley", """
            { "milestones": [{ "target": 1, "reward": { "coins": 17 }, "recovery": { "purchaseWith": "cash", "amount": 1 } }, { "target": 4, "reward": { "cash": 3 }, "recovery": { "purchaseWith": "cash", "amount": 2 } }] }
            """);
        Publish("winStreak", $$"""
            { "when": { "begins": "{{DateTimeOffset.UtcNow.AddHours(-1).ToString("O", CultureInfo.InvariantCulture)}}", "hours": 96, "everyDays": 7 }, "games": 0, "shields": 1,
              "gameConfigs": { "streakPointsConfig": { "1": { "1": { "100": 1 }, "2": { "100": 1 }, "3": { "100": 1 } } } }, "order": ["torchValley"] }
            """);
        using (var first = Start(720, 1280))
        {
            first.Tap("LanguageCard", "English");
            first.Until(_ => Carry(points: 2), "the run's beginning");
        }
        // Two wins lie behind.
        using var game = Start(720, 1280);
        Begin(game);
        Picture(game, "badge", 2000);
        var hand = new Hand(game);
        hand.PlayUntil(seen => seen.Any(sight => sight.Text is "Your torch burns brighter!" or "A shield has saved your torch"), "what the game has done to the torch", 240);
        Picture(game, "game");
        game.Until(Hand.ShowsResult, "the result");
        hand.LeaveBy("LobbyBtn");
        // The lobby's row has no room for everything.
        game.Until(seen =>
        {
            if (seen.Any(sight => sight.Is("MileStoneInfo"))) return true;
            if ((seen.LastOrDefault(sight => sight.TakesTaps && sight.Text == "Torch run") ?? seen.LastOrDefault(sight => sight.TakesTaps && sight.Text == "All events")) is { } way) game.Tap(way.Place);
            else TapWayOut(game, seen);
            Thread.Sleep(1200);
            return false;
        }, "the torch run");
        game.Until(_ => Paid().Length > 0, "the reward of the first stage");
        Picture(game, "popup", 3000);
        Assert.Equal("17", Paid());
    }
}
