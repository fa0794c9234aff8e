/*
 * Connects the weekly leagues to the rest of the backend: finished games go to WeeklyLeagues to be
 * counted, and its view of the player goes into logins, receipts, profiles and the answer to a
 * collected reward.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.Leagues;

/// <summary>Each week groups of players of one league win points in their games; the first go up, the last go down.</summary>
public sealed class LeaguesFeature(WeeklyLeagues leagues) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Change("/league/reward", call =>
        {
            // Collected first, so that the answer shows the leagues as they are afterwards.
            leagues.Collect(call);
            return Tell(call);
        });
    }

    private LeagueAnswer Tell(ApiCall call) => new() { leagues = leagues.Tell(call.Pid) };

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        // The definitions go out only at login; receipts renew just the player's own leagues.
        user["leagueDefs"] = Records.ToNode(leagues.Definitions);
        user["leagues"] = Records.ToNode(leagues.Tell(call.Pid));
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["leagues"] = Records.ToNode(leagues.Tell(call.Pid));

    public override void OnProfile(Player player, JSONNode profile) => profile["league"] = leagues.LeagueOf(player.Pid);
    public override int FindLeague(string pid) => leagues.LeagueOf(pid);

    public override void OnGameFinished(GameResult result) => leagues.Count(result);
}
