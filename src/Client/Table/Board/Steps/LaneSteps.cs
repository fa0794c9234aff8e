namespace Duzu;

/// <summary>Locks or opens every home lane of a Bolt game.</summary>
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

/// <summary>Locks or opens the lanes of a Bolt game as the match has them when its board is built.</summary>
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

/// <summary>Opens a seat's home lane in a Bolt game. One that is open stays so.</summary>
public class ActionUnlockBoltHomeLane : BoardAction
{
    protected int userIndex_;
    protected bool isQueuable_, shouldAnimate_, unLockStatus_;
    private Game? game_;

    public static ActionUnlockBoltHomeLane Create(int userIdx, bool shouldAnimate, bool unLockStatus, bool isQueuable) =>
        Set(new ActionUnlockBoltHomeLane(), userIdx, shouldAnimate, unLockStatus, isQueuable);

    protected static T Set<T>(T step, int userIdx, bool shouldAnimate, bool unLockStatus, bool isQueuable) where T : ActionUnlockBoltHomeLane
    {
        TWLogger.Log($"{step.GetName()}: create is {userIdx}:{shouldAnimate}:{unLockStatus}:{isQueuable}");
        (step.userIndex_, step.shouldAnimate_, step.unLockStatus_, step.isQueuable_, step.game_) = (userIdx, shouldAnimate, unLockStatus, isQueuable, Game);
        return step;
    }

    public override bool IsQueueable() => isQueuable_;
    public override bool IsExecutable() => HasBoard;

    protected BoltBase? GetBoltBase() => Board?.GetPlayerBaseByIndex(userIndex_) as BoltBase;

    /// <summary>Ends a step of an earlier match; one of this match is shown without its animation.</summary>
    public override void OnStateChangeEvent(EventArgs args)
    {
        if (args is not ResetBoardEventArgs) return;
        if (game_ != Game) ActionController.Instance.RemoveActionFromQueue(this);
        else shouldAnimate_ = false;
        if (GetBoltBase()?.LaneUnlocked != unLockStatus_) CountDebug("resetCalled");
    }

    protected void CountDebug(string phylum)
    {
        if (ExperimentController.Variant(ExperimentNames.DUZU_STATS_BOLT_UNLOCK) == 2)
            TW.StatsController.CountV2("debug", 1, "bolthomelane", phylum, $"{userIndex_}_{unLockStatus_}_{GetBoltBase()?.LaneUnlocked}",
                game_?.InstanceId ?? "instanceNull");
    }

    public override void Start()
    {
        if (GetBoltBase() is not { LaneUnlocked: false } home)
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
        Board!.UpdateHomeLaneLockStatus(!unLockStatus_, userIndex_);
        home.UpdateHomeLaneStatus(unLockStatus_);
        OnComplete();
    }
}

/// <summary>Mends a lane of a Bolt game that the client shows locked although the server says that the player may enter.</summary>
public sealed class ActionUnlockBoltHomeLaneHackyFix : ActionUnlockBoltHomeLane
{
    public static new ActionUnlockBoltHomeLaneHackyFix Create(int userIdx, bool shouldAnimate, bool unLockStatus, bool isQueuable) =>
        Set(new ActionUnlockBoltHomeLaneHackyFix(), userIdx, shouldAnimate, unLockStatus, isQueuable);

    public override void Start()
    {
        if (GetBoltBase() is not { } home || home.LaneUnlocked == unLockStatus_)
        {
            OnComplete();
            return;
        }
        TWLogger.Log("ActionUnlockBoltHomeLaneHackyFix: run");
        CountDebug("hackyExecute");
        base.Start();
    }
}
