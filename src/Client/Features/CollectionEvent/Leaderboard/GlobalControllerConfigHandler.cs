namespace Duzu;

/// <summary>What the leaderboards' service has said, kept on the device: it sends only what is new.</summary>
public sealed class GlobalControllerConfigHandler
{
    /// <summary>As it was told last; null before that.</summary>
    public GlobalLeaderboardServiceConnectAck? Config { get; private set; }
    /// <summary>Who is on each board, in the order in which the service counts them.</summary>
    public Dictionary<string, List<LeaguePlayerInfo>> LeaderboardPlayerInfos { get; } = [];

    private static string Folder(string kind) => DownloadManager.GeneratePath($"globalLeaderboard/{kind}/{DuzuCache.Pid}");
    private static string ServiceConfig => Path.Combine(Folder("config"), "lbServiceConfig.json");
    private static string PlayersOf(string lbId) => Path.Combine(Folder("playerInfo"), lbId + ".json");

    /// <summary>Ids become names of files.</summary>
    internal static bool IsSafe(string lbId) => lbId.Length > 0 && lbId.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_');

    /// <summary>A file that can't be read is as good as none.</summary>
    private static JSONNode Load(string path)
    {
        var found = JSONNode.None;
        Log.Guard(() => { if (File.Exists(path)) found = JSONNode.ParseOrNone(File.ReadAllText(path)); });
        return found;
    }

    public void LoadServiceConfig()
    {
        if (Config == null && Load(ServiceConfig) is { IsObject: true } stored) Config = Records.Read<GlobalLeaderboardServiceConnectAck>(stored);
    }

    /// <summary>What is left out of a board is as it was.</summary>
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
        if (isNew) Log.Guard(() => SafeFile.WriteAllText(ServiceConfig, Records.Write(told)));
    }

    public List<LeaguePlayerInfo>? getPlayerInfosForLbId(string lbId)
    {
        if (!LeaderboardPlayerInfos.ContainsKey(lbId)
            && Records.Read<GlobalLeaderboardInfoPacket>(Load(PlayersOf(lbId))).PL.GetValueOrDefault(lbId) is { } rows)
            LeaderboardPlayerInfos[lbId] = GlobalLeaderboardInfoPacket.Read(rows);
        return LeaderboardPlayerInfos.GetValueOrDefault(lbId);
    }

    public void SaveLeaderboardPlayersInfo(GlobalLeaderboardInfoPacket told)
    {
        foreach (var (id, rows) in told.PL.Where(board => IsSafe(board.Key)))
        {
            LeaderboardPlayerInfos[id] = GlobalLeaderboardInfoPacket.Read(rows);
            Log.Guard(() => SafeFile.WriteAllText(PlayersOf(id), Records.Write(new GlobalLeaderboardInfoPacket { PL = { [id] = rows } })));
        }
    }
}
