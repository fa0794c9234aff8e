namespace Duzu;

/// <summary>What the leaderboards' service has said, kept on the device: it sends only what is new.</summary>
public sealed class GlobalControllerConfigHandler
{
    /// <summary>The boards as they were told last; null before that.</summary>
    public GlobalLeaderboardServiceConnectAck? Config { get; private set; }
    /// <summary>The players on each board, in the order in which the service counts them.</summary>
    public Dictionary<string, List<LeaguePlayerInfo>> LeaderboardPlayerInfos { get; } = [];

    private static string ServiceConfig => $"globalLeaderboard/config/{DuzuCache.Pid}/lbServiceConfig.json";
    private static string PlayersOf(string lbId) => $"globalLeaderboard/playerInfo/{DuzuCache.Pid}/{lbId}.json";

    /// <summary>Whether an id can name a file.</summary>
    internal static bool IsSafe(string lbId) => lbId.Length > 0 && lbId.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_');

    public void LoadServiceConfig()
    {
        if (Config == null && ConfigurationController.Instance.LoadConfigurationFile(ServiceConfig) is { IsObject: true } stored)
            Config = Records.Read<GlobalLeaderboardServiceConnectAck>(stored);
    }

    /// <summary>Keeps what was told; what is left out of a board is as it was.</summary>
    public void SaveServiceConfig(GlobalLeaderboardServiceConnectAck told)
    {
        foreach (var unsafeId in told.LBI.Keys.Where(id => !IsSafe(id)).ToArray()) told.LBI.Remove(unsafeId);
        var isNew = told.LBI.Values.Any(board => board.LC.IsObject);
        foreach (var (id, board) in told.LBI)
        {
            if (Config?.LBI.GetValueOrDefault(id) is not { } known) continue;
            if (!board.LC.IsObject) board.LC = known.LC;
            if (!board.PL.IsObject) board.PL = known.PL;
        }
        Config = told;
        if (isNew) ConfigurationController.Instance.SaveConfigurationFile(ServiceConfig, Records.Write(told));
    }

    public List<LeaguePlayerInfo>? getPlayerInfosForLbId(string lbId)
    {
        if (!LeaderboardPlayerInfos.ContainsKey(lbId)
            && Records.Read<GlobalLeaderboardInfoPacket>(ConfigurationController.Instance.LoadConfigurationFile(PlayersOf(lbId))).PL.GetValueOrDefault(lbId)
                is { } rows)
            LeaderboardPlayerInfos[lbId] = GlobalLeaderboardInfoPacket.Read(rows);
        return LeaderboardPlayerInfos.GetValueOrDefault(lbId);
    }

    public void SaveLeaderboardPlayersInfo(GlobalLeaderboardInfoPacket told)
    {
        foreach (var (id, rows) in told.PL.Where(board => IsSafe(board.Key)))
        {
            LeaderboardPlayerInfos[id] = GlobalLeaderboardInfoPacket.Read(rows);
            ConfigurationController.Instance.SaveConfigurationFile(PlayersOf(id), Records.Write(new GlobalLeaderboardInfoPacket { PL = { [id] = rows } }));
        }
    }
}
