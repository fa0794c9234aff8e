/*
 * Finished games bring tokens, tokens uncover the pieces of a season's pictures, and complete
 * pictures bring rewards. The public methods reach the player's state through Read, which first
 * moves it to the season that runs now, and Unlock, Collect and Count work on that season's plan.
 * Ready decides what can be paid, both for Collect and for the changeover, where unpaid rewards go
 * into the state's left list until CollectLeft gives them. Methods that change the state save it
 * themselves.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Friends;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Puzzle;

/// <summary>
/// The season says which event tokens, revealed, paid and isPaid belong to, and Read resets them
/// together with it. The left list outlives the event.
/// </summary>
public sealed class PuzzleState : PlayerState
{
    /// <summary>Which event's; 0 for none.</summary>
    public int season;
    public int tokens;
    /// <summary>Pieces that are gone, by the puzzle.</summary>
    public Dictionary<string, List<int>> revealed = [];
    /// <summary>Puzzles whose reward the player has.</summary>
    public List<string> paid = [];
    /// <summary>
    /// For the reward of the whole puzzle, which the paid list doesn't hold.
    /// </summary>
    public bool isPaid;
    /// <summary>What earlier events had ready for the player.</summary>
    public List<JSONNode> left = [];
}

/// <summary>Games bring tokens, tokens take pieces off a picture, and each picture pays.</summary>
[Service]
public sealed class Puzzles(PlayerStates states, PlayerStore players, Friendships friends, Routers routers, Grants grants, ContentFiles content, Database database)
{
    /// <summary>The kind of their bundles.</summary>
    public const string Bundles = "puzzle";

    private readonly Content<PuzzleRules> rules_ = content.Open<PuzzleRules>("puzzles");
    private readonly Rotation<PuzzlePlan> plans_ = new(content);

    private PuzzleRules Rules => rules_.Always;
    /// <summary>Counted from 1; 0 when none runs.</summary>
    private int Season => Rules.When.At(ServerTime.Now)?.Time + 1 ?? 0;

    /// <summary>
    /// Seasons count from 1 here, so callers rule out 0 before they ask for a plan.
    /// </summary>
    private PuzzlePlan PlanOf(int season) => plans_.Find(Rules.When.Begins, Rules.When.EveryDays, Rules.Order, season).Value;

    /// <summary>Whoever has played enough takes part. What the last event had ready waits.</summary>
    private PuzzleState Read(string pid)
    {
        var (state, season) = (states.Read<PuzzleState>(pid), Season);
        // A player who isn't found compares as null, which is false, so nobody enters without an
        // account.
        var enters = season > 0 && players.Find(pid)?.GamesPlayed >= Rules.Games;
        // Nothing changes within a season, or for somebody outside who still has too few games. A
        // player in season 3 goes on from here once season 4 runs, or once none does.
        if (state.season == season || state.season == 0 && !enters) return state;
        // This has to run before the reset below, because Ready looks at revealed and paid, and it
        // needs the old season's plan, not the current one.
        if (state.season > 0) state.left.AddRange(Ready(state, PlanOf(state.season)).Select(ready => ready.Reward.ToNode()));
        (state.season, state.tokens, state.revealed, state.paid, state.isPaid) = (enters ? season : 0, Rules.FreeTokens, [], [], false);
        states.Save(state);
        return state;
    }

    /// <summary>
    /// Comparing counts is enough because Unlock refuses pieces out of range and adds none twice. A
    /// picture without an entry gives null, which equals no count.
    /// </summary>
    private static bool IsComplete(PuzzleState state, PuzzlePicture page) => state.revealed.GetValueOrDefault(page.Id)?.Count == page.Pieces;

    /// <summary>What is complete and hasn't paid yet; all of them together have no name.</summary>
    private static IEnumerable<(string Page, Reward Reward)> Ready(PuzzleState state, PuzzlePlan plan)
    {
        foreach (var page in plan.Pages)
            if (IsComplete(state, page) && !state.paid.Contains(page.Id)) yield return (page.Id, page.Reward);
        if (!state.isPaid && plan.Pages.All(page => IsComplete(state, page))) yield return ("", plan.Reward);
    }

    /// <summary>
    /// The account is looked up before Read, so a deleted one gets no state. Once the pictures are
    /// all complete, games add no more tokens, as there is nothing left to uncover.
    /// </summary>
    public void Count(GameResult game) => database.Change(() =>
    {
        // An account can be deleted while its game goes on.
        if (Rules.Tokens.Of(game) is not (> 0 and var tokens) || players.Find(game.Pid) == null || Read(game.Pid) is not { season: > 0 } state || PlanOf(state.season).Pages.All(page => IsComplete(state, page))) return;
        state.tokens += tokens;
        states.Save(state);
    });

    /// <summary>
    /// A request names its event as text. One that was meant for an earlier season no longer
    /// matches after Read has moved the state on, and is refused.
    /// </summary>
    private PuzzleState Find(string pid, string fid) => Read(pid) is { season: > 0 } state && fid == $"{state.season}" ? state : throw new ApiException(ReturnCode.Error, "PUZZLE_IS_OVER");

    public void Unlock(string pid, UnlockPuzzleCard asked)
    {
        var state = Find(pid, asked.fid);
        // One picture after the other.
        if (Array.Find(PlanOf(state.season).Pages, page => !IsComplete(state, page)) is not { } page || page.Id != asked.page || asked.piece < 0 || asked.piece >= page.Pieces) throw new ApiException(ReturnCode.Error, "UNLOCK_PREVIOUS_PUZZLE_TOKEN");
        // The new list goes into the dictionary and into the variable at once, so the Add further
        // down changes the state itself.
        if (!state.revealed.TryGetValue(page.Id, out var revealed)) state.revealed[page.Id] = revealed = [];
        // Asking again for a piece that is gone costs nothing and is no error, as long as its
        // picture is still the current one.
        if (revealed.Contains(asked.piece)) return;
        // Pieces are numbered row by row from 0: with 4 columns, piece 6 is in row 1, column 2.
        var cost = page.Costs[asked.piece / page.Columns][asked.piece % page.Columns];
        if (cost > state.tokens) throw new ApiException(ReturnCode.Error, "PLAY_MORE_TO_EARN_TOKEN");
        state.tokens -= cost;
        revealed.Add(asked.piece);
        states.Save(state);
        // Friends hear of it just when the last piece goes, not at each piece.
        if (!IsComplete(state, page)) return;
        foreach (var friend in friends.FriendsOf(pid)) routers.Tell(friend, new PuzzleNews { pid = pid, fid = asked.fid, page = page.Id });
    }

    public void Collect(ApiCall call, CollectPuzzle asked)
    {
        var state = Find(call.Pid, asked.fid);
        // When nothing matches, the default pair has a null reward, so the check for null has to
        // come before page is used.
        var (page, reward) = Ready(state, PlanOf(state.season)).FirstOrDefault(ready => ready.Page == asked.page);
        if (reward == null) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        if (page.Length == 0) state.isPaid = true;
        else state.paid.Add(page);
        // The mark is saved before the reward is given, and Ready leaves out what is marked, so
        // asking a second time ends in the error above.
        states.Save(state);
        grants.Give(call, $"puzzle {page}", reward);
    }

    public void CollectLeft(ApiCall call)
    {
        // Read comes first, since it may only now move an ended event's rewards into left. No
        // season needs to be running for this.
        var state = Read(call.Pid);
        var left = Reward.TakeAll(state.left);
        states.Save(state);
        grants.Give(call, "what was left of puzzles", left);
    }

    /// <summary>
    /// Even telling runs as a change, because Read may have to save a changeover.
    /// </summary>
    public PuzzleInfo Tell(string pid) => database.Change(() =>
    {
        var (state, now) = (Read(pid), Rules.When.At(ServerTime.Now));
        // While an event runs this is the time it has left, otherwise the time until the next one.
        var info = new PuzzleInfo { games = Rules.Games, left = [.. state.left], changesIn = (long)(now?.Left ?? Rules.When.UntilNext(ServerTime.Now)).TotalMilliseconds };
        // Whoever doesn't take part learns just the games needed, what is left over and when that
        // changes.
        if (state.season == 0) return info;
        var plan = PlanOf(state.season);
        (info.id, info.tokens, info.reward, info.hasCollected) = ($"{state.season}", state.tokens, plan.Reward.ToNode(), state.isPaid);
        (info.bundle, info.version, info.crc) = (plan.Bundle, plan.Version, ShippedBundles.ChecksumOf(Bundles, plan.Bundle));
        // Costs are flattened row by row and revealed has one flag per piece, both in the
        // numbering that Unlock expects.
        info.pages = [.. plan.Pages.Select(page => new PuzzlePage
        {
            id = page.Id, rows = page.Costs.Length, columns = page.Columns, costs = [.. page.Costs.SelectMany(row => row)], reward = page.Reward.ToNode(), hasCollected = state.paid.Contains(page.Id),
            revealed = [.. Enumerable.Range(0, page.Pieces).Select(piece => state.revealed.GetValueOrDefault(page.Id)?.Contains(piece) == true)],
        })];
        return info;
    });
}
