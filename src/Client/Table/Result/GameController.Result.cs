namespace Duzu;

public sealed partial class GameController
{
    /// <summary>Told when a result comes up: whatever helps during play makes room for it.</summary>
    public static News OnResultShow { get; } = new();

    internal static void TellResultShow() => OnResultShow.Tell();

    /// <summary>Whether a line of a result is the player's own, also when the seat was given up for another game, or the table has closed since.</summary>
    internal bool IsMine(PlayerEndMeta? line) => line != null && line.UserId == (GetMyPlayer()?.Pid ?? Pid);

    /// <summary>Keeps the game as <see cref="Match.Last"/>, for whoever asks after it.</summary>
    public void UpdateGameSummary(bool spectatingAvailable)
    {
        if (Game is not { } game) return;
        var last = Match.Last;
        last.IsPrivate = game.IsPrivate();
        last.IsOffline = game.IsOfflineGame;
        last.Initialized = true;
        last.BetAmount = game.BetAmount;
        // In Rush everybody has a rank all along.
        last.FinalRank = game.HasPlayerWon(game.MyIndex) ? game.GetMyRank() : 0;
        last.spectatingAvailable = spectatingAvailable;
        last.gameType = game.GameType;
        last.tournamentMetaInfo = GetTournamentGameMetaInfo();
    }

    /// <summary>The places of the players, for the podium.</summary>
    internal LastGame PlacesOf(WinMeta result)
    {
        var (winners, _) = IsTeamGame() ? ResultPopupTwoVTwo.Teams(result) : ([], []);
        return new()
        {
            Players = [.. result.RewardsMeta.Select(player => new LastGame.Player
            {
                Name = player.Name,
                Colour = PawnSelectionController.ToName(GetColorOfPlayer(player.Index, true)),
                Place = !IsTeamGame() ? Math.Max(0, player.Rank) : winners.Contains(player) ? 1 : 2,
                IsMe = IsMine(player) && !IsLocalModeGame(),
            })],
        };
    }
}
