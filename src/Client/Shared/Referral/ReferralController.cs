using Vantor;
using static Duzu.PacketConstants;

namespace Duzu;

public enum PopupTabType { TASK, INVITE, STORE }

/// <summary>What the programme has to say in the lobby.</summary>
public enum LobbyToolTipType { NONE, NEW_FRIENDS_JOINED, COLLECT_REWARDS, HELP_REFEREE }
public readonly record struct LobbyToolTipData(LobbyToolTipType Type, int RedDotCount);

/// <summary>
/// The referral programme. Each friend whom the player brings is a step on a ladder, the friends' tasks pay both, and orbs buy things. This
/// controller knows who has come; tasks and store have their own.
/// </summary>
public sealed partial class ReferralController : BaseEventController
{
    private FeatureDetails m_details = new(), m_savedDetails = new();
    private bool m_isDetailsFetched;
    /// <summary>Whether the known friends may be out of date, until the server has sent them again.</summary>
    private bool areDetailsOld_;

    public static ReferralController Instance => VantorController.Instance.GetFeatureHandler<ReferralController>(FEATURE_URI.Referral)!;

    public InviteController Invites { get; private set; } = null!;
    public ReferralTaskController Tasks { get; private set; } = null!;
    public ReferralStoreController Store { get; private set; } = null!;
    /// <summary>Shows newcomers around.</summary>
    public FtueController Tour { get; } = new();

    public static VantorPlayerEconomy Economy => VantorController.Instance.PlayerMeta.Economy;

    protected override void OnCreated()
    {
        base.OnCreated();
        Invites = new(this);
        Tasks = AddEmbeddedFeature<ReferralTaskController>(REFERRAL.Tasks);
        Store = AddEmbeddedFeature<ReferralStoreController>(REFERRAL.Store);
    }

    // What is told

    protected override void HandleFeatureConfig(string featureId, JSONNode config)
    {
        base.HandleFeatureConfig(featureId, config);
        if (Config.ClientMeta?.AssetBundle is { name.Length: > 0 } bundle)
            AssetBundleRequestController.Instance.DownloadBundle(bundle, RefreshView, DownloadPriority.OWNED);
    }

    /// <summary>A picture from the programme's own bundle; null while it hasn't come, or has no such picture.</summary>
    internal string? ArtOf(string name) =>
        Config.ClientMeta?.AssetBundle is { name.Length: > 0 } bundle ? AssetBundleManager.getAssetBundle(bundle.name)?.ArtPath(name) : null;

    protected override void HandleServiceConnect(JSONNode payload)
    {
        areDetailsOld_ = true;
        base.HandleServiceConnect(payload);
        if (IsFeatureActive)
            VantorController.Instance.Send(FeatureUri, ROUTER_URI.URI_FEATURE_GET,
                new ReferralDetailPayload { FC = m_savedDetails.ClientMeta.Keys.Count(pid => pid != REFERRAL.GRANDMA_PID) });
    }

    public override void HandleFeatureMessage(string uri, JSONNode payload)
    {
        if (uri != ROUTER_URI.URI_FEATURE_GET_ACK)
        {
            base.HandleFeatureMessage(uri, payload);
            return;
        }
        m_details = Build(Records.Read<ReferralDetailsPayload>(payload).PE.GetValueOrDefault(GetLiveEventId(), new()), Invites.GetInviteProgress());
        foreach (var (pid, friend) in m_savedDetails.ClientMeta) m_details.ClientMeta.TryAdd(pid, friend);
        (m_isDetailsFetched, areDetailsOld_) = (true, false);
        RefreshView();
    }

    /// <summary>
    /// The player's state in the programme. Players who have brought nobody yet keep Grandma, with the rewards that were collected for her on this device.
    /// </summary>
    internal static FeatureDetails Build(FeatureDetails details, int progress)
    {
        foreach (var (pid, friend) in details.ClientMeta) friend.Pid = pid;
        var collected = DuzuCache.ReferralGrandmaCompletedTasks;
        if (progress <= 0 && collected.Length > 0 && !details.FriendJoinOrder.Concat(details.CompletedOrder).Contains(REFERRAL.GRANDMA_PID))
        {
            details.FriendJoinOrder.Add(REFERRAL.GRANDMA_PID);
            details.CompletedOrder.Add(REFERRAL.GRANDMA_PID);
        }
        if (!details.FriendJoinOrder.Contains(REFERRAL.GRANDMA_PID)) return details;
        if (!details.FriendProgress.TryGetValue(REFERRAL.GRANDMA_PID, out var hers)) details.FriendProgress[REFERRAL.GRANDMA_PID] = hers = new();
        foreach (var task in collected) hers.Tasks.InProgressTasks[task] = new() { State = FeatureUserState.USER_COMPLETED };
        hers.Tasks.Completed = collected.Length;
        return details;
    }

    protected override void AddToKept(JSONNode details) => details["clientMeta"] = Records.ToNode(m_details.ClientMeta);

    protected override void HandleSavedFeatureDetails(string featureId, JSONNode details)
    {
        base.HandleSavedFeatureDetails(featureId, details);
        m_savedDetails = Records.Read<FeatureDetails>(details);
    }

    /// <summary>Whether the server offers the programme, whatever end it names.</summary>
    public override bool IsFeatureActive => GetLiveEventId().Length > 0 && VantorController.Instance.IsUserEligibleForFeature(FeatureUri);

    // Who has come

    public int CreatorTarget => Config.Milestones.Count > 0 ? Config.Milestones[^1].Target : 0;
    /// <summary>The friends who have come since the player last collected rewards; none until the server has said who they are.</summary>
    public IEnumerable<Vantor.PlayerInfo> NewFriends => !KnowsWhoHasCome
        ? []
        : m_details.FriendJoinOrder.Take(Invites.GetNewFriendsJoinedCount()).Where(pid => pid != REFERRAL.GRANDMA_PID).Select(GetPlayerInfo)
            .OfType<Vantor.PlayerInfo>();
    internal bool KnowsWhoHasCome => m_isDetailsFetched && !areDetailsOld_;

    public Vantor.PlayerInfo? GetPlayerInfo(string pid) => m_details.ClientMeta.GetValueOrDefault(pid)
        ?? (FriendController.People.getFriendByPid(pid) is { } friend ? new() { Pid = pid, Name = friend.Name, Avatar = $"{friend.SnAvatarId}" } : null);

    /// <summary>The friends in their order: those for whose tasks something can be collected come first.</summary>
    public IReadOnlyList<string> GetFriendOrder() =>
        [.. m_details.CompletedOrder.Concat(m_details.FriendJoinOrder).Distinct().Where(pid => pid != REFERRAL.GRANDMA_PID || CanShowGrandmaInTaskScreen())];

    public PlayerTaskInfo GetFriendTasksInfo(string pid) => m_details.FriendProgress.GetValueOrDefault(pid)?.Tasks ?? noTasks_;
    private static readonly PlayerTaskInfo noTasks_ = new();

    public bool IsGrandmaInFriendOrder() => m_details.FriendJoinOrder.Contains(REFERRAL.GRANDMA_PID);
    public bool CanShowGrandmaInTaskScreen() => IsGrandmaInFriendOrder() && DuzuCache.IsReferralInviteButtonClicked;
    public bool IsGrandmaRewardUncollected() => IsGrandmaInFriendOrder() && CountToCollect(REFERRAL.GRANDMA_PID) > 0;

    /// <summary>How many tasks of a friend are done, and have a reward that waits.</summary>
    public int CountToCollect(string pid) => GetFriendTasksInfo(pid).InProgressTasks.Count(task => CanCollect(pid, task.Key, task.Value));

    public static bool CanCollect(string pid, string taskId, EventFeatureInfo task) =>
        task.State == FeatureUserState.USER_COMPLETED && !(pid == REFERRAL.GRANDMA_PID && DuzuCache.ReferralGrandmaCompletedTasks.Contains(taskId));

    public int GetRewardToCollectCount() => m_details.CompletedOrder.Intersect(GetFriendOrder()).Sum(CountToCollect);

    internal void MarkTaskCompleted(string pid, string taskId)
    {
        var tasks = GetFriendTasksInfo(pid);
        if (pid == REFERRAL.GRANDMA_PID) DuzuCache.ReferralGrandmaCompletedTasks = [.. DuzuCache.ReferralGrandmaCompletedTasks, taskId];
        // The server may have counted it already.
        else if (!tasks.InProgressTasks.Remove(taskId)) return;
        tasks.Completed++;
    }

    public LobbyToolTipData GetLobbyToolTipData()
    {
        if (!IsFeatureActive || !m_isDetailsFetched) return default;
        if (Invites.GetNewFriendsJoinedCount() is > 0 and var friends) return new(LobbyToolTipType.NEW_FRIENDS_JOINED, friends);
        if (GetRewardToCollectCount() is > 0 and var rewards) return new(LobbyToolTipType.COLLECT_REWARDS, rewards);
        return Tasks.GetMyPendingTasksCount() is > 0 and var tasks ? new(LobbyToolTipType.HELP_REFEREE, tasks) : default;
    }
}
