namespace Duzu;

/// <summary>Whoever goes straight into a first online game is shown once where to tap: the die, then a pawn.</summary>
public sealed class FTUEController : AbstractController<FTUEController>
{
    private const int Games = 1, Hints = 2;
    private const float Settles = .5f;
    private static readonly string[] texts_ = ["FTUE_FIRST_THROW", "FTUE_FIRST_MOVE"];

    /// <summary>How many there have been since the game was started.</summary>
    private int ftueStep_;
    private double since_;
    private TableHint? hint_;

    // What lies on the board explains itself when the player has thrown once and looks on.
    protected override void Initialize() =>
        BoardIntroItemController.Instance.IsPlayerTaught = () => FTUEEnabled && (ftueStep_ == 0 || GameController.Instance.IsMyTurn());

    /// <summary>Watches the games from now on.</summary>
    public static void Begin() => _ = Instance;

    private bool IsFTUECompleted => ftueStep_ == Hints;
    private bool FTUEVisible => hint_ is { Object.IsActive: true };

    private static bool FTUEEnabled => UserController.GetCurrentUser() is { } user && user.GamesPLayed - user.GamesPlayedParcheesi <= Games
        && GameController.NullableInstance?.Game is { IsOfflineGame: false, RuleType: RuleType.CLASSIC } game && !game.IsPrivate() && !Ftuev2Controller.Instance.isEnabled
        && ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_FTUE_V3_START_SCREEN) != 2;

    protected override void OnFrame()
    {
        if (IsFTUECompleted || !SceneController.Instance.IsInGame()) return;
        var table = ActionController.Instance.componentHolder_;
        var press = table.Exists() && FTUEEnabled ? FindNext(table!) : null;
        if (press == null) since_ = Clock.Time;
        if (FTUEVisible)
        {
            if (press != null)
            {
                // The seat's own may have come meanwhile.
                table!.PlayerController.GetPlayerComponent(GameController.Instance.MyIndex)?.HideHand();
                hint_!.Arrange(table);
            }
            else StepComplete();
        }
        // What the game does by itself needs no hint.
        else if (press != null && Clock.Time - since_ > Settles)
        {
            if (ftueStep_ == 0) ShowDiceMask(table!, press);
            else ShowPawnMask(table!, press);
        }
    }

    /// <summary>What the player has to press now, if there is still a hint for it.</summary>
    private Frame? FindNext(ComponentHolder table)
    {
        if (GameController.Instance.Game is not { } game || !game.IsActive() || game.CurrentIndex != game.MyIndex || game.GetMyPlayer() is not { AutoPlay: false } me || PopupController.Instance.IsAnyPopupActive()) return null;
        if (ftueStep_ == 0) return me.IsInDiceRoll && table.PlayerController.GetPlayerComponent(me.Index) is { IsActivated: true } seat ? seat.DiceRef.Frame : null;
        return me.IsInDiceRoll ? null : table.PawnManager.GetAllPawns().Find(pawn => pawn.isActive && pawn.userIdx_ == me.Index)?.Frame;
    }

    private void ShowDiceMask(ComponentHolder table, Frame die) => Show(table, die, []);

    /// <summary>Its yard is lit, too.</summary>
    private void ShowPawnMask(ComponentHolder table, Frame pawn) => Show(table, pawn, table.boardComponent.GetPlayerBaseByIndex(GameController.Instance.MyIndex) is { } yard ? [yard.Frame] : []);

    private void Show(ComponentHolder table, Frame press, Frame[] lit)
    {
        if (!hint_.Exists()) hint_ = Views.Create<TableHint>("Board/TableHint", table.WorldCanvas);
        table.PlayerController.GetPlayerComponent(GameController.Instance.MyIndex)?.HideHand();
        hint_!.Show(press, lit);
        hint_.Say(texts_[ftueStep_]);
        hint_.Arrange(table);
        TW.StatsController.CountV2("ftue", ftueStep_ + 1, "ingame");
    }

    private void StepComplete()
    {
        ftueStep_++;
        hint_!.Hide();
    }
}

public sealed class FirstThrowFeature : Feature
{
    public override void OnLogin(UserGetResponse answer) => FTUEController.Begin();
}
