namespace Duzu.Tests;

/// <summary>Somebody signed in, in the lobby, with the real scenes and popups. There is no server: games are played on the device.</summary>
public abstract class LobbyWorld : ClientWorld
{
    protected readonly TestStage play;
    protected readonly UserModel user = new();

    protected LobbyWorld()
    {
        play = new(stage);
        (user.userData_.pid, user.userData_.name, user.Coins) = ("me", "Marmalade", 700);
        user.userData_.maxBetThreshold = 1000;
        foreach (var table in Enum.GetValues<GameType>())
        {
            var bets = new BetConfiguration();
            bets.Add([100, 2], [500, 2], [2000, 2]);
            user.BetConfigs[$"{(int)RuleType.CLASSIC}_{(int)table}"] = bets;
        }
        DuzuCache.Init();
        DuzuCache.Pid = "me";
        _ = SceneController.Instance;
        _ = ActionController.Instance;
        SetExperiment(ExperimentNames.DUZU_EVENT_HUB, 2);
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
        UserController.Instance.SetCurrentUser(user);
        EnterLobby();
    }

    protected void EnterLobby()
    {
        SceneController.Instance.loadLobbyScene(true);
        play.Until(SceneController.Instance.IsLobbyLoaded);
        play.Advance(1);
    }

    protected static void SetExperiment(string name, int variant) => ExperimentController.Instance.AddExperiment(name, variant);

    protected static bool IsShown(int popup) => PopupController.Instance.IsActive(popup);

    /// <summary>Presses something, and waits until what that opens stands still.</summary>
    protected void Tap(string id)
    {
        // Of the lobby's row only the beginning is in sight.
        if (play.Find(id) is { } item && item.Parent?.Name == "GameButtonGridLayout") item.GetComponentInParent<ScrollView>()!.ScrollToTargetObject(item);
        play.Tap(id);
        play.Advance(1);
    }
}
