/*
 * Links the server to WeeklyLeagues, which does the work and holds the state. Client connections
 * arrive through the router listener set up on construction, rewards through the route from Map,
 * and logins, profiles and finished games through the overrides. A timer loop, started once the
 * application runs, sends points between games.
 */
using static Duzu.PacketConstants;

namespace Duzu.Backend.Leagues;

/// <summary>Each week groups of players of one league win points in their games; the first go up, the last go down.</summary>
public sealed class LeaguesFeature : Feature
{
    /// <summary>How often computer players' points are told: they win some, too.</summary>
    private static readonly TimeSpan beat_ = TimeSpan.FromSeconds(20);

    private readonly WeeklyLeagues leagues_;
    private readonly Routers routers_;
    private readonly IHostApplicationLifetime life_;

    public LeaguesFeature(WeeklyLeagues leagues, Routers routers, IHostApplicationLifetime life)
    {
        (leagues_, routers_, life_) = (leagues, routers, life);
        routers.Listen(ROUTER_SERVICE.LEAGUES, (pid, uri, message) =>
        {
            if (uri == ROUTER_URI.SERVICE_CONNECT) leagues_.Connect(pid, Records.Read<LeagueServiceConnectPacketParams>(message[HEADER.PAYLOAD]));
        });
    }

    public override void Map(Routes routes)
    {
        routes.Change("/league/reward", leagues_.Collect);
        life_.ApplicationStarted.Register(() => Log.Watch(TellPoints()));
    }

    private async Task TellPoints()
    {
        // A pace of 10 turns the 20 seconds into 2. Stopping is noticed only after a tick, so the
        // loop can outlast it by a beat.
        using var timer = new PeriodicTimer(beat_ / Clock.Pace);
        while (await timer.WaitForNextTickAsync() && !life_.ApplicationStopping.IsCancellationRequested) Log.Guard(() => leagues_.TellPoints(routers_.Present));
    }

    /// <summary>
    /// More than a read: StandingOf first ends the player's groups of earlier weeks, which writes
    /// down results for the people in them.
    /// </summary>
    public override void OnLogin(ApiCall call, JSONNode user) => user.AddPart(leagues_.StandingOf(call.Pid));

    public override void OnProfile(Player player, JSONNode profile) => profile["league"] = leagues_.LeagueOf(player.Pid);
    public override int FindLeague(string pid) => leagues_.LeagueOf(pid);

    public override void OnGameFinished(GameResult result) => leagues_.Count(result);
}
