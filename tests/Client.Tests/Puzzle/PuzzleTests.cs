using System.Globalization;
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Tests;

public sealed class PuzzleTests : OnlineLobby
{
    /// <summary>The answer to a change is lost so many times.</summary>
    private volatile int lost_;

    public override void Dispose()
    {
        Backend.ServerTime.Ahead = TimeSpan.Zero;
        base.Dispose();
    }

    protected override string? Deliver(string path, string answer) => path.StartsWith("/user/vantor/", StringComparison.Ordinal) && lost_ > 0 && lost_-- > 0 ? null : answer;

    private static PuzzleInfo Event => PuzzleController.Instance.Event;

    private (long Coins, long Cash) Purse => Service<PlayerStore>().Find(Player.Pid) is { } player ? (player.Coins, player.Cash) : default;

    /// <summary>Two pictures of two pieces each, which cost five tokens together.</summary>
    private void Begin(int tokens)
    {
        SetContent("wayfarers", """
            { "bundle": "puzzle-wayfarers", "version": 1, "pages": [{ "id": "lake", "costs": [[1, 1]], "reward": { "coins": 10 } }, { "id": "moon", "costs": [[1], [2]], "reward": { "coins": 100 } }], "reward": { "cash": 7 } }
            """);
        SetContent("puzzles", $$"""
            { "when": { "begins": "{{DateTimeOffset.UtcNow.AddHours(-30).ToString("O", CultureInfo.InvariantCulture)}}", "hours": 96, "everyDays": 7 }, "games": 0, "freeTokens": {{tokens}}, "tokens": { "win": 2, "home": 1 }, "reminders": [], "order": ["wayfarers"] }
            """);
        Connect();
        Assert.Equal(2, Event.pages.Length);
    }

    private void TakeAway(string page, int piece)
    {
        var asked = PuzzleController.Instance.UnlockCard(Event.pages.Single(one => one.id == page), piece);
        Await(() => asked.IsCompleted);
    }

    /// <summary>Whatever there is to collect at the moment.</summary>
    private void CollectUntil(Func<bool> isReached) => Await(() =>
    {
        PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, true)?.FindDeep("CollectButton")?.GetComponent<Button>()!.Click();
        return isReached();
    });

    [Fact]
    public void Pictures_are_uncovered_one_after_the_other_and_each_pays_once_although_answers_are_lost()
    {
        Begin(tokens: 5);
        var before = Purse;
        PopupSurfacingHelper.OnPromoUIActionTrigger("/puzzle");
        Await(() => IsShown(POPUPS.PUZZLE_POPUP));
        play.Advance(3);
        PopupController.Instance.HidePopup(POPUPS.PUZZLE_INFO_POPUP);
        lost_ = 1;
        TakeAway("lake", 1);
        TakeAway("lake", 0);
        Assert.Equal((3, 1), (Event.tokens, PuzzleController.Instance.ReadyCount));
        lost_ = 1;
        CollectUntil(() => Event.pages[0].hasCollected);
        TakeAway("moon", 0);
        TakeAway("moon", 1);
        CollectUntil(() => Event.hasCollected);
        RestartBackend();
        Connect();
        Assert.Equal((before.Coins + 110, before.Cash + 7, 0), (Purse.Coins, Purse.Cash, Event.tokens));
    }

    [Fact]
    public void Only_what_is_next_and_affordable_goes()
    {
        Begin(tokens: 1);
        TakeAway("moon", 0);
        TakeAway("lake", 0);
        TakeAway("lake", 0);
        TakeAway("lake", 1);
        Assert.Equal((0, "True False"), (Event.tokens, string.Join(" ", Event.pages[0].revealed)));
        Assert.DoesNotContain(true, Event.pages[1].revealed);
    }

    [Theory]
    [InlineData(GameType.TYPE_1v1, true, 4, 6)]
    [InlineData(GameType.TYPE_4p, false, 2, 2)]
    [InlineData(GameType.TYPE_PRIVATE, true, 4, 0)]
    public void Games_bring_tokens_but_not_among_friends(GameType type, bool won, int homes, int tokens)
    {
        Begin(tokens: 0);
        PlayGames(1, new(Player.Pid, RuleType.CLASSIC, type, 0, 0, won, 0) { Homes = homes });
        Connect();
        Assert.Equal(tokens, Event.tokens);
    }

    [Fact]
    public void What_was_not_collected_waits_beyond_the_end()
    {
        Begin(tokens: 2);
        TakeAway("lake", 0);
        TakeAway("lake", 1);
        var before = Purse;
        Backend.ServerTime.Ahead = TimeSpan.FromDays(4);
        Connect();
        Assert.Equal((false, "wayfarers_1"), (PuzzleController.Instance.IsFeatureActive, PuzzleController.Instance.Uncollected.Single()));
        CollectUntil(() => !PuzzleController.Instance.Uncollected.Any());
        RestartBackend();
        Connect();
        Assert.Equal((before.Coins + 10, 0), (Purse.Coins, PuzzleController.Instance.Uncollected.Count()));
    }
}
