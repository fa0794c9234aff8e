namespace Duzu.Backend.Presence;

/// <summary>Tells a player who has gone to the lobby after a game that the other player wants to play again.</summary>
public sealed class RematchCalls : Feature
{
    public RematchCalls(GameServer games, Routers routers)
    {
        games.CanBeCalled = pid => routers.StatusOf(pid).status == PlayerStatus.STAUS_LOBBY;
        games.Call = (pid, call, lasts) =>
        {
            call.ExpireTimeMS = ServerTime.Now.ToUnixTimeMilliseconds() + lasts;
            routers.Tell(pid, new StatusUpdatePacket { InviteStatuses = [call] });
        };
    }
}
