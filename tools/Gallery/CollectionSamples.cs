using Duzu;
using Engine;

namespace Gallery;

/// <summary>The collection event on its second day, with the player in fifth place.</summary>
internal class CollectionSample : ISample
{
    private const long Hour = 3_600_000;
    private static readonly string[] names_ = ["Clover", "Pepper", "Saffron", "Bramble", "", "Mochi", "Puddle", "Maple", "Crumb", "Biscuit", "Juniper", "Pickle", "Sorrel", "Fennel", "Truffle", "Nutmeg", "Poppy", "Tansy", "Waffle", "Sage"];

    public virtual string View => "Popups/Lobby/TKCollectionEventPopup";

    private static CollectionTierData Tier(int needs, string reward) => new() { tasksPointsRequired = needs, reward = JSONNode.Parse(reward) };

    protected static void Take(bool hasPlace = true)
    {
        SamplePlayer.SignIn();
        var me = UserController.GetCurrentUser()!.Pid;
        AdsController.Instance.OnUserGetResponse(new() { ads = { [AdsController.RewardedPlacements.COLLECTION_EVENT_PROGRESS] = new() { tokens = 4 } } });
        CollectionEventController.Instance.Take(new()
        {
            modifier = 2, modifierLeft = 13 * Hour,
            eventId = "1", theme = new() { name = "moonflower" }, endsIn = 41 * Hour, resultsIn = 42 * Hour, unlockLevel = 1, takesPart = true, points = hasPlace ? 41 : 3, collected = hasPlace ? 4 : 0,
            tiers =
            [
                Tier(5, """{ "coins": 80 }"""), Tier(7, """{ "chests": { "reward": { "BRONZE": { "count": 1 } } } }"""), Tier(10, """{ "cash": 3 }"""), Tier(13, """{ "perk": { "perks": [5], "days": 1, "meta": { "5": { "operation": "multiply", "qty": 2 } } } }"""),
                Tier(16, """{ "vantor": [{ "album": { "cardPack": { "id": "SILVER" }, "fallback": { "coins": 120 } } }] }"""), Tier(20, """{ "cash": 5 }"""), Tier(30, """{ "chests": { "reward": { "SILVER": { "count": 1 } } } }"""), Tier(40, """{ "assets": { "reward": { "frame": { "id": ["6"] } } } }"""),
            ],
            leaderboard = new()
            {
                LeaderboardMsUnlock = 1,
                prizes = [new() { upTo = 1, reward = JSONNode.Parse("""{ "coins": 600, "chests": { "reward": { "GOLD": { "count": 1 } } } }""") }, new() { upTo = 3, reward = JSONNode.Parse("""{ "coins": 300, "chests": { "reward": { "SILVER": { "count": 1 } } } }""") }, new() { upTo = 9, reward = JSONNode.Parse("""{ "coins": 100 }""") }],
                players = !hasPlace ? [] : [.. names_.Select((name, i) => new LeaguePlayerInfo { Pid = name == "" ? me : i % 3 == 1 ? $"BOT_{i}" : $"{i}", Name = (i % 3 == 1 ? "Bot " : "") + name, Avatar = i % 16 + 1, Points = Math.Max(0, 61 - 5 * i), Rank = i + 1 })],
            },
        });
    }

    public virtual void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<CollectionEventPopup>()!.OnPopupEnable();
    }
}

internal sealed class CollectionResultSample : CollectionSample
{
    public override string View => "Popups/Lobby/CollectionResultPopup";

    public override void Fill(SceneObject view)
    {
        Take();
        var board = CollectionEventController.Instance.Model.leaderboard;
        view.GetComponent<CollectionResultPopup>()!.SetResult(new() { eventId = "1", theme = new() { name = "moonflower" }, rank = 2, points = 56, players = board.players[..3], reward = board.RewardFor(2) });
    }
}

internal sealed class CollectionResultCardSample : CollectionSample
{
    public override string View => "Widgets/CollectionResultCard";

    public override void Fill(SceneObject view)
    {
        Take();
        var card = view.GetComponent<CollectionPointsModifierUi>()!;
        card.StartRoutine(card.PlayAnimation(new(new() { actualProgress = 6, mostCollectedBonus = 2 }, new() { Bet = new() { Factor = 1.5f, Points = 3 } })));
    }
}

internal sealed class CollectionRankSample : CollectionSample
{
    public override string View => "Board/CollectionRank";

    public override void Fill(SceneObject view)
    {
        Take();
        var widget = view.GetComponent<GlobalLeaderboardRankSurfacingUi>()!;
        widget.StartRoutine(widget.AnimateCellsForRankChange(CollectionEventController.Instance.Model.leaderboard.players, CollectionEventController.Instance.Me!));
    }
}
