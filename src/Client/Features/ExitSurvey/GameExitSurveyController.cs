namespace Duzu;

/// <summary>Asks a new player once why they leave a game. Whoever doesn't want to say goes at once.</summary>
public sealed class GameExitSurveyController : AbstractController<GameExitSurveyController>
{
    private const int NewPlayersGames = 1;

    private GameExitSurveyConfigData? config_;
    private bool isActive_;
    private string rolledInstance_ = "", finishedInstance_ = "", scenario_ = GameExitSurveyConfigData.WithoutDiceRoll, countedAs_ = "", instanceId_ = "";
    private Action<string>? leave_;

    public IReadOnlyList<string> OptionIds => config_!.optionIds[scenario_];
    public string TokenOf(string option) => config_!.options[option];

    protected override void Initialize() => GameController.Instance.Processed += FollowRolls;

    /// <summary>The server says whether players are asked in this session.</summary>
    public void OnExtendedLogin(bool isActive)
    {
        isActive_ = isActive;
        GameController.Instance.AskWhy = TryShowAfterConfirmation;
    }

    public void Take(JSONNode document)
    {
        config_ = Records.Read<GameExitSurveyConfigData>(document) is { IsValid: true } config ? config : null;
        if (config_ != null) LanguageManager.Instance.AddLocalizationsByISOCode(config_.localizations);
    }

    protected override void OnDestroyed()
    {
        if (GameController.NullableInstance is { } games) games.Processed -= FollowRolls;
        base.OnDestroyed();
    }

    private void FollowRolls(InGamePacket packet)
    {
        if (GameController.Instance.Game is { } game && (packet is SelfRollAckPacket || packet is DiceRollAckPacket roll && roll.Index == game.MyIndex)) rolledInstance_ = game.InstanceId;
    }

    /// <param name="leave">Leaves the game; takes the reason, or nothing.</param>
    /// <returns>False when there is nothing to ask: the caller leaves.</returns>
    public bool TryShowAfterConfirmation(Action<string> leave)
    {
        if (!isActive_ || config_ == null || UserController.GetCurrentUser()?.GamesPLayed is not <= NewPlayersGames) return false;
        if (GameController.Instance.Game is not { IsOfflineGame: false, InstanceId: { Length: > 0 } instance } game || instance == finishedInstance_) return false;
        // One game asks, until it was left.
        if (DuzuCache.InstanceIdForGameExitSurveySeen is { Length: > 0 } seen && seen != instance) return false;
        var isBefore = !game.IsGameOver && game.RoomState is RoomState.INACTIVE or RoomState.WAITING_FOR_PLAYERS or RoomState.COUNTDOWN;
        if (!isBefore && !game.IsActive()) return false;
        scenario_ = !isBefore && rolledInstance_ == instance ? GameExitSurveyConfigData.AfterDiceRoll : GameExitSurveyConfigData.WithoutDiceRoll;
        if (OptionIds.Count == 0) return false;
        DuzuCache.InstanceIdForGameExitSurveySeen = instance;
        (instanceId_, leave_, countedAs_) = (instance, leave, isBefore ? "beforeGameStart" : scenario_);
        ActionShowPopup.Create(POPUPS.GAME_EXIT_SURVEY, new TrackingData { kingdom = "game_exit_survey", class_ = countedAs_, family = config_.version, genus = instance }).RunAction();
        return true;
    }

    public void Count(string action, string option) => TW.StatsController.CountV2("button", 1, "game_exit_survey", action, countedAs_, TokenOf(option), instanceId_);

    /// <param name="option">Empty for whoever doesn't say.</param>
    public void FinishExit(string option)
    {
        if (option.Length > 0) Count("submit", option);
        var leave = leave_;
        (leave_, finishedInstance_) = (null, instanceId_);
        // The game may have ended meanwhile, and its result shows the way on.
        if (GameController.Instance.Game is { IsGameOver: false } game && game.InstanceId == instanceId_) leave?.Invoke(option);
    }
}

public sealed class ExitSurveyFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("GameExitSurveyConfiguration", "gameExitSurvey", "tw:t:GameExitSurveyConfigVersion")
        {
            IsExtended = true, Document = "gameExitSurvey.data", Version = "gameExitSurvey.data.version", Take = document => GameExitSurveyController.Instance.Take(document),
        },
    ];

    public override void OnExtendedLogin(UserGetExtendedResponse answer) => GameExitSurveyController.Instance.OnExtendedLogin(Records.Read<GameExitSurveyAnswer>(answer.Node["gameExitSurvey"]).featureActive);
}
