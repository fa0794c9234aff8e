/*
 * Connects SeasonBoards with clients and with the game. Routes and logins read the boards, join
 * them and take results, while finished games, single deeds and the BoardDeeds of a table report
 * what players did. These reports don't check which season runs: SeasonBoards.Count picks out what
 * the running seasons count and drops the rest.
 */
using static Duzu.LeaderboardEventType;

namespace Duzu.Backend.Leaderboards;

/// <summary>Boards of who does most of something, among a country's players and among friends: each season counts another thing.</summary>
public sealed class LeaderboardsFeature : Feature
{
    private readonly SeasonBoards boards_;

    public LeaderboardsFeature(SeasonBoards boards, Routers routers)
    {
        boards_ = boards;
        // Only a connect is answered; messages with another uri are ignored.
        routers.Listen(PacketConstants.ROUTER_SERVICE.LEADERBOARD, (pid, uri, _) =>
        {
            if (uri == PacketConstants.ROUTER_URI.SERVICE_CONNECT)
                routers.Send(pid, new WsRouterMessage<DummyPayload>(PacketConstants.ROUTER_SERVICE.LEADERBOARD,
                    PacketConstants.ROUTER_URI.SERVICE_CONNECT_ACK, 0, pid, new()));
        });
    }

    public override void Map(Routes routes)
    {
        routes.Change("/user/getLbData", call => boards_.BoardsOf<LeaderboardGetResponse>(call.Player));
        routes.Change("/user/syncLbData", call =>
        {
            var asked = call.Read<SyncLeaderboards>();
            // Joining comes before the boards are read, so this answer already shows the new
            // place. Repeating it is harmless, as a row that exists is kept with its points.
            if (asked.unlockLb == "true") boards_.Join(call.Player);
            var answer = boards_.BoardsOf<LeaderboardSyncResponse>(call.Player);
            answer.leaderboardConfig = boards_.DocumentFor(call.Pid, asked.leaderboardConfigVersion);
            return answer;
        });
        // Each call takes one result, the oldest of that board, and the answer holds those that
        // still wait.
        routes.Change("/user/claimCountryRewards", call => boards_.Take(call, LeaderboardType.COUNTRY));
        routes.Change("/user/resetFriendRewards", call => boards_.Take(call, LeaderboardType.FRIEND));
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user.AddPart(new LeaderboardLogin
    {
        availableLBTypes = [LeaderboardType.COUNTRY, LeaderboardType.FRIEND],
        leaderboardConfig = boards_.DocumentFor(call.Pid, call["leaderboardConfigVersion"]),
    });

    /// <summary>
    /// LeaderboardNews also makes BoardsOf add the results that haven't been taken yet.
    /// </summary>
    public override void OnExtendedLogin(ApiCall call, JSONNode answer) => answer.AddPart(boards_.BoardsOf<LeaderboardNews>(call.Player));

    public override void OnGameFinished(GameResult result)
    {
        // A lost game reports 0 for MATCHESWON, which Count skips, so it changes neither the
        // points nor the time that decides between equals.
        if (LeaderboardRules.Tables.Contains(result.Type)) boards_.Count(result.Pid, (MATCHESWON, result.Won ? 1 : 0), (COINSWON, result.Prize));
    }

    public override void OnDeed(string pid, QuestDeed deed) => boards_.Count(pid, (deed switch
    {
        QuestDeed.Chest => CHESTOPENS,
        QuestDeed.Gift => GIFTSENT,
        _ => "",
    }, 1));

    /// <summary>
    /// Every call makes a BoardDeeds of its own, so tables don't mix their tallies.
    /// </summary>
    public override TableFeature? JoinTable(TableKind kind) => LeaderboardRules.Tables.Contains(kind.Type) && !kind.IsTutorial ? new BoardDeeds(boards_) : null;
}
