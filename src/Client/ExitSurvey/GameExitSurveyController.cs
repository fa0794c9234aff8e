/*
 * Holds back a new player's exit from a running online game to ask for the reason. Login hands the
 * configuration to OnExtendedLogin, which registers TryShowAfterConfirmation with GameController
 * and listens for dice rolls. On leaving, that method either returns false or keeps the leave
 * callback and opens the popup, and FinishExit then calls the callback. Scenario and game are
 * fixed when the popup opens, so options and statistics refer to the same moment.
 */
namespace Duzu;

/// <summary>Asks a new player once why they leave a game. Whoever doesn't want to say goes at once.</summary>
public sealed class GameExitSurveyController : AbstractController<GameExitSurveyController>
{
    private const int NewPlayersGames = 1;

    /// <summary>
    /// Null while the survey is off or its data is invalid. OptionIds and TokenOf need it set.
    /// </summary>
    private GameExitSurveyConfigData? config_;
    private string rolledInstance_ = "", scenario_ = GameExitSurveyConfigData.WithoutDiceRoll, instanceId_ = "";
    private Action<string>? leave_;

    public IReadOnlyList<string> OptionIds => config_!.optionIds[scenario_];
    public string TokenOf(string option) => config_!.options[option];

    public void OnExtendedLogin(JSONNode survey)
    {
        config_ = survey["featureActive"].Bool && Records.Read<GameExitSurveyConfigData>(survey["data"]) is { IsValid: true } config ? config : null;
        // Removed before it is added, so a repeated login doesn't subscribe twice, and a login
        // without the survey ends the listening.
        GameController.Instance.Processed -= FollowRolls;
        if (config_ != null) GameController.Instance.Processed += FollowRolls;
        GameController.Instance.AskWhy = TryShowAfterConfirmation;
    }

    protected override void OnDestroyed()
    {
        if (GameController.NullableInstance is { } games) games.Processed -= FollowRolls;
        base.OnDestroyed();
    }

    private void FollowRolls(InGamePacket packet)
    {
        // Only the player's own roll counts. Keeping the game's id instead of a flag means that a
        // roll in an earlier game says nothing about the next.
        if (packet is DiceRollAckPacket roll && GameController.Instance.Game is { } game && roll.Index == game.MyIndex) rolledInstance_ = game.InstanceId;
    }

    /// <param name="leave">Leaves the game; takes the reason, or nothing.</param>
    /// <returns>False when there is nothing to ask: the caller leaves.</returns>
    public bool TryShowAfterConfirmation(Action<string> leave)
    {
        // With a limit of 1, players with 0 or 1 games are asked and those with 2 are not. Without
        // a user the count is null, which fails the pattern too, so nobody is asked.
        if (config_ == null || GameController.Instance.Game is not { IsOfflineGame: false, IsGameOver: false, InstanceId: { Length: > 0 } instance } || UserController.GetCurrentUser()?.GamesPLayed is not <= NewPlayersGames) return false;
        if (DuzuCache.InstanceIdForGameExitSurveySeen.Length > 0) return false;
        // Stored before the popup opens, so the survey counts as seen even if it is never
        // answered.
        DuzuCache.InstanceIdForGameExitSurveySeen = instance;
        scenario_ = rolledInstance_ == instance ? GameExitSurveyConfigData.AfterDiceRoll : GameExitSurveyConfigData.WithoutDiceRoll;
        (instanceId_, leave_) = (instance, leave);
        ActionShowPopup.Create(POPUPS.GAME_EXIT_SURVEY, new TrackingData { kingdom = "game_exit_survey", class_ = scenario_, family = config_.version, genus = instance }).RunAction();
        return true;
    }

    public void Count(string action, string option) => TW.StatsController.CountV2("button", 1, "game_exit_survey", action, scenario_, TokenOf(option), instanceId_);

    /// <param name="option">Empty for whoever doesn't say.</param>
    public void FinishExit(string option)
    {
        if (option.Length > 0) Count("submit", option);
        // The callback is cleared before it is called, so a second call finds nothing and can't
        // leave twice.
        var leave = leave_;
        leave_ = null;
        // The game may have ended meanwhile, and its result shows the way on.
        if (GameController.Instance.Game is { IsGameOver: false } game && game.InstanceId == instanceId_) leave?.Invoke(option);
    }
}

public static partial class LoginSteps
{
    public static readonly bool ExitSurvey = Extended.Add(answer => GameExitSurveyController.Instance.OnExtendedLogin(answer.dataNode["gameExitSurvey"]));
}
