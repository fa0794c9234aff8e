/*
 * Checks the tray that shows the daily tasks during an online game: where it lies, when it comes
 * and goes, and how it answers a finger. Begin plans a challenge on the backend and joins a table;
 * the tests then resize the stage, push progress or drag, and look at the scene. Animations move
 * only as the stage is advanced, so most checks wait or advance first.
 */
using Duzu.Backend.DailyChallenge;

namespace Duzu.Tests;

public sealed class TaskTrayTests : OnlineLobby
{
    private static ComponentHolder Table => ActionController.Instance.componentHolder_!;

    /// <summary>Pawns count from the first one on; the third task is for other tables.</summary>
    private void Begin(bool isShown = true)
    {
        // In these raw strings with two dollar signs a single brace is plain JSON and only doubled
        // braces are filled in.
        static string Task(string deed, int count, string more = "") =>
            $$"""{ "deed": "{{deed}}", "count": {{count}}, "stars": 2, "reward": { "coins": 30 }{{more}} }""";
        static string Bucket(string first) => $"[{Task("Capture", 4)}, {first}, {Task("Out", 9)}, {Task("Win", 3)}, {Task("Gift", 1)}]";
        SetContent("dailyChallenge", $$"""
            { "begins": "{{Calendar.Now:yyyy-MM-dd}}T00:00:00Z", "resetDays": 7, "unlockLevel": 0, "price": { "type": "cash", "amount": 6 }, "clips": 1,
              "buckets": [{{Bucket(Task("Home", 4))}}, {{Bucket(Task("Six", 2))}}, {{Bucket(Task("Play", 2, """, "type": "TYPE_4p" """))}}], "tiers": [{ "stars": 9, "reward": { "coins": 100 } }] }
            """);
        // The plan has to be in place before the receipt is fetched and the table joined, as the
        // tray shows what the client knows by then.
        FetchReceipt();
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        if (!isShown) return;
        Await(() => play.Find("TrayPanel") != null);
        stage.Advance(2);
    }

    /// <summary>Two sixes, as the table tells them.</summary>
    private void RollSixes()
    {
        // The progress is counted by the backend's own service and its news sent over the router,
        // so no dice have to fall. The wait relies on the second bucket having given its task of
        // two sixes, at index 1.
        foreach (var news in Service<DailyChallenges>().Count(Player.Pid, new(RuleType.CLASSIC, GameType.TYPE_1v1, 100), (QuestDeed.Six, 2)))
            Service<Routers>().Tell(Player.Pid, news);
        Await(() => DailyChallengeController.Instance.Data.tasks[1].IsReached);
    }

    [Fact]
    public void Tasks_that_a_game_fills_move_on_in_sight()
    {
        Begin();
        foreach (var size in new[] { (1280, 800), (1920, 1080), (1000, 1000), (720, 1600), (640, 1138) })
        {
            stage.Fit(new(size.Item1, size.Item2));
            stage.Advance(.5);
            var tray = play.Find("TrayPanel")!.Frame.WorldBounds;
            var others = Table.PlayerController.playerComponents_.Select(seat => seat.Frame).Append(Table.boardComponent.Frame)
                .Append(Table.InGameHudComponent.Layout.Advice);
            // Two frames overlap only if they do so on both axes, with Y growing upwards. The
            // comparisons are strict, so frames that just touch pass: a tray ending at 100 and a
            // seat beginning at 100 don't collide.
            Assert.All(others.Select(other => other.WorldBounds),
                other => Assert.False(other.X < tray.Right && tray.X < other.Right && other.Y < tray.Top && tray.Y < other.Top,
                    $"{size}: {tray} covers {other}"));
        }
        // A banner takes the room that the tray had, and gives it back.
        foreach (var seesAds in new[] { true, false })
        {
            ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_BANNER_V1, 2);
            UserController.GetCurrentUser()!.ShowAds = seesAds;
            stage.Advance(.5);
            Assert.Equal(seesAds, play.Find("TrayPanel") == null);
        }
        stage.Advance(1);
        RollSixes();
        Await(() => play.Texts.Contains("2/2"));
        Await(() => play.Find("tickmark") != null);
        Tap("taskNameText");
        Assert.True(IsShown(POPUPS.DAILY_CHALLENGE_POPUP_MINI));
    }

    [Fact]
    public void The_hand_at_the_die_lies_in_front_of_it()
    {
        // The size is fixed because Seen turns places in the scene into pixels of a picture 640
        // wide and 1138 high.
        stage.Fit(new(640, 1138));
        Begin();
        SceneObject Hand() => Table.PlayerController.playerComponents_[0].Object.FindDeep("HandImg")!;
        // While the tray comes in, it lies in front of everything.
        Await(() =>
        {
            ComeBack();
            return Hand().ActiveSelf && play.Find("TrayPanel")?.GetComponent<Canvas>() is { OverridesOrder: false };
        });
        var (tray, hand) = (play.Find("TrayPanel")!, Hand().Frame.WorldBounds);
        // A point 12 units below the tray's upper edge, in line with the middle of the hand.
        // Unless the hand covers it too, comparing colours there would prove nothing.
        var place = new System.Numerics.Vector2(hand.Center.X, tray.Frame.WorldBounds.Top - 12);
        Assert.True(hand.Contains(place), $"{hand} is beside {tray.Frame.WorldBounds}");
        SkiaSharp.SKColor Seen()
        {
            using var picture = SkiaSharp.SKBitmap.Decode(stage.Picture(640));
            // The scene's origin is the middle of the picture, two units make a pixel, and pixels
            // count downwards: (100, -400) is read at (370, 769).
            return picture.GetPixel((int)(320 + place.X / 2), (int)(569 - place.Y / 2));
        }
        var before = Seen();
        tray.SetActive(false);
        // Hiding the tray changes nothing at this point, so the hand was already in front of it.
        Assert.Equal(before, Seen());
    }

    [Fact]
    public void A_finger_turns_it_or_lets_it_spring_back()
    {
        Begin();
        string Shown() => play.Text("taskNameText");
        var (first, tray) = (Shown(), play.Find("trayViewport")!.Frame);
        void Draw(float part)
        {
            play.Drag(tray.Position, new(-part * tray.WorldBounds.Width, 0));
            stage.Advance(.5);
        }
        // A fifth of the width springs back and .24 turns the card, so the limit lies between the
        // two.
        Draw(.2f);
        Assert.Equal(first, Shown());
        Draw(.24f);
        Assert.NotEqual(first, Shown());
        // It no longer turns by itself.
        var second = Shown();
        stage.Advance(10);
        Assert.Equal(second, Shown());
        // Where texts run to the left it follows the finger, too.
        LanguageManager.Instance.ChangeLanguage(Languages.ARABIC);
        stage.Advance(1);
        var card = play.Find("contentRoot")!.Frame;
        var before = card.Position.X;
        // The finger stays down, so this sees the card while it is held and not where it settles:
        // 80 to the left must move it 40 to 90 to the left.
        play.Drag(tray.Position, new(-80, 0), release: false);
        Assert.InRange(card.Position.X, before - 90, before - 40);
    }

    [Fact]
    public void Who_learns_of_safe_cells_sees_the_tray_come_from_there()
    {
        LoseGames(1);
        // Begin must not wait for the tray here, since it stays away from these tasks while the
        // board explains its safe cells.
        Begin(isShown: false);
        Await(() => BoardIntroItemController.Instance.IsItemOnTile(BoardIntroItemType.SafeTileIntro));
        stage.Advance(4);
        // It may tell of other tasks.
        Assert.DoesNotContain("Daily challenges", play.Texts);
        // Pawns are reported on cells 0 to 79, so the test needn't know which cell carries the
        // explanation.
        BoardIntroItemController.Instance.OnPawnProgress(Enumerable.Range(0, 80).Select(cell => new PawnProgressInfo { FinalPos = cell }));
        // On a busy machine it has come with another task before it tells of these.
        var highest = 0f;
        Await(() =>
        {
            // The highest place is kept over all looks, because the body is on its way down and
            // may have left it by the time the text appears.
            if (play.Find("TrayPanel")?.Children is [var body, ..]) highest = Math.Max(highest, body.Frame.AnchoredPosition.Y);
            return highest > 100 && play.Texts.Contains("Daily challenges");
        });
        stage.Advance(1.5);
        Assert.Equal(default, play.Find("TrayPanel")!.Children[0].Frame.AnchoredPosition);
    }
}
