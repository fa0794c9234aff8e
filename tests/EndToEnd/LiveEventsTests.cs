namespace Duzu.EndToEnd;

public sealed class LiveEventsTests() : RealGame("live-events-", speed: 2)
{
    private static readonly string when_ = Calendar.When(hoursAgo: 1, hours: 96, everyDays: 7);

    private void Publish(string name, string json) => File.WriteAllText(Path.Combine(BackendData, "content", $"{name}.json"), json);

    /// <summary>The coins that each part of the album has paid. The album's number is left out: it depends on the day.</summary>
    private string Paid()
    {
        using var database = new Database(Path.Combine(BackendData, "backend.db"));
        return string.Join(", ",
            database.Query("SELECT reason, coins FROM ledger WHERE reason LIKE 'album %' ORDER BY reason",
                row => $"{row.GetString(0).Split('_')[0]}: {row.GetInt64(1)}"));
    }

    /// <summary>A tile's words are apart from what takes taps. The first tap may only send the newcomers' guide away.</summary>
    private static void Press(WindowDriver game, string text, string inside) => game.Until(seen =>
    {
        if (seen.Any(sight => sight.Is(inside))) return true;
        // The same may stand in the lobby behind.
        if (seen.FirstOrDefault(sight => sight.Text == text) is { } tile) game.Tap(tile.Place);
        Thread.Sleep(1200);
        return false;
    }, inside);

    /// <summary>Takes what is offered, and opens what it holds.</summary>
    private static void Collect(WindowDriver game, Func<IReadOnlyList<Sight>, bool> isDone, string what, double seconds = 60) => game.Until(seen =>
    {
        if (isDone(seen)) return true;
        if (seen.LastOrDefault(sight => sight.TakesTaps && (sight.Is("CollectButton") || sight.Is("LaterButton"))) is { } button) game.Tap(button.Place);
        Thread.Sleep(400);
        return false;
    }, what, seconds);

    [WindowFact]
    public void Pictures_and_an_album_that_were_published_while_the_game_runs_are_filled_and_pay_once_although_all_is_killed()
    {
        using (var game = Start(720, 1280))
        {
            game.Tap("LanguageCard", "English");
            game.Read("CoinsValue");
            var pack = """{ "cards": 5, "least": 1, "new": 4, "odds": [20, 20, 20, 20, 20] }""";
            Publish("smallAlbum", """{ "bundle": "album-long-way-home", "version": 3,"""
                + """ "pages": [{ "id": "space", "stars": [1, 2, 3], "reward": { "coins": 11 } }, { "id": "home", "stars": [4, 5], "reward": { "coins": 12 } }], "reward": { "coins": 13 } }""");
            Publish("albums", $$"""{ "when": {{when_}}, "games": 0, "unlockLevel": 1, "reminders": [], "packs": { "BRONZE": {{pack}}, "SILVER": {{pack}}, "GOLD": {{pack}} },"""
                + $$""" "order": ["smallAlbum"] }""");
            Publish("wayfarers", """{ "bundle": "puzzle-wayfarers", "version": 2,"""
                + """ "pages": [{ "id": "moon", "costs": [[1, 1]], "reward": { "vantor": [{ "album": { "cardPack": { "id": "GOLD" } } }] } }], "reward": { "coins": 21 } }""");
            Publish("puzzles", $$"""{ "when": {{when_}}, "games": 0, "freeTokens": 2, "tokens": { "win": 2, "home": 1 }, "reminders": [], "order": ["wayfarers"] }""");
            // Nobody has started anything again.
            game.Until(seen => seen.Any(sight => sight.Text == "Sticker album"), "the album");
            Picture(game, "published");
            Press(game, "All events", "CloseButton");
            Press(game, "Picture puzzles", "TokenCount");
            // How it goes is told first.
            CloseUntil(game, "tokenCollectButton");
            Picture(game, "puzzle");
            game.Tap("tokenCollectButton");
            var tapped = 0;
            game.Until(seen =>
            {
                if (seen.Any(sight => sight.Is("CollectButton"))) return true;
                // What a piece costs stands on it, also on what has gone.
                if (seen.Where(sight => sight.Path.Contains("/moon-") && sight.Text.Length > 0).ToArray() is { Length: > 0 } pieces)
                    game.Tap(pieces[tapped++ % pieces.Length].Place);
                Thread.Sleep(1200);
                return false;
            }, "what the picture brings");
            Picture(game, "puzzle-whole");
        }
        // All of it was killed with the reward on the screen.
        using (var game = Start(720, 1280))
        {
            game.Read("CoinsValue");
            Press(game, "All events", "CloseButton");
            Press(game, "Picture puzzles", "CollectButton");
            // The way into the album appears where the last tap may still arrive.
            Collect(game, seen => seen.Any(sight => sight.Is("AlbumButton") && sight.TakesTaps || sight.Text.StartsWith("Page ", StringComparison.Ordinal)),
                "the pack's stickers");
            Picture(game, "pack");
            if (game.Look().Any(sight => sight.Is("AlbumButton") && sight.TakesTaps)) game.Tap("AlbumButton");
            Picture(game, "page", 3000);
            game.Tap("CloseButton");
            game.Until(seen => seen.Any(sight => sight.Is("CollectButton")), "what a page brings");
            Picture(game, "page-full");
        }
        using (var game = Start(1280, 720))
        {
            game.Read("CoinsValue");
            Press(game, "Sticker album", "CollectButton");
            Collect(game, _ => Paid().Split(", ").Length >= 3, "the album's rewards");
            Picture(game, "album-full", 2000);
        }
        Assert.Equal("album smallAlbum-home: 12, album smallAlbum-space: 11, album smallAlbum: 13", Paid());
    }
}
