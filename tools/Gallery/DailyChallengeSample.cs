using Duzu;
using Engine;

namespace Gallery;

/// <summary>A day with one task collected, one that is ready, and one that is open.</summary>
internal sealed class DailyChallengeSample : ISample
{
    private const long Hour = 3_600_000;

    public string View => "Popups/Lobby/DailyChallengePopup";

    public void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        DuzuCache.dailyChallengeInfoShown = true;
        static JSONNode Coins(int coins) => JSONNode.Parse($$"""{ "coins": {{coins}} }""");
        DailyChallengeController.Instance.Take(new()
        {
            freeReplace = true, newCost = 6, newType = "cash", clips = 3, endTimeDiff = 9 * Hour, progressResetTimeDiff = 77 * Hour,
            milestone = new() { tier = 3, stars = 7, needed = 10, reward = JSONNode.Parse("""{ "coins": 200, "chests": { "reward": { "SILVER": { "count": 1 } } } }""") },
            tasks =
            [
                new() { taskID = 1, deed = QuestDeed.Out, quantity = 4, progress = 4, hasCollected = true, stars = 2, reward = Coins(30) },
                new() { taskID = 1, deed = QuestDeed.Home, quantity = 4, progress = 4, mode = RuleType.RUSH, stars = 3, reward = Coins(60) },
                new() { taskID = 1, deed = QuestDeed.Win, quantity = 2, progress = 1, playerNum = GameType.TYPE_4p, minBet = 250, stars = 5, reward = Coins(100), hasAds = true, cta = "onlineGameStartPopUp.generic" },
            ],
        });
        view.GetComponent<DailyChallengePopup>()!.OnPopupEnable();
    }
}
