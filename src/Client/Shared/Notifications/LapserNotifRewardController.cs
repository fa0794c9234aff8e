namespace Duzu;

/// <summary>The gift for players who were away for days and have come back by a message that called them.</summary>
public sealed class LapserNotifRewardController : AbstractController<LapserNotifRewardController>
{
    /// <summary>The gift; null when nothing waits.</summary>
    public UserReward? LapserNotifReward { get; private set; }
    /// <summary>Whether the greeting was shown. A player who has closed it sees it again only after signing in anew.</summary>
    private bool hasGreeted_;

    private bool? CanShowLapserReward() =>
        ExperimentController.Variant(ExperimentNames.DUZU_NOTIFICATION_REWARDED_LAPSERS) > 1 && LapserNotifReward != null && !hasGreeted_
            && DuzuCache.LastLapserPnInteracted.Length > 0;

    internal void OnUserGetResponse(UserReward? reward) => LapserNotifReward = reward;

    /// <param name="marker">The message's mark, such as "day5_lapser".</param>
    public void OnLapserPushNotifInteract(string marker)
    {
        DuzuCache.LastLapserPnInteracted = marker;
        CheckForLapserRewards();
    }

    internal void CheckForLapserRewards() => LobbyTurn.ShowSoon(Greet, CanShowLapserReward);

    private void Greet()
    {
        hasGreeted_ = true;
        if (UserRewardsPopUp.Show(LapserNotifReward!, new("LETTER_BACK_TITLE", "LETTER_BACK_TEXT", "COLLECT_TEXT"),
            (button, _) => OnLapserRewardCollect(button)) != null)
            TW.StatsController.CountV2("popup", 1, "lapser_reward", "show");
    }

    /// <summary>Collects the gift. It stays on offer when that fails, unless the player has it already.</summary>
    private async Task OnLapserRewardCollect(Button button)
    {
        var chest = LapserNotifReward is { ChestType.Length: > 0 } reward ? reward.ChestType : "SILVER";
        var claim = new ClaimMore<LapserRewardClaimResponse> { PromisedChest = chest, Gone = Forget };
        if (await Claim.Take(button, "/user/collectLapserNotifReward", more: claim) != null) Forget();
    }

    private void Forget() => (LapserNotifReward, DuzuCache.LastLapserPnInteracted) = (null, "");
}

public sealed class NotificationsFeature : Feature
{
    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) LapserNotifRewardController.Instance.OnUserGetResponse(answer.user.Part<LapserLogin>().lapserNotifReward);
    }

    public override void OnLobby(LobbyComponent lobby) => LapserNotifRewardController.Instance.CheckForLapserRewards();
}

public static partial class DuzuCache
{
    /// <summary>The mark of the message that has called the player back; empty when none has.</summary>
    internal static string LastLapserPnInteracted { get => lastLapserPnInteracted_.Value; set => lastLapserPnInteracted_.Value = value; }
    private static readonly CacheValue<string> lastLapserPnInteracted_ = Text(PerPlayer("tw:t:lapserPnInteracted", wasShared: true));
}

public static partial class ExperimentNames
{
    /// <summary>The experiment that, above 1, greets players with a gift when they come back after days.</summary>
    public const string DUZU_NOTIFICATION_REWARDED_LAPSERS = "duzu_notification_rewarded_lapsers";
}
