namespace Duzu.EndToEnd;

/// <summary>Base of the tests of the torch run. Each test has a class of its own: they take long, and so run side by side.</summary>
public abstract class TorchRunGame() : RealGame("torch-run-", speed: 3)
{
    protected void Publish(string name, string json) =>
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(BackendData, "content")).FullName, $"{name}.json"), json);

    protected string Paid()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return string.Join(", ",
            database.Query("SELECT coins FROM ledger WHERE reason LIKE 'streak %' OR reason LIKE 'left of %'", row => $"{row.GetInt64(0)}"));
    }

    /// <summary>Brings all players in the run to a number of points, and returns how many players there are. Some of them have only heard of the run.</summary>
    protected int Carry(int points)
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return database.Change(() => database.Execute($"""
            UPDATE playerStates SET state = json_set(state, '$.points', {points}), version = version + 1
            WHERE name = 'WinStreakState' AND json_extract(state, '$.season') > 0
            """));
    }

    /// <summary>Begins a game. Whoever has played before chooses the table first.</summary>
    protected static void Begin(WindowDriver game) => game.Until(seen =>
    {
        if (!Hand.ShowsResult(seen) && seen.Any(sight => sight.Is("StreakCounter"))) return true;
        if (seen.LastOrDefault(sight => sight.Text is "Play again" or "Start" or "OK") is { } way) game.Tap(way.Place);
        else if (seen.LastOrDefault(sight => sight.TakesTaps && sight.Is("OnlineButton")) is { } tile) game.Tap(tile.Place);
        Thread.Sleep(700);
        return false;
    }, "the badge at the own seat");

    /// <summary>Sets up a run that began so many hours ago; it takes four days.</summary>
    protected void Run(double hoursAgo) => Publish("winStreak", $$"""
        { "when": {{Calendar.When(hoursAgo: hoursAgo, hours: 96, everyDays: 7)}}, "games": 0, "shields": 1,
          "gameConfigs": { "streakPointsConfig": { "1": { "1": { "100": 1 }, "2": { "100": 1 }, "3": { "100": 1 } } } }, "order": ["torchValley"] }
        """);

    /// <summary>The lobby's row has no room for everything. What is offered there is taken.</summary>
    protected static void Open(WindowDriver game, Func<IReadOnlyList<Sight>, bool> isThere, string what) => game.Until(seen =>
    {
        if (isThere(seen)) return true;
        // Tiles can move under the finger: what has opened then covers the lobby.
        static bool IsInPopup(Sight sight) => sight.Path.Contains("popupParents_", StringComparison.Ordinal);
        var isCovered = seen.Any(sight => sight.TakesTaps && IsInPopup(sight));
        var front = seen.Where(sight => IsInPopup(sight) == isCovered).ToArray();
        // A tile's words are apart from what takes taps.
        if (seen.LastOrDefault(sight => sight.TakesTaps && (sight.Is("CollectButton") || sight.Text is "OK" or "Continue")) is { } first) game.Tap(first.Place);
        else if ((front.LastOrDefault(sight => sight.Text == "Torch run") ?? front.LastOrDefault(sight => sight.Text == "All events")) is { } way)
            game.Tap(way.Place);
        else TapWayOut(game, seen);
        Thread.Sleep(1200);
        return false;
    }, what);
}

public sealed class TorchRunTests : TorchRunGame
{
    [WindowFact]
    public void A_run_is_announced_begins_and_ends_while_two_play_and_what_was_left_is_paid_once()
    {
        Publish("torchValley", """
            { "milestones": [{ "target": 1, "reward": { "coins": 17 }, "recovery": { "purchaseWith": "cash", "amount": 1 } },
              { "target": 40, "reward": { "cash": 3 }, "recovery": { "purchaseWith": "cash", "amount": 2 } }] }
            """);
        Run(hoursAgo: -2);
        using (var first = Start(720, 1280, "first"))
        using (var second = Start(1280, 720, "second"))
        {
            foreach (var game in new[] { first, second })
            {
                game.Tap("LanguageCard", "English");
                game.Read("CoinsValue");
            }
            Open(second, seen => seen.Any(sight => sight.Text == "Torch run"), "that the run comes");
            Picture(second, "announced");
            Run(hoursAgo: 1);
            second.Until(_ => Carry(points: 0) == 2, "that both are in the run");
        }
        Carry(points: 2);
        using (var first = Start(720, 1280, "first"))
        {
            first.Read("CoinsValue");
            Open(first, seen => seen.Any(sight => sight.Is("MileStoneInfo")), "the torch run");
            first.Until(_ => Paid().Length > 0, "the reward of the first stage");
            Picture(first, "paid", 3000);
            Assert.Equal("17", Paid());
        }
        // The other one never looked into it. Without a connection there is what was known last.
        using (var second = Start(1280, 720, "second", new() { ["DUZU_NO_BACKEND"] = "1" }))
        {
            second.Read("CoinsValue");
            Picture(second, "offline", 5000);
        }
        Run(hoursAgo: 97);
        using var last = Start(1280, 720, "second");
        last.Until(seen =>
        {
            if (Paid() == "17, 17") return true;
            if (seen.Any(sight => sight.Is("CollectButton"))) Picture(last, "left");
            TapWayOut(last, seen);
            return false;
        }, "what the run has left", 90);
        Picture(last, "over", 4000);
        using var again = Start(720, 1280, "first");
        Picture(again, "over-first", 8000);
        Assert.Equal("5,017", again.Read("CoinsValue", 60));
        Assert.Equal("17, 17", Paid());
    }
}

public sealed class TorchRunStageTests : TorchRunGame
{
    [WindowFact]
    public void A_game_carries_the_torch_on_or_costs_a_shield_and_a_stage_pays_once()
    {
        Publish("torchValley", """
            { "milestones": [{ "target": 1, "reward": { "coins": 17 }, "recovery": { "purchaseWith": "cash", "amount": 1 } },
              { "target": 4, "reward": { "cash": 3 }, "recovery": { "purchaseWith": "cash", "amount": 2 } }] }
            """);
        Run(hoursAgo: 1);
        using (var first = Start(720, 1280))
        {
            first.Tap("LanguageCard", "English");
            first.Until(_ => Carry(points: 2) > 0, "the run's beginning");
        }
        // Two wins lie behind.
        using var game = Start(720, 1280);
        Begin(game);
        Picture(game, "badge", 2000);
        var hand = new Hand(game);
        hand.PlayUntil(seen => seen.Any(sight => sight.Text is "Your torch burns brighter!" or "A shield has saved your torch"),
            "what the game has done to the torch", 240);
        Picture(game, "game");
        game.Until(Hand.ShowsResult, "the result");
        hand.LeaveBy("LobbyBtn");
        Open(game, seen => seen.Any(sight => sight.Is("MileStoneInfo")), "the torch run");
        game.Until(_ => Paid().Length > 0, "the reward of the first stage");
        Picture(game, "popup", 3000);
        Assert.Equal("17", Paid());
    }
}
