namespace Duzu.Tests;

/// <summary>A match against the computer in the game scene, played by taps alone.</summary>
public abstract class BoardWorld : ClientWorld
{
    protected readonly TestStage screen;
    private bool chosen_;

    protected BoardWorld()
    {
        screen = new(stage);
        DuzuCache.Init();
        TWLanguageManager.Instance.ProcessLanguage.WaitForProcessing();
        SceneController.Instance.loadLobbyScene();
        stage.Advance(.5);
        var user = new UserModel();
        user.userData_.pid = "me";
        user.userData_.name = "Me";
        UserController.Instance.SetCurrentUser(user);
    }

    protected static Game Game => GameController.Instance.Game!;
    protected static ComponentHolder Table => ActionController.Instance.componentHolder_!;
    protected static bool IsSettled => !ActionController.Instance.HasRunningQueuedAction && ActionController.Instance.WaitingActions == 0;
    protected static bool IsOver => PopupController.Instance.IsAnyPopupActive();

    protected void Start(RuleType rule, int players, int people = 1)
    {
        GameController.Instance.TryLocalRoomJoin(rule, players == 2 ? GameType.TYPE_1v1 : GameType.TYPE_4p, people, players - people,
            ConstantsDuzu.GameColorOrder[3]);
        screen.Until(() => GameController.Instance.Game?.IsActive() == true && Table != null && IsSettled);
    }

    /// <summary>Waits until the player's own die can be tapped, as long as it takes.</summary>
    protected void WaitForMyTurn()
    {
        screen.Until(() => Table.PlayerController.GetPlayerComponent(Game.MyIndex)!.DiceRef is { IsRunning: true, CanTap: true, isRolling_: false } && IsSettled, 120);
        stage.Advance(.5);
    }

    /// <summary>Taps a pawn that can move or the die that can be rolled; false when there is neither.</summary>
    protected bool TapWhatGlows()
    {
        if (Table.PawnManager.GetAllPawns().Find(pawn => pawn.isActive) is { } pawn)
        {
            if (!chosen_) screen.KeepPicture($"{Game.RuleType}-choice");
            chosen_ = true;
            screen.Tap(pawn.Frame.Position);
            return true;
        }
        var dice = Table.PlayerController.GetPlayerComponent(Game.CurrentIndex)!.DiceRef;
        if (!dice.IsRunning || dice.isRolling_ || !dice.CanTap) return false;
        screen.Tap(dice.Object);
        return true;
    }
}
