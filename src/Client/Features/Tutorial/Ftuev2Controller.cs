namespace Duzu;

/// <param name="assetId">The die that waits at the tutorial's end.</param>
/// <param name="ftueProgress">0 to 1.</param>
/// <param name="ftueCompeleted">Whether all is explained: the game goes on like any other.</param>
public sealed record FtueV2GameMeta(string assetId, float ftueProgress, bool ftueCompeleted);

/// <summary>
/// A new player's first game. The server arranges it and names the steps that are explained at each moment; they are shown one after
/// another in the queue, up to the first that waits for the player.
/// </summary>
public sealed class Ftuev2Controller : AbstractController<Ftuev2Controller>
{
    private const string DefaultDice = "684";

    private FtueV2GameMeta meta = new("", 0, false);
    private string[] PendingFtueSteps = [];
    private int _stepIndex, _totalSteps, _queue;
    private FtueStep _currentStep;

    private static ComponentHolder? Scene => ActionController.NullableInstance?.componentHolder_ is { } holder && holder.Exists() ? holder : null;
    private static FtueV2Overlay? FtueOverlayUI => Scene?.GetFtueV2UI();

    /// <summary>Whether this game is the tutorial.</summary>
    public bool isEnabled { get; private set; }
    public bool FtueFirstPhaseDone => meta.ftueCompeleted;
    public float Progress => meta.ftueProgress;
    public string GetDiceRewardId() => meta.assetId.Length > 0 ? meta.assetId : DefaultDice;

    private static string RoomId => GameController.Instance.Game?.RoomId ?? "";
    private static string InstanceId => GameController.Instance.Game?.InstanceId ?? "";

    /// <summary>Listens to games from now on.</summary>
    public static void Begin() => _ = Instance;

    protected override void Initialize()
    {
        Follow(GameController.Instance.Processed, ProcessFtuePacket);
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameStart], CheckAndStartFtue);
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameReset], EndTutorial);
    }

    private void ProcessFtuePacket(InGamePacket packet)
    {
        if (packet is RoomJoinAckPacket join)
        {
            EndTutorial();
            if (join.FtueGameMeta is { } told) DeserializeFtueGameMeta(told);
            if (GameController.Instance.IsActive()) GoOn();
        }
        if (!isEnabled) return;
        if (packet is GameEndPacket) HandleGameEnd();
        if (packet is TaskProgressNotificationPacket { Progress.ftueV2Progress: { } progress }) SetProgress(progress);
        if (packet is not IFTUEV2GamePacket lesson) return;
        CountDebug(lesson.FtueStepsData?.steps.Length ?? 0, $"{isEnabled}", $"{packet is not BootCollectPacket}", RoomId, InstanceId);
        if (lesson.FtueStepsData is not { steps.Length: > 0 } data)
        {
            // The player has done what was explained, and goes on alone.
            if (packet is TurnAckPacket turn && turn.Index == GameController.Instance.MyIndex && _stepIndex == PendingFtueSteps.Length) LetPlay(_queue);
            return;
        }
        (PendingFtueSteps, _stepIndex) = (data.steps, 0);
        if (packet is BootCollectPacket) CheckAndStartFtue();
        else if (IsOwnTurn(packet)) QueuePendingFtueSteps();
    }

    /// <summary>Whether a message is of the player's own turn. In other turns nothing is explained, as the player couldn't do it.</summary>
    private static bool IsOwnTurn(InGamePacket packet) =>
        packet is not TurnAckPacket turn
            || (turn is PawnMoveAckPacket { NextIndex: >= 0 } ? turn.NextIndex : turn.Index) == GameController.Instance.MyIndex;

    /// <summary>Resumes the tutorial for a player who returns to the table. Nothing is explained again; the die is lit when it's to be rolled.</summary>
    private void GoOn()
    {
        string[] steps = [nameof(FtueStep.DELAY_TMP), nameof(FtueStep.SHOW_DICE)];
        PendingFtueSteps = GameController.Instance.Game?.GetMyPlayer()?.IsInDiceRoll == true ? steps : steps[..1];
        CheckAndStartFtue();
    }

    private static void CountDebug(int count, string what, string more = "", string family = "", string genus = "") =>
        TW.StatsController.CountV2("debug", count, "ftueV2", what, more, family, genus);

    /// <summary>Sets up the tutorial at this table, with the die that it promises and the progress so far.</summary>
    private void DeserializeFtueGameMeta(FtueGameMeta told)
    {
        meta = new(told.Reward?["assets"]["reward"]["dice"]["id"][0].Text ?? "", told.Progress / 100, told.IsCompleted);
        isEnabled = DownloadManager.Instance.IsTutorialGame = true;
        SetOver(Progress >= 1);
        GameController.Instance.LeaveLesson = AskToLeave;
        GameController.Instance.IsLessonLeading = () => isEnabled && !FtueFirstPhaseDone;
    }

    /// <summary>
    /// Notes whether the lesson is over. Joining it has counted as having begun; but who closes the program in the middle is offered it again.
    /// </summary>
    private static void SetOver(bool isOver)
    {
        if (isOver && !DuzuCache.FirstGameLoadDone) UserController.GetCurrentUser()?.IncrementGamesPlayed(RuleType.CLASSIC, GameType.TYPE_1v1);
        if (!GameStart.IsFirstGameToBeFinished) DuzuCache.FirstGameLoadDone = isOver;
    }

    private bool IsOverlayHidden(int from) =>
        isEnabled && !FtueFirstPhaseDone && ExperimentController.Variant(ExperimentNames.DUZU_FTUE_V2_OVERLAY_HIDE) > from;

    /// <summary>Whether the table isn't darkened, so that the player can also use what isn't explained.</summary>
    public bool ShouldDisableOverlay() => IsOverlayHidden(1);
    /// <summary>Whether the table isn't darkened, and the menu's button is hidden.</summary>
    public bool ShouldDisableOverlayAndHamburgerMenu() => IsOverlayHidden(2);

    private void SetProgress(float progress)
    {
        meta = meta with { ftueProgress = progress };
        SetOver(progress >= 1);
        TW.StatsController.CountV2("popup", _totalSteps, $"{_currentStep}", "ftueV2_progress_update", $"{progress}", RoomId, InstanceId);
        FtueOverlayUI?.UpdateFtueV2Progress(progress, true);
    }

    /// <summary>Explains what is due when the board stands, or was set up anew after a gap: then what was being explained begins again.</summary>
    private void CheckAndStartFtue()
    {
        if (!isEnabled || FtueFirstPhaseDone || Scene is not { boardComponent.IsInitialized: true } scene) return;
        scene.InitializeFtueV2UI();
        CountDebug(1, "RegisterView");
        _stepIndex = Math.Max(0, _stepIndex - 1);
        QueuePendingFtueSteps();
        CountDebug(1, "OnGameSceneStart", $"{isEnabled}");
    }

    private void QueuePendingFtueSteps()
    {
        _queue++;
        CountDebug(PendingFtueSteps.Length, "QueuePendingFtueSteps");
        for (var next = _stepIndex; next < PendingFtueSteps.Length; next++)
        {
            if (!Enum.TryParse<FtueStep>(PendingFtueSteps[next], out var step) || !FtueSequenceRegistry.FtueMetaData.TryGetValue(step, out var data))
            {
                TWLogger.Log($"[FTUEv2] no such step: {PendingFtueSteps[next]}");
                continue;
            }
            new ActionShowFtueStep(step, next, _queue, data.delay).RunAction();
            if (data.delay <= 0) return;
        }
        if (PendingFtueSteps.Length > 0) new ActionLetPlay(_queue).RunAction();
    }

    /// <summary>Gives the table to the player, as nothing more is explained for now.</summary>
    internal void LetPlay(int queue)
    {
        if (isEnabled && queue == _queue) FtueOverlayUI?.LetPlay();
    }

    /// <param name="step">What to explain.</param>
    /// <param name="index">The step's place among the pending steps.</param>
    /// <param name="queue">The number of the list from which the step comes. Steps of older lists aren't shown any more.</param>
    internal bool HandleFtueStep(FtueStep step, int index, int queue)
    {
        if (!isEnabled || queue != _queue || FtueOverlayUI is not { } overlay) return false;
        _stepIndex = index + 1;
        _totalSteps++;
        _currentStep = step;
        DuzuDZeroStatsController.LogEvent("visit", $"{step}", InstanceId);
        TW.StatsController.CountV2("popup", _totalSteps, "ftueV2", $"{step}", "step_start", RoomId, InstanceId);
        TWLogger.LogAnalyticsEvent("ftuev2_current_step", "step", $"{step}");
        if (step == FtueStep.GAME_RESUME) meta = meta with { ftueCompeleted = true };
        overlay.ShowFtueUIElement(step);
        return true;
    }

    /// <summary>Goes on when the player has done what a step waited for.</summary>
    public void OnFtueOverlayTap(bool hideOverlay)
    {
        FtueOverlayUI?.HideCurrentFtue(hideOverlay);
        QueuePendingFtueSteps();
    }

    internal void LogStep(string what) => TW.StatsController.CountV2("popup", _totalSteps, "ftueV2", what, $"{_currentStep}", RoomId, InstanceId);

    public void LogFtueTap(bool canClick) =>
        TW.StatsController.CountV2("button", _totalSteps, canClick ? "ftueV2_valid_click" : "ftueV2_invalid_click", $"{_currentStep}",
            $"{Stage.Pointers.Touches.LastOrDefault()?.Position ?? default}", RoomId, InstanceId);

    private void HandleGameEnd()
    {
        PendingFtueSteps = [];
        Scene?.ResetFTUEV2();
    }

    private void EndTutorial()
    {
        HandleGameEnd();
        if (isEnabled && Scene is { } table) table.InGameHudComponent.BurgerMenu.Button.Object.SetActive(true);
        if (isEnabled) CountDebug(1, "DeRegisterView", $"{FtueOverlayUI != null}");
        (isEnabled, _stepIndex, _totalSteps, meta) = (false, 0, 0, new("", 0, false));
        if (DownloadManager.NullableInstance is { } downloads) downloads.IsTutorialGame = false;
        if (GameController.NullableInstance is { } games) games.LeaveLesson = null;
    }

    internal static void AskToLeave(ExitFromGameType exitFromGameType)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.FTUEV2_LEAVE_GAME_POPUP) is not { } popup) return;
        popup.GetComponent<FtueV2LeaveGamePopup>()!.Init(exitFromGameType);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>Leaves the tutorial for the lobby, or for the game that the player wanted.</summary>
    public void LeaveGame(ExitFromGameType exitFromGameType)
    {
        // Who leaves the lesson has just said that they know the game.
        if (Progress < 1 || !FeatureList.Any(feature => feature.AskWhy(reason => CompleteLeaveGame(exitFromGameType, reason))))
            CompleteLeaveGame(exitFromGameType, "");
    }

    /// <param name="exitFromGameType">What comes next.</param>
    /// <param name="surveyOptionId">The answer of a new player who has said why.</param>
    private void CompleteLeaveGame(ExitFromGameType exitFromGameType, string surveyOptionId)
    {
        TW.StatsController.CountV2("button", _totalSteps, "ftueV2", "leave", $"{_currentStep}", RoomId, InstanceId);
        SetOver(true);
        if (exitFromGameType == ExitFromGameType.LEAVE_GAME)
        {
            GameController.Instance.ManualUserLeaveGame(surveyOptionId);
            return;
        }
        GameController.Instance.LeaveTable(goToLobby: false, surveyOptionId);
        GameController.Instance.GotoLobbyInternal();
        ActionStartGameAfterTutorial.Queue(exitFromGameType);
    }
}

public static partial class ExperimentNames
{
    public const string DUZU_FTUE_V2_OVERLAY_HIDE = "duzu_ftue_v2_overlay_hide";
}

public sealed class TutorialFeature : Feature
{
    public override IEnumerable<object> Rows => [new StartScreen(POPUPS.FTUE_V3_START_SCREEN, POPUPS.FTUE_V3_PRIVATE_JOIN)];

    /// <summary>Starts the tutorial's controller: it must hear of the first game from its beginning.</summary>
    public override void OnLogin(UserGetResponse answer) => Ftuev2Controller.Begin();
}

/// <param name="delay">Seconds that it holds the queue.</param>
public sealed class ActionShowFtueStep(FtueStep step, int index, int queue, float delay) : AbstractAction
{
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (Ftuev2Controller.Instance.HandleFtueStep(step, index, queue) && delay > 0) ActionController.Instance.After(delay, OnComplete);
        else OnComplete();
    }

    public override void ForceStop() { }
}

/// <summary>Leaves the table to the player when all pending steps have been shown.</summary>
public sealed class ActionLetPlay(int queue) : AbstractAction
{
    public override bool IsQueueable() => true;

    public override void Start()
    {
        Ftuev2Controller.Instance.LetPlay(queue);
        OnComplete();
    }

    public override void ForceStop() { }
}
