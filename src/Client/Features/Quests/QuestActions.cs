namespace Duzu;

/// <summary>Opens the quest, which comes in from the side.</summary>
public sealed class ActionShowQuestPopup : PopupAction
{
    internal const float SlideTime = .2f;
    internal const string ResultScreen = "result_screen";
    private string source_ = "";

    /// <param name="source">The place from where: "lobby", "gamescene", "result_screen".</param>
    public static ActionShowQuestPopup Create(string source) => new() { source_ = source };

    public override void Start()
    {
        if (QuestController.Instance.GetEventData().Milestones.Count == 0 || PopupController.Instance.CreateAndGetPopup(POPUPS.QUEST_POPUP) is not { } popup)
            return;
        var quest = popup.GetComponent<QuestPopup>()!;
        if (quest.IsAnimating) return;
        quest.MarkAnimating();
        quest.PopupOpenSource = source_;
        PopupController.Instance.ShowPopup(popup, statOverride: new() { class_ = source_ });
        popup.Frame.AnchoredPosition = new(-popup.Frame.Width, 0);
        popup.Frame.MoveAnchored(default, SlideTime).Ease(Ease.InOutCubic).CompleteWhenStopped()
            .OnComplete(() => quest.OnAnimationComplete(showPassPromo: true));
    }
}

/// <summary>Closes the quest, which leaves as it has come.</summary>
public sealed class ActionHideQuestPopup : PopupAction
{
    public static ActionHideQuestPopup Create() => new();

    public override void Start()
    {
        if (PopupController.Instance.GetPopup(POPUPS.QUEST_POPUP, true) is not { } popup
            || popup.GetComponent<QuestPopup>() is not { IsAnimating: false } quest)
            return;
        quest.MarkAnimating();
        popup.Frame.MoveAnchored(new(-popup.Frame.Width, 0), ActionShowQuestPopup.SlideTime).Ease(Ease.InOutCubic).CompleteWhenStopped().OnComplete(() =>
        {
            quest.OnAnimationComplete(showPassPromo: false);
            popup.Frame.AnchoredPosition = default;
            PopupController.Instance.HidePopup(POPUPS.QUEST_POPUP);
        });
    }
}

/// <summary>Closes the quest, and leads to where one of its tasks can be done.</summary>
public sealed class ActionQuestCta : PopupAction
{
    private const string Clips = AdsController.RewardedPlacements.QUEST_WATCH_ADS;
    private DuzuTaskConfig task_ = new() { CTAType = "PLAY" };

    /// <param name="task">The task; none for any game.</param>
    public static ActionQuestCta Create(DuzuTaskConfig? task) => task == null ? new() : new() { task_ = task };

    private static bool IsForTeam(DuzuTaskConfig task) => task.CTAType is "PLAY_2V2" or "WIN_2V2" or "PLAY_2V2_FRIENDS" or "WIN_2V2_FRIENDS";
    /// <summary>Whether the task is done by playing, and not elsewhere.</summary>
    internal static bool IsForGame(DuzuTaskConfig task) => IsForTeam(task) || task.CTAType == "PLAY" || task.PlayerNum == GameType.TYPE_PRIVATE;

    public override void Start()
    {
        ActionHideQuestPopup.Create().RunAction();
        if (GameController.Instance.IsActive()) return;
        if (IsForGame(task_)) PlayGame(IsForTeam(task_) ? GameType.TYPE_2v2 : task_.PlayerNum);
        else if (task_.CTAType == "ADS" && !AdsController.Instance.IsVideoAvailable(Clips)) AdsController.TellVideoOver("ActionQuestCta-Start", Clips);
        else if (task_.CTAType == "ADS") AdsController.Instance.ShowRewardedVideo(Clips, [], QuestController.Instance.CountClip());
        else if (task_.CTAType == "VOICE_ROOM") VoiceRoomController.Instance.OpenRecommendedRoom();
        else if (task_.CTAType == "STORE") ActionShowStore.Create("", source: "quest").RunAction();
        else if (PlaceOf(task_.CTAType) is { } place) PopupSurfacingHelper.OnPromoUIActionTrigger(place);
    }

    private void PlayGame(GameType type)
    {
        var rule = task_.Mode == RuleType.ANY ? RuleType.NONE : task_.Mode;
        var isPostGame = SceneController.Instance.isGameScene();
        // If a game like the one that has just ended counts for the task, the player goes on with the next one.
        if (isPostGame && GameController.Instance is { Next.IsThere: true, Game: { } game } && task_.MinBetAmount < 1
            && (type is GameType.NONE or GameType.ANY || type == game.GameType)
            && (rule == RuleType.NONE || rule == game.RuleType))
            GameController.Instance.OnNextGame();
        else ActionShowOnlineGamePopup.RunFromCta(ActionShowOnlineGamePopup.Create(rule, type, task_.MinBetAmount), isPostGame);
    }

    private static string? PlaceOf(string type) => type switch
    {
        "CHEST" => "/lucky_chest",
        "PLAY_JACKPOT" => "/dice_jackpot",
        "SPIN" => "/lucky_spinner",
        "FRIENDS" => "/friends",
        _ => null,
    };
}

/// <summary>Asks whether money is to finish a task, or to open the next milestone.</summary>
public sealed class ActionShowSkipPopup : PopupAction
{
    private EventMilestone milestone_ = null!;
    private EventTask? task_;

    /// <param name="milestone">The milestone whose task it is, or that is to open.</param>
    /// <param name="task">The task; none for the milestone.</param>
    public static ActionShowSkipPopup Create(EventMilestone milestone, EventTask? task = null) => new() { milestone_ = milestone, task_ = task };

    public override void Start()
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.QUEST_SKIP_POPUP) is not { } popup) return;
        popup.GetComponent<SkipPopup>()!.InitChildren(SkipPopupType.SKIP, milestone_, task_);
        PopupController.Instance.ShowPopup(popup);
    }
}

/// <summary>Explains the quest and, to whoever can have it, its pass.</summary>
public sealed class ActionShowQuestInfoPopup : PopupAction
{
    public static ActionShowQuestInfoPopup Create() => new();

    public override void Start() =>
        ActionShowPopup.Create(QuestController.Instance.IsEligibleForEventPass ? POPUPS.EVENT_PASS_INFO_POPUP : POPUPS.QUEST_RULES_POPUP).RunAction();
}

/// <summary>Shows what all tasks of a milestone bring, and collects it.</summary>
public sealed class ActionShowEventRewardPopup : PopupAction
{
    private EventMilestone milestone_ = null!;
    private string tier_ = "";

    /// <param name="milestone">A milestone whose tasks are all done.</param>
    /// <param name="tier">The track that is collected.</param>
    public static ActionShowEventRewardPopup Create(EventMilestone milestone, string tier) => new() { milestone_ = milestone, tier_ = tier };

    public override void Start()
    {
        var quest = QuestController.Instance.GetEventData();
        var (id, isLast) = (quest.Id, milestone_ == quest.GetFinalMilestoneData());
        ActionShowUncollectedRewardPopup.Create(milestone_.GetAllRewards(tier_), new() { titleTemplate = "Popups/Lobby/Quests/QuestRewardPopupTitle" },
            button => QuestRewardGrantGratification.CollectMilestone(button, id, milestone_.Id, tier_, isLast))
            .RunAction();
        PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, true)?.GetComponentInChildren<EventRewardTitle>(true)?.Init(
            milestone_.Id, isLast);
    }
}
