namespace Duzu;

/// <summary>Whether somebody plays. Servers may send other numbers; they are kept as they come.</summary>
public static class UserGameState
{
    public const int INACTIVE = 3;
    public const int ACTIVE = 4;
    public const int LEAVE = 5;
}

/// <summary>One participant of a match: who it is, where its pawns stand, how it fares. The rooms and the client each add what they know.</summary>
public abstract class Participant
{
    public string Pid { get; protected set; } = "";
    /// <summary>The seat, 0 to 3; -1 without one.</summary>
    public int Index { get; protected set; } = -1;
    public string Name { get; protected set; } = "";
    public int State { get; set; } = UserGameState.INACTIVE;
    public string TeamId { get; protected set; } = "";
    /// <summary>Whether all pawns of the player are home.</summary>
    public bool SelfGameCompleted { get; protected set; }
    /// <summary>Whether the server plays for this player.</summary>
    public bool AutoPlay { get; set; }
    public int Rank { get; set; }
    public int Score { get; set; }

    /// <summary>Board cells, in the numbering that every seat shares.</summary>
    public PawnPositions PawnPos { get; } = new();
    public int GetCellIndex(int pawnId) => PawnPos[pawnId];

    public bool IsActive() => State == UserGameState.ACTIVE;
    public bool IsPlayerLeave() => State == UserGameState.LEAVE;

    public void OnLeave()
    {
        Index = -1;
        State = UserGameState.LEAVE;
    }

    /// <summary>Forgets what the match has brought: the player may sit down to another one.</summary>
    public virtual void OnStandup()
    {
        AutoPlay = false;
        Index = -1;
        Rank = 0;
        Score = 0;
        SelfGameCompleted = false;
    }
}
