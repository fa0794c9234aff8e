namespace Duzu;

/// <summary>How many players and winners a kind of table has.</summary>
public struct GameModeInfo
{
    public GameType type;
    public string Name;
    public int NumberOfPlayers;
    public int MinPlayers;
    public bool TeamUp;
    public int WinnerCount;
}

public sealed class GameTypeConfiguration
{
    public string Version = "";
    public List<GameModeInfo> ModeList = [];

    private Dictionary<GameType, GameModeInfo>? modes_;

    public IReadOnlyDictionary<GameType, GameModeInfo> Modes => modes_ ??= ModeList.ToDictionary(mode => mode.type);

    /// <summary>The table that ships with the game.</summary>
    public static GameTypeConfiguration Packed => packed_.Value;
    private static readonly Lazy<GameTypeConfiguration> packed_ = new(() =>
        Records.Read<GameTypeConfiguration>(Resources.ReadText("Configurations/GameTypeConfiguration", ".json")));
}
