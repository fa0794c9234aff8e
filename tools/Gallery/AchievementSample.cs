/*
 * Shows achievements, a new level and a banner about progress. Prepare builds the achievements and
 * leaves them in the AchievementController, where the banner's sample looks up its task, so it has
 * to run before the views are filled. The level's sample works on the sample player instead and
 * gives back the experience it has added.
 */
namespace Gallery;

internal sealed class AchievementSample : ISample
{
    public string View => "Popups/Lobby/AchievementPopup";

    public void Fill(SceneObject view)
    {
        Prepare();
        view.GetComponent<AchievementProfile>()!.Init(null);
    }

    internal static void Prepare()
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.ACHIEVEMENT, 2);
        // A name is a task's key, title and label at once. Only rush differs: it has rule 8 and
        // borrows the description of win.
        string[] names = ["first", "win", "home", "capture", "six", "streak", "friends", "collect", "night", "rush", "wheel", "journey", "legend"];
        var tasks = names.Select(name => $$"""
            "{{name}}": { "title": "{{name}}", "label": "ACHIEVEMENT_{{name.ToUpperInvariant()}}", "description": "ACHIEVEMENT_{{(name is "rush" ? "win" : name).ToUpperInvariant()}}_TEXT",
            "rule": {{(name is "rush" ? 8 : 0)}}, "quantity": { "2": [5, 50, 300] }, "reward": { "2": ["first", "second", "third"] } }
            """);
        // The steps are 5, 50 and 300. So win, at 62, is past the second, capture has reached the
        // last, and tasks that aren't named here have no progress.
        var achievement = new Achievement(JSONNode.Parse("""
            { "win": { "progress_quantity": 62, "reward": 50 }, "home": { "progress_quantity": 31, "reward": 5 }, "capture": { "progress_quantity": 300, "reward": 300 },
              "six": { "progress_quantity": 4 }, "friends": { "progress_quantity": 31 } }
            """), "medals");
        achievement.UpdateConfig(new(JSONNode.Parse($$"""{ "medals": ["{{string.Join("\", \"", names)}}"] }"""), JSONNode.Parse($"{{ {string.Join(",", tasks)} }}"), JSONNode.Parse("""
            { "first": { "coins": 200, "xp": 20 }, "second": { "coins": 600, "cash": 5, "xp": 60 }, "third": { "coins": 2000, "cash": 20, "xp": 200 } }
            """)), []);
        AchievementController.Instance.SetAchievementData(achievement);
    }
}

/// <summary>A new level of a player who has played for long.</summary>
internal sealed class LevelUpSample : ISample
{
    public string View => "Popups/Lobby/LevelUpPopup";

    public void Fill(SceneObject view)
    {
        var player = SamplePlayer.SignIn();
        // Level follows from experience, which is why the loop comes to its end. The old value
        // returns only after the popup has been enabled at the high level.
        var before = player.Xp;
        while (player.Level < 104) player.Xp += 1000;
        view.GetComponent<LevelUpPopup>()!.OnPopupEnable();
        player.Xp = before;
    }
}

/// <summary>A star has just been reached.</summary>
internal sealed class AchievementProgressSample : ISample
{
    public string View => "Popups/Lobby/achievementProgressNotification";

    public void Fill(SceneObject view)
    {
        AchievementSample.Prepare();
        var banner = view.GetComponent<AchievementProgressNotification>()!;
        // The banner starts from 31, the quantity that Prepare gives friends, which is past the
        // first step of 5.
        banner.Initialize(new AchievementProgressNotificationInfo
        {
            Task = AchievementController.Instance.AchievementData!.TaskData["friends"], From = 31, Star = 1,
        });
        Samples.SlideIn(banner);
    }
}
