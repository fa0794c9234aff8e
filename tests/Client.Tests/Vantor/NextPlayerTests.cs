/*
 * Runs an album, a puzzle, a win streak and a race at the same time, earns something in each, and
 * then changes who is signed in on the device. Begin publishes the content before it connects, and
 * Start swaps the cached identity before the client is begun anew. Reached gathers the progress of
 * the four events in one tuple, so that the state before and after a change of player can be
 * compared as a whole.
 */
using System.Text.Json;
using Duzu.Backend.Race;

namespace Duzu.Tests;

/// <summary>Two players take turns at one device while all events run.</summary>
public sealed class NextPlayerTests : OnlineLobby
{
    private void Begin()
    {
        // One window serves all four events: it opened 30 hours ago and lasts 96, which leaves 66
        // hours in which none of them ends during the test.
        var when = Calendar.When(hoursAgo: 30, hours: 96, everyDays: 7);
        var pack = """{ "cards": 3, "least": 1, "new": 2, "odds": [20, 20, 20, 20, 20] }""";
        SetContent("longWayHome",
            """{ "bundle": "album-long-way-home", "version": 1, "pages": [{ "id": "space", "stars": [1, 2, 3, 4, 5], "reward": { "coins": 10 } }], "reward": { "cash": 7 } }""");
        SetContent("albums", $$"""{ "when": {{when}}, "games": 0, "unlockLevel": 1, "reminders": [], "packs": { "BRONZE": {{pack}}, "SILVER": {{pack}}, "GOLD": {{pack}} }, """
            + """ "order": ["longWayHome"] }""");
        SetContent("wayfarers",
            """{ "bundle": "puzzle-wayfarers", "version": 1, "pages": [{ "id": "lake", "costs": [[50, 50]], "reward": { "coins": 10 } }], "reward": { "cash": 7 } }""");
        SetContent("puzzles", $$"""{ "when": {{when}}, "games": 0, "freeTokens": 0, "tokens": { "win": 2, "home": 1 }, "reminders": [], "order": ["wayfarers"] }""");
        SetContent("torchValley", """{ "milestones": [{ "target": 1, "reward": { "coins": 10 } }, { "target": 30, "reward": { "coins": 100 } }] }""");
        SetContent("winStreak",
            $$"""{ "when": {{when}}, "games": 0, "shields": 1, "gameConfigs": { "streakPointsConfig": { "1": { "1": { "100": 1 } } } }, "order": ["torchValley"] }""");
        // The target of 50 lies well above the 12 points the test earns, so the race is still
        // running when the players change.
        SetContent("raceHills",
            """{ "bundle": "race-hills", "version": 1, "levels": [{ "target": 50, "rest": [100000, 100000], "prizes": [{ "coins": 700 }] }] }""");
        SetContent("race", $$"""
            { "when": {{when}}, "games": 0, "racers": 4, "joinMinutes": 45, "points": { "home": 1, "win": 2 }, "computerNames": ["Clover", "Pepper", "Mochi", "Maple"],
              "openPopupAfterDeltaProgress": 1000, "openPromoPopupAfterGames": 0, "order": ["raceHills"] }
            """);
        DuzuCache.IsAppFirstLaunchAfterInstall = false;
        ConstantsDuzu.AssetBundleBaseUrl = backend.Address + "/content/assets/bundles/";
        Connect();
        // The album's pictures load on their own time, and the test goes on only when they are
        // there.
        Await(() => AlbumController.Instance.albumAssetData.AssetBundleLoaded);
    }

    /// <summary>
    /// Race is null, not zero, while the player has joined no race, so a race that was never
    /// entered differs from one without points.
    /// </summary>
    private static (int Stickers, int Tokens, int Torch, int? Race) Reached =>
        (AlbumController.Instance.getAlbumData().getCollectedStickerCount(), PuzzleController.Instance.GetUserToken(),
            StreakEventController.Instance.Event.currPoint, RaceLevelController.Instance.Me?.CurrentPoints);

    /// <summary>Whom the device knows as its player starts it.</summary>
    private void Start(string model, string pid, string token)
    {
        // The identity must be in the cache before BeginAnew. An empty pid and token lead to a new
        // player, while a known pair brings that player back.
        DuzuCache.SaveUserModel(model);
        DuzuCache.SaveUserInfo(pid, SNUID.GUEST, "", token);
        BeginAnew();
        stage.Advance(3);
        Connect();
    }

    [Fact]
    public void Another_player_begins_every_event_anew_and_the_first_finds_all_again()
    {
        Begin();
        // Kept here because Start overwrites the cached token, and the first player can't return
        // without it.
        var (first, token) = (Player.Pid, DuzuCache.AccessToken);
        Service<Grants>().Send(first, "test", "PRESENTS_TITLE",
            JsonSerializer.Deserialize<Reward>("""{ "vantor": [{ "album": { "cardPack": { "id": "SILVER" }, "fallback": { "coins": 50 } } }] }""",
                JsonSerializerOptions.Web)!);
        Await(() => IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP));
        Service<Database>().Change(() => Service<Races>().Join(first));
        WinGames(2, homes: 4);
        Connect();
        var reached = Reached;
        // A pack holds three cards and is set to two new ones; the third may be a double, so two
        // or three different stickers are right.
        Assert.InRange(reached.Stickers, 2, 3);
        // Each of the two games gives 2 for the win and 1 for each of four homes: 2 × (2 + 4) = 12
        // tokens, and as many race points. The torch counts the wins alone.
        Assert.Equal((12, 2, 12), (reached.Tokens, reached.Torch, reached.Race));

        Start("", "", "");
        Assert.NotEqual(first, Player.Pid);
        Assert.Equal((0, 0, 0, null), Reached);
        Assert.False(IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP) || IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP));

        // Only the pid and token are handed back. The user model stays empty, so the progress has
        // to be found without it.
        Start("", first, token);
        Assert.Equal((first, reached), (Player.Pid, Reached));
    }
}
