namespace Duzu.Backend.Puzzle;

/// <summary>An event for some days: pictures under pieces, which tokens from online games take away.</summary>
public sealed class PuzzleFeature(Puzzles puzzles) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Change(FeatureApiRoutes.PuzzleManiaUnlockCard("{event}"), call => new VantorActionResponse
        {
            Success = true, Data = puzzles.Unlock(call.Pid, call.Route("event"), call.Read<UnlockPuzzleCard>().cardId),
        });
    }

    public override void OnGameFinished(GameResult result) => puzzles.Count(result);
}
