using System.IO.Compression;
using Duzu;
using Engine;

namespace Gallery;

/// <summary>Half way to the chest, with a reward that is ready and the look of an event that ships in the back end.</summary>
internal abstract class MiniEventSample(string view, string theme = "mini-fireflies", bool isUnlocked = true) : ISample
{
    private const long Hour = 3_600_000;

    private static readonly (int Keys, string Reward)[] rewards_ =
    [
        (10, """{ "coins": 80 }"""), (30, """{ "cash": 3 }"""), (60, """{ "coins": 100, "vantor": [{ "album": { "cardPack": { "id": "BRONZE" } } }] }"""),
        (100, """{ "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 3 } } } }"""), (150, """{ "chests": { "reward": { "SILVER": { "count": 1 } } }, "cash": 5 }"""),
    ];

    public string View => view;

    public void Fill(SceneObject scene)
    {
        SamplePlayer.SignIn();
        Vantor.VantorController.Instance.Init(new TKVantorBridge());
        if (Sources.Root.Length > 0)
        {
            var zip = new MemoryStream();
            ZipFile.CreateFromDirectory(Path.Combine(Sources.Root, "src/Backend/MiniEvent/Themes", theme), zip);
            DownloadManager.Bundles.Store(theme, 1, zip.ToArray());
        }
        // Its look may come a moment later.
        MiniEventController.Instance.Changed += Show;
        MiniEventController.Instance.Take(new()
        {
            eventId = "1", theme = new() { assetBundleName = theme, version = 1 }, promotionTime = -20 * Hour, startTime = -Hour, endTime = 31 * Hour, isUnlocked = isUnlocked,
            MilestoneProgression = 71, CurrentMilestone = 2, Rewards = [.. rewards_.Select(step => new MiniEventReward { point = step.Keys, reward = JSONNode.Parse(step.Reward) })],
            boostData = new() { adBoostMultiplier = 2, minutes = 30, adsLeft = 2 }, bonusAdsLeft = 3, bonusPoints = 5,
            taskData =
            [
                new() { deed = QuestDeed.Capture, quantity = 1, point = 3 }, new() { deed = QuestDeed.Home, quantity = 2, progress = 1, point = 3 },
                new() { deed = QuestDeed.Six, quantity = 4, progress = 3, point = 2 }, new() { deed = QuestDeed.Win, quantity = 1, point = 6, mode = RuleType.RUSH },
            ],
        });

        void Show()
        {
            if (!MiniEventController.Instance.Theme.IsLoaded) return;
            MiniEventController.Instance.Changed -= Show;
            scene.GetComponent<IPopupEnable>()!.OnPopupEnable();
        }
    }
}

internal sealed class MiniEventTasksSample() : MiniEventSample("Popups/Lobby/MiniEventTaskPopup");
internal sealed class MiniEventPromoSample() : MiniEventSample("Popups/Lobby/MiniEventPromoPopup", "mini-bakery", isUnlocked: false);
