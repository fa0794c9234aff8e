namespace Duzu;

/// <summary>Something to do, such as to win three games.</summary>
public sealed class EventTask(string id, DuzuTaskConfig config, JSONNode progress, TaskRewardData reward, TaskSkipConfig? skip)
{
    public string Id => id;
    public DuzuTaskConfig Config => config;
    public int Progress { get; set; } = progress.IsObject ? Records.Read<QuestTaskProgress>(progress).progress : progress.Int;
    public bool ShowInGameHud { get; } = (progress.IsObject ? Records.Read<QuestTaskProgress>(progress).showInGameHud : null) ?? config.ShowInGameHud;

    public int GetMaxQtyToConsider() => config.getMaxQtyToConsider();
    public bool HasCompleted => Progress >= GetMaxQtyToConsider();

    public IReadOnlyList<TokkaraPassReward> GetRewards() => reward.Rewards;
    public bool HasCollectedReward => reward.HasCollected;
    public bool CanShowRedDot => HasCompleted && !reward.HasCollected;

    /// <summary>The price for finishing the task at once; 0 when that isn't for sale.</summary>
    public int GetSkipValue() => HasCompleted || skip == null ? 0 : skip.PriceOf(Progress, GetMaxQtyToConsider());
    public QuestWalletType GetSkipWalletType() => skip?.MoneyType == "coins" ? QuestWalletType.COINS : QuestWalletType.CASH;

    /// <summary>The token of the task's text, or the server's own words when this version doesn't know that text.</summary>
    public string DescriptionToken => TWLanguageManager.Instance.KnownOr(config.Description, config.Name);

    /// <summary>The task's text, with all that is asked.</summary>
    public string GetDescription() => TaskNameFormatter.GetLocalizedName(DescriptionToken, BuildTaskArgs(), config.MinBetAmount);

    public Dictionary<string, string> BuildTaskArgs() => new()
    {
        ["quantity"] = $"{config.Quantity}", ["game_restriction"] = $"{config.GameRestriction}",
        ["mode"] = QuestController.GetGameModeNameFromType(config.Mode),
        ["player_num"] = config.PlayerNum switch
        {
            GameType.TYPE_1v1 => "1V1",
            GameType.TYPE_4p => "4P",
            _ => LanguageManager.Instance.GetText("PLAY_PRIVATE")
        },
    };
}

/// <summary>What a task or a milestone brings, as quests write it.</summary>
public sealed class TaskRewardData
{
    public bool HasCollected { get; }
    public IReadOnlyList<TokkaraPassReward> Rewards { get; }

    /// <param name="told">The rewards for this player; without them, the configured ones hold.</param>
    internal TaskRewardData(JSONNode told, JSONNode configured)
    {
        HasCollected = told["collected"].Bool;
        var own = TokkaraPassReward.FromMap(told);
        Rewards = own.Count > 0 ? own : TokkaraPassReward.FromMap(configured);
    }
}

/// <summary>The currencies with which something is paid.</summary>
public enum QuestWalletType { NONE = 0, COINS = 1, CASH = 2 }
