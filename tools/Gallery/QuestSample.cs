using Duzu;
using Engine;

namespace Gallery;

/// <summary>A quest at its third milestone, with something to collect.</summary>
internal class QuestSample : ISample
{
    private const long Hour = 3_600_000;

    public virtual string View => "Popups/Lobby/Quests/QuestPopup";

    private static JSONNode Coins(int coins) => JSONNode.Parse($$"""{ "coins": {{coins}} }""");

    private static readonly string[] prizes_ =
    [
        """{ "coins": 100 }""", """{ "cash": 4 }""", """{ "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 3 } } } }""", """{ "coins": 150, "chests": { "reward": { "SILVER": { "count": 1 } } } }""",
        """{ "fragments": { "reward": { "skuByRarityNumber": { "EPIC": 1 }, "grantedFragmentsByRarity": { "EPIC": 2 } } } }""", """{ "cash": 8 }""", """{ "chests": { "reward": { "GOLD": { "count": 1 } } }, "assets": { "reward": { "dice": { "id": ["9"] } } } }""",
    ];

    /// <summary>A game has just brought two tasks further.</summary>
    internal static void Play()
    {
        Take();
        foreach (var task in QuestController.Instance.Event.milestones[2].tasks[..2]) task.progress -= 2;
        QuestController.Instance.OnGameStarted(null);
        Take();
    }

    protected static void Take() => QuestController.Instance.Take(new()
    {
        id = "1", name = "QUEST_SIXES", story = "QUEST_SIXES_STORY", theme = "Art/quest-scene-sixes", endsIn = 62 * Hour, passPrice = 2.99, hasUnlocked = true,
        milestones = [.. prizes_.Select((prize, i) => new EventMilestone
        {
            isAvailable = i < 3, hasCollected = i < 2, opensIn = (i - 2) * 20 * Hour - 11 * Hour,
            reward = JSONNode.Parse(prize), passReward = JSONNode.Parse(i % 2 == 0 ? """{ "cash": 15 }""" : """{ "chests": { "reward": { "GOLD": { "count": 1 } } } }"""), unlockCash = i == 3 ? 12 : 0,
            tasks =
            [
                new() { deed = QuestDeed.Six, quantity = 12, progress = i < 3 ? 12 : 0, hasCollected = i < 2, playerNum = GameType.TYPE_1v1, reward = Coins(35) },
                new() { deed = QuestDeed.Home, quantity = 7, progress = i > 2 ? 0 : i == 2 ? 5 : 7, hasCollected = i < 2, reward = Coins(30), skipCash = i == 2 ? 8 : 0 },
                new() { deed = QuestDeed.Win, quantity = 3, progress = i > 2 ? 0 : i == 2 ? 1 : 3, hasCollected = i < 2, mode = RuleType.BOLT, minBet = 250, reward = Coins(40) },
            ],
        })],
    });

    public virtual void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        Take();
        view.GetComponent<QuestPopup>()!.OnPopupEnable();
    }
}

internal sealed class QuestPassSample : QuestSample
{
    public override string View => "Popups/Lobby/Quests/QuestEventPassPromoPopup";

    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        Take();
        view.GetComponent<QuestEventPassPromoPopup>()!.OnPopupEnable();
    }
}

internal sealed class QuestPassCardSample : QuestSample
{
    public override string View => "Widgets/EventPassStoreCard";

    public override void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        Take();
    }
}
