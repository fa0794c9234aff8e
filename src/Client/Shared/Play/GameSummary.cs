namespace Duzu;

/// <summary>How the last match went, for what follows it in the lobby.</summary>
public sealed class GameSummary
{
    public bool IsPrivate, IsOffline;
    /// <summary>Whether there has been a match.</summary>
    public bool Initialized;
    /// <summary>The room's id, known from the match's beginning.</summary>
    public string RoomId = "";
    public long BetAmount;
    /// <summary>The player's place; -1 without one.</summary>
    public int FinalRank = -1;
    /// <summary>Whether the player could have gone on watching.</summary>
    public bool spectatingAvailable;
    public GameType gameType;
    public TournamentGameMetaInfo tournamentMetaInfo = new();

    public bool IsTournamentRoom() => tournamentMetaInfo.IsTournament;
}
