using Duzu.Tests.Content;

namespace Duzu.Tests;

public sealed class PredictionTests : OnlineLobby
{
    private readonly SlowLine slow_;
    private static GameController Match => GameController.Instance;
    private static Game Game => Match.Game!;
    private static bool Rolls => Game.IsActive() && Game.CurrentIndex == Match.MyIndex && Game.GetMyPlayer()!.IsInDiceRoll;

    public PredictionTests()
    {
        // Nobody waits for people who won't come.
        SetContent("games", File.ReadAllText(Sources.Inside("src", "Backend", "Games", "Content", "games.json")).Replace("\"WaitForPeople\": 3000", "\"WaitForPeople\": 1").Replace("\"Countdown\": 3000", "\"Countdown\": 1"));
        // Time goes about sixteen times as fast as life here.
        slow_ = new(Player.GetLiveServerAddress(RuleType.CLASSIC, GameType.TYPE_1v1, 100, false), TimeSpan.FromMilliseconds(25));
    }

    public override void Dispose()
    {
        base.Dispose();
        slow_.Dispose();
    }

    [Theory]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_1v1)]
    [InlineData(RuleType.BOLT, GameType.TYPE_1v1)]
    [InlineData(RuleType.RUSH, GameType.TYPE_1v1)]
    public void On_a_slow_line_own_throws_show_at_once_and_the_server_agrees(RuleType rule, GameType type)
    {
        Player.InviteLiveServerAddress = slow_.Address;
        Match.TryRoomJoin(rule, type, 100, ConstantsDuzu.GameColorOrder[0]);
        Await(() => Match.Game?.IsActive() == true);
        var (turns, atOnce, isTurnNew, isWaiting) = (0, 0, true, false);
        for (var turn = 1; turn <= 4; turn++) Await(() => { Play(); return turns >= turn || Game.IsGameOver; });
        // On a line that was cut meanwhile, the first throw waits for the server.
        Assert.InRange(atOnce, turns - 1, turns);
        Assert.DoesNotContain(counted, line => line.StartsWith("mismatch", StringComparison.Ordinal));

        void Play()
        {
            var me = Game.GetMyPlayer()!;
            if (Game.CurrentIndex != Match.MyIndex) isTurnNew = true;
            if (!Rolls)
            {
                isWaiting = false;
                if (Game.IsActive() && Game.CurrentIndex == Match.MyIndex && me.PawnHighlightMap.GetValueOrDefault(me.DiceDealt) is [var pawn, ..]) Match.InputDispatcher.OnPawnClick(me.Index, pawn.PawnId);
            }
            else if (!isWaiting)
            {
                var shown = Match.DiceProcessCounter;
                Match.InputDispatcher.OnDiceClick(me.Index, "0");
                isWaiting = Match.DiceProcessCounter == shown;
                // Another throw in the same turn may have to wait until the server has heard of the first.
                if (!isTurnNew) return;
                isTurnNew = false;
                turns++;
                if (!isWaiting) atOnce++;
            }
        }
    }
}
