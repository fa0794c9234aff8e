/*
 * Runs a slowed private table of three clients whose host leaves during the game, then has the
 * remaining two agree on another. The player asks first and the friend accepts, after which the
 * player must be able to press the start button, as a host would. The mode decides when the host
 * goes and which button asks for the rematch.
 */
namespace Duzu.Tests;

/// <summary>A friend's private table, which its host leaves during the game.</summary>
public sealed class HostGoneTests : SlowTable
{
    [Theory]
    [InlineData(GameType.TYPE_PRIVATE)]
    [InlineData(GameType.TYPE_2v2)]
    public void Who_is_the_host_after_somebody_else_asks_for_another_game(GameType mode)
    {
        wire.Delay = 100;
        var (host, friend) = (NewPlayer(reaction: 700), NewPlayer(reaction: 700));
        host.OpenPrivateTable(RuleType.CLASSIC, mode, 100);
        Pass(() => host.Game != null);
        DuzuCache.StreakInfoShown = true;
        Match.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, ConstantsDuzu.GameColorOrder[0], host.Game!.RoomId);
        Pass(() => host.Game.GetSeatedPlayers() == 2 && Table is { boardComponent.IsInitialized: true });
        friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, host.Game.RoomId);
        host.Say(new GameStartActionPacket(false, 0));
        // At the private table the host goes after finishing first; in the other mode, as soon as
        // it is the player's turn.
        PlayOn(() => mode == GameType.TYPE_PRIVATE ? host.Game.GetMyRank() == 1 : Match.IsMyTurn());
        host.Leave();
        PlayOn(() => Game.IsGameOver);
        // Another game at the same table has another instance id, which tells the new game from
        // the finished one at the end.
        var first = Game.InstanceId;
        Pass(() => ResultPopups.IsShown);
        Pass(2);
        play.KeepPicture($"host gone {mode}");
        Tap(mode == GameType.TYPE_PRIVATE ? "RematchBtn" : "Rematchbutton");
        // The friend must have heard the question before the acceptance is sent.
        Pass(() => friend.Heard.OfType<RematchRequestAckPacket>().Any());
        friend.Say(new RematchAcceptPacket());
        Pass(() => IsShown(POPUPS.REMATCH_POPUP) && play.Find<Engine.Button>("StartButton").Interactable);
        Pass(1);
        // Nor does anybody seem to wait for the computer.
        Assert.Null(play.Find("WaitingLayer"));
        Tap("StartButton");
        Pass(() => Match.IsActive() && Game.InstanceId != first);
    }
}
