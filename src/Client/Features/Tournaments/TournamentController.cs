namespace Duzu;

/// <summary>How a tournament's match has ended.</summary>
public enum TournamentGameError { NONE, NOT_ENOUGH_PLAYERS, INVALID_TOURNAMENT_ROOM, TOURNAMENT_MATCH_REJECTED }

/// <summary>A platform that runs tournaments.</summary>
public interface ITournamentProvider
{
    /// <param name="comingFromGame">Whether the last game was one of its matches.</param>
    void CheckAndShowPopups(bool comingFromGame);
    void OnUserGetResponse(JSONNode told);
    void OnGameEnd(string bracketId, TournamentGameError error);
    bool IsTournamentMatchToStart();
    /// <summary>Says that a match waits for the player at its table, or goes on without them; null when none does.</summary>
    string? MatchNews { get; }
}

/// <summary>Speaks with the platforms of tournaments, by the names that servers call them.</summary>
public sealed class TournamentController : AbstractController<TournamentController>
{
    private ActionShowGenericPopup? question_;

    public Dictionary<string, ITournamentProvider> TournamentProviders { get; } = [];

    protected override void Initialize()
    {
        TournamentProviders[ZederuController.Provider] = ZederuController.Instance;
        Follow(GameController.Instance.GameEnded, OnGameEnded);
        Follow(BeforeGame.IsOver, () => question_?.Withdraw());
        Follow(GameController.Instance.TournamentMatchRefused, OnMatchRefused);
    }

    public void OnUserGetResponse(JSONNode tournamentData)
    {
        if (!tournamentData.IsObject) return;
        foreach (var (name, provider) in TournamentProviders)
            if (tournamentData.Has(name)) provider.OnUserGetResponse(tournamentData[name]);
        // Whoever is in the lobby has looked at the cup after their match.
        var comesFromGame = SceneController.Instance.IsInGame();
        GameController.InLobby(() => CheckAndShowTournamentPopups(comesFromGame));
    }

    private void CheckAndShowTournamentPopups(bool comesFromGame)
    {
        foreach (var (name, provider) in TournamentProviders)
            provider.CheckAndShowPopups(comesFromGame && GameController.Instance.GetTournamentGameMetaInfo().TournamentProvider == name);
    }

    private void OnGameEnded(GameEndPacket packet) => OnGameEnd(TournamentGameError.NONE);
    private void OnMatchRefused() => OnGameEnd(TournamentGameError.INVALID_TOURNAMENT_ROOM);

    public void OnGameEnd(TournamentGameError error)
    {
        if (GameController.Instance.GetTournamentGameMetaInfo() is { IsTournament: true } match
            && TournamentProviders.TryGetValue(match.TournamentProvider, out var provider))
            provider.OnGameEnd(match.BracketId, error);
    }

    public bool IsTournamentMatchToStart() => TournamentProviders.Values.Any(provider => provider.IsTournamentMatchToStart());

    /// <summary>
    /// Asks a player who is expected in a match whether they want to play another game: it would keep them from the match, for which they have paid.
    /// </summary>
    internal async Task<bool> AskBeforeGame()
    {
        var news = IsTournamentMatchToStart() ? "BOARD_BUY_MSG"
            : TournamentProviders.Values.Select(static provider => provider.MatchNews).FirstOrDefault(static news => news != null);
        if (news == null) return true;
        // Of two games the player wants the one they have asked for last.
        question_?.Withdraw();
        question_ = ActionShowGenericPopup.Create(news, "ZEDERU_MATCH_CHECKED_IN", primaryButtonText: "YES_TEXT_TOKEN",
            secondaryButtonText: "NO_TEXT_TOKEN", twoButtons: true);
        return await question_.Ask();
    }
}
