using Vantor;

namespace Duzu;

/// <summary>The tasks of those who were brought by a friend, and how far the player is with their own.</summary>
public sealed class ReferralTaskController : AbstractFeatureController
{
    private readonly Dictionary<string, EventConfig> configs_ = [];
    private readonly PlayerTaskInfo mine_ = new();

    public override string FeatureUri => "uri_not_set";
    public override string GetFeatureName() => REFERRAL.Tasks;

    protected override void HandleFeatureConfig(string featureId, JSONNode config)
    {
        if (config.IsObject) configs_[featureId] = Records.Read<EventConfig>(config);
    }

    protected override void HandleFeatureInfo(string featureId, JSONNode info)
    {
        if (!info.IsObject) return;
        var before = mine_.InProgressTasks.GetValueOrDefault(featureId)?.State;
        var task = mine_.InProgressTasks[featureId] = Records.Read<EventFeatureInfo>(info);
        // What concerns this player alone may stand there without their id.
        if (info["DT"].Has("points")) task.PlayerFeatureInfoMap = new() { [""] = Records.Read<PlayerSpecificData>(info["DT"]) };
        // The task has brought orbs, whose number only this call tells.
        if (before is { } known && known != task.State && task.State == FeatureUserState.USER_COMPLETED) VantorController.Instance.SendVantorServiceConnect();
    }

    /// <summary>What a task is about; null for a task that only a newer version of the game knows.</summary>
    public EventConfig? GetTaskConfig(string taskId) => configs_.GetValueOrDefault(taskId);

    /// <summary>The player's own tasks; null when no friend has brought the player.</summary>
    public PlayerTaskInfo? GetMyTasksInfo() => mine_.InProgressTasks.Count > 0 ? mine_ : null;

    /// <summary>Sends the server the code of the friend who has brought the player. If it's refused, the player is told why.</summary>
    public static async Task<bool> OnBecomeRefereeAction(string referralCode)
    {
        const int TooShort = 6;
        var code = referralCode.Replace(" ", "");
        if (Utils.CheckAndShowOfflinePopup()) return false;
        TW.StatsController.CountV2("button", 1, "referral", "become_referee", code);
        var answer = code.Length > TooShort ? await PromoController.Instance.ClaimPromotionReward(PromotionType.WhatsApp, code) : new();
        if (answer.Success) return true;
        Claim.Explain(answer, Refuse);
        return false;
    }

    private static void Refuse(int code, string reason)
    {
        if (code == NetworkController.RETURN_CODE_HOST_UNREACHABLE || reason == PromoController.NoGift) Claim.Explain(code, reason);
        else ActionShowGenericPopup.Create("WRONG_CODE_HEADING", "WRONG_CODE_MESSAGE", primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    public int GetMyPendingTasksCount() => mine_.InProgressTasks.Values.Count(task => task.State != FeatureUserState.USER_COMPLETED);
}
