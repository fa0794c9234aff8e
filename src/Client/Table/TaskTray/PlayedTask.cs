namespace Duzu;

/// <summary>Hands what a table says of a feature's tasks to the feature, one piece of news after the other.</summary>
public sealed class TaskNews<T>(string key, Action<T> hear) : IGameFeatureDataHandler where T : new()
{
    public string FeatureKey => key;
    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType) => "";

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        foreach (var news in featureData.IsArray ? featureData : JSONNode.Array([featureData])) hear(Records.Read<T>(news));
    }
}

/// <summary>The texts of a task that counts what players do in games, whichever feature it belongs to.</summary>
public static class PlayedTask
{
    /// <summary>What games must be like to count for a task.</summary>
    public static string ConditionsOf(RuleType mode, GameType players, long minBet)
    {
        static string Text(string token) => LanguageManager.Instance.GetText(token);
        IEnumerable<string> All()
        {
            if (mode != RuleType.NONE) yield return Text(mode == RuleType.DASH_DEATH ? "DASH" : $"{mode}");
            if (players != GameType.NONE) yield return Text(players switch
            {
                GameType.TYPE_2v2 => "LOBBY_TEAM",
                GameType.TYPE_4p => "FTUE_FOUR",
                GameType.TYPE_PRIVATE => "PLAY_PRIVATE",
                _ => "QUEST_TWO_PLAYERS",
            });
            if (minBet > 0) yield return $"<sprite name=\"coin\"> {Utils.GetLocaleNumber(minBet)}+";
        }
        return string.Join(" · ", All());
    }

    /// <summary>Tells at the top edge how far a task has come.</summary>
    /// <param name="task">The task as it is now.</param>
    /// <param name="before">The steps that it had reached.</param>
    /// <param name="added">The steps that were added, or what they have brought.</param>
    /// <returns>False when the tray at the table tells it.</returns>
    public static bool ShowProgress(InGameEventTaskStatusData task, int before, int added)
    {
        if (InGameEventTaskTrayView.IsInGameEventTaskHudGameActive && task.ShowInGameHud) return false;
        SliderNotificationController.Instance.Enqueue(new BaseProgressionInfo
        {
            title_token = task.Text, featureSprite = task.Icon, milestonText = $"+{added}", from = before, to = task.CurrentProgress, max = task.TargetProgress,
        });
        return true;
    }
}
