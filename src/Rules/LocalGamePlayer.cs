namespace Duzu;

/// <summary>One seat of a room as the rules keep it: the player, its turn and what the game has brought it so far.</summary>
public partial class LocalGamePlayer : Participant
{
    public const string BotPrefix = "LOCAL_BOT_";

    /// <summary>Turns the player has had.</summary>
    public int TurnCount { get; private set; }
    public int TurnsSinceCapture { get; private set; }
    /// <summary>The turn of the last roll that could be used.</summary>
    public int TurnsSinceLastActive { get; private set; }
    public int NumberOfPawnsKilled { get; private set; }
    public bool HasSeenASix { get; private set; }
    /// <summary>When the score last changed; of two equal scores the earlier ranks higher.</summary>
    public long LastScoreUpdatedTime { get; set; }

    public int NumberOfActivePawns { get; private set; }
    public int NumberOfInactivePawns { get; private set; }
    public int NumberOfCompletedPawns { get; private set; }

    public bool IsABot { get; private set; }

    /// <summary>How often the player may still pay in this game for another roll.</summary>
    public int PowerupCount { get; set; }
    /// <summary>Whether the player wants to be offered re-rolls.</summary>
    public bool RerollEnabled { get; set; }
    /// <summary>The dice to choose from; empty when there's nothing to choose.</summary>
    public Dictionary<Powers, int> OfferedDice { get; set; } = [];

    public void InitForLocalGame(string pid, string name)
    {
        Pid = pid;
        Name = name;
        Index = -1;
        IsABot = pid.StartsWith(BotPrefix, StringComparison.Ordinal);
    }

    public void SetIndex(int seat) => Index = seat;
    public void SetTeamId(string teamId) => TeamId = teamId;
    public void MarkSelfGameCompleted(bool completed) => SelfGameCompleted = completed;
    public void ActivatePlayer() => State = UserGameState.ACTIVE;
    public void ProcessGameOver() => State = UserGameState.INACTIVE;

    public void InitPawnPositions(List<int> startIndex)
    {
        PawnPos.Clear();
        for (var pawn = 0; pawn < startIndex.Count; pawn++) PawnPos[pawn] = startIndex[pawn];
    }

    public void SetPawnProgress(int pawnId, int position) => PawnPos[pawnId] = position;

    public void SetUserProgressionState(int active, int inBase, int completed) =>
        (NumberOfActivePawns, NumberOfInactivePawns, NumberOfCompletedPawns) = (active, inBase, completed);

    /// <summary>Whether the pawn is on the board.</summary>
    public bool IsPawnActive(int pawnId) => PawnPos[pawnId] >= 0;
    /// <summary>Whether the pawn is in the base.</summary>
    public bool IsPawnInactive(int pawnId) => PawnPos[pawnId] == BoardPosition.InBase;

    /// <summary>Whether no pawn is on the board: all that aren't home are in the base.</summary>
    public bool AreAllPawnsInactive() => NumberOfActivePawns == 0;

    public bool HasAnyPawnsAboveThisProgress(int length)
    {
        for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
            if (PawnPos[pawn] > length) return true;
        return false;
    }

    public void IncrementTurnCount(bool isCapture)
    {
        TurnCount++;
        TurnsSinceCapture = isCapture ? 0 : TurnsSinceCapture + 1;
    }

    public void IncrementActiveDiceRollsCount() => TurnsSinceLastActive = TurnCount;
    public void IncrementPawnCaptured() => NumberOfPawnsKilled++;
    public void IncrementGameScore(int points) => Score += points;

    /// <summary>Forgets the game before: nothing of it counts in the next one.</summary>
    public void ResetOnSit()
    {
        OnStandup();
        TurnCount = TurnsSinceCapture = TurnsSinceLastActive = 0;
        HasSeenASix = false;
        LastScoreUpdatedTime = 0;
        ResetSixCount();
        ResetQueuedTurnsCountToDefault();
        ResetCurrentTurnDetails();
        StoredDiceRoll = StoredDiceReRoll = NumberOfPawnsKilled = 0;
    }
}
