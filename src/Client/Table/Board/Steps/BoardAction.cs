namespace Duzu;

/// <summary>Base of the steps that are seen on the board.</summary>
public abstract class BoardAction : AbstractAction
{
    protected static Game? Game => GameController.Instance.Game;
    protected static int MyIndex => GameController.Instance.MyIndex;
    protected Board? Board => PersistentComponent.Exists() ? PersistentComponent.boardComponent : null;
    protected PawnManager? Pawns => PersistentComponent.Exists() ? PersistentComponent.PawnManager : null;
    protected bool HasBoard => Board is { IsInitialized: true };
    protected PlayerComponent? Seat(int index) => PersistentComponent.Exists() ? PersistentComponent.PlayerController.GetPlayerComponent(index) : null;

    /// <summary>Whether a seat is that of the only player at this device. People who share the device are called by their names.</summary>
    protected static bool IsMe(int index) => index == MyIndex && !GameController.Instance.IsLocalModeGame();

    /// <summary>Says whose turn it is.</summary>
    protected void ShowTurn(int index)
    {
        var hud = PersistentComponent!.InGameHudComponent;
        if (Game?.GetPlayerByIndex(index) is not { } player) return;
        if (IsMe(index)) hud.ShowHint(player.AutoPlay ? "AUTO_PLAY_TOKEN" : "YOUR_TURN_TOKEN");
        else hud.ShowHint("PLAYER_TURN_TOKEN", ("NAME", Label.Quote(player.Name)));
    }

    /// <summary>Whether the step is void once the board has been set anew.</summary>
    protected virtual bool EndsWithReset => false;

    /// <summary>Whether the next step waits for this one. Most steps show something at once, and hold nothing up.</summary>
    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void OnStateChangeEvent(EventArgs args)
    {
        if (EndsWithReset && args is ResetBoardEventArgs) ActionController.Instance.RemoveActionFromQueue(this);
    }

    protected static void Run(IAction action) => ActionController.Instance.RunAction(action);
    protected static void Play(string sound) => SoundManager.Instance.PlaySound(sound, SOUNDPOOL.GAME);
    protected static void After(float seconds, Action call) => ActionController.Instance.After(seconds, call);
}
