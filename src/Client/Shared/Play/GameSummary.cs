namespace Duzu;

/// <summary>How the last match went, for what follows it in the lobby.</summary>
public sealed class GameSummary
{
    public bool IsPrivate, IsOffline;
    /// <summary>Whether there has been a match.</summary>
    public bool Initialized;
    /// <summary>Known as soon as it has begun.</summary>
    public string RoomId = "";
    public long BetAmount;
    /// <summary>-1 without one.</summary>
    public int FinalRank = -1;
    /// <summary>The player could have gone on watching.</summary>
    public bool spectatingAvailable;
    public GameType gameType;
    public TournamentGameMetaInfo tournamentMetaInfo = new();

    public bool IsTournamentRoom() => tournamentMetaInfo.IsTournament;
}
