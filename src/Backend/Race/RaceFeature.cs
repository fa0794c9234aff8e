/*
 * Brings the races to the client by routes, logins and receipts, and passes finished games on to
 * them. Starting and collecting answer with the player's race as it stands afterwards.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.Race;

/// <summary>An event for some days: five race to a finish by what their games bring, and the first ones win.</summary>
public sealed class RaceFeature(Races races) : Feature
{
    public override void Map(Routes routes)
    {
        // Asking for progress is mapped as a change because Races may settle a race that has ended
        // while it reads.
        routes.Change("/vantor/minirace/getProgress", Tell);
        routes.Change("/vantor/minirace/start", call =>
        {
            races.Start(call.Pid, call.Read<StartRace>());
            return Tell(call);
        });
        routes.Change("/vantor/minirace/grantReward", call =>
        {
            races.Collect(call);
            return Tell(call);
        });
    }

    private RaceAnswer Tell(ApiCall call) => new() { race = races.Tell(call.Pid) };

    public override void OnLogin(ApiCall call, JSONNode user) => user["miniRace"] = Records.ToNode(races.Tell(call.Pid));
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["miniRace"] = Records.ToNode(races.Tell(call.Pid));
    public override void OnGameFinished(GameResult result) => races.Count(result);
}
