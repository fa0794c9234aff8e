/*
 * Connects the puzzle event to routes, logins, receipts and finished games, while Puzzles holds
 * the rules and the progress. Each changing route first acts and then answers with the whole
 * puzzle through Tell; finished games are passed on to be counted.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Puzzle;

/// <summary>An event for some days: pictures under pieces, which tokens from online games take away.</summary>
public sealed class PuzzleFeature(Puzzles puzzles) : Feature
{
    public override void Map(Routes routes)
    {
        routes.MapBundles(Puzzles.Bundles);
        routes.Change("/vantor/puzzleMania", Tell);
        routes.Change("/vantor/puzzleMania/unlockCard", call =>
        {
            puzzles.Unlock(call.Pid, call.Read<UnlockPuzzleCard>());
            // Must come after the change, so that the client gets the state that its request has
            // led to. An exception above leaves no answer of this kind.
            return Tell(call);
        });
        routes.Change("/vantor/puzzleMania/grantReward", call =>
        {
            puzzles.Collect(call, call.Read<CollectPuzzle>());
            return Tell(call);
        });
        routes.Change("/vantor/puzzleMania/grantLeft", call =>
        {
            puzzles.CollectLeft(call);
            return Tell(call);
        });
    }

    private PuzzleAnswer Tell(ApiCall call) => new() { puzzle = puzzles.Tell(call.Pid) };

    public override void OnLogin(ApiCall call, JSONNode user) => user["puzzle"] = Records.ToNode(puzzles.Tell(call.Pid));
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["puzzle"] = Records.ToNode(puzzles.Tell(call.Pid));

    public override void OnGameFinished(GameResult result) => puzzles.Count(result);
}
