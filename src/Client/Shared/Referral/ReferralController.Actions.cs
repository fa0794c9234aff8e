using Vantor;

namespace Duzu;

// What the player does in the referral programme.
public sealed partial class ReferralController
{
    public override void Open() => ShowPopup("link", PopupTabType.INVITE);

    public void ShowPopup(string source, PopupTabType tab)
    {
        if (!IsFeatureActive || PopupController.Instance.IsActive(POPUPS.REFERRAL_BASE_POPUP)
            || PopupController.Instance.CreateAndGetPopup(POPUPS.REFERRAL_BASE_POPUP) is not { } popup)
            return;
        TW.StatsController.CountV2("popup", 1, GetFeatureName(), $"{tab}".ToLowerInvariant(), source);
        popup.GetComponent<ReferralBasePopup>()!.FirstTab = tab;
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>Collects what the new friends bring. False when the player doesn't get it, and has been told why.</summary>
    public async Task<bool> ClaimReward()
    {
        if (Utils.CheckAndShowOfflinePopup()) return false;
        var progress = $"{Invites.GetInviteProgress()}/{CreatorTarget}";
        TW.StatsController.CountV2("debug", 1, GetFeatureName(), "collectReward", GetFeatureName(), "", GetLiveEventId());
        var answer = await PromoController.Receive<GenericRewardGrantResponse>(FeatureApiRoutes.CollectReward,
            new CollectReward { fid = GetLiveEventId(), fname = GetFeatureName(), featureUri = FeatureUri, claimed = Invites.GetClaimedCount() },
            _ => new("INVITE_FRIENDS", "MILESTONE_PROGRESSION_TEXT", new() { ["NUM"] = progress }));
        if (answer is not { Success: true, Payload.IsGiven: true })
        {
            Claim.Explain(answer, Refuse);
            return false;
        }
        Update(player => player.PointsSinceLastClaim = 0);
        return true;
    }

    private static void Refuse(int code, string _) => Claim.Explain(code, "ERROR_CLAIM_LB_MSG");

    /// <summary>Collects what a friend's task brings the player, and lets it fly.</summary>
    public async Task<bool> Collect(Button button, string pid, string taskId, Frame from, ReferralBasePopup popup)
    {
        TW.StatsController.CountV2("button", 1, GetFeatureName(), "task_card", Tour.Mark("collect"), taskId, pid);
        var known = VantorController.Instance.PlayerMeta;
        if (await Take(button, FeatureApiRoutes.CollectReward,
            new CollectReward { fid = taskId, fname = REFERRAL.Tasks, featureUri = FeatureUri, fgui = pid }) is not { } given)
            return false;
        MarkTaskCompleted(pid, taskId);
        var reward = TokkaraPassReward.FromFlat(given.Reward);
        popup.Fly(reward, from);
        // The server's own number may come while the orbs fly, and has them, too: only what is seen waits.
        CountOrbs(known, reward.Kind == "blueOrbs" ? reward.point : 0, reward.Kind == "goldOrbs" ? reward.point : 0);
        return true;
    }

    /// <summary>Buys something. Players who have too few orbs are told how to get more.</summary>
    public async Task<bool> Buy(Button button, string packId, Frame from)
    {
        var price = Store.PriceOf(packId);
        if (!await PurchaseConfirmation.Ask(price.PurchaseType, price.Amount, "referral_store", help: () => ShowInsufficientOrbsPopup(price))) return false;
        var known = VantorController.Instance.PlayerMeta;
        if (await Take(button, FeatureApiRoutes.OnPurchase(REFERRAL.Store, Store.FeatureId),
            new OnPurchase { fid = Store.FeatureId, pkgId = packId, price = price.Amount, orbs = Economy.blueOrbs.free + Economy.goldOrbs.free }, from) == null)
        {
            VantorController.Instance.SendFeatureServiceConnectForced(FeatureUri);
            // Without an answer the orbs may have been spent.
            VantorController.Instance.SendVantorServiceConnect();
            return false;
        }
        CountOrbs(known, -price.BlueOrbs, -price.GoldOrbs);
        // After an answer that was lost, the known number may be without these orbs already.
        VantorController.Instance.SendVantorServiceConnect();
        Store.RemoveStorePack(packId);
        RefreshView();
        return true;
    }

    /// <summary>Adds orbs to the player's.</summary>
    /// <param name="known">The player's orbs when the request was sent. If the server has sent newer numbers since, nothing is added, and it's asked
    /// again.</param>
    private static void CountOrbs(VantorPlayerMeta known, long blue, long gold)
    {
        if (known != VantorController.Instance.PlayerMeta)
        {
            VantorController.Instance.SendVantorServiceConnect();
            return;
        }
        VantorController.Instance.UpdateBlueOrbs(blue);
        VantorController.Instance.UpdateGoldOrbs(gold);
    }

    private static async Task<GenericRewardGrantResponse?> Take(Button button, string path, object asked, Frame? from = null)
    {
        var (isRefused, askedAt) = (false, Match.Here);
        if (asked is CollectReward wanted) TW.StatsController.CountV2("debug", 1, wanted.fname, "collectReward", wanted.fname, wanted.fgui ?? "", wanted.fid);
        var answer = await Claim.Take<GenericRewardGrantResponse>(button, path, asked, from, closes: false,
            new() { Confirm = given => Task.FromResult(!(isRefused = !given.IsGiven)) });
        if (isRefused) LobbyTurn.ShowUnlessPlaying(() => Refuse(0, ""), askedAt);
        return answer;
    }

    /// <summary>Reminds friends, each of them once in a session.</summary>
    public void SendNudgeToFriend(params IEnumerable<string> pids)
    {
        var friends = pids.Where(m_nudgeSentStatus.Add).Where(pid => pid != REFERRAL.GRANDMA_PID).ToArray();
        if (friends.Length == 0) return;
        Log.Watch(Nudge(friends));
    }

    private async Task Nudge(string[] friends)
    {
        var me = VantorSharedData.Instance.Name;
        var answer = await Server.Call<VantorActionResponse>(SendClevertapEvent.Path, new SendClevertapEvent
        {
            eventName = REFERRAL.Nudge, triggerPids = string.Join(',', friends),
            meta = friends.ToDictionary(pid => pid, pid => Records.Write(new ReferralNudge
            {
                RefereeName = me, PlayerName = GetPlayerInfo(pid)?.Name is { Length: > 0 } name ? name : "Unknown",
            })),
        });
        if (answer.Success) return;
        m_nudgeSentStatus.ExceptWith(friends);
        RefreshView();
        Claim.Explain(answer);
    }

    public bool IsNudged(string pid) => m_nudgeSentStatus.Contains(pid);
    /// <summary>
    /// Whether the player can remind a friend, as there are tasks left to do. Grandma can be reminded only until the first of her rewards was
    /// collected.
    /// </summary>
    public bool CanNudge(string pid) => !IsNudged(pid) && GetFriendTasksInfo(pid).InProgressTasks.Count > 0
        && (pid != REFERRAL.GRANDMA_PID || IsGrandmaRewardUncollected() && DuzuCache.ReferralGrandmaCompletedTasks.Length == 0);
    private readonly HashSet<string> m_nudgeSentStatus = [];

    public bool HasHelpVideo => Config.ClientMeta?.HelpVideoUrl is { Length: > 0 };

    public void ShowHelpVideo()
    {
        if (HasHelpVideo) OpenURLWithOptions.Open(Config.ClientMeta!.HelpVideoUrl!);
    }

    /// <param name="popup">Where the player has asked.</param>
    public void KnowMore(string popup)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, GetFeatureName(), "know_more", popup);
        ShowHelpVideo();
    }

    // Small popups

    public void ShowInfoPopup(string source)
    {
        TW.StatsController.CountV2("popup", 1, GetFeatureName(), "info_popup", source);
        ActionShowPopup.Create(POPUPS.REFERRAL_INFO_POPUP).RunAction();
    }

    public void ShowBecomeCreatorPopup()
    {
        TW.StatsController.CountV2("button", 1, GetFeatureName(), "become_creator", "referral_screen");
        ActionShowPopup.Create(POPUPS.BECOME_CREATOR_POPUP).RunAction();
    }

    private static void ShowInsufficientOrbsPopup(EconomyOrbs price)
    {
        var missing = price.Amount - (price.BlueOrbs != 0 ? Economy.blueOrbs : Economy.goldOrbs).free;
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.INSUFFICIENT_ORBS_POPUP) is not { } popup) return;
        popup.GetComponent<InsufficientOrbsPopup>()!.Init(price, missing);
        PopupController.Instance.ShowPopup(popup);
    }
}
