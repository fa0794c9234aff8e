using SkiaSharp;

namespace Duzu;

/// <summary>
/// Steps of a match that nothing shows yet. Each takes its place in the queue and ends at once, so that matches run.
/// Whoever builds a step deletes it here; what calls it stays as it is.
/// </summary>
public abstract class StandInStep : AbstractAction
{
    public override bool IsQueueable() => true;
    public override void Start() => OnComplete();
    public override void ForceStop() { }
}

public sealed class ActionInitializeBoard : StandInStep { public static ActionInitializeBoard Create(bool reset) => new(); }
public sealed class ActionResetGameScene : StandInStep { public static ActionResetGameScene Create() => new(); }
public sealed class ActionResetRushGameScene : StandInStep { public static ActionResetRushGameScene Create() => new(); }
public sealed class ActionStartCountDown : StandInStep { public static ActionStartCountDown Create() => new(); }
public sealed class ActionStartGame : StandInStep { public static ActionStartGame Create(bool gameStart) => new(); }
public sealed class ActionUpdateBoardOwnerName : StandInStep { public static ActionUpdateBoardOwnerName Create() => new(); }
public sealed class ActionResetBoardViews : StandInStep { public static ActionResetBoardViews Create() => new(); }

public sealed class ActionPlayerJoin : StandInStep { public static ActionPlayerJoin Create(string userId, string hostPid) => new(); }
public sealed class ActionPlayerLeave : StandInStep { public static ActionPlayerLeave Create(string pid, int index) => new(); }
public sealed class ActionStandup : StandInStep { public static ActionStandup Create(int index, int nextIndex, string pid) => new(); }
public sealed class ActionReplaceUserinBoard : StandInStep { public static ActionReplaceUserinBoard Create(string newPid, string prevPid) => new(); }
public sealed class ActionHidePlayer : StandInStep { public static ActionHidePlayer Create(int index) => new(); }
public sealed class ActionAutoBot : StandInStep { public static ActionAutoBot Create(int index, bool autoplay) => new(); }
public sealed class ActionShow2v2PreGameStart : StandInStep { public static ActionShow2v2PreGameStart Create(bool show) => new(); }
public sealed class ActionJoinPrivateTable : StandInStep { public static ActionJoinPrivateTable Create(bool isHost, string key, long betAmount, int privateGameType) => new(); }
public sealed class ActionShowReplaceWithBotPopup : StandInStep { public static ActionShowReplaceWithBotPopup Create(long timer) => new(); }

public sealed class ActionSetPlayerTurn : StandInStep { public static ActionSetPlayerTurn Create(int index, bool canReset, bool isQueueable) => new(); }
public sealed class ActionSetPlayerTurnEvent : StandInStep { public static ActionSetPlayerTurnEvent Create(int index, PowerupState state, bool isQueueable) => new(); }
public sealed class ActionStartPlayerTimer : StandInStep { public static ActionStartPlayerTimer Create(int index, long timer, bool startReRollTimer, bool showRerollNudge, string source) => new(); }
public sealed class ActionStopPlayerTimer : StandInStep { public static ActionStopPlayerTimer Create(int index) => new(); }

/// <summary>A value of -1 lets the die tumble until the value is known.</summary>
public sealed class ActionDiceRoll : StandInStep { public static ActionDiceRoll Create(int index, int diceVal) => new(); }
public sealed class ActionPawnHighlight : StandInStep { public static ActionPawnHighlight Create(int index, List<PawnIdentifier> pawns) => new(); }
public sealed class ActionDisableAllPawns : StandInStep { public static ActionDisableAllPawns Create(int userIndex) => new(); }
public sealed class ActionPawnMovement : StandInStep { public static ActionPawnMovement Create(List<PawnProgressInfo> progress, List<PawnIdentifier> killedPawns) => new(); }
public sealed class ActionKillAction : StandInStep { public static ActionKillAction Create(List<CaptureMetaInfo> captures, bool isQueueable, List<List<IAction>> captureExtraActions) => new(); }
public sealed class ActionPlaySwordAnimation : StandInStep { public static ActionPlaySwordAnimation Create(int index, int cell) => new(); }
public sealed class ActionRefreshPawnPos : StandInStep { public static ActionRefreshPawnPos Create() => new(); }
public sealed class ActionStackAllPawn : StandInStep { public static ActionStackAllPawn Create(bool isQueueable) => new(); }
public sealed class ActionStopTileHighlight : StandInStep { public static ActionStopTileHighlight Create() => new(); }

public sealed class ActionUnlockBoltHomeLane : StandInStep { public static ActionUnlockBoltHomeLane Create(int index, bool shouldAnimate, bool unLockStatus, bool isQueueable) => new(); }
public sealed class ActionUpdateAllScores : StandInStep { public static ActionUpdateAllScores Create(bool animate) => new(); }
public sealed class ActionUpdateAllRanks : StandInStep { public static ActionUpdateAllRanks Create() => new(); }

public sealed class ActionShowCrown : StandInStep { public static ActionShowCrown Create(WinMeta winMeta) => new(); }
public sealed class ActionShowConfettiBurst : StandInStep { public static ActionShowConfettiBurst Create(float scale, float duration, SKPoint offset, bool waitToComplete, float finalWaitTime) => new(); }
public sealed class ActionShowGameResultPopup : StandInStep { public static ActionShowGameResultPopup Create(WinMeta winMeta, bool isRushMode, bool isGameOver, bool showRematchOption, int timer, bool justToRefresh, bool rematchAvailable) => new(); }
public sealed class ActionShowChat : StandInStep { public static ActionShowChat Create(int index, string text, bool isEmoji, bool isQuickText, bool isSystem, int myIndex, string userName) => new(); }
public sealed class ActionShowPlayerProfile : StandInStep { public static ActionShowPlayerProfile Create(int index) => new(); }
