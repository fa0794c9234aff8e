namespace Duzu.Backend.Tests;

public sealed class RematchCallTests
{
    [Theory, InlineData(true), InlineData(false)]
    public void Who_has_gone_to_the_lobby_is_asked_there_and_nobody_else_gets_the_place(bool comes)
    {
        using var world = new GameWorld();
        var calls = new List<(string Pid, InviteStatus Call, long Lasts)>();
        var (host, guest, stranger) = (world.NewPlayer(), world.NewPlayer(), world.NewPlayer());
        foreach (var client in new[] { host, guest }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 500);
        world.PassUntil(() => host.Game!.IsGameOver && guest.Game!.IsGameOver);
        var (first, room) = (host.Game!.InstanceId, host.Game.RoomId);
        // By now the features are there, which answer it otherwise.
        (world.Server.CanBeCalled, world.Server.Call) = (_ => true, (pid, call, lasts) => calls.Add((pid, call, lasts)));
        guest.Leave();
        host.Say(new RematchRequestPacket(room, 0));
        var (pid, call, lasts) = Assert.Single(calls);
        Assert.Equal((guest.Pid, room, 500, 20_000), (pid, call.roomId, call.betAmount, lasts));

        stranger.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 500, room);
        Assert.Null(stranger.Game);
        if (!comes)
        {
            world.PassUntil(() => host.Heard.Any(packet => packet is RematchDeclineAckPacket { Pid: var declined } && declined == guest.Pid));
            Assert.Null(world.Server.FindTableOf(host.Pid));
            return;
        }
        var back = world.Connect(guest.Pid);
        back.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 500, room);
        world.PassUntil(() => back.Game is { } game && game.IsActive() && host.Game.IsActive());
        Assert.Equal(host.Game.InstanceId, back.Game!.InstanceId);
        Assert.NotEqual(first, back.Game.InstanceId);
        world.PassUntil(() => back.Game.IsGameOver && host.Game.IsGameOver);
    }
}
