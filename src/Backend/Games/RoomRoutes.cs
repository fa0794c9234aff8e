using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.Games;

/// <summary>Ways to a table that the client asks for before it connects: a friend's code, and a game that was interrupted.</summary>
public static class RoomRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.Post("/user/getPrivateTableInfo", PrivateTable);
        routes.Post("/user/getOldRoomInfo", call => Unfinished(call, call.Player) ?? JSONNode.Object());
    }

    private static JSONNode PrivateTable(ApiCall call)
    {
        if (call.Service<GameServer>().FindPrivateTable(call["code"], call.Player.Pid) is not { } table)
        {
            var unknown = JSONNode.Object();
            unknown["roomId"] = "";
            return unknown;
        }
        var answer = Describe(call, table);
        answer["inviteSslServerAddress"] = "";
        answer["canLowerPrivateBet"] = false;
        answer["creatorId"] = table.HostPid;
        return answer;
    }

    /// <summary>The game that the player still has a seat in; null when there is none.</summary>
    public static JSONNode? Unfinished(ApiCall call, Player player) =>
        call.Service<GameServer>().FindTableOf(player.Pid) is { State: RoomState.ACTIVE } table ? Describe(call, table) : null;

    private static JSONNode Describe(ApiCall call, GameTable table)
    {
        var answer = JSONNode.Object();
        answer["roomId"] = table.Id;
        answer["betAmount"] = table.Kind.Bet;
        answer["ruleType"] = (int)table.Kind.Rule;
        answer["gameType"] = (int)table.Kind.Type;
        answer["inviteLiveServerAddress"] = call.GameAddress;
        return answer;
    }
}
