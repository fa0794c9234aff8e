/*
 * Shows one person's referral tasks as a card that unfolds, for the player, a friend or Grandma.
 * Init takes the person and their tasks, then sets the progress, the buttons and one TaskCard for
 * each task whose config is known, and last decides whether the list is unfolded. The list opens
 * inside the card, or beside it when the TaskScreen has room for that. TaskCard sends the player
 * to where a task is done, or collects a friend's reward and reports back through
 * OnTaskCompleteResponse. The group then updates itself, and a friend's card slides out first.
 */
using Vantor;

namespace Duzu;

/// <summary>
/// The tasks of the player or of a friend. The player's own have buttons that lead to where they are done; friends' tasks bring rewards to collect.
/// </summary>
public sealed class TaskGroupCard : Component
{
    /// <summary>
    /// Seconds that unfolding takes; the nudge of Grandma also waits for it before the tour goes
    /// on.
    /// </summary>
    private const float Unfolding = .5f;

    [Bound] private SceneObject Ring = null!, GrandmaIcon = null!, TaskList = null!;
    [Bound] private Frame Details = null!;
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private ReddotNotif RedDot = null!;
    [Bound] private Label Name = null!, ProgressText = null!, TaskHeader = null!, RewardHeader = null!;
    [Bound] private ProgressBar TaskProgress = null!;
    [Bound] public Button NudgeButton = null!, ExpandButton = null!;
    [Bound] private Picture NudgeIcon = null!, ExpandIcon = null!;
    [Bound] private TaskCard Task = null!;
    /// <summary>The great prize, which shows below Grandma's tasks.</summary>
    [Bound] private PremiumReward Promo = null!;

    /// <summary>
    /// The cards by task id. It can hold fewer entries than tasks_, because tasks without a known
    /// config get no card, so unfolding depends on this count.
    /// </summary>
    private readonly Dictionary<string, TaskCard> m_taskCards = [];
    private PlayerTaskInfo tasks_ = new();
    private string pid_ = "";
    private bool isMine_, m_isExpanded;

    private static ReferralController Referral => ReferralController.Instance;
    private TaskScreen? Screen => Object.GetComponentInParent<TaskScreen>();
    /// <summary>
    /// Grandma is told from friends by her id alone, which starts with "bot".
    /// </summary>
    private bool IsGrandmaTask => pid_.StartsWith("bot", StringComparison.Ordinal);

    /// <summary>
    /// Can be called again at any time to bring the card up to date. For the same person it keeps
    /// the list folded or unfolded as the player has left it, unless no tasks remain.
    /// </summary>
    public void Init(string pid, PlayerTaskInfo tasks, bool isMine)
    {
        // Compared before pid_ is overwritten. The id starts empty, so the first real person
        // counts as new.
        var isNew = pid_ != pid;
        (pid_, tasks_, isMine_) = (pid, tasks, isMine);
        var person = isMine ? null : Referral.GetPlayerInfo(pid);
        GrandmaIcon.SetActive(IsGrandmaTask);
        ProfilePic.Object.SetActive(!IsGrandmaTask);
        // An avatar that is missing or isn't a number becomes 0.
        ProfilePic.Show(pid, int.TryParse(person?.Avatar, out var avatar) ? avatar : 0);
        if (isMine || IsGrandmaTask) Name.UpdateTokenAndRefresh(isMine ? "YOU_TOKEN" : "REFERRAL_GRANDMA");
        else Name.UpdateTextAndRefresh(person?.Name ?? "");
        TaskHeader.UpdateTokenAndRefresh(isMine ? "REFERRAL_MY_TASKS" : "REFERRAL_FRIENDS_TASK");
        RewardHeader.UpdateTokenAndRefresh(isMine ? "REFERRAL_PROGRESS" : "REWARD_TOKEN");
        SetTaskProgress();
        ShowButtons();
        // Must come before SetExpanded, which refuses to unfold a group without cards.
        RefreshTaskCards();
        // A new group starts unfolded when it is the player's own outside the tour, or Grandma's
        // once she has been reminded; friends' groups start folded.
        if (isNew) SetExpanded(isMine && !Referral.Tour.IsFtueActive() || IsGrandmaTask && !IsWaiting, isAnimated: false);
        else if (tasks.InProgressTasks.Count == 0) SetExpanded(false, isAnimated: false);
    }

    /// <summary>Whether this is Grandma, who does nothing until the player has reminded her.</summary>
    private bool IsWaiting => IsGrandmaTask && Referral.CanNudge(pid_);

    private void ShowButtons()
    {
        var isLeft = tasks_.InProgressTasks.Count > 0;
        // Friends keep the bell while they have tasks, and after a nudge it stays as a tick that
        // can't be tapped. Grandma's bell goes away once she has been reminded.
        NudgeButton.Object.SetActive(isLeft && !isMine_ && (!IsGrandmaTask || IsWaiting));
        NudgeButton.Interactable = !Referral.IsNudged(pid_);
        NudgeIcon.Art = NudgeButton.Interactable ? "Art/bell" : "Art/check";
        // Takes turns with Grandma's bell: while she waits to be reminded there is nothing to
        // unfold.
        ExpandButton.Object.SetActive(isLeft && !IsWaiting);
    }

    private void SetTaskProgress()
    {
        var total = tasks_.GetTotalTasks(IsGrandmaTask);
        // The player's finished tasks stay in InProgressTasks and are counted by their state, so
        // three tasks with one completed give 1. For others the number comes from Completed.
        var done = isMine_ ? tasks_.InProgressTasks.Values.Count(task => task.State == FeatureUserState.USER_COMPLETED) : tasks_.Completed;
        (TaskProgress.Max, TaskProgress.Value) = (total, done);
        ProgressText.UpdateTokenAndRefresh("REFERRAL_TASK_NUM", ("COMPLETE", $"{done}"), ("TOTAL", $"{total}"));
        // The player's own tasks have nothing to collect here, so they get no red dot.
        RedDot.UpdateNum(isMine_ ? 0 : Referral.CountToCollect(pid_));
    }

    /// <summary>
    /// Makes the cards match tasks_: removes those whose task is gone, uses the existing ones again
    /// and copies the template for new ones.
    /// </summary>
    private void RefreshTaskCards()
    {
        // ToArray takes the ids out first, since the loop removes entries from the same
        // dictionary.
        foreach (var gone in m_taskCards.Keys.Except(tasks_.InProgressTasks.Keys).ToArray())
        {
            // It takes no room from now on.
            m_taskCards[gone].Object.SetActive(false);
            m_taskCards[gone].Object.Destroy();
            m_taskCards.Remove(gone);
        }
        foreach (var (id, task) in tasks_.InProgressTasks)
        {
            // A task that only a newer version of the game knows.
            if (Referral.Tasks.GetTaskConfig(id) is not { } config) continue;
            if (!m_taskCards.TryGetValue(id, out var card)) m_taskCards[id] = card = Views.Copy(Task, TaskList);
            card.Init(pid_, id, config, task, isMine_, this);
        }
        Promo.Object.SetActive(IsGrandmaTask && Referral.Store.PremiumLook != null);
        // Done after the loop, because cards may just have been added and the prize belongs below
        // them.
        Promo.Object.MoveToFront();
        // An open list may have grown or shrunk. When it lies beside the card, Details stays at
        // height 0.
        if (m_isExpanded && TaskList.Parent == Details.Object) Details.Height = FullHeight;
    }

    /// <summary>Whether the card has tasks that can be unfolded. Grandma's can't until the player has reminded her.</summary>
    public bool CanOpen => ExpandButton.Object.ActiveSelf && m_taskCards.Count > 0;

    public bool IsExpanded => m_isExpanded;

    private float FullHeight
    {
        get
        {
            // Cards may have been added or removed just now, so the layout is worked out before
            // the height is read.
            TaskList.LayoutRebuild();
            return TaskList.Frame.Height;
        }
    }

    /// <summary>
    /// Folds or unfolds the list, and moves it to where the screen has room for it. Without cards a
    /// wish to unfold is ignored.
    /// </summary>
    public void SetExpanded(bool isExpanded, bool isAnimated)
    {
        m_isExpanded = isExpanded && m_taskCards.Count > 0;
        Ring.SetActive(m_isExpanded);
        // Stops an unfolding that still runs; it would go on changing the height that is set
        // below.
        Tweens.Kill(Details);
        // An open list goes to the screen's place beside the cards if there is one; otherwise, and
        // whenever folded, it returns into Details. This comes before FullHeight is measured.
        TaskList.SetParent(m_isExpanded && Screen is { ShowsBeside: true } screen ? screen.PlaceFor(this) : Details.Object, keepPlace: false);
        // Beside the card nothing unfolds in place, so Details stays closed and the arrow points
        // sideways in both states.
        if (Screen is { ShowsBeside: true })
        {
            (Details.Height, ExpandIcon.Frame.Rotation) = (0, 90);
            return;
        }
        // The list may come from the place beside, so its position within Details starts from zero
        // again.
        TaskList.Frame.AnchoredPosition = default;
        var (height, turn) = (m_isExpanded ? FullHeight : 0, m_isExpanded ? 180 : 0);
        if (!isAnimated)
        {
            (Details.Height, ExpandIcon.Frame.Rotation) = (height, turn);
            return;
        }
        ExpandIcon.Frame.Rotate(turn, Unfolding);
        // Runs from the present height, so a change of mind halfway doesn't jump. Details as the
        // target lets the Kill above find this tween. The screen scrolls only at the end, when the
        // card has its final height.
        Tween.Number(Details.Height, height, Unfolding, now => Details.Height = now).Ease(m_isExpanded ? Ease.OutBack : Ease.OutCubic).Target(Details)
            .OnComplete(() => Screen?.CheckAndSetScrollToBottomOfCard(this));
    }

    private void OnExpandShrinkClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", m_isExpanded ? "shrink_task_group" : "expand_task_group", pid_);
        // With the list beside, a tap always opens this group and doesn't fold it; otherwise it
        // toggles.
        SetExpanded(!m_isExpanded || Screen is { ShowsBeside: true }, isAnimated: true);
    }

    private void OnNudgeFriendClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", IsGrandmaTask ? "nudge_ftue" : "nudge_friend", pid_);
        // Sent before Init, which asks again whether the person has been nudged and changes the
        // buttons accordingly.
        Referral.SendNudgeToFriend(pid_);
        Init(pid_, tasks_, isMine_);
        Screen?.RefreshNudgeAll();
        if (!IsGrandmaTask) return;
        // Init doesn't unfold a group whose person is the same, so Grandma's tasks are opened
        // here, now that she has been reminded.
        SetExpanded(true, isAnimated: true);
        // Waits .5 + .1 = .6 seconds, so that the tour goes on when the tasks have finished
        // unfolding.
        Schedule(Referral.Tour.OnGrandmaNudgeButtonClicked, Unfolding + .1f);
    }

    /// <summary>The button of the first task whose reward waits; null when none does.</summary>
    public Button? TopToCollect => m_taskCards.Values.Select(card => card.CollectButton).FirstOrDefault(button => button.Object.ActiveSelf);

    /// <summary>Brings the card up to date when a task has brought its reward. A friend's task slides out, Grandma's stay.</summary>
    internal void OnTaskCompleteResponse(TaskCard card)
    {
        SetTaskProgress();
        Object.GetComponentInParent<ReferralBasePopup>()?.ShowBadges();
        if (IsGrandmaTask)
        {
            // Grandma's cards stay, so each is set anew and the collected one changes from its
            // button to a tick.
            Init(pid_, tasks_, isMine_);
            // The tour goes on by itself.
            if (TopToCollect == null && !Referral.Tour.IsFtueActive()) Object.GetComponentInParent<ReferralBasePopup>()?.ShowStoreTooltip();
        }
        else if (card.Exists()) card.Remove(() =>
        {
            // Runs when the card has slid out, so the others close the gap only then. The buttons,
            // the screen's own nudge button and the folding depend on what is left after it.
            RefreshTaskCards();
            ShowButtons();
            Screen?.RefreshNudgeAll();
            if (m_taskCards.Count == 0) SetExpanded(false, isAnimated: true);
        });
    }
}

/// <summary>One task.</summary>
public sealed class TaskCard : Component
{
    /// <summary>
    /// Beyond is in widths of the card: one 400 wide slides until X is 520, clear of its own place.
    /// </summary>
    private const float Sliding = .5f, Beyond = 1.3f;

    [Bound] private Picture Icon = null!, RewardIcon = null!;
    [Bound] private Label TaskName = null!, Amount = null!;
    [Bound] private Button GoButton = null!;
    [Bound] public Button CollectButton = null!;
    [Bound] private SceneObject Tick = null!;

    /// <summary>
    /// goesTo_ is what the Go button does: "invite", "purchase" or "play", or empty when the config
    /// has none.
    /// </summary>
    private string pid_ = "", id_ = "", goesTo_ = "";
    private TaskGroupCard group_ = null!;

    private static ReferralController Referral => ReferralController.Instance;

    public void Init(string pid, string id, EventConfig config, EventFeatureInfo task, bool isMine, TaskGroupCard group)
    {
        (pid_, id_, group_, goesTo_) = (pid, id, group, config.ClientMeta?.CTA ?? "");
        // Without a milestone the target is 1.
        var (target, token) = (config.Milestones.FirstOrDefault()?.Target ?? 1, config.ClientMeta?.TITLE_TOKEN ?? "");
        // For the player's own task being completed is enough. A friend's completed task isn't
        // done while its reward can still be collected: it shows the button, not the tick.
        var isDone = task.State == FeatureUserState.USER_COMPLETED && (isMine || !ReferralController.CanCollect(pid, id, task));
        Icon.Art = PictureOf(token);
        TaskName.UpdateTokenAndRefresh(token, ("COUNT", $"{target}"));
        // The same task has two rewards, one for whoever does it and one for the friend who
        // watches.
        var reward = TokkaraPassReward.FromFlat(config.GetRewardJsonById(1, isMine ? "own" : "other"));
        RewardIcon.Art = RewardRendererHelper.GetRenderValues(reward).Art;
        // Limited to the target, so 7 points of 5 show as "5 / 5"; without any data it is 0.
        var points = Math.Min(target, task.PlayerFeatureInfoMap.Values.FirstOrDefault()?.Points ?? 0);
        Amount.Text = isMine && !isDone ? $"{points} / {target}" : RewardRendererHelper.GetRenderValues(reward).Text;
        // The player's unfinished tasks show points in place of the reward, so its picture would
        // not fit the text.
        RewardIcon.Object.SetActive(!isMine || isDone);
        GoButton.Object.SetActive(isMine && !isDone);
        CollectButton.Object.SetActive(!isMine && ReferralController.CanCollect(pid, id, task));
        Tick.SetActive(isDone);
        GetComponent<Looks>()!.Set("done", isDone);
    }

    private static string PictureOf(string token) => token switch
    {
        "REFERRAL_TASK_WIN" => "Art/quest-win",
        "REFERRAL_TASK_CAPTURE" => "Art/quest-capture",
        "REFERRAL_TASK_HOME" => "Art/quest-home",
        "REFERRAL_TASK_INVITE" => "Art/invite",
        "REFERRAL_TASK_BUY" => "Art/bundle",
        _ => "Art/quest-play",
    };

    private void OnGoClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", "task_card", Referral.Tour.Mark("go"), id_, pid_);
        // An unknown or empty goal is only logged, and the tap leads nowhere.
        if (goesTo_ == "invite") Referral.Invites.DoInviteAction("task_card_invite");
        else if (goesTo_ == "purchase") ActionShowStore.Create(source: "referral").RunAction();
        else if (goesTo_ != "play") TWLogger.Log($"ReferralTaskController: TaskCardButtonClick: Unsupported CTA {goesTo_} for task {id_}");
        else
        {
            // The referral popup closes before the choice of an online game opens.
            PopupController.Instance.HidePopup(Object.GetComponentInParent<PopupComponent>()!);
            ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
        }
    }

    private async Task OnCollectClicked(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        // The server may have told already that this task is over: then the card is gone by now.
        if (await Referral.Collect(button, pid_, id_, RewardIcon.Frame, Object.GetComponentInParent<ReferralBasePopup>()!) && group_.Exists())
            group_.OnTaskCompleteResponse(this);
    }

    public void Remove(Action onComplete)
    {
        // Hidden first, so that the reward can't be asked for again while the card slides away.
        // The card isn't destroyed here: onComplete has to do that.
        CollectButton.Object.SetActive(false);
        Frame.MoveAnchored(Frame.AnchoredPosition with { X = Beyond * Frame.Width }, Sliding).Ease(Ease.InBack).OnComplete(onComplete);
    }
}
