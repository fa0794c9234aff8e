namespace Duzu.Backend.Race;

/// <summary>An event for some days: players race to a finish by what their games bring, and the first ones win.</summary>
public sealed class RaceFeature(Races races) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Change(FeatureApiRoutes.FeatureProgress("{level}"), call =>
        {
            var (told, now) = (JSONNode.Object(), races.PayloadFor(call.Pid, new Dictionary<string, int>()));
            var events = (told["VTR"] = JSONNode.Object())[races.Uri] = Records.ToNode(now.EVI);
            // Whose race is over by now hears at once what it has brought.
            foreach (var (_, live) in events.Entries) live["RE"] = Records.ToNode(now.RE);
            return new VantorActionResponse { Success = true, Data = told };
        });
    }

    public override void OnGameFinished(GameResult result) => races.Count(result);
}
