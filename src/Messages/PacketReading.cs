using System.Runtime.CompilerServices;

namespace Duzu;

/// <summary>
/// Game servers write short keys, the on-device server the fields' own names. A field takes the value under its
/// short key, else the one under its name; with neither it keeps what it has.
/// </summary>
public static class PacketReading
{
    public static JSONNode Pick(this JSONNode mp, string key, string name) => mp.Has(key) ? mp[key] : mp[name];

    public static void Read(this JSONNode mp, string key, ref string field, [CallerArgumentExpression(nameof(field))] string name = "")
    {
        if (mp.Pick(key, name) is { Kind: not JSONKind.None } value) field = value.Text;
    }

    public static void Read(this JSONNode mp, string key, ref int field, [CallerArgumentExpression(nameof(field))] string name = "")
    {
        if (mp.Pick(key, name) is { Kind: not JSONKind.None } value) field = value.Int;
    }

    public static void Read(this JSONNode mp, string key, ref long field, [CallerArgumentExpression(nameof(field))] string name = "")
    {
        if (mp.Pick(key, name) is { Kind: not JSONKind.None } value) field = value.Long;
    }

    public static void Read(this JSONNode mp, string key, ref bool field, [CallerArgumentExpression(nameof(field))] string name = "")
    {
        if (mp.Pick(key, name) is { Kind: not JSONKind.None } value) field = value.Bool;
    }

    /// <summary>A member's exact name or its number. Anything else is a kind that this client doesn't know yet: the field stays.</summary>
    public static void Read<T>(this JSONNode mp, string key, ref T field, [CallerArgumentExpression(nameof(field))] string name = "") where T : struct, Enum
    {
        if (Enum.TryParse<T>(mp.Pick(key, name).Text, out var value)) field = value;
    }

    /// <summary>Only a value that really is one: others are ignored in favour of the long name.</summary>
    public static void ReadStrict(this JSONNode mp, string key, ref bool field, [CallerArgumentExpression(nameof(field))] string name = "")
    {
        if ((mp[key].Kind == JSONKind.Bool ? mp[key] : mp[name]) is { Kind: not JSONKind.None } value) field = value.Bool;
    }

    public static void ReadStrict(this JSONNode mp, string key, ref int field, [CallerArgumentExpression(nameof(field))] string name = "")
    {
        if ((mp[key].Kind == JSONKind.Number ? mp[key] : mp[name]) is { Kind: not JSONKind.None } value) field = value.Int;
    }

    public static void ReadStrict(this JSONNode mp, string key, ref string field, [CallerArgumentExpression(nameof(field))] string name = "")
    {
        if ((mp[key].Kind == JSONKind.Text ? mp[key] : mp[name]) is { Kind: not JSONKind.None } value) field = value.Text;
    }

    public static Dictionary<string, string> TextMap(this JSONNode map) => map.Entries.ToDictionary(e => e.Key, e => e.Value.Text);
    public static Dictionary<string, int> NumberMap(this JSONNode map) => map.Entries.ToDictionary(e => e.Key, e => e.Value.Int);
    public static Dictionary<string, bool> FlagMap(this JSONNode map) => map.Entries.ToDictionary(e => e.Key, e => e.Value.Bool);

    /// <summary>The entries whose keys are numbers.</summary>
    public static Dictionary<int, int> NumberedMap(this JSONNode map)
    {
        var result = new Dictionary<int, int>();
        foreach (var (key, value) in map.Entries)
            if (int.TryParse(key, out var number)) result[number] = value.Int;
        return result;
    }

    public static int NumberOr0(this string text) => int.TryParse(text, out var number) ? number : 0;

    public static Dictionary<string, Team> Teams(this JSONNode teams)
    {
        var result = new Dictionary<string, Team>();
        foreach (var node in teams)
        {
            var team = new Team(node["teamId"].Text, node["teamName"].Text);
            foreach (var member in node["teamMembers"]) team.AddMemberToTeam(member.Text);
            result.TryAdd(team.TeamId, team);
        }
        return result;
    }

    public static Dictionary<string, PlayerScoreInfo> Scores(this JSONNode scores)
    {
        var result = new Dictionary<string, PlayerScoreInfo>();
        foreach (var (pid, node) in scores.Entries)
        {
            var score = new PlayerScoreInfo();
            score.Deserialize(node);
            result[pid] = score;
        }
        return result;
    }

    /// <summary>The pawns that each value of the dice can move, and the move that each value belongs to.</summary>
    public static void ReadHighlights(this JSONNode highlights, Dictionary<int, List<PawnIdentifier>> pawns, Dictionary<int, int>? moves)
    {
        foreach (var (key, list) in highlights.Entries)
        {
            var value = key.NumberOr0();
            pawns[value] = [.. list.Select(pawn => new PawnIdentifier(pawn["userIndex"].Int, pawn["pawnId"].Int))];
            if (moves != null && list.Count > 0) moves[value] = list[list.Count - 1]["moveIndex"].Int;
        }
    }
}
