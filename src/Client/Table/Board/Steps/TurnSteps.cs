/*
 * Steps around a player's turn: who has it, how the seat's clock and base show it, the Rush clock
 * and the hint line. A caller builds a step with Create, which only stores the arguments, and the
 * work happens in Start. The steps that override IsQueueable call OnComplete at the end of Start
 * whether or not they found something to act on; the other two don't call it there.
 * ActionSetPlayerTurn is the composite one and runs further steps, among them
 * ActionStartPlayerBaseHightlight.
 */
namespace Duzu;

/// <summary>Gives the turn to a seat: all others rest, its base pulses, its die is there.</summary>
public sealed class ActionSetPlayerTurn : BoardAction
{
    private int Index;

    public static ActionSetPlayerTurn Create(int index) => new() { Index = index };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (PersistentComponent.Exists() && Game != null)
        {
            SelfQueue = true;
            // Only for the player's own turn, and only while they play themselves; a missing
            // player fails the pattern as well.
            if (Index == MyIndex && Game.GetMyPlayer() is { AutoPlay: false }) PersistentComponent.InGameHudComponent.MakeWay();
            // Disabling all comes first, so that the activation at the end is what remains for
            // Index.
            Run(ActionDisableAllPlayers.Create());
            Run(ActionStartPlayerBaseHightlight.Create(Index));
            Run(ActionActivatePlayer.Create(Index));
        }
        OnComplete();
    }
}

/// <summary>Tells the player's power-up buttons where the turn stands.</summary>
public sealed class ActionSetPlayerTurnEvent : BoardAction
{
    private bool queuable_;
    private int index_;
    private PowerupState state_;
    public static ActionSetPlayerTurnEvent Create(int index, PowerupState state, bool isQueueable) => new()
    {
        index_ = index, state_ = state, queuable_ = isQueueable,
    };
    public override bool IsQueueable() => queuable_;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        // Turns of other seats are not passed on, but the step still completes.
        if (index_ == MyIndex) PersistentComponent?.TurnChanged.Tell(state_);
        OnComplete();
    }
}

public sealed class ActionStartPlayerTimer : BoardAction
{
    private int index_;
    private long timer_;
    private string source_ = "";

    public static ActionStartPlayerTimer Create(int index, long timer, string source) => new() { index_ = index, timer_ = timer, source_ = source };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        TWLogger.Log($"ActionStartPlayerTimer: player index {index_} source {source_}");
        // Without a game, or with a turn timer of 0, no clock starts.
        if (Game is { TurnTimer: > 0 })
        {
            // The division drops the remainder: 15_999 gives 15, and anything below 1000 gives 0.
            // A missing seat is counted instead of throwing.
            if (Seat(index_) is { } seat) seat.ProfilePicComponent.ProfilePictureTimer(timer_ / 1000);
            else TW.StatsController.CountV2("debug", 0, "action_activate_player", "player_component", "null", $"{index_}");
        }
        OnComplete();
    }
}

public sealed class ActionStopPlayerTimer : BoardAction
{
    private int index_;
    public static ActionStopPlayerTimer Create(int index) => new() { index_ = index };
    public override bool IsQueueable() => true;

    public override void Start()
    {
        Seat(index_)?.ProfilePicComponent.ProfilePictureStopTimer();
        OnComplete();
    }
}

public sealed class ActionStartPlayerBaseHightlight : BoardAction
{
    private int Index;
    public static ActionStartPlayerBaseHightlight Create(int index) => new() { Index = index };
    /// <summary>
    /// Start uses Board without a null check and relies on this condition.
    /// </summary>
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        // Visits all four seats, so the previous highlight goes out in the same pass; an Index
        // outside 0 to 3 would leave none lit.
        for (var seat = 0; seat < 4; seat++)
        {
            if (seat == Index) Board!.GetPlayerBaseByIndex(seat)?.EnablePlayerBase();
            else Board!.GetPlayerBaseByIndex(seat)?.DisablePlayerBase();
        }
    }
}

/// <summary>Sets the clock of a Rush game; other games have none.</summary>
public sealed class ActionUpdateRushTimer : BoardAction
{
    private const long FirstWarning = 30_000, LastWarning = 10_000;
    private bool startGame_;

    public static ActionUpdateRushTimer Create(bool startGame) => new() { startGame_ = startGame };

    public override void Start()
    {
        if (!PersistentComponent.Exists()) return;
        var clock = PersistentComponent.RushTimer;
        // Disabling the clock here keeps one from an earlier Rush game from staying on.
        if (!GameController.Instance.IsRush() || Game is not { } game)
        {
            clock.DisableTimer();
            return;
        }
        clock.EnableTimer();
        // Seconds become milliseconds, the unit of both warnings: 90 seconds left give 90_000, and
        // the first warning stands at 30_000.
        clock.StartTimer(game.GetSecondsRemaining() * 1000L, FirstWarning, LastWarning, startGame_);
    }
}

/// <summary>Tells the player something in the line below the table.</summary>
public sealed class ActionShowHint : BoardAction
{
    private string token_ = "";
    public static ActionShowHint Create(string token) => new() { token_ = token };
    public override bool IsQueueable() => true;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        PersistentComponent?.InGameHudComponent.ShowHint(token_);
        OnComplete();
    }
}
