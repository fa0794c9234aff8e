namespace Duzu;

/// <summary>Opens the quest, which comes in from the side.</summary>
public sealed class ActionShowQuestPopup : PopupAction
{
    private const float SlideTime = .2f;
    private string source_ = "";

    /// <param name="source">From where: "lobby", "gamescene", "result_screen".</param>
    public static ActionShowQuestPopup Create(string source) => new() { source_ = source };

    public override void Start()
    {
        if (QuestController.Instance.Event.Milestones.Count == 0 || PopupController.Instance.CreateAndGetPopup(POPUPS.QUEST_POPUP) is not { } popup) return;
        popup.GetComponent<QuestPopup>()!.PopupOpenSource = source_;
        PopupController.Instance.ShowPopup(popup);
        popup.Frame.AnchoredPosition = new(-popup.Frame.Width, 0);
        popup.Frame.MoveAnchored(default, SlideTime).Ease(Ease.InOutCubic).CompleteWhenStopped();
    }
}

/// <summary>Leads to where a task of a quest can be done. The quest closes.</summary>
public sealed class ActionQuestCta : PopupAction
{
    private const string Clips = "quest_watch_ads_task";
    private DuzuTaskConfig? task_;

    /// <param name="task">None for any game.</param>
    public static ActionQuestCta Create(DuzuTaskConfig? task) => new() { task_ = task };

    private static bool IsPostGame => SceneController.Instance.isGameScene() && !GameController.Instance.IsActive();

    public override void Start()
    {
        PopupController.Instance.HidePopup(POPUPS.QUEST_POPUP);
        if (GameController.Instance.IsActive()) return;
        var task = task_ ?? new() { CTAType = "PLAY" };
        var isTeam = task.CTAType is "PLAY_2V2" or "WIN_2V2" or "PLAY_2V2_FRIENDS" or "WIN_2V2_FRIENDS";
        if (isTeam || task.CTAType == "PLAY" || task.player_num == GameType.TYPE_PRIVATE) PlayGame(task, isTeam ? GameType.TYPE_2v2 : task.player_num);
        else if (task.CTAType == "ADS") AdsController.Instance.ShowRewardedVideo(Clips, [], QuestController.Instance.CountClip());
        else if (PlaceOf(task.CTAType) is { } place) PopupSurfacingHelper.OnPromoUIActionTrigger(place);
    }

    private static void PlayGame(DuzuTaskConfig task, GameType type)
    {
        var rule = task.mode == RuleType.ANY ? RuleType.NONE : task.mode;
        // The game that has just ended would count: once more.
        if (IsPostGame && task.minBetAmount < 1 && GameController.Instance.Game is { } game && (type is GameType.NONE or GameType.ANY || type == game.GameType) && (rule == RuleType.NONE || rule == game.RuleType)) GameController.Instance.OnNextGame();
        else ActionShowOnlineGamePopup.RunFromCta(ActionShowOnlineGamePopup.Create(rule, type, task.minBetAmount), IsPostGame);
    }

    private static string? PlaceOf(string type) => type switch
    {
        "STORE" => "/store", "CHEST" => "/lucky_chest", "PLAY_JACKPOT" => "/dice_jackpot", "VOICE_ROOM" => "/voice_rooms", "SPIN" => "/lucky_spinner", "FRIENDS" => "/friends", _ => null,
    };
}

/// <summary>Asks whether cash is to finish a task, or to open the next milestone.</summary>
public sealed class ActionShowSkipPopup : PopupAction
{
    private EventMilestone milestone_ = null!;
    private EventTask? task_;

    /// <param name="task">None for the milestone.</param>
    public static ActionShowSkipPopup Create(EventMilestone milestone, EventTask? task = null) => new() { milestone_ = milestone, task_ = task };

    public override void Start()
    {
        var (quest, price, currency) = (QuestController.Instance.Event.Id, task_?.SkipValue ?? milestone_.Config.unlockValue, task_?.SkipCurrency ?? "cash");
        if (UserController.Instance.IsInsufficientCurrency(currency, price))
        {
            if (task_ == null) TW.StatsController.CountV2("popup", 1, "out_of_currency_popup", quest, $"{milestone_.Id}", "unlock_now");
            else TW.StatsController.CountV2("popup", 1, "skip_popup", quest, $"{milestone_.Id}", "balance_insufficient", task_.Id);
            ActionShowInsufficientFundsPopup.Create(currency, price, currency == "coins", "event_skip").RunAction();
            return;
        }
        TW.StatsController.CountV2("popup", 1, task_ == null ? "confirm_early_unlock" : "skip_popup", quest, $"{milestone_.Id}", task_ == null ? "" : "balance_sufficient", task_?.Id ?? "");
        ActionShowGenericPopup.Create(task_ == null ? "QUEST_OPEN_TITLE" : "QUEST_SKIP_TITLE", task_ == null ? "QUEST_OPEN_TEXT" : "QUEST_SKIP_TEXT", () => Log.Watch(Skip(quest)), () => TW.StatsController.CountV2("button", 1, task_ == null ? "early_unlock_close" : "skip_close", quest, $"{milestone_.Id}", "", task_?.Id ?? ""), primaryButtonText: "QUEST_PAY", secondaryButtonText: "PASS_NOT_NOW", twoButtons: true,
            bodyArgs: new() { ["NUM"] = $"<sprite name=\"{currency}\"> {price}" }).RunAction();
    }

    private async Task Skip(string quest)
    {
        TW.StatsController.CountV2("button", 1, task_ == null ? "confirm_early_unlock" : "confirm_skip", quest, $"{milestone_.Id}", task_ == null ? "milestone_screen" : "", task_?.Id ?? "");
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_SKIP, SOUNDPOOL.COMMON);
        if (task_ == null) await QuestController.Instance.OnUnlockMilestone(quest, milestone_.Id);
        else await QuestController.Instance.SkipTask($"{quest}_{milestone_.Id}_{task_.Id}");
    }
}
