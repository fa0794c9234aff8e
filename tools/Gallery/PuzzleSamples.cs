/*
 * Builds a puzzle event with six pictures and the player's pieces, hands it to SampleEvents and
 * then opens one of the puzzle popups. Each Fill calls Take first, because the popups read their
 * data from the shared controllers. The argument of Take decides how far the player is, from two
 * whole pictures to all of them.
 */
namespace Gallery;

/// <summary>Puzzles of which the third is in play, with the pictures that ship in the back end.</summary>
internal abstract class PuzzleSample(string view) : ISample
{
    private const string Name = "puzzle-wayfarers";
    protected const int All = 6;

    public virtual string View => "Popups/Lobby/Puzzle/" + view;

    /// <summary>
    /// The first whole puzzles have every piece and the next one has some; those after it have
    /// none. With All, no index equals whole, so there is no half-done puzzle.
    /// </summary>
    protected static void Take(int whole = 2)
    {
        SamplePlayer.SignIn();
        Vantor.VantorController.Instance.Init(new TKVantorBridge());
        SampleBundle.Store("Puzzle/Puzzles/" + Name);
        var config = EventConfig.Of(All, JSONNode.Parse("""{ "coins": 1000, "assets": { "reward": { "board": { "id": ["5"] } } } }"""));
        config.ClientMeta = new() { Bundles = new() { AssetBundleDetailMap = { ["main"] = new() { name = Name, version = 1, type = "puzzle" } } } };
        var player = new PlayerSpecificData
        {
            State = FeatureUserState.USER_ACTIVE, Currency = new() { [PuzzleTokens.PuzzleCurrencyName] = new() { Count = 7 } }, Pages = [],
        };
        config.FeatureMeta!.Collection = new() { Pages = [] };
        // The number of ids must equal All, and the unlock strategy below repeats them in the same
        // order.
        foreach (var (i, id) in new[] { "lake", "balloons", "market", "hut", "reef", "moon" }.Index())
        {
            // The first two puzzles have 3 x 3 = 9 pieces, the others 4 x 4 = 16.
            var side = i < 2 ? 3 : 4;
            var page = config.FeatureMeta.Collection.Pages[id] = EventConfig.Of(side * side,
                JSONNode.Parse("""{ "cash": 5, "chests": { "reward": { "SILVER": { "count": 1 } } } }"""));
            page.ClientMeta = new() { Row = side, Col = side, assetId = id };
            // Pieces are keyed from "1" on, here and in the player's pages. The price runs through
            // 1 to 3: in "lake" (i = 0), pieces 1, 2 and 3 cost 2, 3 and 1.
            page.FeatureMeta!.Collection = new()
            {
                Cards = Enumerable.Range(1, side * side)
                    .ToDictionary(piece => $"{piece}",
                        piece => new CollectionItemConfig { FeatureMeta = new() { Cost = new() { Amount = 1 + (i + piece) % 3 } } }),
            };
            // In the puzzle in play, piece % 5 < 2 picks 1, 5, 6, 10, 11, 15 and 16, so the player
            // holds 7 of 16.
            player.Pages[id] = new()
            {
                Cards = Enumerable.Range(1, side * side).Where(piece => i < whole || i == whole && piece % 5 < 2)
                    .ToDictionary(piece => $"{piece}", _ => new PlayerSpecificData.CurrencyData { Count = 1 }),
            };
        }
        config.FeatureMeta.CustomMeta = new()
        {
            UnlockStrategy = JSONNode.Parse("""{ "typeToTaskMapping": { "event": { "pages": [["lake", "balloons", "market", "hut", "reef", "moon"]] } } }"""),
        };
        // Only when all puzzles are whole is there a result, which carries the final reward of the
        // config.
        SampleEvents.Begin(FEATURE_URI.PUZZLE, config, player, whole == All ? new() { RewardsJson = config.GetFinalRewardJSON() } : null);
    }

    public virtual void Fill(SceneObject view)
    {
        Take();
        foreach (var popup in view.GetComponents<PopupBase>().OfType<IPopupEnable>()) popup.OnPopupEnable();
    }
}

internal sealed class PuzzleBoardSample() : PuzzleSample("PuzzlePopup");

/// <summary>All puzzles are whole: the grand reward can be collected.</summary>
internal sealed class PuzzlesDoneSample() : PuzzleSample("PuzzlePopup")
{
    public override string View => "Gallery/More/PuzzlesDone";

    public override void Fill(SceneObject view)
    {
        Take(All);
        // The popup is looked up among the children, as this view is a gallery scene of its own
        // and not the popup itself.
        view.GetComponentInChildren<PuzzlePopup>(true)!.OnPopupEnable();
    }
}

internal sealed class PuzzleIntroSample() : PuzzleSample("PuzzleIntroPopup")
{
    public override void Fill(SceneObject view)
    {
        Take();
        SampleEvents.Invite(view, PuzzleController.Instance, PuzzleController.Instance.ViewManager.BuildPromoParams);
    }
}

internal sealed class PuzzlePictureSample() : PuzzleSample("PuzzleCompletedPopup")
{
    public override void Fill(SceneObject view)
    {
        Take();
        // "lake" is the first id, so the default Take has made it whole, as a popup for a
        // completed picture needs.
        SampleEvents.Fill(view, PuzzleController.Instance.Changed, () => view.GetComponent<PuzzleCompletedPopup>()!.Init(1, "lake"));
    }
}
