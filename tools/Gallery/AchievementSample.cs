using Duzu;
using Engine;

namespace Gallery;

internal sealed class AchievementSample : ISample
{
    public string View => "Popups/Lobby/AchievementPopup";

    public void Fill(SceneObject view)
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.ACHIEVEMENT, 2);
        string[] names = ["win", "home", "capture", "six", "streak", "friends", "collect", "night"];
        var tasks = names.Select(name => $$"""
            "{{name}}": { "title": "{{name}}", "label": "ACHIEVEMENT_{{name.ToUpperInvariant()}}", "description": "ACHIEVEMENT_{{name.ToUpperInvariant()}}_TEXT", "quantity": { "2": [5, 50, 300] }, "reward": { "2": ["first", "second", "third"] } }
            """);
        var achievement = new Achievement(JSONNode.Parse("""
            { "win": { "progress_quantity": 62, "reward": 5 }, "home": { "progress_quantity": 31, "reward": 5 }, "capture": { "progress_quantity": 300, "reward": 300 }, "six": { "progress_quantity": 4 } }
            """), "medals");
        achievement.UpdateConfig(new(JSONNode.Parse($$"""{ "medals": ["{{string.Join("\", \"", names)}}"] }"""), JSONNode.Parse($"{{ {string.Join(",", tasks)} }}"), JSONNode.Parse("""
            { "first": { "coins": 200 }, "second": { "coins": 600, "cash": 5 }, "third": { "coins": 2000, "cash": 20 } }
            """)), []);
        AchievementController.Instance.SetAchievementData(achievement);
        view.GetComponentInChildren<CellList>()!.Count = names.Length;
    }
}
