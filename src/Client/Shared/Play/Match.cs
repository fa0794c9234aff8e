namespace Duzu;

/// <summary>What features outside the table may know of a match.</summary>
public abstract class Match
{
    private static readonly PerSession<GameSummary> last_ = new(() => new());

    /// <summary>The present match, until the player has left its result; null when there is none.</summary>
    public static Match? Current => UserController.NullableInstance?.RoomSwitcher?.Match;
    /// <summary>Whether the player sits at a table whose game isn't over.</summary>
    public static bool IsOn => SceneController.Instance.IsInGame() && Current is { IsGameOver: false };
    /// <summary>How the last match went, for what follows it in the lobby.</summary>
    public static GameSummary Last => last_.Value;

    /// <summary>
    /// The id of the game at which the player sits; null in the lobby. What the player asks for is shown in that game or in the lobby, and never over
    /// another game.
    /// </summary>
    public static string? Here => SceneController.Instance.IsInGame() ? Current?.InstanceId ?? "" : null;
    /// <summary>Whether a game has begun since the player asked for something.</summary>
    /// <param name="askedAt">What <see cref="Here"/> was when the player asked for something.</param>
    public static bool HasBegunSince(string? askedAt) => Here is { } here && here != askedAt;

    public string RoomId { get; protected init; } = "";
    public string InstanceId { get; protected set; } = "";
    public bool IsOfflineGame { get; protected init; }
    public GameType GameType { get; protected init; }
    public TeamPartnerType TeamPartnerType { get; protected init; }
    public long BetAmount { get; set; }
    public bool IsGameOver { get; protected set; }
    /// <summary>The token by which servers look up who has played with whom.</summary>
    public string gamePlayToken { get; protected set; } = "";

    public bool IsPrivate() => GameType == GameType.TYPE_PRIVATE;
    public abstract bool IsInGame(string pid);
    /// <summary>The cash that the player has left at their seat; null for a player who only watches.</summary>
    public abstract long? MyCash { get; }
    /// <summary>The profile at a seat, as the table's server has told it; null before that.</summary>
    public abstract PlayerProfileModel? ProfileOf(int seat);
}
