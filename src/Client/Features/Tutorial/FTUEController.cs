namespace Duzu;

/// <summary>Shows new players who go straight into an online game where to tap: first the die, then a pawn, each once.</summary>
public sealed class FTUEController : AbstractController<FTUEController>
{
    private const int Games = 1, Hints = 2;
    private const float Settles = .5f;

    /// <summary>How many hints there have been since the game was started.</summary>
    private int ftueStep_;
    private double since_;
    private bool FTUEVisible;

    // What lies on the board is explained only after the player's first roll, while others play.
    protected override void Initialize() =>
        BoardIntroItemController.Instance.IsPlayerTaught = () => FTUEEnabled && (ftueStep_ == 0 || GameController.Instance.IsMyTurn());

    /// <summary>Watches the games from now on.</summary>
    public static void Begin() => _ = Instance;

    private bool IsFTUECompleted => ftueStep_ == Hints;
    private static bool FTUEEnabled => UserController.GetCurrentUser() is { } user && user.GamesPLayed - user.GamesPlayedParcheesi <= Games
        && GameController.NullableInstance?.Game is { IsOfflineGame: false, RuleType: RuleType.CLASSIC } game && !game.IsPrivate()
        && !Ftuev2Controller.Instance.isEnabled
        && ExperimentController.Variant(ExperimentNames.DUZU_FTUE_V3_START_SCREEN) != 2;

    protected override void OnFrame()
    {
        if (!SceneController.Instance.IsInGame() || ActionController.Instance.componentHolder_ is not { } table || !table.Exists()) return;
        if (FTUEVisible)
        {
            FTUEVisible = FTUEEnabled && FindNext(table, ftueStep_ - 1) != null;
            if (FTUEVisible) table.GetFtueUI().Arrange(table);
            else ActionHideFTUE.Create().RunAction();
            return;
        }
        if (IsFTUECompleted) return;
        if ((FTUEEnabled ? FindNext(table, ftueStep_) : null) is not { } press) since_ = Clock.Time;
        // What the game does by itself needs no hint.
        else if (Clock.Time - since_ > Settles)
        {
            if (ftueStep_ == 0) ActionShowDiceFTUE.Create(press).RunAction();
            else ActionShowPawnFTUE.Create(press).RunAction();
        }
    }

    /// <summary>What the player has to press now, if that is what the hint is about.</summary>
    private static Frame? FindNext(ComponentHolder table, int step)
    {
        if (GameController.Instance.Game is not { } game || !game.IsActive() || game.CurrentIndex != game.MyIndex
            || game.GetMyPlayer() is not { AutoPlay: false } me || PopupController.Instance.IsAnyPopupActive()
            // The teams are still being shown.
            || table.HasPreGameStartLayer2v2 && table.PreGameStartLayer2v2.Object.IsActive)
            return null;
        if (step == 0) return me.IsInDiceRoll && table.PlayerController.GetPlayerComponent(me.Index) is { IsActivated: true } seat ? seat.DiceRef.Frame : null;
        return me.IsInDiceRoll ? null : table.PawnManager.GetAllPawns().Find(pawn => pawn.isActive && pawn.userIdx_ == me.Index)?.Frame;
    }

    /// <summary>Notes that a hint is being shown.</summary>
    public void StepComplete()
    {
        ftueStep_++;
        FTUEVisible = true;
    }
}

public sealed class FirstRollFeature : Feature
{
    public override void OnLogin(UserGetResponse answer) => FTUEController.Begin();
}
