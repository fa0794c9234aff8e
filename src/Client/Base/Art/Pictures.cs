using System.Collections.Concurrent;
using System.Text.RegularExpressions;

namespace Duzu.Art;

/// <summary>
/// Finds the picture that belongs to a thing. Content, servers and views spell the same thing differently
/// ("dice" 52, "leagues_gold_badge_big.png", "CountryFlags/IN"): here all of it becomes one resource path.
/// </summary>
public static partial class Pictures
{
    private const string Folder = "Art/";
    private const string Ending = ".svg";

    /// <summary>The paths of pictures from downloaded bundles, by name.</summary>
    private static readonly ConcurrentDictionary<string, string> brought_ = new();

    /// <summary>Lets a bundle's pictures be found by their names, too. A picture of the same name that ships with the game goes first.</summary>
    public static void Add(Bundle bundle)
    {
        foreach (var name in bundle.Pictures)
            if (bundle.ArtPath(name) is { } path) brought_[Plain(name)] = path;
    }

    internal static void Forget() => brought_.Clear();

    /// <summary>The picture of a thing in one of its uses ("icon", "face-3", "red-ready", "open"), or null when there is none.</summary>
    public static string? Find(string kind, string id = "", string use = "")
    {
        kind = Plain(kind);
        id = Plain(id);
        use = Plain(use) is "icon" ? "" : Plain(use);
        return kind switch
        {
            "dice" or "die" => Dice(id, use),
            "pawn" or "pawn-skin" => Pawn(id, use),
            "board" => Board(id, use),
            "trail" or "tile-trail" when id == "default" => use == "mark" ? null : First("trail-none-icon"),
            "trail" or "tile-trail" => Trail(id, use == "mark" ? "" : "-icon"),
            "emoji" => First(Look("emoji", id) is "grin" ? "emoji" : $"emoji-{Look("emoji", id)}"),
            // At a higher level it may look otherwise: "night-comet".
            "frame" => First(id.StartsWith("frame-", StringComparison.Ordinal) ? id : $"frame-{id}", $"frame-{Look(kind, id)}"),
            "avatar" or "gift" => First($"{kind}-{Look(kind, id)}"),
            "flag" or "country" => First($"flag-{id}", "flag-world"),
            "league" => First($"league-{League(id)}"),
            "chest" => First($"chest-{id}" + Dashed(use), "chest" + Dashed(use), "chest"),
            "fragment" => First($"fragment-{id}", "fragment-common"),
            "reward" => int.TryParse(id, out var index) ? Reward(index) : RewardKinds.TryGetValue(id, out var reward) ? First(reward) : Named(id),
            _ => First($"{kind}-{id}{Dashed(use)}", $"{kind}-{id}", kind),
        };
    }

    /// <summary>The picture with a name as content spells it, with or without folder, ending and level, or null.</summary>
    public static string? Named(string name)
    {
        var path = name.Trim('/');
        if (path.StartsWith(Folder, StringComparison.Ordinal) && Resources.Exists(path, Ending)) return path;

        var parts = path.Split('/');
        var plain = Plain(LevelOrEnding().Replace(parts[^1], ""));
        if (parts.Length > 1 && parts[^2] == "CountryFlags") return Find("flag", plain);
        if (LeagueBadge().Match(plain) is { Success: true } badge) return Find("league", badge.Groups[1].Value + badge.Groups[2].Value);
        if (First(OtherNames.GetValueOrDefault(plain, plain), plain.Replace("preview-", "").Replace("-icon", "")) is { } picture) return picture;

        var dash = plain.IndexOf('-');
        return dash > 0 && Looks.ContainsKey(plain[..dash] is "die" ? "dice" : plain[..dash]) ? Find(plain[..dash], plain[(dash + 1)..]) : null;
    }

    /// <summary>The picture of a built-in reward, by its number; null beyond the list.</summary>
    public static string? Reward(int index) => index >= 0 && index < Rewards.Count ? Folder + Rewards[index] : null;

    private static string? Dice(string id, string use)
    {
        var part = use.Length == 0 ? "corner" : use.Replace("face-", "");
        if (id.StartsWith("die-", StringComparison.Ordinal)) id = id["die-".Length..];
        var look = Look("dice", id);
        // At a higher level it may look otherwise: "royal-crowned".
        return First($"die-{id}-{part}", look == "classic" ? $"die-{part}" : $"die-{look}-{part}", "die-corner");
    }

    private static string? Pawn(string id, string use)
    {
        if (id.StartsWith("pawn-", StringComparison.Ordinal)) id = id["pawn-".Length..];
        var look = Look("pawn", id);
        var pawn = look == "classic" ? "pawn" : $"pawn-{look}";
        var colour = use.Split('-')[0];
        return (colour.Length > 0 ? First($"pawn-{id}-{colour}") : First($"pawn-{id}"))
            ?? First($"{pawn}-{use}", $"{pawn}-{colour}", look == "classic" ? "pawn-home" : pawn);
    }

    private static string? Trail(string id, string ending)
    {
        if (id.StartsWith("trail-", StringComparison.Ordinal)) id = id["trail-".Length..];
        return First($"trail-{id}{ending}", $"trail-{Look("trail", id)}{ending}");
    }

    private static string? Board(string id, string use)
    {
        if (id is "bolt" or "rush" or "dash") return use == "tray" ? First($"board-tray-{id}", "board-tray") : First($"board-{id}");
        if (id.StartsWith("board-", StringComparison.Ordinal)) id = id["board-".Length..];
        var look = Look("board", id);
        var piece = use == "tray" ? "board-tray" : use;
        return use.Length == 0 ? First($"board-{id}", $"board-{look}") : First($"{piece}-{id}", $"{piece}-{look}", piece);
    }

    private static string League(string id) =>
        int.TryParse(id, out var number) ? Leagues[Math.Clamp(number - 1, 0, Leagues.Length - 1)] : LeagueNames.GetValueOrDefault(id, id);

    /// <summary>Which look an id means. A number always gives the same look, so that an item this version has no picture for still has a face.</summary>
    private static string Look(string kind, string id)
    {
        var looks = Looks[kind];
        if (id.StartsWith(kind + "-", StringComparison.Ordinal)) id = id[(kind.Length + 1)..];
        if (looks.Contains(id)) return id;
        var first = kind is "trail" or "emoji" or "gift" or "avatar" ? 1 : 0;
        return int.TryParse(id, out var number) && number >= first ? looks[(number - first) % looks.Length] : looks[0];
    }

    private static string? First(params string[] names) => names.Select(PathOf).FirstOrDefault(path => path != null);

    private static string? PathOf(string name) => Resources.Exists(Folder + name, Ending) ? Folder + name : brought_.GetValueOrDefault(name);

    private static string Dashed(string use) => use.Length == 0 ? "" : "-" + use;

    private static string Plain(string name) => name.Trim().Replace('_', '-').Replace(' ', '-').ToLowerInvariant();

    [GeneratedRegex(@"(_lvl\d+)?(\.(png|svg|jpg))?$", RegexOptions.IgnoreCase)]
    private static partial Regex LevelOrEnding();

    [GeneratedRegex("^(?:leagues?-([a-z]+)-badge|badge-(bronze|silver|gold|master|epic|legend|mythic|hero)$)")]
    private static partial Regex LeagueBadge();
}
