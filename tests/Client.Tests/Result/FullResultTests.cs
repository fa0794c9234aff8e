/*
 * Plays whole games while several events run, and compares what the result shows with the game's
 * and the server's own numbers. Tests that need a certain level first change the account in the
 * database, then reload the client so that it reads the change, and close the popups before they
 * join. As rewards are still being paid after the last move, the checks wait for open calls to
 * finish while the table's time goes on.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Duzu.Backend.Inventory;
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

/// <summary>Somebody for whom everything runs: the team's event, the quest, the season, the collection, the torch; all places for chests are taken.</summary>
public sealed partial class FullResultTests : SlowTable
{
    private const long Bet = 1000;

    protected override void Replace(IServiceCollection services)
    {
        BeginEvents(hoursAgo: 26, "winStreak", "collectionEvent", "coOp", "miniEvents");
        base.Replace(services);
    }

    [Fact]
    public void Partners_read_the_points_that_they_had_together_and_see_their_frames()
    {
        var blossom = Catalogue.Shipped.Find("frame", "6")!;
        // The frame is put on only if adding it has succeeded.
        backend.Database.Change(() => Service<Items>().Add(Player.Pid, blossom) && Service<Items>().Equip(Player.Pid, blossom));
        Join(RuleType.RUSH, GameType.TYPE_2v2);
        PlayOn(() => Game.IsGameOver);
        // Both sides are sorted, because the texts needn't stand in the order of the seats. Texts
        // without points are dropped, and one has to be left for each player.
        var scores = Game.PlayersList.Select(player => player.Score).Order();
        Pass(() => ResultPopups.IsShown);
        Assert.Equal(scores, play.Texts.Select(text => Points().Match(text)).Where(points => points.Success)
            .Select(points => int.Parse(points.Groups[1].Value, CultureInfo.InvariantCulture)).Order());
        // Exactly two borders may show, the player's blossom and a brass one.
        Assert.Equal(["Art/frame-blossom", "Art/frame-brass"], play.All<Picture>("Border").Select(frame => frame.Art).Order());
    }

    [Fact]
    public void Beside_a_new_level_stands_what_all_levels_of_the_game_have_brought()
    {
        static long Xp(int level) => PlayerLevelsConfig.Shipped.GetMinXpForLevel(level);
        // Adds 80 XP less than level 12 needs, so that the game itself brings the level.
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: Xp(12) - 80));
        LoginController.Instance.ReloadGame();
        Await(AllIsAnswered);
        stage.Advance(2);
        PopupController.Instance.HideAllActivePopups();
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        PlayOn(() => Game.IsGameOver);
        Assert.Equal(250, Match.GetMyPlayer()!.LevelUpCoins);
        // The end of the game brings another.
        var rest = Xp(13) - Service<PlayerStore>().Find(Player.Pid)!.Xp;
        // Gives exactly the XP still missing for level 13 after the game's own, so that a second
        // level falls into the same result.
        backend.Database.Change(() => Service<Grants>().Give(Player.Pid, "test", Reward.Parse($$"""{ "xp": {{rest}} }""")));
        Pass(() => ResultPopups.IsShown);
        // The purse at the table hasn't told of them before.
        var prize = Game.WinMeta!.RewardsMeta.Find(player => player.UserId == Player.Pid)!.Reward;
        // The label must still show the purse without the prize and without the 250 coins of the
        // first level, so both are taken off the seat's sum.
        Assert.Equal(Utils.GetShortNumber(Match.GetMyPlayer()!.Coins - prize - 250, maxDecimalPoints: 0), play.Text("CoinLabel"));
        Pass(() =>
        {
            LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0);
            return ResultPopups.IsShown && play.Texts.Contains(LanguageManager.Instance.GetText("LEVEL_UP_TOKEN"));
        });
        // The 250 coins of level 12 and as many for level 13 stand here as one sum.
        Assert.Contains("+500", play.Texts);
    }

    [GeneratedRegex("([0-9]+) points")]
    private static partial Regex Points();

    [Theory]
    [InlineData(GameType.TYPE_1v1), InlineData(GameType.TYPE_4p), InlineData(GameType.TYPE_2v2)]
    public void After_a_game_everything_is_there_and_all_numbers_are_the_accounts(GameType table)
    {
        // The coins cover bets of 1000 over several tries, and the XP stops 40 short of what level
        // 26 needs.
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", coins: 100_000, xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(26) - 40));
        for (var i = 0; i < 5; i++)
        {
            // These wins are booked straight with the server, without a game. Each has its own
            // room, so that every bet is settled by itself.
            Service<Bets>().Take($"room{i}", [Player.Pid], 100);
            Service<Bets>().Settle($"room{i}", [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 100, 0, true, 0)]);
        }
        LoginController.Instance.ReloadGame();
        Await(AllIsAnswered);
        stage.Advance(2);
        PopupController.Instance.HideAllActivePopups();
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1280, 800));
        // A win is wanted, so a lost game is followed by another with the next seed. Seed 3 is the
        // last: its result is kept whatever the rank.
        for (var seed = 1; ; seed++)
        {
            Join(RuleType.CLASSIC, table, seed, Bet);
            // The player may have won while others still play on, so the game's end alone isn't
            // awaited.
            PlayOn(() => Game.IsGameOver || Game.HasPlayerWon(Match.MyIndex));
            Pass(() => ResultPopups.IsShown);
            if (Match.Game!.WinMeta?.RewardsMeta.Find(player => player.UserId == Player.Pid) is { Rank: 1 } || seed > 2) break;
            Match.Disconnect(true);
            Await(() => InLobby);
            stage.Advance(1);
            PopupController.Instance.HideAllActivePopups();
        }
        var end = Clock.Time + 14;
        (string, string) Shown() => (play.Text("CoinsValue"), play.Text("LevelText"));
        (string, string) Owned() => backend.Players.Find(Player.Pid)! is var me
            ? (Utils.GetLocaleNumber(me.Coins), $"{PlayerLevelsConfig.Shipped.GetLevelForXp(me.Xp)}")
            : default;
        // The back end answers in its own time, and on a busy machine may still be paying. The table's time goes on, too: its silence would be a lost line.
        Pass(() =>
        {
            LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0);
            Thread.Sleep(5);
            // At least 14 seconds pass. After that the wait ends as soon as both pairs agree, or
            // 300 seconds later, so that a lasting difference fails in the comparison below, which
            // names both values, and doesn't hang.
            return Clock.Time > end && (Shown() == Owned() || Clock.Time > end + 300);
        });
        Assert.Equal(Owned(), Shown());
        Assert.True(play.Find("Stall")!.GetComponentsInChildren<ResultCell>(false).Count() >= 2);
        SavePictures(table);
        // The others may play on, but nobody who has come home is asked back to the table.
        Assert.Null(backend.Games.FindUnfinishedGame(Player.Pid));
        // The player leaves the table only after the pictures, which need the result on the
        // screen.
        Match.Disconnect(true);
        Await(() => InLobby && PopupController.Instance.AutoPopupsInitialized);
        // A level of which the server has told too late for the result is told here, and what is lent for the day.
        for (end = Clock.Time + 8; Clock.Time < end; stage.Advance(.5))
            Assert.True(PopupController.Instance.Foremost?.Name is null or "LevelUpPopup" or "RentItemCongoPopup", string.Join('|', play.Texts));
    }

    private void SavePictures(GameType table)
    {
        // Without kept pictures this does nothing. Otherwise three languages in three sizes make
        // nine pictures for each table, and the last language and size stay set afterwards.
        if (KeptPictures.Any)
            foreach (var language in new[] { Languages.ENGLISH, Languages.GERMAN, Languages.ARABIC })
                foreach (var size in new[] { "1280x800", "1920x1080", "576x1288" })
                {
                    LanguageManager.Instance.ChangeLanguage(language);
                    stage.Fit(new(int.Parse(size.Split('x')[0]), int.Parse(size.Split('x')[1])));
                    // The new language and size get half a second to take effect before the
                    // picture is taken.
                    play.Advance(.5);
                    play.KeepPicture($"full-{table}-{language}-{size}");
                }
    }
}
