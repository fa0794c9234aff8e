namespace Duzu;

/// <summary>Whether somebody plays. Servers may send other numbers; they are kept as they come.</summary>
public static class UserGameState
{
    public const int INACTIVE = 3;
    public const int ACTIVE = 4;
    public const int LEAVE = 5;
}

public enum RematchStatus
{
    NONE = 0,
    PENDING = 1,
    ACCEPT = 2,
    REJECT = 3,
}

/// <summary>One participant of a match: who it is, where its pawns stand, how it fares.</summary>
public partial class GamePlayer
{
    public string Pid { get; protected set; } = "";
    public string Snuid { get; set; } = "";
    public int Snid { get; protected set; }
    /// <summary>The seat, 0 to 3; -1 without one.</summary>
    public int Index { get; protected set; } = -1;
    public string Name { get; protected set; } = "";
    public int State { get; set; } = UserGameState.INACTIVE;
    public string TeamId { get; protected set; } = "";
    /// <summary>Has finished: all pawns are home.</summary>
    public bool SelfGameCompleted { get; protected set; }
    /// <summary>The server plays for this player.</summary>
    public bool AutoPlay { get; set; }
    public int Rank { get; set; }
    public int Score { get; set; }

    /// <summary>Board cells, in the numbering that every seat shares.</summary>
    public PawnPositions PawnPos { get; } = new();
    public PawnPositions GetPawnPosition() => PawnPos;
    public int GetCellIndex(int pawnId) => PawnPos[pawnId];

    /// <summary>The value dealt in this turn; below 1 when none was.</summary>
    public int DiceDealt { get; protected set; }
    /// <summary>The two values of a game with two dice.</summary>
    public int[] DoubleDiceDealt { get; protected set; } = noDice_;
    private static readonly int[] noDice_ = [-1, -1];

    public bool IsActive() => State == UserGameState.ACTIVE;
    public bool IsPlayerLeave() => State == UserGameState.LEAVE;

    /// <summary>No die has been dealt yet in this turn.</summary>
    public bool IsInDiceRoll => DiceDealt < 1 && DoubleDiceDealt[0] < 1;

    public virtual void ResetCurrentTurnDetails()
    {
        DoubleDiceDealt = noDice_;
        DiceDealt = -1;
    }

    public void OnLeave()
    {
        Index = -1;
        State = UserGameState.LEAVE;
    }

    /// <summary>What the match has brought is gone: the player may sit down to another one.</summary>
    public void OnStandup()
    {
        AutoPlay = false;
        Index = -1;
        Rank = 0;
        Score = 0;
        Captures = 0;
        RoundCount = 0;
        LevelUpCoins = 0;
        SelfGameCompleted = false;
        CanEnterHouse = false;
    }
}
