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

    [Fact]
    public void A_throw_that_was_seen_isnt_shown_again_when_the_computer_moves_for_who_is_late()
    {
        Match.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, ConstantsDuzu.GameColorOrder[0]);
        Await(() => Match.Game?.IsActive() == true);
        var (me, shown) = (Game.GetMyPlayer()!, new List<InGamePacket>());
        var simulator = new GameSimulator(Match, shown.Add);
        simulator.OnServerMessage(new PawnMoveAckPacket { Index = me.Index ^ 2, PowerupDiceMeta = { ["0"] = 6 } });
        simulator.ClientSendMessage(new DiceRollActionPacket(me.Index, "0"));
        Assert.Equal(6, Assert.IsType<DiceRollAckPacket>(Assert.Single(shown)).DiceRoll);
        me.AutoPlay = true;
        Assert.True(simulator.OnServerMessage(new DiceRollAckPacket { Index = me.Index, DiceRoll = 6, NextIndex = me.Index, PawnProgressArray = [new() { UserIndex = me.Index, PawnId = 2 }] }));
        Assert.Equal(2, Assert.IsType<PawnMoveAckPacket>(shown[1]).PawnProgressArray.Single().PawnId);
        Assert.DoesNotContain(counted, line => line.StartsWith("mismatch", StringComparison.Ordinal));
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
