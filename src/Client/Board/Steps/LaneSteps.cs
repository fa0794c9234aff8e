namespace Duzu;

/// <summary>Bolt: locks or opens every home lane.</summary>
public sealed class ActionUpdateHomeLane : BoardAction
{
    private bool locked_;
    public static ActionUpdateHomeLane Create(bool locked) => new() { locked_ = locked };
    public override bool IsQueueable() => true;
    public override bool IsExecutable() => PersistentComponent.Exists();

    public override void Start()
    {
        Board!.UpdateHomeLaneLockStatus(locked_, -1);
        OnComplete();
    }
}

/// <summary>Bolt: the lanes as the match has them when its board is built.</summary>
public sealed class ActionInitializeHomelane : BoardAction
{
    public static ActionInitializeHomelane Create() => new();
    public override bool IsQueueable() => true;

    public override void Start()
    {
        if (Game is { } game)
        {
            Run(ActionUpdateHomeLane.Create(true));
            foreach (var player in game.SeatedPlayers) Run(ActionUnlockBoltHomeLane.Create(player.Index, false, player.CanEnterHouse, true));
        }
        OnComplete();
    }
}

/// <summary>Bolt: opens a seat's home lane. One that is open stays so.</summary>
public sealed class ActionUnlockBoltHomeLane : BoardAction
{
    private int userIndex_;
    private bool isQueuable_, shouldAnimate_, unLockStatus_;
    private Game? game_;

    public static ActionUnlockBoltHomeLane Create(int index, bool shouldAnimate, bool unLockStatus, bool isQueueable) =>
        new() { userIndex_ = index, shouldAnimate_ = shouldAnimate, unLockStatus_ = unLockStatus, isQueuable_ = isQueueable, game_ = Game };

    public override bool IsQueueable() => isQueuable_;
    public override bool IsExecutable() => HasBoard;

    /// <summary>A step of an earlier match is void; one of this match is shown without its animation.</summary>
    public override void OnStateChangeEvent(EventArgs args)
    {
        if (args is not ResetBoardEventArgs) return;
        if (game_ != Game) ActionController.Instance.RemoveActionFromQueue(this);
        else shouldAnimate_ = false;
    }

    public override void Start()
    {
        if (Board?.GetPlayerBaseByIndex(userIndex_) is not BoltBase home || home.LaneUnlocked)
        {
            OnComplete();
            return;
        }
        if (shouldAnimate_)
        {
            home.OnLaneUnlocked(() =>
            {
                Board?.UpdateHomeLaneLockStatus(false, userIndex_);
                OnComplete();
            });
            return;
        }
        home.SetLaneLockStatus(unLockStatus_);
        Board.UpdateHomeLaneLockStatus(!unLockStatus_, userIndex_);
        home.UpdateHomeLaneStatus(unLockStatus_);
        OnComplete();
    }
}
