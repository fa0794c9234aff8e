namespace Duzu;

/// <summary>How the last match went, for what follows it in the lobby.</summary>
public sealed class GameSummary
{
    public bool IsPrivate, IsOffline;
    /// <summary>There has been a match.</summary>
    public bool Initialized;
    public long BetAmount;
    /// <summary>-1 without one.</summary>
    public int FinalRank = -1;
    /// <summary>The player could have gone on watching.</summary>
    public bool spectatingAvailable;
    public GameType gameType;
    public TournamentGameMetaInfo tournamentMetaInfo = new();

    public bool IsTournamentRoom() => tournamentMetaInfo.IsTournament;
}

public sealed partial class GameController
{
    private readonly GameSummary lastGameSummary_ = new();

    public GameSummary GetGameSummary() => lastGameSummary_;

    public void UpdateGameSummary(bool spectatingAvailable)
    {
        if (Game is not { } game) return;
        lastGameSummary_.IsPrivate = game.IsPrivate();
        lastGameSummary_.IsOffline = game.IsOfflineGame;
        lastGameSummary_.Initialized = true;
        lastGameSummary_.BetAmount = game.BetAmount;
        lastGameSummary_.FinalRank = game.GetMyRank();
        lastGameSummary_.spectatingAvailable = spectatingAvailable;
        lastGameSummary_.gameType = game.GameType;
        lastGameSummary_.tournamentMetaInfo = GetTournamentGameMetaInfo();
    }
}
