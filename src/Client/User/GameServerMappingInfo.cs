namespace Duzu;

/// <summary>The game server for a rule, kind of table and bet; -1 stands for any.</summary>
public sealed class GameServerMappingInfo
{
    public int rule, mode;
    public long betAmount;
    public string host = "", sslHost = "";

    public GameServerMappingInfo() { }
    public GameServerMappingInfo(JSONNode node) => Records.Fill(this, node);

    public static List<GameServerMappingInfo> List(JSONNode node) => node.IsArray ? [.. node.Select(entry => new GameServerMappingInfo(entry))] : [];
}
