namespace Duzu;

/// <summary>Asks a new player once why they leave a game. Whoever doesn't want to say goes at once.</summary>
public sealed class GameExitSurveyController : AbstractController<GameExitSurveyController>
{
    private const int NewPlayersGames = 1;

    private GameExitSurveyConfigData? m_config;
    private bool m_active;
    private string m_rolledInstance = "", m_finishedInstance = "", m_optionScenario = GameExitSurveyConfigData.WithoutDiceRoll,
        m_scenario = "", m_instanceId = "";
    private Action<string>? m_leave;

    public IReadOnlyList<string> OptionIds => m_config!.optionIds[m_optionScenario];
    public string TokenOf(string option) => m_config!.options[option];

    protected override void Initialize() => Follow(GameController.Instance.Processed, FollowTable);

    /// <summary>Stores whether players are asked in this session, which the server decides.</summary>
    public void OnExtendedLogin(bool isActive) => m_active = isActive;

    public void Take(JSONNode document)
    {
        m_config = Records.Read<GameExitSurveyConfigData>(document) is { IsValid: true } config ? config : null;
        if (m_config != null) LanguageManager.Instance.AddLocalizationsByISOCode(m_config.localizations);
    }

    private void FollowTable(InGamePacket packet)
    {
        // The game is about to begin: whoever is still at the table when the countdown ends pays the bet.
        if (packet is CountdownStartPacket) PopupController.Instance.HidePopup(POPUPS.GAME_EXIT_SURVEY);
        if (GameController.Instance.Game is { } game && (packet is SelfRollAckPacket || packet is DiceRollAckPacket roll && roll.Index == game.MyIndex))
            OnLocalDiceRoll(game.InstanceId);
    }

    private void OnLocalDiceRoll(string instanceId) => m_rolledInstance = instanceId;

    /// <param name="leave">Leaves the game; takes the reason, or nothing.</param>
    /// <returns>False when there is nothing to ask: the caller leaves.</returns>
    public bool TryShowAfterConfirmation(Action<string> leave)
    {
        if (!m_active || m_config == null || UserController.GetCurrentUser()?.GamesPLayed is not <= NewPlayersGames) return false;
        if (GameController.Instance.Game is not { IsOfflineGame: false, InstanceId: { Length: > 0 } instance } game || instance == m_finishedInstance)
            return false;
        // Only a single game ever asks, until the player has left it.
        if (DuzuCache.InstanceIdForGameExitSurveySeen is { Length: > 0 } seen && seen != instance) return false;
        var isBefore = !game.IsGameOver && (game.IsInactive() || game.IsWaitingForPlayers());
        if (!isBefore && !game.IsActive()) return false;
        m_optionScenario = !isBefore && m_rolledInstance == instance ? GameExitSurveyConfigData.AfterDiceRoll : GameExitSurveyConfigData.WithoutDiceRoll;
        if (OptionIds.Count == 0) return false;
        DuzuCache.InstanceIdForGameExitSurveySeen = instance;
        (m_instanceId, m_leave, m_scenario) = (instance, leave, isBefore ? "beforeGameStart" : m_optionScenario);
        ActionShowPopup.Create(POPUPS.GAME_EXIT_SURVEY, new TrackingData
        {
            kingdom = "game_exit_survey", class_ = m_scenario, family = m_config.version, genus = instance,
        }).RunAction();
        return true;
    }

    public void LogButton(string action, string option) =>
        TW.StatsController.CountV2("button", 1, "game_exit_survey", action, m_scenario, TokenOf(option), m_instanceId);

    /// <param name="option">Empty for whoever doesn't say.</param>
    public void FinishExit(string option)
    {
        if (option.Length > 0) LogButton("submit", option);
        var leave = m_leave;
        (m_leave, m_finishedInstance) = (null, m_instanceId);
        // The game may have ended meanwhile, and its result shows the way on.
        if (GameController.Instance.Game is { IsGameOver: false } game && game.InstanceId == m_instanceId) leave?.Invoke(option);
    }
}

public sealed class ExitSurveyFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("GameExitSurveyConfiguration", "gameExitSurvey", "tw:t:GameExitSurveyConfigVersion")
        {
            IsExtended = true, Document = "gameExitSurvey.data", Version = "gameExitSurvey.data.version",
            Take = document => GameExitSurveyController.Instance.Take(document),
        },
    ];

    public override bool AskWhy(Action<string> leave) => GameExitSurveyController.NullableInstance?.TryShowAfterConfirmation(leave) == true;
    public override void OnExtendedLogin(UserGetExtendedResponse answer) =>
        GameExitSurveyController.Instance.OnExtendedLogin(Records.Read<GameExitSurveyAnswer>(answer.Node["gameExitSurvey"]).featureActive);
}
