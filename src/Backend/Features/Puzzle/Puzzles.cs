/*
 * Runs the puzzle event: finished games add tokens through Count, and Unlock spends them on pieces
 * of the current picture, the first in the plan that isn't complete. Everything follows from
 * PuzzleState: which pieces are gone decides the current picture, what clients are told and which
 * rewards Earned yields. MarkPaid then records a reward so that it isn't yielded again. Pieces are
 * numbered from 0 in the state and from 1 towards clients, row by row.
 */
using Duzu.Backend.Events;
using Duzu.Backend.Vantor;

namespace Duzu.Backend.Puzzle;

public sealed class PuzzleState : LiveEventState
{
    /// <summary>
    /// Unlock refuses a cost above this, so taking pieces can't bring it below zero.
    /// </summary>
    public int tokens;
    /// <summary>For each puzzle, the numbers of the pieces that the player has taken away.</summary>
    public Dictionary<string, List<int>> revealed = [];
    /// <summary>Puzzles whose reward the player has.</summary>
    public List<string> paid = [];
    /// <summary>
    /// Whether the player has the reward for all pictures together; single pictures are in paid.
    /// </summary>
    public bool isPaid;
}

/// <summary>Games bring tokens, tokens take pieces off a picture, and each picture pays.</summary>
[Service]
public sealed class Puzzles(LiveOps ops, BetFactors factors) : LiveEvent<PuzzleRules, PuzzlePlan, PuzzleState>(ops, "puzzles")
{
    /// <summary>The type under which clients fetch the puzzles' bundles.</summary>
    public const string Bundles = "puzzle";

    public override string Uri => FEATURE_URI.PUZZLE;
    public override string Name => FEATURE_NAME.PUZZLE;

    protected override void Begin(PuzzleState state) => state.tokens = Rules.FreeTokens;

    /// <summary>
    /// Scales the rewards alone, in a copy: what pieces cost stays the same.
    /// </summary>
    protected override PuzzlePlan Worth(PuzzlePlan plan, int percent) => plan with
    {
        Pages = [.. plan.Pages.Select(page => page with { Reward = page.Reward.Worth(percent) })],
        Reward = plan.Reward.Worth(percent),
    };

    protected override EventConfig ConfigOf(PuzzlePlan plan)
    {
        var config = EventConfig.Of(plan.Pages.Length, plan.Reward.ToNode());
        config.ClientMeta = new()
        {
            Bundles = new() { AssetBundleDetailMap = { ["main"] = new() { name = plan.Bundle, type = Bundles, version = plan.Version } } },
            LocalNotifications = [.. Rules.Reminders], infoToken = plan.Info,
        };
        config.FeatureMeta!.CustomMeta = new()
        {
            FreeCurrency = new() { [PuzzleTokens.PuzzleCurrencyName] = Rules.FreeTokens },
            UnlockStrategy = InOrder(plan)
        };
        config.FeatureMeta.Collection = new() { Pages = plan.Pages.ToDictionary(page => page.Id, Describe) };
        return config;
    }

    private static EventConfig Describe(PuzzlePicture page)
    {
        var config = EventConfig.Of(page.Pieces, page.Reward.ToNode());
        config.ClientMeta = new() { Row = page.Costs.Length, Col = page.Columns, assetId = page.Id };
        // Flattens the rows into cards numbered from 1. With two rows of three, the first piece of
        // the second row is card "4". Unlock has to count the same way.
        config.FeatureMeta!.Collection = new()
        {
            Cards = page.Costs.SelectMany(row => row).Index()
                .ToDictionary(piece => $"{piece.Index + 1}", piece => new CollectionItemConfig
                {
                    FeatureMeta = new()
                    {
                        Cost = new()
                        {
                            Amount = piece.Item, Name = PuzzleTokens.PuzzleCurrencyName,
                        }
                    }
                }),
        };
        return config;
    }

    /// <summary>Tells clients the order of the pictures, which are played one after the other.</summary>
    private static JSONNode InOrder(PuzzlePlan plan) =>
        Records.ToNode(new Dictionary<string, object>
        {
            ["typeToTaskMapping"] = new Dictionary<string, object>
            {
                ["event"] = new Dictionary<string, object> { ["pages"] = plan.Pages.Select(page => new[] { page.Id }) },
            },
        });

    /// <summary>
    /// A picture without an entry gives null, and null &gt;= Pieces is false, so an untouched
    /// picture isn't complete.
    /// </summary>
    private static bool IsComplete(PuzzleState state, PuzzlePicture page) => state.revealed.GetValueOrDefault(page.Id)?.Count >= page.Pieces;
    private static PuzzlePicture? CurrentOf(PuzzleState state, PuzzlePlan plan) => Array.Find(plan.Pages, page => !IsComplete(state, page));

    /// <summary>
    /// Once no picture is left, the state is completed and no page is named as active. Only pieces
    /// already taken are listed, each number raised by one for clients.
    /// </summary>
    protected override PlayerSpecificData DataOf(PuzzleState state, PuzzlePlan plan) => new()
    {
        State = CurrentOf(state, plan) == null ? FeatureUserState.USER_COMPLETED : FeatureUserState.USER_ACTIVE,
        Currency = new() { [PuzzleTokens.PuzzleCurrencyName] = new() { Count = state.tokens } },
        ActiveEmbeddedFeatures = CurrentOf(state, plan) is { } page ? new() { ["pages"] = new() { Set = [page.Id] } } : null,
        Pages = state.revealed.ToDictionary(shown => shown.Key,
            shown => new PlayerSpecificData.Page
            {
                Cards = shown.Value.Order().ToDictionary(piece => $"{piece + 1}", _ => new PlayerSpecificData.CurrencyData { Count = 1 }),
            }),
    };

    /// <summary>The rewards of whole pictures, and then that of all of them together.</summary>
    protected override IEnumerable<Earned> Earned(PuzzleState state, PuzzlePlan plan)
    {
        // Pictures go by their id and the whole event by an empty name; MarkPaid tells them apart
        // by that.
        foreach (var page in plan.Pages)
            if (IsComplete(state, page) && !state.paid.Contains(page.Id)) yield return new(page.Id, page.Reward);
        if (!state.isPaid && CurrentOf(state, plan) == null) yield return new("", plan.Reward);
    }

    protected override void MarkPaid(PuzzleState state, string part)
    {
        if (part.Length == 0) state.isPaid = true;
        else state.paid.Add(part);
    }

    public void Count(GameResult game) => Change(game.Pid, (state, plan) =>
    {
        // Tokens stop once all pictures are complete. With Win 3 and Home 1, a won game with four
        // pawns home is worth 7 before the factors; the cast drops any fraction after them.
        if (CurrentOf(state, plan) != null) state.tokens += (int)factors.Multiply(Name, game, Rules.Tokens.Of(game));
    });

    protected override bool Counts(TableKind table) => true;

    /// <summary>
    /// Null when the tokens are the same, otherwise the difference and the new total: from 5 to 8
    /// gives 3 and 8.
    /// </summary>
    protected override object? Compare(PuzzleState before, PuzzleState now, PuzzlePlan plan) => before.tokens == now.tokens ? null
        : new Dictionary<string, object>
        {
            ["currency"] = new Dictionary<string, object>
            {
                [PuzzleTokens.PuzzleCurrencyName] = new PuzzleTokens
                {
                    DP = now.tokens - before.tokens, EP = now.tokens,
                }
            },
        };

    /// <summary>Takes a piece off a picture. One that is gone already costs nothing.</summary>
    /// <param name="card">A picture and its piece: "moon-3". One that is gone already costs nothing.</param>
    /// <returns>How the player stands now.</returns>
    public JSONNode Unlock(string pid, string eventId, string card)
    {
        var state = Find(pid, eventId);
        var (id, plan) = (card.Split('-'), PlanOf(state));
        // "moon-3" becomes piece 2. A card without a number, with more than one hyphen or with
        // number 0 ends up as -1 and is refused below, so a picture's id can't contain a hyphen.
        var piece = id.Length == 2 && int.TryParse(id[1], out var number) ? number - 1 : -1;
        // Only the current picture is open: cards of later pictures are refused, and so are those
        // of finished ones, even for pieces already taken.
        if (CurrentOf(state, plan) is not { } page || page.Id != id[0] || piece < 0 || piece >= page.Pieces)
            throw new ApiException(ReturnCode.Error, "UNLOCK_PREVIOUS_PUZZLE_TOKEN");
        if (!state.revealed.TryGetValue(page.Id, out var revealed)) state.revealed[page.Id] = revealed = [];
        if (!revealed.Contains(piece))
        {
            // With four columns, piece 6 is in row 1, column 2, both counted from 0.
            var cost = page.Costs[piece / page.Columns][piece % page.Columns];
            if (cost > state.tokens) throw new ApiException(ReturnCode.Error, "PLAY_MORE_TO_EARN_TOKEN");
            state.tokens -= cost;
            revealed.Add(piece);
            // Saved only when a piece was really taken; a refusal throws before this, and the
            // stored state stays as it was.
            Ops.States.Save(state);
        }
        return ChangeOf(state);
    }
}
