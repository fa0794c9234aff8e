/*
 * Answers how a player can get to a table: a private table is looked up by its code, and a game
 * that is still running by the player's pid. GameServer does the searching, and Describe turns
 * what it finds into the same answer for either way. The login and receipt hooks add the bets on
 * offer and the game server's address to answers that go out anyway. Map also attaches the game
 * socket to the same endpoints.
 */
using Duzu.Backend.Api;
using Engine;

namespace Duzu.Backend.Games;

/// <summary>Ways to a table: what is offered, a friend's code, and a game that was interrupted.</summary>
public sealed class RoomsFeature(GameServer games) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Read("/user/getPrivateTableInfo", PrivateTable);
        // Without an active game this answers with an empty object, whereas OnLoginAnswer leaves
        // its key out.
        routes.Read("/user/getOldRoomInfo", call => Unfinished(call) ?? JSONNode.Object());
        GameSocket.Map(routes.Endpoints);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        Tell(call, user);
        user["sslLiveServerAddress"] = call.GameAddress;
    }

    public override void OnLoginAnswer(ApiCall call, JSONNode answer)
    {
        if (Unfinished(call) is { } room) answer["oldRoomInfo"] = room;
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => Tell(call, receipt);

    private void Tell(ApiCall call, JSONNode answer)
    {
        var bets = JSONNode.Object();
        bets["newBets"] = Records.ToNode(games.Offer.Bets);
        answer["duzuBets"] = bets;
        answer["liveServerAddress"] = call.GameAddress;
        answer["gameServerMapping"] = JSONNode.Array();
    }

    private JSONNode PrivateTable(ApiCall call)
    {
        if (games.FindPrivateTable(call["code"], call.Pid) is not { } table)
        {
            // A code that leads nowhere still gets an ordinary answer, with roomId alone in it;
            // nothing is thrown.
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
    private JSONNode? Unfinished(ApiCall call) =>
        games.FindTableOf(call.Pid) is { State: RoomState.ACTIVE } table ? Describe(call, table) : null;

    private static JSONNode Describe(ApiCall call, GameTable table)
    {
        var answer = JSONNode.Object();
        answer["roomId"] = table.Id;
        answer["betAmount"] = table.Kind.Bet;
        // Rule and type go out as the numbers of their enums, so renumbering either enum changes
        // what clients read.
        answer["ruleType"] = (int)table.Kind.Rule;
        answer["gameType"] = (int)table.Kind.Type;
        answer["inviteLiveServerAddress"] = call.GameAddress;
        return answer;
    }
}
