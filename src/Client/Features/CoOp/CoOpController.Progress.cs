using System.Collections;

namespace Duzu;

// How far the team is, and what that brings.
public sealed partial class CoOpController : IMiniGameHandler
{
    private LobbyTurn? left_;

    private int[] Targets => m_eventConfig?.GetMilestoneTargets() ?? [];
    public int EventProgress => m_eventData?.EventProgress ?? 0;

    private EventPlayerData? Mine => m_eventData?.playersData.GetValueOrDefault(Me);
    public double GetCurrencyNumber() => Mine?.BalanceCurrency ?? 0;
    public string GetCurrency() => Utils.GetLocaleNumber((long)GetCurrencyNumber());
    public bool HasBalanceToSpend(double cost) => Mine is { } mine && cost <= mine.BalanceCurrency;

    /// <summary>The milestone that the team is on the way to, from 1; the last one when all are reached. -1 without an event.</summary>
    public int GetCurrentMilestoneFromProgression(int totalProgression) =>
        m_eventConfig == null ? -1 : Math.Min(getStageIndexForProgression(totalProgression) + 1, Targets.Length);
    /// <summary>How many milestones are reached.</summary>
    public int getStageIndexForProgression(int progression) => Targets.Count(target => target <= progression);
    /// <param name="cachedProgress">Whether to count by the progress that the player last saw, not by the present one.</param>
    public int getStageIndex(bool cachedProgress) => getStageIndexForProgression(cachedProgress ? DuzuCache.GetLastProgressSeen() : EventProgress);

    /// <summary>How much of the way to the next milestone is done, from 0 to 1, and its number.</summary>
    public EventMileStoneMetaForView? GetCardProgress()
    {
        var (targets, next) = (Targets, GetCurrentMilestoneFromProgression(EventProgress));
        if (next < 1) return null;
        var low = next > 1 ? targets[next - 2] : 0;
        return new((int)(EventProgress - low), (int)(targets[next - 1] - low)) { Next = next, rewardAvaliable = HasUncollectedReward() };
    }

    private GlobalEventResult? Result => Events.GetEventResultForFeature(GetFeatureIdWithSeason());
    public bool HasUncollectedReward() => Result?.MergedRewards is { Length: > 0 };
    public bool HasUnseenProgress => HasBegun && EventProgress > DuzuCache.GetLastProgressSeen();

    // What the small game asks of its event

    public string GetId() => GetCurrentEventUniqueKey();
    public string GetCurrencyArt() => Base.CurrencyArt;
    public bool IsPlayBlock() => m_miniGameBlock;
    public void BlockMiniGame(bool block) => m_miniGameBlock = block;
    public bool CanGoBack() => !m_blockBackButton;
    public void BlockBackButton(bool block) => m_blockBackButton = block;
    public void HandlePlayBlock() => Utils.VibrateDeviceForMiliseconds(100);
    public void AddPlayerTapRequestParams(SpinWheelPlayerTap request) => request.tid = m_team?.TeamId ?? "";
    public void RefreshUI() => Changed.Tell();

    public void OnMiniGameServerUpdate(JSONNode handlerUpdate)
    {
        if (m_eventData == null) return;
        // The answer may be the event's own part alone.
        var told = handlerUpdate[EventType][GetEventId()] is { IsObject: true } own ? own : handlerUpdate;
        var progress = Records.Read<GlobalEventProgressData>(told);
        // News of a teammate's turn can come before the answer to an earlier one, and include it.
        if (progress.EventProgress < EventProgress) return;
        Events.SetGlobalEventProgressData(GetEventId(), progress);
        var waiting = Records.Read<GlobalEventRewardData>(told["result"].IsObject ? told["result"] : told);
        if (waiting.CRI is { } index) DuzuCache.SetCoOpEventCRI(index);
        // The rewards that the server names replace those that wait. Otherwise those of newly reached milestones are added.
        var result = Events.UpdateGlobalEventRewards(GetFeatureIdWithSeason(),
            waiting.MergedRewards is { Length: > 0 } rewards ? rewards : [.. Result?.MergedRewards ?? [], .. GetRewardsForPluginUpdate()]);
        (result.hostId, result.ClientMeta, result.CRI) = (m_team?.TeamId ?? "", m_eventConfig?.ClientMeta, DuzuCache.GetCoOpEventCRI());
    }

    /// <summary>Whether the event is completed, and the server says that no reward is left to collect.</summary>
    private bool IsSettled => DuzuCache.GetCoOpEventCRI() == -1 && State == TournamentState.USER_COMPLETED;

    /// <summary>The rewards of newly reached milestones, which the client adds by itself. Only that of the last milestone comes from the server.</summary>
    private IEnumerable<JSONNode> GetRewardsForPluginUpdate()
    {
        if (IsSettled) return [];
        var (from, to) = (Math.Max(0, DuzuCache.GetCoOpEventCRI()), GetCurrentMilestoneFromProgression(EventProgress) - 1);
        if (from >= to) return [];
        DuzuCache.SetCoOpEventCRI(to);
        return [.. Enumerable.Range(from, to - from).Select(index => Events.GetRewardsForMilestoneTaarget(GetEventId(), index)).Where(reward => reward.Exists)];
    }

    public IEnumerator ShowInsufficientBalance(double cost)
    {
        TW.StatsController.CountV2("show", (int)cost, "insufficient_popup", "CoOpEvent", $"{GetCurrencyNumber()}", m_team?.TeamId ?? "", GetEventId());
        ActionShowPopup.Create(POPUPS.CO_OP_EVENT_INSUFFICIENT_CURRENCY_POPUP).RunAction();
        yield break;
    }

    // Rewards

    /// <summary>Lets the player collect what the team has reached. False when there is nothing.</summary>
    /// <param name="collected">Called when the player has collected the rewards.</param>
    public bool OfferRewards(Action collected)
    {
        if (IsSettled || Result is not { MergedRewards.Length: > 0 } result) return false;
        var reached = getStageIndexForProgression(EventProgress);
        Offer(result, GetFeatureIdWithSeason(), m_team?.TeamId ?? "", new()
        {
            descriptionToken = "MILESTONES_COMPLETED", descriptionArgs = new() { ["NUM"] = $"{reached}", ["TOTAL"] = $"{Targets.Length}" },
        }, () =>
        {
            OnRewardCollect(reached);
            collected();
        }).RunAction();
        return true;
    }

    private static ActionShowUncollectedRewardPopup Offer(GlobalEventResult result, string key, string teamId, UnCollectedRewardPopupUIOption words,
        Action collected) =>
        ActionShowUncollectedRewardPopup.Create(result.MergedRewards!.SelectMany(TokkaraPassReward.DeserializeBulk), words, async button =>
        {
            foreach (var (kind, value) in TokkaraPassReward.GetTypeAndValueString(result.MergedRewards!.SelectMany(TokkaraPassReward.DeserializeBulk)))
                TW.StatsController.CountV2("button", 1, "rewards_collect_vantor", kind, value, teamId, Instance.Config?.EventUniqueId ?? "");
            if (!await VantorControllerDep.ClaimReward(button, key, EventType, teamId, result.CRI, gone: () => Events.ClearResult(key))) return;
            Events.ClearResult(key);
            collected();
        });

    /// <summary>Offers in the lobby the uncollected rewards of earlier seasons, one season after the other.</summary>
    internal void OfferLeft() => (left_ ??= new(() => Events.Left.Any(), () =>
    {
        var (key, result) = Events.Left.First();
        Offer(result, key, result.hostId, new()
        {
            descriptionToken = "EVENT_ENDED_TOKEN_REWARDS", descriptionArgs = new() { ["NAME"] = result.ClientMeta?.EventName ?? "" },
        }, left_!.GoOn).RunAction();
    })).Offer();

    // What others hear of it

    private void OnRewardCollect(int completedMilestone)
    {
        Dictionary<string, string> words = new()
        {
            ["PlayerName"] = UserController.GetCurrentUser()?.Name ?? "", ["PlayerContribution"] = $"{Mine?.Progress ?? 0}",
            ["CoOpEventName"] = m_eventConfig?.EventName ?? "", ["Milestone"] = $"{completedMilestone}",
        };
        var mates = m_team?.teamParticipantInfo.Participants.Keys.Where(pid => pid != Me).ToArray() ?? [];
        Relay(CoOpNews.Milestone, words, mates);
        Relay(CoOpNews.FriendsMilestone, words, FriendController.People.GetAllFriends().Select(friend => friend.Pid).Except(mates));
        Changed.Tell();
    }

    private static void Relay(string name, Dictionary<string, string> words, params IEnumerable<string> pids)
    {
        if (string.Join(',', pids) is { Length: > 0 } all)
            Log.Watch(Server.Insist<VantorActionResponse>(SendClevertapEvent.Path,
            new SendClevertapEvent { eventName = name, meta = words, triggerPids = all }));
    }

    /// <summary>Reminds a teammate of the event.</summary>
    public void SendNudgeRequest(TeamPlayer mate) => Relay(CoOpNews.Nudge,
        new() { ["PartnerName"] = UserController.GetCurrentUser()?.Name ?? "", ["PlayerName"] = mate.Name, ["CoOpEventName"] = m_eventConfig?.EventName ?? "" },
        mate.Pid);

    internal void OnFriendsEvent(FriendEventNews news)
    {
        var token = news.eventName switch
        {
            CoOpNews.Milestone => "COOP_TEAM_MILESTONE",
            CoOpNews.FriendsMilestone => "COOP_FRIEND_MILESTONE",
            CoOpNews.Nudge => "COOP_NUDGED",
            _ => "",
        };
        if (token.Length == 0 || !IsThere) return;
        SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
        {
            popupName = "coop_news", pid = news.pid, Token = token, Args = { ["EVENT"] = EventTitle, ["NUM"] = news.meta.GetValueOrDefault("Milestone", "") },
            Seconds = LongestNews,
            primaryCallback = news.eventName == CoOpNews.Nudge
                ? () => GameController.InLobby(() => new CoOpEventPopupOpener("nudge").LoadAndOpenPopup())
                : null,
        });
    }
}
