/*
 * Reads "--play" from the command line and starts a local game once the lobby or start screen is
 * ready. Follow creates an object that holds the choice, and its routine waits, joins and then
 * destroys the object.
 */
using System.Collections;

namespace Duzu;

/// <summary>Goes straight to a game against the computer, for developers: "--play classic 4".</summary>
public sealed class DirectPlay : Component
{
    private RuleType rule_;
    private int players_;

    public static void Follow(string[] arguments)
    {
        var at = Array.IndexOf(arguments, "--play");
        // Needs at least a rule after "--play"; without one no object is made.
        if (at < 0 || at + 1 >= arguments.Length) return;
        var play = new SceneObject(nameof(DirectPlay)).AddComponent<DirectPlay>();
        play.rule_ = Enum.TryParse<RuleType>(arguments[at + 1], true, out var rule) ? rule
            : arguments[at + 1] == "dash" ? RuleType.DASH_DEATH
            : RuleType.CLASSIC;
        // No number, or an unreadable one, gives 4. Others are brought into range: 1 becomes 2,
        // and 7 becomes 4.
        play.players_ = at + 2 < arguments.Length && int.TryParse(arguments[at + 2], out var players) ? Math.Clamp(players, 2, 4) : 4;
        // The wait can span a scene change, which would otherwise end the routine with its object.
        play.Object.SurviveSceneChanges();
        if (DuzuCache.Language == Languages.NONE) DuzuCache.Language = Languages.ENGLISH;
    }

    protected override void OnStarted() => StartRoutine(Start());

    private IEnumerator Start()
    {
        yield return Wait.Until(() => SceneController.Instance.IsInLobby() || StartScreen.IsShown || SessionController.Instance.IsServerSilent);
        // Without a back end nobody needs to be asked whether to go on.
        if (!SceneController.Instance.IsInLobby() && !StartScreen.IsShown) LoginController.RetryLogin();
        yield return Wait.Until(() => StartScreen.IsShown
            || SceneController.Instance.IsInLobby() && SceneController.Instance.IsSceneLoaded(SceneController.LOBBY_SCENE_NAME));
        yield return Wait.Seconds(.2f);
        // One person plays and the rest are computers. Three players give TYPE_4p with 1 and 2.
        GameController.Instance.TryLocalRoomJoin(rule_, players_ == 2 ? GameType.TYPE_1v1 : GameType.TYPE_4p, 1, players_ - 1,
            ConstantsDuzu.GameColorOrder[3], []);
        Object.Destroy();
    }
}
