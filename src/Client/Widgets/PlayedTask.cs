namespace Duzu;

/// <summary>What a table says of a feature's tasks, one piece of news after the other.</summary>
public sealed class TaskNews<T>(string key, Action<T> hear) : IGameFeatureDataHandler where T : new()
{
    public string FeatureKey => key;
    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType) => "";

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        foreach (var news in featureData.IsArray ? featureData : JSONNode.Array([featureData])) hear(Records.Read<T>(news));
    }
}

/// <summary>How a task is told that counts what players do in games, whoever has it.</summary>
public static class PlayedTask
{
    public static string ArtOf(GameTask task) => $"Art/quest-{task.deed.ToString().ToLowerInvariant()}";

    public static string TokenOf(GameTask task) => task switch
    {
        { quantity: 1 } => $"TASK_{task.deed}_ONE".ToUpperInvariant(),
        { deed: QuestDeed.Play } => "QUEST_PLAY_TEXT",
        { deed: QuestDeed.Out } => "TASK_OUT_TEXT",
        _ => $"ACHIEVEMENT_{task.deed}_TEXT".ToUpperInvariant(),
    };

    public static Dictionary<string, string> ArgsOf(GameTask task) => new() { ["quantity"] = $"{task.quantity}" };

    /// <summary>What games must be like to count.</summary>
    public static string ConditionsOf(GameTask task)
    {
        static string Text(string token) => LanguageManager.Instance.GetText(token);
        IEnumerable<string> All()
        {
            if (task.mode != RuleType.NONE) yield return Text(task.mode == RuleType.DASH_DEATH ? "DASH" : $"{task.mode}");
            if (task.playerNum != GameType.NONE) yield return Text(task.playerNum switch { GameType.TYPE_2v2 => "LOBBY_TEAM", GameType.TYPE_4p => "FTUE_FOUR", GameType.TYPE_PRIVATE => "PLAY_PRIVATE", _ => "QUEST_TWO_PLAYERS" });
            if (task.minBet > 0) yield return $"<sprite name=\"coin\"> {Utils.GetLocaleNumber(task.minBet)}+";
        }
        return string.Join(" · ", All());
    }

    public static bool IsFilledBy(GameTask task, Game game) => task.deed < QuestDeed.Chest
        && (task.mode == RuleType.NONE || task.mode == game.RuleType) && (task.playerNum == game.GameType || task.playerNum == GameType.NONE && game.GameType != GameType.TYPE_PRIVATE) && game.BetAmount >= task.minBet;

    /// <param name="id">That no other task of the event has.</param>
    /// <param name="task">What is to be done.</param>
    public static InGameEventTaskStatusData StatusOf(string id, GameTask task) => new()
    {
        TaskId = id, CurrentProgress = task.progress, TargetProgress = task.quantity, Icon = ArtOf(task), Text = LanguageManager.Instance.GetText(TokenOf(task), ArgsOf(task)),
        Rewards = [.. TokkaraPassReward.DeserializeBulk(task.reward).Take(1).Select(reward => RewardRendererHelper.GetRenderValues(reward)).Select(look => (look.Art, look.Text))],
    };

    /// <summary>Tells at the top edge how far it has come.</summary>
    /// <param name="added">Steps, or what they have brought.</param>
    public static void ShowProgress(GameTask task, int before, int added) => ShowProgress(StatusOf("", task), before, added);

    public static void ShowProgress(InGameEventTaskStatusData task, int before, int added)
    {
        // During a game the tray at the table does.
        if (!InGameEventTaskTrayView.TellsTasks) SliderNotificationController.Instance.Show(new BaseProgressionInfo
        {
            title_token = task.Text, featureSprite = task.Icon, milestonText = $"+{added}", from = before, to = task.CurrentProgress, max = task.TargetProgress,
        });
    }
}
