/*
 * Draws the quest event for one selected milestone, whose number is the only choice the popup
 * itself keeps. Opening subscribes to the controller, selects the lowest uncollected milestone,
 * draws everything and starts a clock; closing stops the clock and unsubscribes. A change of the
 * event or a press on a milestone button settles the selection first and then runs Refresh, which
 * rebuilds buttons, sheet, prizes and collect button from the current event. The collect button
 * unlocks the event, collects a milestone or leads to a game, depending on the state when it is
 * pressed.
 */
namespace Duzu;

/// <summary>The quest of the week: its milestones, the tasks of one of them, and what they bring.</summary>
public sealed partial class QuestPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label EventName = null!, EventTimer = null!, PrizesTitle = null!;
    [Bound] private Picture Scene = null!;
    [Bound] private SceneObject Milestones = null!, PassButton = null!;
    [Bound] private MilestoneButton Milestone = null!;
    [Bound] private MilestoneCard Sheet = null!;
    [Bound] private Grid PrizeRow = null!;
    [Bound] private QuestPrize PrizeCell = null!;
    [Bound] private Button CollectButton = null!;

    /// <summary>
    /// Both lists only grow. Views that the present event doesn't need are hidden and used again
    /// later, so a view's position decides what it shows.
    /// </summary>
    private readonly List<MilestoneButton> buttons_ = [];
    private readonly List<QuestPrize> prizes_ = [];
    private int milestoneId_ = 1;

    private static QuestController Quest => QuestController.Instance;
    /// <summary>
    /// Milestone numbers count from 1 and the array from 0, so number 3 reads milestones[2]. It is
    /// looked up anew on each read and therefore follows a replaced event. A number beyond the
    /// array throws, which is why OnChanged and Refresh check the length first.
    /// </summary>
    private EventMilestone Chosen => Quest.Event.milestones[milestoneId_ - 1];

    public void OnPopupEnable()
    {
        Quest.Changed += OnChanged;
        // Has to come before Refresh, which draws whatever milestone is selected.
        milestoneId_ = Quest.GetLowestUncollectedMilestone();
        TW.StatsController.CountV2("popup", 1, "events", Quest.Event.id, $"{Quest.GetEventState()}");
        DuzuCache.QuestEventId = Quest.Event.id;
        Refresh();
        Schedule(ShowTime, 0, 1);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        // The controller may be gone before the popup closes; then there is nothing left to
        // unsubscribe from.
        if (QuestController.NullableInstance is { } quest) quest.Changed -= OnChanged;
    }

    private void ShowTime()
    {
        var state = Quest.GetEventState();
        // Once the event is over there is no time to show, so the clock itself closes the popup
        // and leaves the labels alone.
        if (state is QuestEventState.UNDEFINED or QuestEventState.EVENT_END)
        {
            Hide();
            return;
        }
        // SecondsLeft is worded by state: before the start it counts towards the beginning,
        // afterwards towards the end of the season.
        EventTimer.UpdateTokenAndRefresh(state == QuestEventState.PROMOTION_STAGE ? "GAME_STARTS_IN_V2" : "SEASON_TIME_LEFT", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Quest.SecondsLeft) });
        Sheet.ShowTime();
    }

    /// <summary>From a milestone that is done, and from the promises before the first, it goes on by itself.</summary>
    private void OnChanged()
    {
        // The length test must stay first: with number 5 selected and a new event of 3 milestones,
        // it is true and Chosen is never read out of range. A milestone whose own reward is
        // collected but which still has something uncollected stays selected.
        if (milestoneId_ > Quest.Event.milestones.Length || !Chosen.isAvailable || Chosen is { hasCollected: true, HasUncollectedRewards: false }) milestoneId_ = Quest.GetLowestUncollectedMilestone();
        Refresh();
    }

    private void Refresh()
    {
        // An event without milestones has nothing to select, and reading Chosen further down would
        // throw.
        if (!IsRunning || Quest.Event.milestones.Length == 0) return;
        EventName.UpdateTokenAndRefresh(Quest.Event.name);
        Scene.Art = Quest.Event.theme;
        while (buttons_.Count < Quest.Event.milestones.Length)
        {
            var button = Views.Copy(Milestone, Milestones);
            button.Pressed = ChangeMileButtonState;
            buttons_.Add(button);
        }
        // Runs over the buttons, not the milestones, so leftovers get hidden: with 8 buttons and 5
        // milestones, the last 3 go. The button at index i stands for milestone i + 1.
        for (var i = 0; i < buttons_.Count; i++)
        {
            buttons_[i].Object.SetActive(i < Quest.Event.milestones.Length);
            if (i < Quest.Event.milestones.Length) buttons_[i].UpdateUI(i + 1, milestoneId_);
        }
        Sheet.UpdateValues(milestoneId_);
        ShowPrizes();
        ShowCollect();
    }

    private void ShowPrizes()
    {
        // Free rewards come first and those of the pass after them, so the index alone tells them
        // apart. With 2 free and 3 pass rewards, cells 0 and 1 are free and 2 to 4 belong to the
        // pass. The boundary is counted after merging, because that is the list the cells show.
        var free = RewardsResolver.MergeWithFallbackHandling(TokkaraPassReward.DeserializeBulk(Chosen.reward));
        var all = free.Concat(TokkaraPassReward.DeserializeBulk(Chosen.passReward)).ToArray();
        while (prizes_.Count < all.Length) prizes_.Add(Views.Copy(PrizeCell, PrizeRow.Object));
        for (var i = 0; i < prizes_.Count; i++)
        {
            prizes_[i].Object.SetActive(i < all.Length);
            // The two kinds are collected separately, so each cell takes the flag of its own kind.
            if (i < all.Length) prizes_[i].Init(all[i], i >= free.Count, i < free.Count ? Chosen.hasCollected : Chosen.hasCollectedPass);
        }
        ArrangePrizes();
        // The same test by which OnChanged moves on: the title says collected only when no pass
        // reward is waiting either.
        PrizesTitle.UpdateTokenAndRefresh(Chosen is { hasCollected: true, HasUncollectedRewards: false } ? "QUEST_COLLECTED" : "QUEST_FOR_ALL_TASKS");
        PassButton.SetActive(!Quest.Event.hasPass);
    }

    private void OnPassPressed()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.QUEST_PASS_PROMO).RunAction();
    }

    private void ShowCollect()
    {
        var ready = Chosen.UncollectedRewards.Count();
        var state = Quest.GetEventState();
        // Interactable in these two states alone; during the promotion the button merely announces
        // the event.
        CollectButton.Interactable = state is QuestEventState.SHOW_FIRST_UNLOCK or QuestEventState.EVENT_STARTED;
        // The state is asked before the count, so a waiting reward can't replace the texts for the
        // promotion or the first unlock. After that, 0 invites to play, 1 has a text without a
        // number, and 3 fills NUM with "3".
        if (state == QuestEventState.PROMOTION_STAGE) CollectButton.Label!.UpdateTokenAndRefresh("QUEST_SOON");
        else if (state == QuestEventState.SHOW_FIRST_UNLOCK) CollectButton.Label!.UpdateTokenAndRefresh("QUEST_SET_OUT");
        else if (ready == 0) CollectButton.Label!.UpdateTokenAndRefresh("PLAY_NOW_TOKEN");
        else if (ready == 1) CollectButton.Label!.UpdateTokenAndRefresh("PASS_COLLECT_ONE");
        else CollectButton.Label!.UpdateTokenAndRefresh("PASS_COLLECT", new Dictionary<string, string> { ["NUM"] = $"{ready}" });
    }

    private void ChangeMileButtonState(int milestone)
    {
        SoundManager.Instance.PlayClickSound();
        milestoneId_ = milestone;
        TW.StatsController.CountV2("button", 1, "events_milestone_switch", Quest.Event.id, $"{milestone}", $"{Quest.GetMilestoneState(milestone)}");
        Refresh();
    }

    private async Task OnCollect()
    {
        // Follows the order of the labels in ShowCollect, but reads state and rewards again at the
        // press. With nothing to collect, it plays for the first open task of the event's current
        // milestone, which needn't be the selected one; if there is none, Play gets null.
        if (Quest.GetEventState() == QuestEventState.SHOW_FIRST_UNLOCK) await SetOut();
        else if (Chosen.HasUncollectedRewards) QuestRewardGrantGratification.CollectMilestone(milestoneId_);
        else Play(Quest.Event.CurrentMilestone?.tasks.FirstOrDefault(task => !task.HasCompleted));
    }

    private async Task SetOut()
    {
        // Asked before the spinner appears, so that being offline leaves the button as it was.
        if (Utils.CheckAndShowOfflinePopup()) return;
        Utils.ShowSpinner(CollectButton.Object);
        var answer = await Server.Call<QuestAnswer>("/user/updateUnlockForEvent", new BeginQuest { event_id = Quest.Event.id });
        // Taken away before the answer is examined, so a refusal frees the button just as success
        // does.
        Utils.HideSpinner(CollectButton.Object);
        if (answer.Success)
        {
            SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
            Quest.Take(answer.Payload!.quest);
        }
        else Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
    }

    /// <summary>Leads to a game that counts for the task; during a game, back to that.</summary>
    internal static void Play(EventTask? task)
    {
        PopupController.Instance.HidePopup(POPUPS.QUEST_POPUP);
        if (GameController.Instance.IsActive()) return;
        ActionShowOnlineGamePopup.Create(task?.mode ?? RuleType.NONE, task?.playerNum ?? GameType.NONE, task?.minBet ?? 0).RunAction();
    }

    private void OnInfoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "events_rules");
        ActionShowPopup.Create(POPUPS.QUEST_RULES_POPUP).RunAction();
    }

    private void onBackClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}

/// <summary>One of the rewards for all tasks.</summary>
public sealed class QuestPrize : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!;
    [Bound] private SceneObject Lock = null!, Crown = null!;
    private TokkaraPassReward reward_ = null!;

    /// <param name="ofPass">Only for the owners of the pass.</param>
    public void Init(TokkaraPassReward reward, bool ofPass, bool isCollected)
    {
        // Kept for OnPressed, which needs the reward to open its preview.
        reward_ = reward;
        GetComponent<Looks>()!.Set("pass", ofPass);
        Crown.SetActive(ofPass);
        // The crown marks every pass reward, the lock only those that the player can't have yet
        // for want of the pass.
        Lock.SetActive(ofPass && !QuestController.Instance.Event.hasPass);
        var look = RewardRendererHelper.GetRenderValues(reward);
        Icon.Art = look.Art;
        // Cells are used again, so full opacity has to be restored explicitly; 100 of 255 dims a
        // collected prize to about 39 percent.
        Icon.Color = Icon.Color.WithAlpha((byte)(isCollected ? 100 : 255));
        // A ready text wins over a token. When both are empty this branch still runs and clears
        // what the cell showed before.
        if (look.Text.Length > 0 || look.Token.Length == 0) Amount.UpdateTextAndRefresh(look.Text);
        else Amount.UpdateTokenAndRefresh(look.Token);
    }

    private void OnPressed()
    {
        if (!RewardPreviewHandler.TryShowPreview(reward_)) SoundManager.Instance.PlayClickSound();
    }
}
