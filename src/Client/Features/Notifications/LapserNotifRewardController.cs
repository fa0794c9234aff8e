/*
 * Keeps the gift for a returning player from the login until it's collected. NotificationsFeature
 * hands over the gift at login and asks for a check when the lobby opens; a pressed message stores
 * its marker and asks for the same check. CheckForLapserRewards then repeats Offer until the lobby
 * is free, and Offer opens the popup once. LapserRewardPopup shows the gift's parts and collects
 * it through the controller, which clears gift and marker together.
 */
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>What waits for who has been away for days, and was called back by a message.</summary>
public sealed class LapserNotifRewardController : AbstractController<LapserNotifRewardController>
{
    private const float Beat = .3f;

    /// <summary>Null when nothing waits.</summary>
    public UserReward? LapserNotifReward { get; private set; }

    /// <summary>
    /// Needs three things at once: a variant above 1, a gift from the login, and the marker of a
    /// pressed message. Gift and marker may arrive in either order.
    /// </summary>
    public bool CanShowLapserReward => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_NOTIFICATION_REWARDED_LAPSERS) > 1 && LapserNotifReward != null && DuzuCache.LastLapserPnInteracted.Length > 0;

    /// <summary>
    /// Null is stored too, so a login without a gift removes an earlier one.
    /// </summary>
    internal void OnUserGetResponse(UserReward? reward) => LapserNotifReward = reward;

    /// <param name="marker">"day5_lapser".</param>
    public void OnLapserPushNotifInteract(string marker)
    {
        // Stored before the check, which would find no marker otherwise.
        DuzuCache.LastLapserPnInteracted = marker;
        CheckForLapserRewards();
    }

    internal void CheckForLapserRewards()
    {
        // The lobby and a pressed message both lead here; cancelling first keeps a single
        // repetition running.
        Cancel(nameof(Offer));
        if (CanShowLapserReward) Schedule(Offer, Beat, Beat);
    }

    private void Offer()
    {
        // The repetition goes on, so a busy lobby is asked again .3 seconds later.
        if (!LobbyAction.IsLobbyFree()) return;
        Cancel(nameof(Offer));
        // Checked again, because the gift may be gone since the repetition began.
        if (CanShowLapserReward) ActionShowPopup.Create(POPUPS.USER_REWARD_POPUP).RunAction();
    }

    /// <summary>Where it can't be had it stays.</summary>
    public async Task<bool> OnLapserRewardCollect(Button button, Frame from)
    {
        // Without an answer gift and marker stay, so the player can try again.
        if (await Claim.Take<LapserRewardClaimResponse>(button, "/user/collectLapserNotifReward", from: from) == null) return false;
        (LapserNotifReward, DuzuCache.LastLapserPnInteracted) = (null, "");
        return true;
    }
}

public sealed class LapserRewardPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject Rewards = null!;
    [Bound] private GenericRewardIconCard Reward = null!;
    [Bound] private Button ClaimBtn = null!;

    private static LapserNotifRewardController Lapsers => LapserNotifRewardController.Instance;

    public void OnPopupEnable()
    {
        // The first card is the pattern for the copies and must survive. ToArray takes the list
        // before Destroy changes the children.
        foreach (var old in Rewards.Children.Where(child => child != Reward.Object).ToArray()) old.Destroy();
        if (Lapsers.LapserNotifReward is not { } waiting) return;
        TW.StatsController.CountV2("popup", 1, "lapser_reward", "show");
        foreach (var reward in Read(waiting)) Views.Copy(Reward, Rewards).SetReward(reward);
    }

    /// <summary>
    /// Puts money first, then one of each thing whose id isn't empty, in the order written here:
    /// with only DiceId and ChestType filled, the dice come before the chest.
    /// </summary>
    private static IEnumerable<TokkaraPassReward> Read(UserReward waiting) =>
    [
        .. Money((int)waiting.Coin, (int)waiting.Cash),
        .. from thing in new[]
            {
                (RewardType.dice, waiting.DiceId), (RewardType.frame, waiting.FrameId), (RewardType.pawn, waiting.PawnId), (RewardType.emoji, waiting.EmojiPackId), (RewardType.board, waiting.BoardId), (RewardType.chest, waiting.ChestType),
            }
           where thing.Item2.Length > 0
           select new TokkaraPassReward(thing.Item1, thing.Item2, 1),
    ];

    private Task OnCollect() => Lapsers.OnLapserRewardCollect(ClaimBtn, Rewards.Frame);
}

public sealed class NotificationsFeature : Feature
{
    public override void OnLogin(UserGetResponse answer)
    {
        // The answer for an offline user is passed over and leaves the present gift as it is.
        if (!answer.OfflineUser) LapserNotifRewardController.Instance.OnUserGetResponse(answer.user.Part<LapserLogin>().lapserNotifReward);
    }

    public override void OnLobby(LobbyComponent lobby) => LapserNotifRewardController.Instance.CheckForLapserRewards();
}

public static partial class DuzuCache
{
    /// <summary>The message that has called the player back.</summary>
    internal static string LastLapserPnInteracted { get => lastLapserPnInteracted_.Value; set => lastLapserPnInteracted_.Value = value; }
    private static readonly CacheValue<string> lastLapserPnInteracted_ = Text("tw:t:lapserPnInteracted");
}

public static partial class ExperimentNames
{
    /// <summary>Above 1 who comes back after days is greeted with a gift.</summary>
    public const string DUZU_NOTIFICATION_REWARDED_LAPSERS = "duzu_notification_rewarded_lapsers";
}
