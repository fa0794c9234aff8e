namespace Duzu;

/// <summary>What the player asked for at the last start, so that the start can be repeated.</summary>
public sealed record GameStartValues
{
    public RuleType RuleType { get; init; }
    /// <summary>The kind of game; <see cref="GameType.TYPE_PRIVATE"/> for a private table that is being opened.</summary>
    public GameType GameType { get; init; }
    /// <summary>The kind of private table.</summary>
    public GameType PrivateGameType { get; init; }
    public long BetAmount { get; init; }
    /// <summary>What the game wins, as the player has read it.</summary>
    public ReadPrize Prize { get; init; } = new();
    public TeamPartnerType TeamPartnerType { get; init; }
    /// <summary>The room to join; empty for any.</summary>
    public string RoomId { get; init; } = "";
    /// <summary>The room that the player comes from: the next game is to be in another one.</summary>
    public string SkipRoomId { get; init; } = "";
    public string ChallengePid { get; init; } = "";
    public RoomJoinFlow flowId { get; init; }
    /// <summary>The tournament that the match belongs to; empty for none.</summary>
    public TournamentGameMetaInfo TournamentMetaInfo { get; init; } = new();

    public bool OfflineGame { get; init; }
    /// <summary>The number of people at the device.</summary>
    public int NoOfPlayers { get; init; }
    /// <summary>The number of computer players in a game on this device.</summary>
    public int NoOfBots { get; init; }
    /// <summary>The people's names, as they were listed.</summary>
    public IReadOnlyList<string> PlayerNames { get; init; } = [];
    /// <summary>
    /// The people's names in the order in which they join: the second one sits opposite the first, and so four sit round the table as they were listed.
    /// </summary>
    public IReadOnlyList<string> NamesInOrderOfJoining =>
        NoOfPlayers >= 4 && PlayerNames is [var first, var second, var third, var fourth, ..] ? [first, third, fourth, second] : PlayerNames;

    public bool IsOpeningPrivateTable => GameType == GameType.TYPE_PRIVATE && RoomId.Length == 0 && !OfflineGame;
}
